// The states that lead into a game and out of it.

#include "Core/Tovak_Core.h"

#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Core/Tovak_Interrupt.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Splash_Screen_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"
#include "Game/Tovak_Briefing_Screen.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Game/Tovak_LoadEnvironment.h"
#include "Game/Tovak_Mission_System.h"
#include "Interface/Mireo_Cursor.h"
#include "LoadAndSave/Tovak_Core_Save_Data.h"
#include "Multiplayer/Mireo_GameSpy_QR2.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Multiplayer/Tovak_Game_Client_Network.h"
#include "Multiplayer/Tovak_Game_Info.h"
#include "Multiplayer/Tovak_Game_Server_Network.h"
#include "Multiplayer/Tovak_Multiplayer_Voting_System.h"
#include "Network/Mireo_Network.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "Sound/Mireo_Sound_System.h"
#include "VehicleTracks/Tovak_Vehicle_Tracks.h"

namespace
{
// Seconds without word from the other side.
constexpr float LOCAL_TIME_OUT = 90.0f;
constexpr float NETWORK_TIME_OUT = 30.0f;
constexpr float PROBLEM_THRESHOLD = 1.5f;

// What the menus' last operation carries when the player chooses to try again;
// UpdateStateNetworkPostGame compares it.
constexpr int MENU_DATA_JOIN_AGAIN = 1;

// These are the choices made in the menus. The options of the game itself are those of
// GetGameModeOptions, and SetGameModeOptions carries the choices over. It is a reference, so what
// the states write here is what the menus hold.
Tovak_Game_Options& GetMenuOptions()
{
    return Tovak_Menu_Text_System::GetGameOptions();
}

// Worked out from the menus' options at each call, not remembered. The enter, update and exit
// functions of the start state each branch on it, so the mode must not change between them, or a
// game would be set up one way and left the other.
bool IsNetworkGameChosen()
{
    return GetMenuOptions().m_xServerOptions.GetGameModeType() > 0 &&
           Tovak_Game_Options::IsGameModeNetworked( GetMenuOptions().m_xServerOptions );
}

void ResetSaveCountersOfChosenProfile()
{
    // Without a profile in the first slot there is nothing to reset.
    if ( Tovak_ProfileData* const pxProfile = Tovak_Game_Profile_Manager::GetProfile( GetMenuOptions().m_aiProfileIndex[0] ) )
        pxProfile->ResetSaveCounters();
}

// Menus that could not be opened count as left: there would be no way out of them.
bool HaveMenusQuit()
{
    return Tovak_Menu_System::IsQuitRequested() || !Tovak_Menu_System::AreMenusActive();
}

// The menus over a game and after it show the pointer too, so its pictures must outlast every level.
void InitialisePointer()
{
    // The group is put back afterwards, or whatever is loaded next would become permanent too.
    const int iGroup = Mireo_TextureManagement::GetLoadGroup();
    Mireo_TextureManagement::SetLoadGroup( MIREO_TEXTURE_GROUP_PERMANENT );
    Mireo_Cursor::Initialise();
    Mireo_TextureManagement::SetLoadGroup( iGroup );
}

void ConnectNetworkGame()
{
    // Whoever doesn't ask to join is the host, and the host runs a client of its own beside the
    // server. The order matters: the server is initialised before the client and connected before
    // it, so that the host's client finds a server to connect to.
    const bool bHost = !GetMenuOptions().m_bJoinRequested;
    Tovak_Multiplayer_Voting_System::Reset();
    if ( bHost )
        Tovak_Game_Server_Network::Initialise( Tovak_Core::GetGameModeOptions(), NETWORK_TIME_OUT );
    Tovak_Game_Client_Network::Initialise( GetMenuOptions(), NETWORK_TIME_OUT, PROBLEM_THRESHOLD );
    if ( bHost )
        Tovak_Game_Server_Network::Connect();
    Tovak_Game_Client_Network::Connect();
    Tovak_Game_Info::Log( "CORE: Game Client INITIALISED" );
}
}

