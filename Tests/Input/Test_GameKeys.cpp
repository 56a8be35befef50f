#include "Core/Mireo_Os.h"
#include "Core/Tovak_Platform_Core.h"
#include "Game/Tovak_Game_Core.h"
#include "Input/Test_InputFixture.h"
#include "Multiplayer/Mireo_Multiplayer_Comms_System.h"
#include "Network/Mireo_Network.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Support/Test_Render.h"

using GameKeys = Test_InputFixture;

TEST_F( GameKeys, NothingReachesTheGameWhileInputIsHeldOrTheChatLineIsOpen )
{
    const auto Ask = [] {
        return std::vector<bool>{ Tovak_Platform_Core::IsKeyDown( 'w' ),
                                  Tovak_Platform_Core::IsKeyPressed( 'w' ),
                                  Tovak_Platform_Core::IsKeyReleased( 's' ),
                                  Tovak_Platform_Core::GetKeyState( 'w' ) == 255,
                                  Tovak_Platform_Core::IsAnyKeyDown(),
                                  Tovak_Platform_Core::IsAnyKeyNewlyPressed(),
                                  Tovak_Platform_Core::GetAxis( MireoAxis_MouseX ) > 0.0f };
    };
    Tap( 's' );
    Frame();
    Tap( 'w' );
    Push( SDL_MOUSEMOTION, &SDL_Event::motion, []( auto& xMotion ) { xMotion.xrel = 5; } );
    Frame();

    for ( bool* pbSwitch : { &Tovak_Game_Core::s_bInputHeld, &Mireo_Multiplayer_Comms_System::s_bTyping } )
    {
        *pbSwitch = true;
        EXPECT_THAT( Ask(), testing::Each( false ) );
        *pbSwitch = false;
        EXPECT_THAT( Ask(), testing::Each( true ) );
    }
}

TEST_F( GameKeys, ATapEndsOnReleaseAndAHoldOnceAtItsThreshold )
{
    const auto pfnRealCounter = std::exchange( Mireo_Os::s_pfnGetCounter, [] { return 0LL; } ); // frames count as 1/60 second
    Mireo_Timers::Reset();
    Mireo_Timers::Update();
    Mireo_Os::s_pfnGetCounter = pfnRealCounter;

    const auto Press = []( int iFramesDown, float fThreshold ) {
        std::string xEvents;
        float fTimer = 0.0f;
        Key( SDL_KEYDOWN, 'e' );
        for ( int iFrame = 0; iFrame < 80; ++iFrame )
        {
            if ( iFrame == iFramesDown )
                Key( SDL_KEYUP, 'e' );
            Frame();
            bool bEnded = true, bHeld = true;
            Tovak_Platform_Core::UpdateTapOrHold( fTimer, 'e', bEnded, bHeld, fThreshold );
            if ( bEnded || bHeld )
                xEvents += ( bHeld ? "hold " : "tap " ) + std::to_string( iFrame );
        }
        return xEvents;
    };
    EXPECT_EQ( Press( 18, 0.0f ), "tap 18" );
    EXPECT_EQ( Press( 70, 0.0f ), "hold 30" );
    EXPECT_EQ( Press( 18, 0.2f ), "hold 12" );
}

TEST_F( GameKeys, ANetworkGameNeitherQuickSavesNorWaitsInTheBackground )
{
    Tap( SDLK_F5 );
    Frame();
    EXPECT_TRUE( Tovak_Platform_Core::IsQuickSavePressed() );
    EXPECT_FALSE( Tovak_Platform_Core::IsQuickLoadPressed() );

    Mireo_Network::s_bExternalNetworkActive = true;
    EXPECT_FALSE( Tovak_Platform_Core::IsQuickSavePressed() );
    EXPECT_TRUE( Tovak_Platform_Core::SetWaitWhileInactive() );
    Mireo_Network::s_bExternalNetworkActive = false;
    EXPECT_FALSE( Tovak_Platform_Core::SetWaitWhileInactive() );
}

TEST_F( GameKeys, ControlAndADigitChooseTheVideoMode )
{
    const Test_RenderWindow xWindow( 320, 240 );
    const auto Choose = []( std::initializer_list<SDL_Keycode> aiKeys ) {
        std::ranges::for_each( aiKeys, Tap );
        Frame();
        Tovak_Platform_Core::HandleVideoModeKeys();
        Frame();
        return Mireo_PlatformRender::GetScreenWidth();
    };
    EXPECT_EQ( Choose( { '1' } ), 320 );
    EXPECT_EQ( Choose( { SDLK_LCTRL, SDLK_LSHIFT, '4' } ), 320 );
    EXPECT_EQ( Choose( { SDLK_LCTRL, '4' } ), 1280 );
    EXPECT_EQ( Choose( { SDLK_RCTRL, SDLK_LSHIFT, '2', '1' } ), 800 );

    Mireo_Direct3D::D3DDevice->SetModeFilter( []( const D3DPRESENT_PARAMETERS& xMode ) { return xMode.BackBufferWidth < 1600; } );
    EXPECT_EQ( Choose( { SDLK_LCTRL, '5' } ), 800 );
}

TEST_F( GameKeys, TheGammaOutlastsAVisitToAnotherWindow )
{
    const Test_RenderWindow xWindow( 32, 32 );
    Mireo_Direct3D::SetGamma( 0.75f, true, true );
    Tell( SDL_WINDOWEVENT_FOCUS_LOST );
    Tell( SDL_WINDOWEVENT_FOCUS_GAINED );
    Frame();
    EXPECT_EQ( Mireo_Direct3D::GetGamma(), 0.75f );
    Mireo_Direct3D::SetGamma( Mireo_Direct3D::NEUTRAL_GAMMA, true, true );
}

TEST( FatalFailure, IsToldAndEndsWithAFailingExitCode )
{
    const auto Fail = [] {
        Mireo_Os::s_pfnAnswerBox = []( const char*, const char* ) { return Mireo_Os::ANSWER_FIRST; };
        Tovak_Platform_Core::OnDirectSoundFailed();
    };
    EXPECT_EXIT( Fail(), testing::ExitedWithCode( 1 ), "Unable to launch DirectSound" );
}
