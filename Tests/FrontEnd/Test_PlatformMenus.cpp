/*
 * Drives the PC's own menu steps on fake pages: a join asked for on the command line, the way into
 * a network game, loading from a slot, and the movies. Each test opens the menus, triggers one
 * step, lets frames run where the step needs them, and then reads the stack of menus, the reports,
 * the log or the request to start a game. The join settings and the availability check are static,
 * so the tests that touch them put them back.
 */
#include "FrontEnd/Test_FakePages.h"

#include "Core/Mireo_Keys.h"
#include "Core/Mireo_String.h"
#include "Core/Tovak_Windows.h"
#include "FrontEnd/Tovak_Platform_Menu.h"

using testing::ElementsAre;

// Adds nothing to its base, but gives these tests a suite name of their own.
class PlatformMenus : public Test_FakePages
{
};

TEST_F( PlatformMenus, AJoinFromTheCommandLineIsCheckedAndUsedOnce )
{
    // Mode, mission and the expected report, or null where the join is accepted. Mission 45 is
    // refused with mode 32 and accepted with mode 16, so the first report is about the mode alone.
    // The accepted case has to come last, as the options checked after the loop are those it
    // leaves behind.
    const std::tuple<int, int, const char*> axCases[] = {
        { 32, 45, "unsupported gametype for multiplayer" },
        { 8, 72, "invalid mission" },
        { 8, 8, "invalid mission for multiplayer" },
        { 16, 45, nullptr },
    };
    Mireo_String::Copy( Tovak_Windows::s_szJoinIP, "10.0.0.7" );
    for ( const auto& [iMode, iMission, szReport] : axCases )
    {
        Open();
        Tovak_Windows::s_bRequestJoin = true;
        Tovak_Windows::s_iGameTypeID = iMode;
        Tovak_Windows::s_iMapID = iMission;
        Tovak_Platform_Menu::MainMenuEntryHook();

        if ( szReport )
        {
            EXPECT_REPORT( szReport );
        }
        EXPECT_EQ( Tovak_Menu_System::IsGameStartRequested(), !szReport );
        // The request is cleared even when it was refused, or each return to the main menu would
        // try the same join again.
        EXPECT_FALSE( Tovak_Windows::s_bRequestJoin );
    }
    Tovak_Menu_System::Exit();
    const Tovak_Game_Options& xOptions = Tovak_Menu_Text_System::GetGameOptions();
    EXPECT_TRUE( xOptions.m_bJoinRequested );
    EXPECT_STREQ( xOptions.m_szServerAddress, "10.0.0.7" );
    EXPECT_EQ( xOptions.m_xServerOptions.m_iMission, 45 );
    EXPECT_EQ( xOptions.m_xServerOptions.m_eGameModeType, TOVAK_GAME_MODE_TEAM_DEATHMATCH );

    // These are static and outlive the test: left as they are, a later visit to the main menu
    // could find an address and ids it never asked for.
    Tovak_Windows::s_szJoinIP[0] = 0;
    Tovak_Windows::s_iGameTypeID = Tovak_Windows::s_iMapID = -1;
    Tovak_Platform_Menu::CancelAvailabilityCheck();
}

TEST_F( PlatformMenus, OnlyAnInternetGameWaitsForTheService )
{
    // The Internet pass has to be the second, because the checks after the loop go on from its
    // waiting page.
    for ( const bool bLAN : { true, false } )
    {
        Open();
        Tovak_Menu_System::CreateMenu( TOVAK_MENU_PC_NETWORK_ENTRY );
        Tovak_Menu_System::CreateMenu( TOVAK_MENU_PC_ONLINE_CHECK )->Build();
        Tovak_Menu_System::AddMenu( TOVAK_MENU_PROFILE_SELECT_NETWORK, std::make_unique<Tovak_Menu>() );
        Tovak_Menu_System::GetOptionsForMenu().m_xServerOptions.m_bLANGame = bLAN;
        Tovak_Menu_System::GetOptionsForMenu().m_xServerOptions.m_bInternetGame = !bLAN;

        // Without transitions the stack changes within the call and can be read straight after it,
        // with no frames run.
        Tovak_Menu_System::s_bTransitionsEnabled = false;
        Tovak_Platform_Menu::GotoNetworkEntry();
        EXPECT_THAT( GetStack(), ElementsAre( bLAN ? TOVAK_MENU_PROFILE_SELECT_NETWORK : TOVAK_MENU_PC_ONLINE_CHECK ) );
    }
    RunFrames( 3 ); // there is none, and he is told so
    Settle();
    EXPECT_THAT( GetStack(), ElementsAre( TOVAK_MENU_PC_ONLINE_CHECK, TOVAK_MENU_DIALOG_OK ) );
    // One Enter takes away the dialog and the waiting page beneath it, so he isn't left on a page
    // with nothing to wait for.
    Tap( MireoKey_Enter );
    EXPECT_THAT( GetStack(), ElementsAre( A ) );
}

TEST_F( PlatformMenus, AnEmptySlotGivesAMessageAndNoGame )
{
    Open();
    Tovak_Platform_Menu::LoadFromSlotFrontEnd( 3 );
    Settle();
    EXPECT_THAT( GetStack(), ElementsAre( A, TOVAK_MENU_DIALOG_OK ) );
    EXPECT_FALSE( Tovak_Menu_System::IsGameStartRequested() );
}

TEST_F( PlatformMenus, TheTutorialTakesTheKeysAndThenStartsTheGame )
{
    for ( const bool bFromOptions : { true, false } )
    {
        Open();
        Tovak_Menu_System::PlayTutorial( bFromOptions );
        RunFrames( 3 );
        EXPECT_TRUE( Tovak_Menu_System::IsMoviePlaying() );
        EXPECT_FALSE( Tovak_Menu_System::IsGameStartRequested() );

        Tap( MireoKey_Enter );
        EXPECT_FALSE( Tovak_Menu_System::IsMoviePlaying() );
        EXPECT_EQ( Tovak_Menu_System::IsGameStartRequested(), !bFromOptions );
        // Enter is pressed in both passes, yet the log stays empty when the tutorial came from the
        // options. So the key itself doesn't reach the page, and the entry in the other pass comes
        // from the tutorial's end.
        EXPECT_EQ( TakeLog(), bFromOptions ? "" : "Aok" );
    }
}

TEST_F( PlatformMenus, ClosingTheMenusEndsAMovieWithoutStartingTheGame )
{
    Open();
    Tovak_Menu_System::PlayTutorial( false );
    Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_LEAVE_ALL );
    Tovak_Menu_System::Exit();
    EXPECT_FALSE( Tovak_Menu_System::IsMoviePlaying() );
    // Had the movie ended in the usual way, the log would hold "Aok" and a game would start;
    // closing the menus must drop that.
    EXPECT_EQ( TakeLog(), "" );

    Open();
    Tovak_Menu_System::RequestOutro();
    // The outro is only requested above; it takes a frame to start.
    RunFrames();
    EXPECT_TRUE( Tovak_Menu_System::IsMoviePlaying() ) << "the one place for a movie is free again";
}