// ---- Start-up

void Tovak_Core::UpdateStateStartUp()
{
    if ( Tovak_LoadEnvironment::s_szLevelFileName.empty() )
    {
        SetState( TOVAK_CORE_STATE_FRONT_END );
        return;
    }
    // The level comes from its file name here, so no mission is chosen. UpdateLocalStart later
    // passes this null mission on as the current one.
    GetGameModeOptions().m_iMission = TOVAK_MISSION_NULL;
    SetState( TOVAK_CORE_STATE_START_GAME );
    StartLocalServer();
}

// ---- Front end

void Tovak_Core::EnterStateFrontEnd()
{
    // Before the menus open: they may leave at once, for a game that the command line names.
    ShutDownLocalGame();
    Tovak_Menu_Splash_Screen_System::ReleaseLoadingScreen();
    InitialisePointer();
    // The start menu holds for one visit: the exchange sets it back to the main menu for the next.
    Tovak_Menu_System::EnterFrontEnd( std::exchange( s_iFrontEndStartMenu, TOVAK_MENU_MAIN ) );
}

void Tovak_Core::UpdateStateFrontEnd()
{
    Mireo_Timers::Update();
    // The request goes through the menus' own operation, so that leaving for an update takes the
    // same checks below as the player's choice.
    if ( s_bQuitForUpdate )
        Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_LEAVE_ALL );

    // Quitting is tested first and wins if a game start has been requested too.
    if ( Tovak_Menu_System::IsQuitRequested() )
    {
        Tovak_Menu_System::Exit();
        SetState( TOVAK_CORE_STATE_QUIT );
    }
    else if ( Tovak_Menu_System::IsGameStartRequested() )
    {
        StartGameFromFrontEnd();
    }
    else
    {
        Tovak_Menu_System::Update();
        Tovak_Menu_System::Render();
    }
}

void Tovak_Core::StartGameFromFrontEnd()
{
    Tovak_Menu_System::Exit();
    ResetLevelState();
    // A quick save goes on with a game already begun, so the profile keeps its counters; every
    // other start sets them back.
    if ( Tovak_Core_Save_Data::s_eLoadState != TOVAK_LOAD_IN_GAME_FROM_FRONT_END )
        ResetSaveCountersOfChosenProfile();

    // A request to join is enough by itself, whatever mode the options hold. Otherwise
    // StartLocalGame decides: it runs inside MIREO_VERIFY, whose result picks the branch, so a
    // mode that it refuses is reported and leads back to the front end.
    if ( GetMenuOptions().m_bJoinRequested || IsNetworkGameChosen() )
        SetState( TOVAK_CORE_STATE_START_GAME );
    else if ( !MIREO_VERIFY( StartLocalGame(), "unhandled case in GameModeType switch statement" ) )
        SetState( TOVAK_CORE_STATE_FRONT_END );
}

// That of the menus' options. False, and nothing is done, when their mode is no local one.
bool Tovak_Core::StartLocalGame()
{
    const Tovak_Game_Mode_Type eMode = GetMenuOptions().m_xServerOptions.GetGameModeType();
    if ( eMode != TOVAK_GAME_MODE_SINGLE_PLAYER && eMode != TOVAK_GAME_MODE_COOP_LOCAL )
        return false;

    SetState( TOVAK_CORE_STATE_START_GAME );
    // The server is started after this, so that it finds the chosen options and not those of the
    // last game.
    GetMenuOptions().SetGameModeOptions( GetGameModeOptions() );
    StartLocalServer();
    return true;
}

