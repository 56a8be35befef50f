// A running mission, and what follows its end: menus, a restart, a saved game or the next mission.

#include "Core/Tovak_Core.h"

#include "Core/Mireo_Assert.h"
#include "Core/Tovak_Interrupt.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Splash_Screen_System.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Game/Tovak_Mission_State.h"
#include "Game/Tovak_Mission_System.h"
#include "Game/Tovak_ProfileData.h"
#include "LoadAndSave/Tovak_Core_Save_Data.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Network/Mireo_Network.h"
#include "Scoring/Tovak_PointsOfFame.h"
#include "Scoring/Tovak_Score_System.h"
#include "Sound/Mireo_Music.h"
#include "VehicleTracks/Tovak_Vehicle_Tracks.h"

namespace
{
// FreeMissionData must leave the current mission's number and title available, because
// RememberLastMission asks for both right after this.
void StopMissionSystems()
{
    Tovak_Interrupt::Enable( TOVAK_INTERRUPT_FIRST_CONTROLLER, false );
    if ( Tovak_Game_Mode::IsGameCoop() )
        Tovak_Interrupt::Enable( TOVAK_INTERRUPT_SECOND_CONTROLLER, false );
    Mireo_Music::Stop( 0.0f );
    if ( Tovak_Score_System::IsClientRunning() )
        Tovak_Score_System::ShowResults();
    Tovak_Mission_System::FreeMissionData();
}

// Such a mission is a stage of a longer operation: its end leads straight into the next stage
// without menus, and it isn't booked by itself.
bool HasFollowOn( int eMission )
{
    return Tovak_Mission_System::GetMissionFlags( eMission ) & TOVAK_MISSION_FOLLOW_ON;
}

void ResetSaveCountersOfFirstPlayer()
{
    if ( Tovak_ProfileData* const pxProfile = Tovak_Game_Mode::GetPlayerProfile( 0 ) )
        pxProfile->ResetSaveCounters();
}

void ResetScores()
{
    Tovak_Score_System::ResetServer();
    if ( Tovak_Game_Client::IsInitialised() )
        Tovak_Score_System::ResetClient();
}

// Into a world that has just been started.
bool LoadInGameState()
{
    // These are cleared before the load, since clearing them afterwards could wipe what the quick
    // save has just brought back.
    Tovak_Core_Save_Data::ResetContinuityBlock();
    ResetScores();
    return Tovak_Core_Save_Data::LoadQuickSave();
}

bool RestartWorld()
{
    Tovak_Game_Core::Restart();
    return Tovak_Core_Save_Data::ReloadWorld();
}

// Each step runs only if the one before has succeeded, and StartLevel only after all of them. On
// false the world may already have been restarted, so the caller can't simply play on: it has to
// leave the mission.
bool RestoreRestartData()
{
    if ( !RestartWorld() || !Tovak_Core_Save_Data::LoadRestartBlock() || !Tovak_Core_Save_Data::StoreRestartData() )
        return false;

    Tovak_Game_Core::StartLevel();
    return true;
}
}

