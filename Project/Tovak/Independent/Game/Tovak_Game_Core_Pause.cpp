// The pause, and the screens that hold it.

#include "Game/Tovak_Game_Core.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Core/Tovak_Core.h"
#include "Cutscene/Mireo_Cutscene_System.h"
#include "Entity/Event/Tovak_BulletCamera.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Briefing_Screen.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Mission_State.h"
#include "Game/Tovak_Mission_System.h"
#include "LoadAndSave/Tovak_Core_Save_Data.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Network/Mireo_MsgID.h"
#include "Network/Tovak_MsgID.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Sound/Mireo_Music.h"
#include "Sound/Mireo_Sound_System.h"

#include <bitset>

namespace
{
// The intermap goes from not yet to open in Pause_OpenIntermap and to done in ClosePauseScreen.
// ForgetIntermap and ResetPause put it back to not yet.
enum Pause_Intermap
{
    PAUSE_INTERMAP_NOT_YET,
    PAUSE_INTERMAP_OPEN,
    PAUSE_INTERMAP_DONE
};

struct Pause_State
{
    bool m_bPaused = false;
    // Set by Pause and Unpause, cleared by BeginPauseFrame. It keeps one key press from both
    // closing a screen and opening it again in the same frame.
    bool m_bChangedThisFrame = false;
    bool m_bResumeRequested = false;
    Tovak_Pause_Screen m_eScreen = TOVAK_PAUSE_SCREEN_NONE;
    std::bitset<TOVAK_PAUSE_GAME_INFO + 1> m_xRequests; // by Tovak_Pause_Type; the lowest wins
    Pause_Intermap m_eIntermap = PAUSE_INTERMAP_NOT_YET;
};
Pause_State s_xPause;

// Opening is only noted here and happens in UpdatePause, whereas closing happens at once. While
// paused, a request touches only its own screen, so a toggle for the scoreboard cannot close the
// team menu. A close request while unpaused does nothing, because m_eScreen is then NONE.
void Pause_Request( Tovak_Pause_Type eType, Tovak_Pause_Screen eScreen, Tovak_Pause_Request eRequest )
{
    if ( !s_xPause.m_bPaused && eRequest != TOVAK_PAUSE_REQUEST_CLOSE )
        s_xPause.m_xRequests.set( eType );
    else if ( s_xPause.m_eScreen == eScreen && eRequest != TOVAK_PAUSE_REQUEST_OPEN )
        Tovak_Game_Core::ClosePauseScreen();
}

void Pause_OpenMenu( Tovak_Pause_Screen eScreen, Tovak_Menu_Id eMenu )
{
    s_xPause.m_eScreen = eScreen;
    Tovak_Menu_System::OpenInGameMenu( eMenu );
}

void Pause_OpenIntermap()
{
    // PauseByType has already called Pause, so a refused second intermap must undo that or the
    // game would stand still with no new screen.
    if ( !MIREO_VERIFY( s_xPause.m_eIntermap != PAUSE_INTERMAP_OPEN, "Multiple activations of intermap menus" ) )
        return Tovak_Game_Core::Unpause();

    if ( Tovak_Mission_State::IsMissionCompleted() )
    {
        // The mission is booked before the continuity is captured, and both before the menus open.
        Tovak_Core::BookCompletedMission();
        Tovak_Core_Save_Data::CaptureContinuity();
    }
    s_xPause.m_eScreen = TOVAK_PAUSE_SCREEN_INTERMAP;
    s_xPause.m_eIntermap = PAUSE_INTERMAP_OPEN;
    // IsMissionEndedAwaitingIntermap tests this mark; without it Pause_HonourRequests would open
    // the intermap again after it is closed.
    Tovak_Mission_State::SetIntermapShown();
    Tovak_Menu_System::OpenIntermapMenus();
}

void Pause_HonourRequests()
{
    // The end of a mission goes before whatever was requested, and PauseByType then drops those
    // requests.
    if ( Tovak_Game_Core::IsMissionEndedAwaitingIntermap() )
        return Tovak_Game_Core::PauseByType( TOVAK_PAUSE_INTERMAP );

    if ( s_xPause.m_xRequests.test( TOVAK_PAUSE_GAME_INFO ) )
        s_xPause.m_xRequests.reset( TOVAK_PAUSE_TEAM_SELECT ); // who has just come reads that first; his team is asked for again
    // The count of trailing zeros is the lowest type requested: types 1 and 3 give binary 1010, so
    // type 1 opens and PauseByType drops type 3. The any() test matters, since zero has no set bit
    // to find.
    if ( s_xPause.m_xRequests.any() )
        Tovak_Game_Core::PauseByType( Tovak_Pause_Type{ std::countr_zero( s_xPause.m_xRequests.to_ulong() ) } );
}

// Menus that could not be opened count as left: there would be no way out of them.
bool Pause_IsScreenFinished()
{
    if ( Tovak_Menu_System::AreMenusActive() )
        return Tovak_Menu_System::IsQuitRequested();
    return s_xPause.m_eScreen == TOVAK_PAUSE_SCREEN_MAP ? Tovak_Briefing_Screen::IsFinished() : true;
}
}