void Tovak_Core::ExitStateFrontEnd( Tovak_Core_State eNext )
{
    // StartGameFromFrontEnd and the quit branch have already exited the menus; this call also
    // covers a state change that comes from elsewhere, such as a closed window.
    Tovak_Menu_System::Exit();
    if ( !IsNetworkGameChosen() )
        return;

    // Done here for network games only. For a local game StartLocalGame copies the options and
    // EnterStateStartGame removes the textures. Before quitting no game follows, so nothing needs
    // preparing.
    if ( eNext != TOVAK_CORE_STATE_QUIT )
    {
        Mireo_TextureManagement::RemoveTextureGroup( TOVAK_TEXTURE_GROUP_FRONT_END );
        Tovak_Vehicle_Tracks::FreeTrackData();
        ResetLevelState();
        GetMenuOptions().SetGameModeOptions( GetGameModeOptions() );
    }
    Tovak_Game_Info::Log( "CORE: Menu System SHUTDOWN" );
}

// ---- Start game

void Tovak_Core::EnterStateStartGame()
{
    Mireo_Sound_System::PlayOneShotSound( TOVAK_MENU_SOUND_ACCEPT, 1.0f ); // not earlier: leaving the menus ends all sounds
    if ( IsNetworkGameChosen() )
    {
        // Whatever is left of an earlier connection goes first, for this state is also entered
        // from the post-game one to join again.
        ShutDownNetworkGame();
        ConnectNetworkGame();
        return;
    }
    Tovak_Game_Client::Start( LOCAL_TIME_OUT, PROBLEM_THRESHOLD );
    Tovak_Game_Client::s_aiProfileSlots = GetMenuOptions().m_aiProfileIndex;
    Mireo_TextureManagement::RemoveTextureGroup( TOVAK_TEXTURE_GROUP_FRONT_END );
}

void Tovak_Core::UpdateStateStartGame()
{
    // When UpdateNetworkMenus returns true, the connection isn't updated in that frame.
    if ( !IsNetworkGameChosen() )
        UpdateLocalStart();
    else if ( !UpdateNetworkMenus() )
        UpdateNetworkConnection();
}

void Tovak_Core::UpdateLocalStart()
{
    Mireo_Timers::Update();
    if ( Tovak_Game_Client::IsTerminated() )
    {
        LeaveLevel( TOVAK_CORE_STATE_FRONT_END );
        return;
    }
    // Until the connection is valid, each frame only updates the client and returns. What follows
    // runs once, since every path through it leaves this state.
    if ( Tovak_Game_Client::GetConnectionStatus() != TOVAK_CONNECTION_VALID )
    {
        Tovak_Game_Client::Update();
        return;
    }

    Tovak_Mission_System::SetCurrentMission( GetGameModeOptions().m_iMission );
    // Stays false for a load state that the switch doesn't know, which then ends in the front end
    // like a failed load.
    bool bLoaded = false;
    switch ( Tovak_Core_Save_Data::s_eLoadState )
    {
    // A new mission carries nothing over. The continuity is cleared before it is stored, so that a
    // later restart begins from the same clean state. This path goes through the briefing and
    // returns before the code shared by the loads.
    case TOVAK_LOAD_NONE:
        Tovak_Core_Save_Data::s_bLevelHasChanged = false; // that was of a load that has failed
        Tovak_Core_Save_Data::ClearContinuity();
        Tovak_Core_Save_Data::StoreContinuityInRestartBlock();
        SetState( TOVAK_CORE_STATE_BRIEFING );
        return;
    case TOVAK_LOAD_RESTART_FROM_FRONT_END:
        Tovak_Core_Save_Data::ResetContinuityBlock();
        Tovak_Core_Save_Data::ResetRestartBlock();
        Tovak_Core_Save_Data::ResetQuickSaveBlock();
        bLoaded = Tovak_Core_Save_Data::StoreRestartData();
        // A restart skips the briefing, whose exit would otherwise start the clocks.
        StartMissionClocks();
        Tovak_Game_Core::AnnounceChangedLevel();
        break;
    case TOVAK_LOAD_IN_GAME_FROM_FRONT_END:
        Tovak_Core_Save_Data::ResetContinuityBlock();
        Tovak_Core_Save_Data::ClearContinuity();
        bLoaded = Tovak_Core_Save_Data::LoadQuickSave();
        break;
    default: // those of a running game
        MIREO_FAIL( "Error: Unrecognised load state" );
    }

    // Cleared whether or not the load has worked, or the next start would be taken for the same
    // load again.
    Tovak_Core_Save_Data::ClearLoadRequest();
    if ( bLoaded )
        SetState( TOVAK_CORE_STATE_MISSION );
    else
        LeaveLevel( TOVAK_CORE_STATE_FRONT_END );
}

