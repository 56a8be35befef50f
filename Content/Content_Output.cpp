#include "Content_Output.h"

#include <fstream>

static std::filesystem::path Content_Output_ToPath( std::string_view szName )
{
    std::string xName( szName );
    std::ranges::transform( xName, xName.begin(), []( unsigned char c ) { return c == '\\' ? '/' : char( std::tolower( c ) ); } );
    return std::filesystem::path( xName ).relative_path();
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
    if ( !std::getline( xFile, xText, '\0' ) )
    {
        Fail( "can't read " + xPath.string() );
    }
    return xText;
}

void Content_Output::Write( std::string_view szName, std::span<const uint8_t> aucBytes )
{
    const std::filesystem::path xPath = m_xGameFolder / Content_Output_ToPath( szName );
    if ( aucBytes.empty() )
    {
        return Fail( "nothing to write into " + xPath.string() );
    }
    std::error_code xIgnored; // without the folder the file fails
    std::filesystem::create_directories( xPath.parent_path(), xIgnored );

    std::ofstream xFile( xPath, std::ios::binary );
    xFile.write( reinterpret_cast<const char*>( aucBytes.data() ), std::ssize( aucBytes ) );
    xFile.close();
    if ( !xFile )
    {
        Fail( "can't write " + xPath.string() );
    }
}

void Content_Output::WriteTexture( std::string_view szName, std::span<const uint8_t> aucDds )
{
    Write( ( "graphics" / Content_Output_ToPath( szName ).replace_extension( "dds" ) ).string(), aucDds );
}

void Content_Output::WriteTexture( std::string_view szName, const Content_Image& xImage, Content_TextureFormat eFormat,
                                   Content_Mips eMips )
{
    WriteTexture( szName, Content_EncodeDds( xImage, eFormat, eMips ) );
}