// ---- Requests

void Tovak_Game_Core::RequestInGameMenu()
{
    // The bit is also set while paused: in a networked game UpdatePause takes it as the key that
    // closes the screen.
    if ( !s_xPause.m_bChangedThisFrame )
        s_xPause.m_xRequests.set( TOVAK_PAUSE_IN_GAME_MENU );
}

void Tovak_Game_Core::RequestMap()
{
    if ( !IsPaused() )
        s_xPause.m_xRequests.set( TOVAK_PAUSE_MAP );
    else if ( IsMapScreenOpen() && !s_xPause.m_bChangedThisFrame )
        RequestResume();
}

void Tovak_Game_Core::RequestModePauseMenu( Tovak_Pause_Request eRequest )
{
    Pause_Request( TOVAK_PAUSE_MODE_MENU, TOVAK_PAUSE_SCREEN_MODE_MENU, eRequest );
}

void Tovak_Game_Core::RequestTeamSelectMenu( Tovak_Pause_Request eRequest )
{
    Pause_Request( TOVAK_PAUSE_TEAM_SELECT, TOVAK_PAUSE_SCREEN_TEAM_SELECT, eRequest );
}

void Tovak_Game_Core::RequestGameInfoMenu( Tovak_Pause_Request eRequest )
{
    // Pause_Request would ignore the opening while another screen holds the pause, so a menu in
    // the way is closed first. The map has no active menus, so it stays and the request is lost.
    if ( eRequest == TOVAK_PAUSE_REQUEST_OPEN && IsPaused() && s_xPause.m_eScreen != TOVAK_PAUSE_SCREEN_GAME_INFO &&
         Tovak_Menu_System::AreMenusActive() )
        ClosePauseScreen();
    Pause_Request( TOVAK_PAUSE_GAME_INFO, TOVAK_PAUSE_SCREEN_GAME_INFO, eRequest );
}

void Tovak_Game_Core::RequestResume()
{
    // Remembered only while paused, so a stray call cannot end the next pause as soon as it
    // begins.
    s_xPause.m_bResumeRequested = IsPaused();
}

// Returns false, having done nothing, only on an intermap with no direct next mission or after a
// failure. Otherwise the open menus ask, the map closes, or the in-game menu is requested, and the
// result is true.
bool Tovak_Game_Core::AskBeforeClosing()
{
    const bool bStageWon =
        !Tovak_Mission_State::IsMissionFailed() && Tovak_Mission_System::GetDirectNextMission() != TOVAK_MISSION_NULL;
    if ( s_xPause.m_eScreen == TOVAK_PAUSE_SCREEN_INTERMAP && !bStageWon )
        return false;

    if ( Tovak_Menu_System::AreMenusActive() )
        Tovak_Menu_System::AskToClose();
    else if ( IsMapScreenOpen() )
        RequestResume();
    else
        RequestInGameMenu();
    return true;
}

void Tovak_Game_Core::ClearPauseRequests()
{
    s_xPause.m_xRequests.reset();
}

// ---- Pausing and resuming