void Tovak_Core::UpdateNetworkConnection()
{
    Tovak_Game_Client_Network::UpdateConnecting();
    if ( Tovak_Game_Client::HasConnectionEnded() ) // a full game or a wrong password, which the player is told
    {
        Mireo_DebugPrintf( "Connection attempt terminated\n" );
        // No game has been played, but the post-game state is the one whose menus show why the
        // connection ended and may offer another try.
        SetState( TOVAK_CORE_STATE_NETWORK_POST_GAME );
    }
    else if ( Tovak_Game_Client::GetConnectionStatus() == TOVAK_CONNECTION_VALID )
        SetState( TOVAK_CORE_STATE_NETWORK_START );
}

void Tovak_Core::ExitStateStartGame( Tovak_Core_State eNext )
{
    // A network start keeps menus open while it connects. A local one has none, but its server
    // uses the network layer, which is shut down when the start fails; on the way to a mission it
    // must stay up.
    if ( IsNetworkGameChosen() )
        Tovak_Menu_System::Exit();
    else if ( eNext == TOVAK_CORE_STATE_FRONT_END && Mireo_Network::IsInitialised() )
        Mireo_Network::Shutdown();
}

// ---- Network start

void Tovak_Core::ExitStateNetworkStart( Tovak_Core_State )
{
    Tovak_Menu_System::Exit();
    Tovak_Menu_Splash_Screen_System::ReleaseLoadingScreen();
    Mireo_Chunk_Loaders::ClearLoadingBar();
    // Other clients have nothing to announce; the server reports its new state once the start is
    // over.
    if ( Mireo_Network::IsServer() )
        Mireo_GameSpy_QR2::SendStateChanged();
}

// ---- Briefing

void Tovak_Core::UpdateStateBriefing()
{
    // A local game has a connection too, so its messages are handled and the network is updated in
    // each frame that the player spends reading.
    Mireo_Network::DispatchReceivedMessages();
    Mireo_Timers::Update();
    Tovak_Briefing_Screen::Update();
    Tovak_Interrupt::Update();
    if ( Tovak_Briefing_Screen::IsFinished() )
        SetState( TOVAK_CORE_STATE_MISSION );
    Mireo_Network::Update();
}

void Tovak_Core::ExitStateBriefing( Tovak_Core_State )
{
    Tovak_Briefing_Screen::Close();
    // Started on the way out, so that the time spent on the briefing isn't counted.
    StartMissionClocks();
}

// ---- Post-mission

void Tovak_Core::EnterStatePostMission()
{
    Tovak_Menu_Splash_Screen_System::ReleaseLoadingScreen();
    Tovak_Menu_System::EnterPostMission();
}

void Tovak_Core::UpdateStatePostMission()
{
    Mireo_Timers::Update();
    Tovak_Menu_System::Update();
    Tovak_Menu_System::Render();
    // The menus stay until they are quit, can't be shown, or ask for the next mission.
    if ( !HaveMenusQuit() && !Tovak_Menu_System::IsGameStartRequested() )
        return;

    ShutDownLocalGame();
    // The front end is the fallback. If a start was requested and there is a next mission,
    // StartLocalGame sets the start state after this; if there is none, this state stands.
    SetState( TOVAK_CORE_STATE_FRONT_END );
    if ( Tovak_Menu_System::IsGameStartRequested() )
        StartNextMission();
}

