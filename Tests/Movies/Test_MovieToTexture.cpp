/*
 * Plays a generated film on a texture, draws it on a small screen and reads pixels back to learn
 * which picture is shown. As in the movie tests, rendering the mixer is what lets time pass, and
 * UpdateAll then brings the textures up to date. The cases cover the end of a film, the bars of a
 * menu movie, failed calls and textures that find their films by a flag.
 */
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Movie.h"
#include "Rendering/Mireo_MovieToTexture_System.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_Platform_Texture.h"
#include "Rendering/Mireo_ScreenQuad.h"
#include "Sound/Mireo_Mixer.h"
#include "Support/Test_Film.h"
#include "Support/Test_GameFolders.h"
#include "Support/Test_Render.h"

namespace
{
using Movies = Mireo_MovieToTexture_System;

class MovieToTexture : public Test_Render
{
protected:
    // The film system starts after the textures it plays on, and the destructor shuts the two down
    // in the opposite order.
    MovieToTexture() : Test_Render( 144, 80 )
    {
        m_xFolders.m_xData.Write( "Video/Intro.avi", Test_Film::Encode() );
        Mireo_TextureManagement::Initialise();
        m_iTexture = Mireo_TextureManagement::FindOrAddTexture( "video\\video.bmp", MIREO_TEXTURE_GROUP_DEFAULT );
        Movies::Initialise( 1, false );
    }

    ~MovieToTexture() override
    {
        Movies::Shutdown();
        Mireo_TextureManagement::Shutdown();
    }

    // Lets the time of so many of the film's frames pass, and updates after each.
    static void Play( int iFrames )
    {
        // Starts the film's first picture before any time passes. After Play( n ) on a new film,
        // picture n + 1 is therefore shown, counted round again if it loops.
        Movies::UpdateAll();
        for ( int i = 0; i < iFrames; ++i )
        {
            int16_t asSound[Test_Film::SAMPLES_PER_FRAME * 2];
            // The sound itself is thrown away; rendering it moves the film's clock by one picture.
            Mireo_Mixer::Render( asSound, Test_Film::SAMPLES_PER_FRAME );
            Movies::UpdateAll();
        }
    }

    Test_Picture Draw() const
    {
        return DrawFrame( [this] {
            Mireo_ScreenQuad xQuad;
            xQuad.SetRectangle( 0, 0, 144, 80 );
            xQuad.SetTextureCoordinates( 0, 0, 1, 1 );
            xQuad.m_iTextureID = m_iTexture;
            Mireo_PlatformRender::DrawScreenQuad( xQuad );
        } );
    }

    // Reads near the top, where the colour tells the number of the picture. The lower part is blue
    // in every picture tested here.
    int GetShownFrame() const { return Test_Film::GetFrameOf( Draw().At( 70, 10 ) ); }

    Test_GameFolders m_xFolders;
    int m_iTexture;
};
}

TEST_F( MovieToTexture, AFilmOnAQuadFinishesLoopsOrHolds )
{
    const struct
    {
        bool m_bLoop, m_bHold, m_bFinishes;
        // Twelve pictures' time in a film of ten gives 12 % 10 + 1 = 3 when looping. A held film
        // stays on picture 10 like one that has ended, but does not count as finished.
        int m_iFrameAtLast;
    } axCases[] = { { false, false, true, 10 }, { true, false, false, 3 }, { false, true, false, 10 } };
    for ( const auto& xCase : axCases )
    {
        const int iMovie = Movies::PlayMovie( m_iTexture, "Video\\Intro.bik", xCase.m_bLoop, xCase.m_bHold );
        Play( 8 );
        EXPECT_EQ( GetShownFrame(), 9 );
        EXPECT_THAT( Draw().At( 70, 70 ), Test_IsColour( 0xFF0000FF, 12 ) );
        EXPECT_FALSE( Movies::IsMovieFinished( iMovie ) );

        Play( 4 );
        EXPECT_EQ( GetShownFrame(), xCase.m_iFrameAtLast );
        EXPECT_EQ( Movies::IsMovieFinished( iMovie ), xCase.m_bFinishes );

        // The texture must be given up here, because the next case plays on the same one.
        Movies::StopMovie( iMovie );
        EXPECT_EQ( Mireo_Platform_Texture::Get( m_iTexture ), nullptr );
    }
}