void Tovak_Game_Core::PauseByType( Tovak_Pause_Type eType )
{
    // Also when it is refused: the request would be honoured after the next load.
    ClearPauseRequests();
    if ( eType == TOVAK_PAUSE_IN_GAME_MENU && !Tovak_Game_Mode::IsGameNetworked() && Tovak_Mission_State::IsMissionEnding() )
        return;

    Pause();
    switch ( eType )
    {
    case TOVAK_PAUSE_IN_GAME_MENU: return Pause_OpenMenu( TOVAK_PAUSE_SCREEN_IN_GAME_MENU, TOVAK_MENU_INGAME );
    case TOVAK_PAUSE_INTERMAP: return Pause_OpenIntermap();
    // UpdatePause sends an interrupt only while unpaused, so m_eScreen stays NONE and
    // GetPauseScreen names no screen, though the in-game menu is open.
    case TOVAK_PAUSE_INTERRUPT: return Pause_OpenMenu( s_xPause.m_eScreen, TOVAK_MENU_INGAME );
    case TOVAK_PAUSE_MAP: s_xPause.m_eScreen = TOVAK_PAUSE_SCREEN_MAP; return Tovak_Briefing_Screen::OpenAsMap( GetPlayer( 0 ) );
    case TOVAK_PAUSE_MODE_MENU:
        return Pause_OpenMenu( TOVAK_PAUSE_SCREEN_MODE_MENU, Tovak_Menu_Id{ Tovak_Game_Mode::GetScoreboardMenuId() } );
    case TOVAK_PAUSE_TEAM_SELECT: return Pause_OpenMenu( TOVAK_PAUSE_SCREEN_TEAM_SELECT, TOVAK_MENU_MP_TEAM_SELECT );
    case TOVAK_PAUSE_GAME_INFO: return Pause_OpenMenu( TOVAK_PAUSE_SCREEN_GAME_INFO, TOVAK_MENU_MP_GAME_INFO );
    default: MIREO_FAIL( "Unknown pause type" );
    }
}

// The full end of a pause: it also moves the intermap on to done and tells the players, which
// Unpause alone does not. The players are told last, so IsPaused is already false for them.
void Tovak_Game_Core::ClosePauseScreen()
{
    if ( s_xPause.m_eIntermap == PAUSE_INTERMAP_OPEN )
        s_xPause.m_eIntermap = PAUSE_INTERMAP_DONE;
    Mireo_Sound_System::SetGlobalPitch( true, 1.0f );
    Unpause();
    for ( const auto& pxPlayer : GetPlayers() )
        pxPlayer->OnPauseEnded();
}

void Tovak_Game_Core::Pause()
{
    if ( !MIREO_VERIFY( !IsPaused(), "Game already paused" ) )
        return;

    s_xPause.m_bPaused = true;
    s_xPause.m_bChangedThisFrame = true;
    // A networked game runs on behind its menus, so only the flags change and clock, sound and
    // music are left alone.
    if ( Tovak_Game_Mode::IsGameNetworked() )
        return;

    Mireo_Timers::SetTimeScale( 0.0f );
    Mireo_Sound_System::PauseAllSounds();
    Mireo_Sound_System::SetGlobalPitch( false, 1.0f );
    Mireo_Music::Pause( true );
    Mireo_Cutscene_System::PauseSoundTracks( true );
}

void Tovak_Game_Core::Unpause()
{
    Tovak_Menu_System::Exit();
    if ( IsMapScreenOpen() )
        Tovak_Briefing_Screen::Close();

    // Undoes Pause by the same test, so the mode must not change during a pause: a local game that
    // became networked would keep a time scale of zero.
    if ( !Tovak_Game_Mode::IsGameNetworked() )
    {
        Mireo_Music::Resume( true );
        Mireo_Cutscene_System::PauseSoundTracks( false );
        Mireo_Sound_System::ResumeAllSounds();
        Mireo_Timers::SetTimeScale( 1.0f );
    }
    else if ( Tovak_Game_Server::IsInitialised() ) // the host may have changed them
    {
        Tovak_Game_Server::SendServerMessage( MIREO_DEST_ALL_CLIENTS, TOVAK_MSG_SERVER_SETTINGS, true );
    }

    s_xPause.m_bPaused = false;
    s_xPause.m_bChangedThisFrame = true;
    s_xPause.m_bResumeRequested = false;
    s_xPause.m_eScreen = TOVAK_PAUSE_SCREEN_NONE;
    // In a local game nothing uses up this request during the pause; left set, it would open the
    // menu again at the next UpdatePause.
    s_xPause.m_xRequests.reset( TOVAK_PAUSE_IN_GAME_MENU );
}