// If there is one.
void Tovak_Core::StartNextMission()
{
    // Worked out from the mission and mode kept from the game that has just ended, not from what
    // the menus hold.
    const int eMission = Tovak_Mission_System::GetNextSelectableMission( s_eLastMission, s_xLastGameModeData.GetGameModeType() );
    if ( eMission == TOVAK_MISSION_NULL )
        return;

    // StartLocalGame reads the menus' options, so the last game's settings are put back into them.
    // The mission is set after the copy, which could otherwise bring the old one back.
    GetMenuOptions().CopyFromGameModeData( s_xLastGameModeData );
    GetMenuOptions().m_xServerOptions.m_iMission = eMission;
    ResetSaveCountersOfChosenProfile();
    MIREO_VERIFY( StartLocalGame(), "Invalid game mode type for this code path" );
}

// ---- Network post-game

void Tovak_Core::EnterStateNetworkPostGame()
{
    // The game is taken down before the menus open over it. ExitStateNetworkPostGame repeats these
    // three calls, so they must bear being made twice.
    ShutDownNetworkGame();
    Tovak_Vehicle_Tracks::FreeTrackData();
    ResetLevelState();
    Tovak_Menu_System::ReenterFrontEnd( TOVAK_MENU_REENTRY_TERMINATED );
}

void Tovak_Core::UpdateStateNetworkPostGame()
{
    Tovak_Menu_System::Update();
    Tovak_Menu_System::Render();
    Mireo_Timers::Update();
    if ( !HaveMenusQuit() )
        return;

    // With the server's mission, or with a password, another try may work.
    const uint32_t uReason = Tovak_Game_Client::GetTerminationReason();
    const bool bJoinAgain = ( uReason == TOVAK_TERMINATED_WRONG_MISSION || uReason == MIREO_TERMINATION_WRONG_PASSWORD ) &&
                            Tovak_Menu_System::GetLastOperationData() == MENU_DATA_JOIN_AGAIN;
    Tovak_Menu_System::Exit();
    Tovak_Menu_Splash_Screen_System::RenderLoadingScreen();
    if ( bJoinAgain )
    {
        // Puts a network mode into the options, so that IsNetworkGameChosen holds and the start
        // state takes the network path.
        GetMenuOptions().m_xServerOptions.m_eGameModeType = TOVAK_GAME_MODE_DEATHMATCH;
        GetMenuOptions().m_bJoinRequested = true;
        // After a wrong password the mission in the options is kept; only a wrong one is replaced
        // by the server's.
        if ( uReason == TOVAK_TERMINATED_WRONG_MISSION )
            GetMenuOptions().m_xServerOptions.m_iMission = Tovak_Game_Client::GetNextMission();
        SetState( TOVAK_CORE_STATE_START_GAME );
    }
    else
    {
        // Only needed when the player gives up: joining again resets the voting in
        // ConnectNetworkGame.
        Tovak_Multiplayer_Voting_System::ClearVoters();
        SetState( TOVAK_CORE_STATE_FRONT_END );
    }
}

void Tovak_Core::ExitStateNetworkPostGame( Tovak_Core_State )
{
    Tovak_Menu_System::Exit();
    ShutDownNetworkGame();
    Tovak_Vehicle_Tracks::FreeTrackData();
    ResetLevelState();
    Tovak_Game_Info::Log( "CORE: Game Client SHUTDOWN" );
}

// ---- Quit

void Tovak_Core::EnterStateQuit()
{
    // A closed window leads here from any state.
    ShutDownNetworkGame();
    // The game core may never have been started. When it has, it is shut down before the mission
    // data are freed, and the local game goes last.
    if ( Tovak_Game_Core::IsInitialised() )
        Tovak_Game_Core::Shutdown();
    Tovak_Mission_System::FreeMissionData();
    ShutDownLocalGame();
}
