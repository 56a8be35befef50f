// Every file of the sample game goes through the loader that the program has for it. Any report fails the test.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "ChunkSystem/Tovak_Chunk_Loader.h"
#include "Core/Mireo_Core.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_Os.h"
#include "Core/Mireo_Windows.h"
#include "Rendering/Mireo_Image.h"
#include "Rendering/Mireo_Movie.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "SpecialFX/Mireo_ProjectEffectHooks.h"
#include "SpecialFX/Tovak_SpecialFX.h"
#include "Support/Test_GameFolders.h"
#include "Support/Test_GameTemplates.h"

#include <set>
#include <sys/stat.h>

namespace
{
enum class Kind
{
    Picture,
    Stream,
    Chunks,
};

class SampleGame : public testing::Test
{
protected:
    SampleGame() { Mireo_Os::SetFolders( Test_GetSampleGame(), m_xFolders.m_xUser.GetPath() ); }

    static std::vector<std::string> List( Kind eKind )
    {
        std::vector<std::string> axNames;
        for ( const auto& xEntry : std::filesystem::recursive_directory_iterator( Test_GetSampleGame() ) )
        {
            const std::string xEnd = xEntry.path().extension();
            const bool bStream = xEnd == ".avi" || xEnd == ".wav" || xEnd == ".ogg";
            if ( xEntry.is_regular_file() && xEnd != ".names" &&
                 eKind == ( xEnd == ".dds" ? Kind::Picture
                            : bStream      ? Kind::Stream
                                           : Kind::Chunks ) )
            {
                axNames.push_back( xEntry.path().lexically_relative( Test_GetSampleGame() ) );
            }
        }
        EXPECT_FALSE( axNames.empty() );
        std::ranges::sort( axNames );
        return axNames;
    }

    Test_GameFolders m_xFolders;
};
}

TEST_F( SampleGame, PicturesDecode )
{
    for ( const std::string& xName : List( Kind::Picture ) )
    {
        std::vector<uint8_t> aucFile;
        EXPECT_TRUE( Mireo_Os::ReadFile( xName.c_str(), aucFile ) && Mireo_Image::Decode( aucFile ) ) << xName;
    }
}

TEST_F( SampleGame, FilmsAndMusicOpen )
{
    std::set<ino_t> xOpened; // most names are further names of a few files
    for ( const std::string& xName : List( Kind::Stream ) )
    {
        struct stat xFile = {};
        if ( stat( ( Test_GetSampleGame() / xName ).c_str(), &xFile ) == 0 && !xOpened.insert( xFile.st_ino ).second )
        {
            continue;
        }
        const std::unique_ptr<Mireo_Movie> pxMovie = Mireo_Movie::Open( xName.c_str() );
        ASSERT_TRUE( pxMovie ) << xName;
        EXPECT_GT( float( pxMovie->GetNumFrames() ) * pxMovie->GetSecondsPerFrame(), 1 ) << xName;
        EXPECT_EQ( pxMovie->GetWidth() > 0, xName.starts_with( "video" ) ) << xName;
    }
}

TEST_F( SampleGame, ChunkFilesLoadWithTheirTextures )
{
    const std::string xLanguage = "text/english.mro"; // comes first, and by a road of its own
    Mireo_Windows::CreateMainWindow( false, 640, 480 );
    Tovak_SpecialFX::InstallHooks(); // the game says which templates there are
    Mireo_Core::Initialise();
    Tovak_Chunk_Loader::Register();
    Mireo_LocalisedText::Initialise( xLanguage.c_str(), 0 );
    for ( const std::string& xName : List( Kind::Chunks ) )
    {
        SCOPED_TRACE( xName );
        Mireo_Core::Reset();
        EXPECT_TRUE( xName == xLanguage || Mireo_Chunk_Loaders::LoadFile( xName.c_str() ) );
        Test_GameTemplates::ForgetGameChunks();
        Mireo_TextureManagement::LoadTextures();
        for ( int i = 0; i < MIREO_MAX_NO_OF_TEXTURES; ++i )
        {
            const char* szTexture = Mireo_TextureManagement::GetTextureName( i );
            EXPECT_TRUE( !szTexture || Mireo_TextureManagement::IsTextureLoaded( i ) ) << szTexture;
        }
        EXPECT_NO_REPORTS();
    }
    Mireo_Core::Shutdown();
    g_xProjectEffectHooks = {};
    Mireo_Windows::DestroyMainWindow();
}
