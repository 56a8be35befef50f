/*
 * Serves calls from the menus and keeps the state of the online check in two file variables.
 * Entering the main menu first turns a join from the command line into menu options, then starts
 * the check. UpdateAvailabilityCheck has to be called repeatedly until Poll brings an answer,
 * which GetAvailability returns from then on. The join reads fields that the command line fills,
 * so parsing must come before the first main menu.
 */
#include "FrontEnd/Tovak_Platform_Menu.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_Os.h"
#include "Core/Mireo_String.h"
#include "Core/Tovak_Platform_Core.h"
#include "Core/Tovak_Windows.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Game/Tovak_Mission_System.h"
#include "Interface/Mireo_Cursor.h"
#include "Menus/Mireo_Menu_System.h"
#include "Multiplayer/Tovak_GameSpy_QR2.h"

namespace
{
constexpr int TEXT_NO_PROFILE = 105;
constexpr int TEXT_PROFILE = 106;

// True from the start of a check until its answer or a cancel. While it is false, an unknown
// availability means that a check may still be started.
bool s_bCheckingAvailability = false;
Mireo_Availability s_eAvailability = MIREO_AVAILABILITY_UNKNOWN;

// A request that is refused is used up all the same, or every return to the main menu would try it again.
void ApplyCommandLineJoin()
{
    if ( !std::exchange( Tovak_Windows::s_bRequestJoin, false ) )
        return;
    // Both requests are set when the line names both options. The join wins, and the host request
    // is dropped even if the checks below refuse the join.
    Tovak_Windows::s_bRequestHost = false;

    const int iMode = Tovak_Windows::s_iGameTypeID;
    const int iMission = Tovak_Windows::s_iMapID;
    // A mask: one of the two flags is enough to pass the last check below.
    constexpr uint32_t MULTIPLAYER_MISSION = TOVAK_MISSION_DEATHMATCH | TOVAK_MISSION_TEAM_DEATHMATCH;
    // The checks stop at the first that fails, so flags are looked up only for a number that
    // IsMission has accepted. Without a gametypeid option the mode is still -1, which the first
    // check refuses.
    if ( !MIREO_VERIFY( iMode == TOVAK_GAME_MODE_DEATHMATCH || iMode == TOVAK_GAME_MODE_TEAM_DEATHMATCH,
                        "unsupported gametype for multiplayer" ) ||
         !MIREO_VERIFY( Tovak_Mission_System::IsMission( iMission ), "invalid mission" ) ||
         !MIREO_VERIFY( Tovak_Mission_System::GetMissionFlags( iMission ) & MULTIPLAYER_MISSION,
                        "invalid mission for multiplayer" ) )
        return;

    // Port and password are not copied here, because their options handed them to
    // Mireo_GameSpy_GT2 during parsing. The other choices are all filled in before the menus are
    // told to accept them.
    Tovak_Game_Options& xOptions = Tovak_Menu_System::GetOptionsForMenu();
    Mireo_String::Copy( xOptions.m_szServerAddress, Tovak_Windows::s_szJoinIP );
    xOptions.m_xServerOptions.m_eGameModeType = Tovak_Game_Mode_Type( iMode );
    xOptions.m_xServerOptions.m_iMission = iMission;
    xOptions.m_bJoinRequested = true;
    Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_ACCEPT_ALL );
}
}

void Tovak_Platform_Menu::SetMenuKeys()
{
    Mireo_Menu_System::SetKeys( Tovak_Platform_Core::GetMenuKeys() );
    Mireo_Menu_System::SetAxes( {} );
}

void Tovak_Platform_Menu::SetUpPlatformMenus()
{
    Mireo_Cursor::SetShape( MireoCursor_Arrow );
    Mireo_Menu_System::s_bPointerEnabled = true;
}

void Tovak_Platform_Menu::WriteProfileLabel( std::span<Mireo_UnicodeChar> awcLabel )
{
    const Tovak_Game_Options& xOptions = Tovak_Menu_System::GetOptionsForMenu();
    const Tovak_ProfileData* const pxProfile = Tovak_Game_Profile_Manager::GetProfile( xOptions.m_aiProfileIndex[0] );
    // Both tests count: the index may lead to no profile, and one that it does find is not named
    // until it has been chosen.
    if ( xOptions.m_bProfileChosen && pxProfile )
        Mireo_String::Format( awcLabel, u"%s %s", Mireo_LocalisedText::GetText( TEXT_PROFILE ), pxProfile->m_wszName );
    else
        Mireo_String::Format( awcLabel, u"%s", Mireo_LocalisedText::GetText( TEXT_NO_PROFILE ) );
}

void Tovak_Platform_Menu::MainMenuEntryHook()
{
    ApplyCommandLineJoin();
    StartAvailabilityCheck();
}

void Tovak_Platform_Menu::ReportUnhandledCase()
{
    MIREO_FAIL( "Unhandled case - different platforms!" );
}

void Tovak_Platform_Menu::StartAvailabilityCheck()
{
    // Each entry to the main menu comes through here, so this test keeps a second check from
    // starting beside a running one or after an answer.
    if ( s_bCheckingAvailability || s_eAvailability != MIREO_AVAILABILITY_UNKNOWN )
        return;

    Mireo_GameSpy_Available::Start( Tovak_GameSpy_QR2::GetGameName() );
    s_bCheckingAvailability = true;
}

void Tovak_Platform_Menu::UpdateAvailabilityCheck()
{
    if ( !s_bCheckingAvailability )
        return;

    s_eAvailability = Mireo_GameSpy_Available::Poll();
    // The flag falls in the same call that brings the answer, so Poll is not called again and
    // cannot overwrite it.
    s_bCheckingAvailability = s_eAvailability == MIREO_AVAILABILITY_UNKNOWN;
}

void Tovak_Platform_Menu::CancelAvailabilityCheck()
{
    // The availability stays unknown after a cancel, so the next StartAvailabilityCheck asks
    // afresh.
    if ( std::exchange( s_bCheckingAvailability, false ) )
        Mireo_GameSpy_Available::Cancel();
}

Mireo_Availability Tovak_Platform_Menu::GetAvailability()
{
    return s_eAvailability;
}

bool Tovak_Platform_Menu::IsInternetConnected()
{
    return Mireo_GameSpy_Available::IsServiceWithinReach();
}

void Tovak_Platform_Menu::GotoNetworkEntry()
{
    Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_GOTO, TOVAK_MENU_PC_NETWORK_ENTRY } );
}
