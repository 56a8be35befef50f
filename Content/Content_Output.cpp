/*
 * Turns the names that jobs use into paths below the game folder and writes the files there.
 * Textures go through Write like other files, after their name has been changed, and both Write
 * and Repeat clear the place with MakeRoom, which also records the path. Write remembers its path
 * for Repeat, so a Repeat needs a Write before it. Errors are collected, not thrown, and the
 * caller reads them after the job.
 */
#include "Content_Output.h"

#include <fstream>

static std::filesystem::path Content_Output_ToPath( std::string_view szName )
{
    std::string xName( szName );
    std::ranges::transform( xName, xName.begin(), []( unsigned char c ) { return c == '\\' ? '/' : char( std::tolower( c ) ); } );
    // Without its leading slash the name stays below the folder it is joined to; an absolute path
    // would replace that folder.
    return std::filesystem::path( xName ).relative_path();
}

static std::string Content_Output_GetTextureFile( std::string_view szName )
{
    // For example, "\Village\Wall.tga" becomes "graphics/village/wall.dds".
    return "graphics" / Content_Output_ToPath( szName ).replace_extension( "dds" );
}

Content_Output::Content_Output( std::filesystem::path xTextFolder, std::filesystem::path xGameFolder )
    : m_xTextFolder( std::move( xTextFolder ) ), m_xGameFolder( std::move( xGameFolder ) )
{
}

std::string Content_Output::ReadText( std::string_view szName )
{
    const std::filesystem::path xPath = m_xTextFolder / szName;
    std::ifstream xFile( xPath, std::ios::binary );
    std::string xText;
    // Reads up to a zero byte, which a text doesn't hold, and so the whole file. An empty file
    // fails like a missing one, as nothing is extracted.
    if ( !std::getline( xFile, xText, '\0' ) )
    {
        Fail( "can't read " + xPath.string() );
    }
    return xText;
}

// An old file is removed, not overwritten: it may have other names.
std::filesystem::path Content_Output::MakeRoom( std::string_view szName )
{
    const std::filesystem::path xPath = m_xGameFolder / Content_Output_ToPath( szName );
    std::error_code xIgnored; // if it matters, writing the file fails
    std::filesystem::create_directories( xPath.parent_path(), xIgnored );
    std::filesystem::remove( xPath, xIgnored );
    // Recorded before anything is written, so two jobs clash over a name even if a write fails.
    m_axWritten.insert( xPath );
    return xPath;
}

void Content_Output::Write( std::string_view szName, std::span<const uint8_t> aucBytes )
{
    m_xLastWritten = MakeRoom( szName );
    if ( aucBytes.empty() )
    {
        return Fail( "nothing to write into " + m_xLastWritten.string() );
    }
    std::ofstream xFile( m_xLastWritten, std::ios::binary );
    xFile.write( reinterpret_cast<const char*>( aucBytes.data() ), std::ssize( aucBytes ) );
    // Closing flushes the buffer, so that a full disk shows in the check below.
    xFile.close();
    if ( !xFile )
    {
        Fail( "can't write " + m_xLastWritten.string() );
    }
}

void Content_Output::WriteTexture( std::string_view szName, std::span<const uint8_t> aucDds )
{
    Write( Content_Output_GetTextureFile( szName ), aucDds );
}

void Content_Output::WriteTexture( std::string_view szName, const Content_Image& xImage, Content_TextureFormat eFormat,
                                   Content_Mips eMips )
{
    WriteTexture( szName, Content_EncodeDds( xImage, eFormat, eMips ) );
}

void Content_Output::Repeat( std::string_view szName )
{
    // The last written path stays as it is, so several repeats in a row all share the file of the
    // one Write.
    const std::filesystem::path xPath = MakeRoom( szName );
    std::error_code xError;
    std::filesystem::create_hard_link( m_xLastWritten, xPath, xError );
    // A failed link, as between file systems, falls back to a copy, which sets the error anew.
    if ( xError && !std::filesystem::copy_file( m_xLastWritten, xPath, xError ) )
    {
        Fail( "can't write " + xPath.string() );
    }
}

void Content_Output::RepeatTexture( std::string_view szName )
{
    Repeat( Content_Output_GetTextureFile( szName ) );
}

void Content_Output::Fail( std::string_view szMessage )
{
    m_axFailures.emplace_back( szMessage );
}