void Tovak_Core::UpdateStateMissionRunning()
{
    // As long as the mission runs, this is all that happens in a frame. Everything below is done
    // once, in the frame in which it ends, and the order of the branches decides when several
    // reasons hold: a load request, for example, wins over a failed mission.
    if ( Tovak_Game_Core::Update() && !s_bQuitForUpdate )
        return;

    StopMissionSystems();
    // Has to come before the branches: they use what it stores, and LeaveLevel resets the mission
    // state it reads.
    RememberLastMission();

    if ( s_bQuitForUpdate )
    {
        // No menus or level follow, so the level state isn't reset here as LeaveLevel would do.
        EndMissionCommon();
        SetState( TOVAK_CORE_STATE_QUIT );
    }
    else if ( Tovak_Mission_State::IsLoadRequested() )
    {
        LoadRequestedGame();
    }
    else if ( Tovak_Mission_State::IsMissionFailed() || Tovak_Mission_State::IsQuitRequested() )
    {
        // A failed mission passes true and one that was only quit passes false; the argument is
        // worked out before LeaveLevel resets the mission state.
        GoToPostMission( Tovak_Mission_State::IsMissionFailed() );
    }
    else if ( s_bLastMissionCompleted && HasFollowOn( s_eLastMission ) )
    {
        // The next stage is named as the mission to load, then started like a chosen one. On
        // success no state is requested: the game stays in this state, and the next frame updates
        // the new stage.
        Tovak_Core_Save_Data::s_eLoadMission = Tovak_Mission_System::GetDirectNextMission();
        if ( !StartFromRestartData( false ) )
            LeaveLevel( TOVAK_CORE_STATE_FRONT_END );
    }
    else
    {
        const bool bCompleted = s_bLastMissionCompleted;
        MIREO_ASSERT( bCompleted, "Mission ended for unknown reason" );
        if ( s_eLastMission == Tovak_Mission_System::FindLastMission( TOVAK_MISSION_PLATFORM_PC ) )
            s_iFrontEndStartMenu = TOVAK_MENU_CREDITS;
        GoToPostMission( true );
    }
}

// Reloads and follow-on stages replace the mission without a change of state, so they don't pass
// through here and keep their network anyway.
void Tovak_Core::ExitStateMissionRunning( Tovak_Core_State eNext )
{
    if ( eNext != TOVAK_CORE_STATE_MISSION )
        Mireo_Network::Shutdown();
}

void Tovak_Core::RestartMission()
{
    // Restarts within the running state. If that fails, the quit request lets
    // UpdateStateMissionRunning end the mission in its usual way, without being counted as played
    // out.
    if ( !RestoreRestartData() )
    {
        Tovak_Mission_State::RequestQuitMission();
        return;
    }
    ResetSaveCountersOfFirstPlayer();
    StartMissionClocks();
}

// At once, and again with the points that follow: nothing that happens after the end can take it from the player. The stages of
// an operation are booked with its last one.
void Tovak_Core::BookCompletedMission()
{
    const int eMission = Tovak_Mission_System::GetCurrentMission();
    Tovak_ProfileData* const pxProfile = Tovak_Game_Mode::GetPlayerProfile( 0 );
    // Cooperative and other modes book nothing, nor does a level that is no mission.
    if ( !pxProfile || Tovak_Game_Mode::GetGameModeType() != TOVAK_GAME_MODE_SINGLE_PLAYER ||
         !Tovak_Mission_System::IsMission( eMission ) || HasFollowOn( eMission ) )
        return;

    // Without points of fame the mission is still booked, with 0 points.
    const Tovak_PointsOfFame* const pxFame = Tovak_Score_System::GetPointsOfFame( MIREO_GUID_PLAYER_START );
    pxProfile->BookCompletedMission( eMission, pxFame ? pxFame->GetTotal() : 0 );
    Tovak_Game_Profile_Manager::SaveProfileOrTell( pxProfile->m_iIndex );
}

void Tovak_Core::RememberLastMission()
{
    s_bLastMissionCompleted = Tovak_Mission_State::IsMissionCompleted();
    s_eLastMission = Tovak_Mission_System::GetCurrentMission();
    s_iLastMissionTitleTextId = Tovak_Mission_System::GetMissionTitleTextId( s_eLastMission );
    s_xLastGameModeData = Tovak_Game_Mode::GetGameOptions();
}

void Tovak_Core::EndMissionCommon()
{
    Tovak_Vehicle_Tracks::FreeTrackData();
    // Cleared on this way out whether or not the load worked, so a request that failed isn't found
    // again by a later mission.
    Tovak_Core_Save_Data::ClearLoadRequest();
    Tovak_Core_Save_Data::ResetQuickSaveBlock();
    if ( Tovak_Game_Core::IsInitialised() ) // not when the start has failed early
        Tovak_Game_Core::Shutdown();
    Tovak_Menu_Splash_Screen_System::RenderLoadingScreen();
}