TEST_F( MovieToTexture, OnAWideScreenAMovieHasBarsBesideIt )
{
    Tovak_Menu_Movie xMovie;
    ASSERT_TRUE( xMovie.Start( "Intro" ) );
    xMovie.Render();
    const Test_Picture xPicture = Test_Picture::FromScreen();
    // A 4:3 picture 80 high is about 107 wide, which leaves bars of nearly 19 on a screen of 144.
    // The columns lie about three pixels to either side of both edges, so a shifted or stretched
    // picture fails.
    const std::pair<int, uint32_t> axColumns[] = {
        { 16, 0xFF000000 }, { 22, 0xFF0000FF }, { 122, 0xFF0000FF }, { 128, 0xFF000000 }
    };
    for ( const auto& [iX, uColour] : axColumns )
        EXPECT_THAT( xPicture.At( iX, 78 ), Test_IsColour( uColour, 40 ) ) << iX;
    xMovie.Finish();
}

TEST_F( MovieToTexture, FailuresKeepHandlesAndTexturesAsTheyAre )
{
    EXPECT_EQ( Movies::PlayMovie( m_iTexture, "Video\\Missing.bik", false, false ), MIREO_INVALID_HANDLE );
    EXPECT_REPORT( "failed to open bink file Video\\Missing.bik" );
    EXPECT_EQ( Movies::PlayMovie( MIREO_TEXTURE_NONE, "Video\\Intro.bik", false, false ), MIREO_INVALID_HANDLE );
    EXPECT_REPORT( "no texture" );
    // 0 is bad as well, since no film is playing yet.
    for ( const int iBad : { MIREO_INVALID_HANDLE, 0, 7 } )
    {
        Movies::StopMovie( iBad );
        EXPECT_FALSE( Movies::IsMovieFinished( iBad ) );
        EXPECT_REPORT( "Invalid handle" );
    }

    // Handle 0 shows that the failed calls above have used none up.
    EXPECT_EQ( Movies::PlayMovie( m_iTexture, "Video\\Intro.bik", false, false ), 0 );
    Play( 1 );
    EXPECT_EQ( Movies::PlayMovie( m_iTexture, "Video\\Intro.bik", false, false ), MIREO_INVALID_HANDLE );
    // The refused second call must neither restart nor stop the film that is already on this
    // texture.
    EXPECT_EQ( GetShownFrame(), 2 );

    Mireo_TextureManagement::RemoveAllTextures(); // a level ends under the film
    Play( 1 );
    EXPECT_NO_REPORTS();
}

TEST_F( MovieToTexture, FlaggedTexturesFindTheirFilms )
{
    m_xFolders.m_xData.Write( "FMV/Radar.avi", Test_Film::Encode() );
    m_xFolders.m_xData.Write( "FMV/signs/Neon.avi", Test_Film::Encode() );
    std::vector<int> aiTextures;
    // The first name already contains the FMV folder and the second does not, and its capitals
    // differ from the file's. Both must lead to a film below FMV.
    for ( const char* szName : { "\\FMV\\Radar.tga", "\\Signs\\Neon.tga" } )
    {
        aiTextures.push_back( Mireo_TextureManagement::FindOrAddTexture( szName, MIREO_TEXTURE_GROUP_DEFAULT ) );
        Mireo_TextureManagement::SetTextureFlags( aiTextures.back(), MIREO_TEXTURE_FLAG_MOVIE );
    }

    // The fixture started the system without the search for flagged textures, so it is started
    // again with it, after the flags are set.
    Movies::Shutdown();
    Movies::UpdateAll();
    EXPECT_REPORT( "not initialised" );
    Movies::Initialise( 4, true );
    EXPECT_EQ( Movies::FindMovieByTexture( m_iTexture ), nullptr );
    Play( 11 );
    for ( const int iTexture : aiTextures )
    {
        // Setting m_iTexture makes Draw, and so GetShownFrame, look at this texture.
        EXPECT_NE( Movies::FindMovieByTexture( m_iTexture = iTexture ), nullptr );
        // Eleven pictures' time gives 11 % 10 + 1 = 2, so films found by the flag loop.
        EXPECT_EQ( GetShownFrame(), 2 );
    }
}