// A game may end while it is paused, and the menus after it need a clock that runs.
void Tovak_Game_Core::ResetPause()
{
    if ( IsMapScreenOpen() )
        Tovak_Briefing_Screen::Close();
    Mireo_Timers::SetTimeScale( 1.0f );
    // Drops pending requests and the intermap's progress too, so that nothing carries over to the
    // next game.
    s_xPause = {};
}

// Needed before another mission can have its intermap: if left at done, IsIntermapOutstanding
// would answer false while the new one is still due.
void Tovak_Game_Core::ForgetIntermap()
{
    s_xPause.m_eIntermap = PAUSE_INTERMAP_NOT_YET;
    s_xPause.m_xRequests.reset( TOVAK_PAUSE_MODE_MENU );
}

// ---- Frame

void Tovak_Game_Core::BeginPauseFrame()
{
    // Has to run before the frame's keys are handled, or RequestInGameMenu would still ignore
    // them.
    s_xPause.m_bChangedThisFrame = false;
}

void Tovak_Game_Core::UpdatePause()
{
    if ( IsPaused() )
    {
        const bool bMenuKey = s_xPause.m_xRequests[TOVAK_PAUSE_IN_GAME_MENU] && Tovak_Game_Mode::IsGameNetworked();
        if ( bMenuKey || s_xPause.m_bResumeRequested || Pause_IsScreenFinished() )
            ClosePauseScreen();
    }
    else if ( !Tovak_BulletCamera::IsRunning() )
    {
        // During the bullet camera the requests are kept, not dropped, and are honoured once it
        // has ended.
        Pause_HonourRequests();
    }

    // Tested after the closing above, so an interrupt can pause the game again within the same
    // call.
    if ( !IsPaused() && Tovak_Menu_System::IsInterruptPending() )
        PauseByType( TOVAK_PAUSE_INTERRUPT );
}

void Tovak_Game_Core::UpdatePauseScreen()
{
    if ( IsPaused() && Tovak_Menu_System::AreMenusActive() )
        Tovak_Menu_System::Update();
    else if ( IsMapScreenOpen() )
        Tovak_Briefing_Screen::Update();
}

void Tovak_Game_Core::RenderPauseScreen()
{
    if ( !IsPaused() )
        return;

    Mireo_PlatformRender::FlushScreenQuads();
    if ( Tovak_Menu_System::AreMenusActive() )
    {
        Tovak_Menu_System::Render();
        // Asked again after drawing, so a menu that has been left closes now and not at the next
        // UpdatePause.
        if ( Tovak_Menu_System::IsQuitRequested() )
            ClosePauseScreen();
    }
    else if ( IsMapScreenOpen() )
    {
        Tovak_Briefing_Screen::Render();
    }
}

// ---- Questions

bool Tovak_Game_Core::IsPaused()
{
    return s_xPause.m_bPaused;
}

Tovak_Pause_Screen Tovak_Game_Core::GetPauseScreen()
{
    return s_xPause.m_eScreen;
}

bool Tovak_Game_Core::IsMissionEndedAwaitingIntermap()
{
    return Tovak_Mission_State::HasMissionEnded() && !Tovak_Mission_State::IsQuitRequested() &&
           !Tovak_Mission_State::IsIntermapShown() && !Tovak_Mission_State::IsLoadRequested();
}

// True from the end of the mission until the intermap is closed, which covers the gap before
// UpdatePause opens it.
bool Tovak_Game_Core::IsIntermapOutstanding()
{
    return s_xPause.m_eIntermap == PAUSE_INTERMAP_OPEN ||
           ( s_xPause.m_eIntermap == PAUSE_INTERMAP_NOT_YET && IsMissionEndedAwaitingIntermap() );
}