// For a state with menus, which must find neither a running game nor a level.
void Tovak_Core::LeaveLevel( Tovak_Core_State eNext )
{
    EndMissionCommon();
    ResetLevelState();
    SetState( eNext );
}

void Tovak_Core::GoToPostMission( bool bPlayedOut )
{
    // Player 0's profile is fetched while the game still runs, because LeaveLevel shuts it down.
    if ( Tovak_ProfileData* const pxProfile = Tovak_Game_Mode::GetPlayerProfile( 0 ) )
        pxProfile->m_bCheatsInMission = false;
    s_bLastMissionPlayedOut = bPlayedOut;
    LeaveLevel( TOVAK_CORE_STATE_POST_MISSION );
}

void Tovak_Core::LoadRequestedGame()
{
    // Stays false for an unknown load state, which therefore ends in the front end just like a
    // load that failed.
    bool bLoaded = false;
    switch ( Tovak_Core_Save_Data::s_eLoadState )
    {
    case TOVAK_LOAD_RESTART_THIS_MISSION: bLoaded = StartFromRestartData( true ); break;
    case TOVAK_LOAD_RESTART_OTHER_MISSION: bLoaded = StartFromRestartData( false ); break;
    case TOVAK_LOAD_IN_GAME_THIS_MISSION: bLoaded = ReloadInGameState(); break;
    case TOVAK_LOAD_IN_GAME_OTHER_MISSION: bLoaded = LoadInGameStateOfOtherMission(); break;
    default: MIREO_FAIL( "Error: Unrecognised load state" );
    }

    // The mission has ended, and would only end again in every frame.
    if ( !bLoaded )
        LeaveLevel( TOVAK_CORE_STATE_FRONT_END );
}

// The one that the load request names, in place of the running one and with the same players.
bool Tovak_Core::StartChosenMission()
{
    // The load request must still be set here, so both callers clear it only afterwards. The game
    // is reset and not shut down, which is what lets the players carry over.
    Tovak_Vehicle_Tracks::FreeTrackData();
    Tovak_Menu_Splash_Screen_System::RenderLoadingScreen();
    Tovak_Game_Core::Reset();
    ResetLevelState();
    return Tovak_Game_Server::AdvanceMission();
}

bool Tovak_Core::StartFromRestartData( bool bRestartCurrent )
{
    if ( !Tovak_Game_Server::IsInitialised() )
        return false;

    ResetSaveCountersOfFirstPlayer();
    if ( !( bRestartCurrent ? RestartWorld() : StartChosenMission() ) )
        return false;

    // The old blocks are emptied before new restart data is stored from the fresh world. That data
    // is then restored at once, so this start goes through the same steps as a later
    // RestartMission. With bRestartCurrent the world is thus restarted twice: above, and again in
    // RestoreRestartData.
    Tovak_Core_Save_Data::ResetContinuityBlock();
    Tovak_Core_Save_Data::ResetRestartBlock();
    Tovak_Core_Save_Data::ResetQuickSaveBlock();
    ResetScores();
    Tovak_Core_Save_Data::ClearLoadRequest();
    if ( !Tovak_Core_Save_Data::StoreRestartData() || !RestoreRestartData() )
        return false;

    StartMissionClocks(); // last: the clocks that the players have brought along have stopped
    Tovak_Game_Core::AnnounceChangedLevel();
    return true;
}

bool Tovak_Core::ReloadInGameState()
{
    // On failure the request stays set here; LoadRequestedGame then calls LeaveLevel, which clears
    // it.
    if ( !Tovak_Game_Server::IsInitialised() || !RestartWorld() || !LoadInGameState() )
        return false;

    Tovak_Core_Save_Data::ClearLoadRequest();
    Tovak_Game_Core::AnnounceGameLoaded();
    return true;
}

bool Tovak_Core::LoadInGameStateOfOtherMission()
{
    const bool bLoaded = Tovak_Game_Server::IsInitialised() && StartChosenMission() && LoadInGameState();
    Tovak_Core_Save_Data::ClearLoadRequest();
    return bLoaded;
}
