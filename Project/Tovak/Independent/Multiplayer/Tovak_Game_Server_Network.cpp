// The life of the game server in a network game.

#include "Multiplayer/Tovak_Game_Server_Network.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Mission_System.h"
#include "Multiplayer/Mireo_GameSpy_Peer.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Multiplayer/Tovak_Game_Server_State.h"
#include "Multiplayer/Tovak_Multiplayer_Voting_System.h"
#include "Network/Mireo_Network.h"
#include "Scoring/Tovak_Score_System.h"

namespace
{
// Takes the server of a network game through its stages: initialise, connect, then load, join,
// play and stop for each map, and at the end disconnect and shut down. Flags in the shared
// g_xServerState record how far it has come. Connect, LoadLevel, JoinGame and StartPlaying each
// check the flag of the stage before and return without effect when it isn't set. Closing nests
// the other way: Shutdown calls Disconnect, which calls StopPlaying. Update runs once a frame and
// hands the match itself to the table of states.
constexpr int TEXT_NOT_POSSIBLE = 455, TEXT_NOT_ANNOUNCED = 1285;
}

// ---- Life

void Tovak_Game_Server_Network::Initialise( const Tovak_Game_Mode_Data& xOptions, float fClientTimeOut )
{
    if ( !MIREO_VERIFY( !Tovak_Game_Server::IsInitialised(), "Tried to initialise game server twice" ) )
        return;

    // Blanked before anything is set, so no client, vote or count of an earlier server lives on.
    g_xServerState = {};
    g_xServerState.m_bInitialised = g_xServerState.m_bNetwork = true;
    g_xServerState.m_fClientTimeOut = fClientTimeOut;
    Tovak_Game_Info::Log( "GAME SERVER: client Histories RESET" );

    Tovak_Game_Mode::Reset();
    Tovak_Game_Info::Log( "GAME SERVER: Game mode RESET" );
    Tovak_Game_Mode::SetGameModeData( xOptions );
    Tovak_Game_Info::Log( "GAME SERVER: Game mode options COPIED" );
    Tovak_Mission_System::SetCurrentMissionId( xOptions.m_iMission );
    Tovak_Game_Info::Log( "GAME SERVER: Mission set to [%d]", xOptions.m_iMission );

    // Needs the mode data set above: it reads the respawn time from it, and the leaders' mark for
    // "nobody" differs between team and single modes.
    ResetGameValues( true );
    Tovak_Game_Server::SelectStrategy();
    Tovak_Game_Info::Log( "GAME SERVER: game server is INITIALISED" );
}

void Tovak_Game_Server_Network::Connect()
{
    if ( !MIREO_VERIFY( IsInitialised(), "not initialised!" ) ||
         !MIREO_VERIFY( !g_xServerState.m_bConnected, "Already connected!" ) )
        return;

    Tovak_Game_Server::StartNetwork();
    g_xServerState.m_bConnected = true;
    if ( Mireo_GameSpy_Peer::IsActive() )
    {
        // A failure here only queues a notice. The game goes on, and the peer is shut down in both
        // cases.
        if ( !Mireo_GameSpy_Peer::StartGame() ) // he plays, but those who wait don't know
            Tovak_Menu_System::QueueNotice( TEXT_NOT_POSSIBLE, TEXT_NOT_ANNOUNCED );
        Mireo_GameSpy_Peer::Shutdown();
    }
    Tovak_Game_Info::Log( "GAME SERVER : Connection Initialised" );
}

bool Tovak_Game_Server_Network::LoadLevel()
{
    if ( !MIREO_VERIFY( g_xServerState.m_bConnected, "not connected!" ) ||
         !MIREO_VERIFY( !g_xServerState.m_bLevelLoaded, "level already loaded!" ) )
        return false;

    const char* const szLevel = Tovak_Mission_System::GetLevelFileName( Tovak_Mission_System::GetCurrentMission() );
    Tovak_Game_Info::Log( "GAME SERVER : Loading Level \"%s\"...", szLevel && *szLevel ? szLevel : "UNKNOWN MISSION" );
    // On failure the flag stays false, so JoinGame refuses and LoadLevel may be called again.
    g_xServerState.m_bLevelLoaded = Tovak_Game_Core::LoadLevel();
    if ( g_xServerState.m_bLevelLoaded )
        Tovak_Game_Info::Log( "GAME SERVER : level LOADED" );
    return g_xServerState.m_bLevelLoaded;
}

