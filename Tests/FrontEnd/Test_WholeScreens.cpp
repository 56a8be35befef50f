/*
 * Checks the pictures that fill the whole screen: which preview and loading picture a mission
 * gets, the background behind the menus, and the loading screen with its bar. Names and textures
 * are asked for directly, while the background and the bar are drawn and judged by single pixels.
 * The current mission, the flag for a started game and the loading screen are static, so the
 * fixture puts them back after each test.
 */
#include "Support/Test_Menus.h"

#include "Core/Mireo_Os.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Splash_Screen_System.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Mission_System.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_TextureManagement.h"

using Screens = Tovak_Menu_Splash_Screen_System;
using testing::HasSubstr;

class WholeScreens : public Test_Menus
{
protected:
    // A loading screen, a mission or a started game left behind would change what the next test
    // draws.
    ~WholeScreens() override
    {
        Screens::ReleaseLoadingScreen();
        Tovak_Mission_System::SetCurrentMissionId( TOVAK_MISSION_NULL );
        Tovak_Game_Core::s_bStarted = false;
    }
};

TEST_F( WholeScreens, MissionsHaveThePreviewOfTheirOperationAndTheLoadingPictureOfTheirLevel )
{
    // Missions of one operation share a picture: 2 and 13 both show level01, 36 and 71 both
    // level08.
    const std::pair<int, const char*> axPreviews[] = { { 0, "level00" },  { 2, "level01" },  { 7, "level02" },
                                                       { 13, "level01" }, { 36, "level08" }, { 71, "level08" } };
    for ( const auto& [eMission, szName] : axPreviews )
        EXPECT_THAT( Mireo_TextureManagement::GetTextureName( Screens::GetLevelPreviewTexture( eMission ) ),
                     HasSubstr( szName ) );
    EXPECT_EQ( Screens::GetLevelPreviewTexture( TOVAK_MISSION_NULL ), MIREO_TEXTURE_NONE );

    // Against the table of missions.
    for ( int eMission = 1; eMission <= 27; ++eMission )
    {
        // The loading picture is named after the level's file; mission 5 is the exception and gets
        // the general picture, as no mission at all does.
        const char* const szPicture = eMission == 5 ? "backscr" : Tovak_Mission_System::GetLevelFileName( eMission );
        EXPECT_THAT( Screens::GetLoadingScreenName( eMission ), HasSubstr( szPicture ) ) << eMission;
    }
    EXPECT_THAT( Screens::GetLoadingScreenName( 39 ), HasSubstr( "level01a" ) );
    EXPECT_THAT( Screens::GetLoadingScreenName( TOVAK_MISSION_NULL ), HasSubstr( "backscr" ) );
}

TEST_F( WholeScreens, AMissingPictureHasNoTexture )
{
    // Copies, because SetFolders replaces the folders and the first is needed again at the end.
    const std::string xData = Mireo_Os::GetDataFolder(), xUser = Mireo_Os::GetUserFolder();
    // With the user's folder in place of the data folder, the preload finds no pictures. It has to
    // report that and leave the previews without a texture.
    Mireo_Os::SetFolders( xUser, xUser );
    Screens::PreloadTextures();
    EXPECT_REPORT( "Texture in preload list not found" );
    EXPECT_EQ( Screens::GetLevelPreviewTexture( 2 ), MIREO_TEXTURE_NONE );
    Mireo_Os::SetFolders( xData, xUser );
}

TEST_F( WholeScreens, OverAGameTheBackgroundIsAHalfDarkCover )
{
    const auto fnDraw = [] { Screens::DrawBackground( TOVAK_MENU_TITLE, -1.0f, false ); };
    const uint32_t uPicture = DrawFrame( fnDraw ).At( 320, 220 );
    const Test_Picture xCovered = DrawFrame( [&] {
        fnDraw();
        // The picture must be on the target before the second call blends its cover over it.
        Mireo_PlatformRender::FlushScreenQuads();
        Tovak_Game_Core::s_bStarted = true;
        fnDraw();
    } );
    // On a nearly black pixel, halving the brightness would not show.
    ASSERT_THAT( uPicture, testing::Not( Test_IsColour( 0xFF000000, 40 ) ) );
    // Halves the three colours at once; the mask drops the bit that each one shifts into its
    // neighbour. 0xFF804020 becomes 0x7FC02010 by the shift and 0x402010 by the mask.
    EXPECT_THAT( xCovered.At( 320, 220 ), Test_IsColour( 0xFF000000 | ( uPicture >> 1 & 0x7F7F7F ) ) );
}

TEST_F( WholeScreens, TheLoadBarFillsByItsFraction )
{
    // Counts the pixels in the fill's colour along one row of the bar. A full bar is 361 units of
    // a screen 1024 wide, which makes 225.6 pixels at a width of 640, so 0.4 comes to about 90.
    const auto fnMeasureFill = [] {
        const Test_Picture xPicture = Test_Picture::FromScreen();
        int iPixels = 0;
        for ( int iX = 0; iX < xPicture.m_iWidth; ++iX )
            iPixels += Test_IsColour( 0xFF798579 ).Matches( xPicture.At( iX, 398 ) );
        return iPixels / ( 361.0f * 640.0f / 1024.0f );
    };
    // The pixels are read back here, so the device has to draw for real.
    Device().SetDropDraws( false );
    Tovak_Mission_System::SetCurrentMissionId( 2 );
    Screens::StartLoadingScreen( Tovak_Mission_System::GetLoadingCaption( 2 ) );

    // Values outside 0 to 1 are cut off at the ends. KEEP_PROGRESS has to follow 0.4, since it
    // shows whatever was set before it.
    const std::pair<float, float> axCases[] = {
        { 7.0f, 1.0f }, { -0.5f, 0.0f }, { 0.4f, 0.4f }, { Screens::KEEP_PROGRESS, 0.4f }
    };
    for ( const auto& [fGiven, fShown] : axCases )
    {
        Screens::SetLoadBarProgress( fGiven );
        EXPECT_NEAR( fnMeasureFill(), fShown, 0.01f ) << fGiven;
    }
    Test_KeepPicture( Test_Picture::FromScreen(), "loading" );

    Screens::StartLoadingScreen( u"Another" );
    // A new loading screen starts from nothing, so the progress kept here is 0 and not the 0.4 of
    // the last one.
    Screens::SetLoadBarProgress( Screens::KEEP_PROGRESS );
    EXPECT_EQ( fnMeasureFill(), 0.0f );
}

TEST_F( WholeScreens, LoadingGivesBackItsTexturesAndThePresentMultisampling )
{
    // A reference into the present parameters, so it sets the multisampling for the reset and
    // later sees what the loading screen makes of it.
    int& iSamples = Mireo_Direct3D::GetPresentParameters().MultiSampleType;
    const int iTextures = Mireo_TextureManagement::GetNumberOfTextures();

    // With 4 samples the loading screen must switch them off and back on. With 0 it must leave
    // them off, which a fixed value put back at the end would not do.
    for ( const int iSetting : { 4, 0 } )
    {
        iSamples = iSetting;
        ASSERT_TRUE( Mireo_Direct3D::Reset( true ) );
        Screens::RenderLoadingScreen();
        Screens::StartLoadingScreen( u"Loading" );
        EXPECT_EQ( iSamples, 0 );
        Screens::ReleaseLoadingScreen();
        EXPECT_EQ( iSamples, iSetting );
        EXPECT_EQ( Mireo_TextureManagement::GetNumberOfTextures(), iTextures );
    }
}