void Tovak_Game_Server_Network::JoinGame()
{
    if ( !MIREO_VERIFY( g_xServerState.m_bLevelLoaded, "level not loaded!" ) )
        return;

    g_xServerState.m_bGameRunning = true;
    // Cleared for the new map; a request left standing would make the core load yet another one.
    g_xServerState.m_bLevelChangeRequested = g_xServerState.m_bNextMissionSent = false;
    Tovak_Score_System::InitialiseServer();
    Tovak_Game_Info::Log( "GAME SERVER: Score system INITIALISED" );
    ResetGameValues( true );
    Tovak_Game_Info::Log( "GAME SERVER: playing game JOINED" );
}

void Tovak_Game_Server_Network::StartPlaying()
{
    if ( !MIREO_VERIFY( g_xServerState.m_bGameRunning, "level not loaded!" ) )
        return;

    ChangeServerSettings( Tovak_Game_Mode::GetPreviousSettings() ); // the host may have accepted others since the last map's end
    SetGameState( TOVAK_MATCH_WAITING_FOR_PLAYERS );
    Tovak_Game_Info::Log( "GAME SERVER: playing game is STARTED" );
    Tovak_Game_Info::Log( "GAME SERVER : Game Running" );
}

void Tovak_Game_Server_Network::StopPlaying()
{
    // First, while scores and client records still exist: the leave step of the current state runs
    // inside this call.
    SetGameState( TOVAK_MATCH_NONE );
    if ( Tovak_Score_System::IsServerRunning() )
        Tovak_Score_System::ShutdownServer();
    g_xServerState.m_xClients.ResetAll();
    Tovak_Game_Info::Log( "GAME SERVER : Histories CLEARED" );
    // m_bConnected stays set, so LoadLevel can follow for the next map on the same connection.
    g_xServerState.m_bGameRunning = g_xServerState.m_bLevelLoaded = false;
    g_xServerState.m_bLevelChangeRequested = false;
    Tovak_Game_Info::Log( "GAME SERVER: Stopped playing the game." );
    Tovak_Game_Info::Log( "GAME SERVER : Game Stopped" );
}

void Tovak_Game_Server_Network::Disconnect()
{
    // Before the network goes down, because the change to TOVAK_MATCH_NONE is sent to the clients.
    StopPlaying();
    if ( Mireo_Network::IsInitialised() )
        Mireo_Network::Shutdown();
    g_xServerState.m_bConnected = false;
    Tovak_Game_Info::Log( "GAME SERVER : Connection terminated" );
}

void Tovak_Game_Server_Network::Shutdown()
{
    if ( !MIREO_VERIFY( IsInitialised(), "already shutdown!" ) )
        return;

    // Not connected means no level and no match either, so there is nothing to stop.
    if ( g_xServerState.m_bConnected )
        Disconnect();
    Tovak_Game_Mode::Shutdown();
    Tovak_Game_Info::Log( "GAME SERVER: Game Mode SHUTDOWN" );
    g_xServerState = {};
    Tovak_Game_Info::Log( "GAME SERVER: Game server is SHUTDOWN" );
}

bool Tovak_Game_Server_Network::IsInitialised()
{
    return g_xServerState.m_bNetwork;
}

// ---- Frame

void Tovak_Game_Server_Network::Update()
{
    Tovak_Score_System::UpdateServer();
    Tovak_Game_Server::SendRegularMessages();
    Tovak_Game_Server::UpdateLeavers( Mireo_Timers::GetFrameTime() );
    Tovak_Game_Server::UpdateOutsiders( Mireo_Timers::GetFrameTime() );
    UpdateBriefings( Mireo_Timers::GetFrameTime() );
    Tovak_Multiplayer_Voting_System::Update();
    // A state change made by an earlier step takes effect at once, so this already runs the update
    // of the new state.
    UpdateGameState();
}

bool Tovak_Game_Server_Network::IsLevelChangeRequested()
{
    return g_xServerState.m_bLevelChangeRequested;
}
