// The way into a network game and out of it.

#include "Multiplayer/Tovak_Game_Client_Network.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Static/Tovak_ClientEntity_AssassinationTarget.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Splash_Screen_System.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Mission_System.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Multiplayer/Tovak_Game_Client_State.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_Client.h"
#include "Scoring/Tovak_Score_System.h"
#include "Sound/Mireo_Music.h"

namespace
{
constexpr float CLIENT_SHORTEST_TIME_OUT = 0.0001f; // seconds; less means none
// About eleven and a half days, which no wait will reach. A large number spares Client_HasTimedOut
// and Client_ShowProgress a special case.
constexpr float CLIENT_NO_TIME_OUT = 1'000'000.0f;
constexpr float CLIENT_RETRY_SECONDS = 2.0f; // between requests to a server that has no place yet, or loads a level
constexpr float CLIENT_MUSIC_FADE_SECONDS = 0.5f;
constexpr int TEXT_CONNECTING = 763;

// The host's own client shares the server's network, mode and level.
bool Client_IsOnHost()
{
    return Tovak_Game_Server::IsInitialised();
}

// Connect and JoinGame both call this, so each of the two waits starts with a fresh screen, whose
// bar Client_ShowProgress then moves.
void Client_ShowConnecting()
{
    Tovak_Menu_Splash_Screen_System::StartLoadingScreen( Mireo_LocalisedText::GetText( TEXT_CONNECTING ) );
    Tovak_Game_Info::Log( "GAME CLIENT: Loading Screen RESET." );
}

// Ends a wait, well or badly. Status and reason are written together, so a success also wipes the
// reason that a full server left behind while the client was put off.
void Client_EndStep( Tovak_Connection_Status eStatus, uint32_t uReason, const char* szTrace )
{
    g_xClientState.SetConnecting( TOVAK_CONNECTING_NONE, szTrace );
    g_xClientState.m_eStatus = eStatus;
    g_xClientState.m_uTerminationReason = uReason;
}

// The timer starts at zero in Initialise and again in JoinGame, so connecting and joining each
// have the whole time-out. Repeated join requests don't extend it.
bool Client_HasTimedOut()
{
    return g_xClientState.m_fConnectTimer >= g_xClientState.m_fTimeOut;
}

// The bar shows how much of the time-out is used up, not real progress: 15 seconds of 60 fill a
// quarter. It jumps to full once the connection is valid. Initialise keeps m_fTimeOut above zero,
// so the division holds.
void Client_ShowProgress()
{
    const float fProgress =
        g_xClientState.m_eStatus == TOVAK_CONNECTION_VALID ? 1.0f : g_xClientState.m_fConnectTimer / g_xClientState.m_fTimeOut;
    Tovak_Menu_Splash_Screen_System::SetLoadBarProgress( std::min( fProgress, 1.0f ) );
}

void Client_ConnectToServer()
{
    // A session that is still open is closed first, since the network is about to be set up anew
    // as a client of another machine.
    if ( Mireo_Network::IsInitialised() )
        Mireo_Network::Shutdown();
    Tovak_Game_Info::Log( "GAME CLIENT: connecting to server [%s]", g_xClientState.m_szServerAddress );
    Mireo_Network::Initialise( { .m_bNetworked = true,
                                 .m_bServer = false,
                                 .m_pfnClientHandler = Tovak_Client::HandleClientMessage,
                                 .m_uMaxPlayers = TOVAK_MAX_CLIENTS,
                                 .m_uMaxMachines = TOVAK_MAX_CLIENTS,
                                 .m_szServerAddress = g_xClientState.m_szServerAddress } );
    Tovak_Game_Info::Log( "GAME CLIENT: Network Initialised" );
}

// A connection counts only with the player's GUID, by which his entity will be known.
void Client_AwaitConnection()
{
    // While connected but still without a GUID, neither this nor the next test applies, and only
    // the time-out can end the wait. A connection that is neither made nor being made fails at
    // once.
    if ( Mireo_Network::IsConnected() && !Mireo_Network::IsWaitingForClientGuid() )
        Client_EndStep( TOVAK_CONNECTION_VALID, TOVAK_TERMINATED_NONE, "GAME CLIENT : Connection successful!" );
    else if ( !Mireo_Network::IsConnected() && !Mireo_Network::IsJoining() )
        Client_EndStep( TOVAK_CONNECTION_TERMINATED, TOVAK_TERMINATED_UNABLE_TO_CONNECT,
                        "GAME CLIENT: Unable to establish a connection" );
    else if ( Client_HasTimedOut() )
        Client_EndStep( TOVAK_CONNECTION_TERMINATED, TOVAK_TERMINATED_JOIN_TIMED_OUT, "GAME CLIENT: Connection Timed Out" );
}

// A server that is full, or still loads its level, is asked again and again; so is one that the request never went to.
void Client_AwaitAdmission()
{
    // Put there by Client_OnError when the server is full or not ready. It is a reason without a
    // termination, and that is how a delay differs from a refusal.
    const uint32_t uPutOff = g_xClientState.m_uTerminationReason;
    const bool bAsksAgain = uPutOff != TOVAK_TERMINATED_NONE || !g_xClientState.m_bJoinRequestSent;
    // Tested first, and without Client_EndStep, which would overwrite the reason that the refusal
    // gave.
    if ( Tovak_Game_Client::IsTerminated() )
    {
        g_xClientState.SetConnecting( TOVAK_CONNECTING_NONE, "GAME CLIENT: Server REFUSED joingame request" );
    }
    else if ( Tovak_Game_Client::IsGameJoined() )
    {
        // Looked at before the time-out, so an answer that arrives in the very last frame still
        // counts.
        Client_EndStep( TOVAK_CONNECTION_VALID, TOVAK_TERMINATED_NONE, "GAME CLIENT : Entering the game!" );
    }
    else if ( Client_HasTimedOut() )
    {
        // A server that was full to the end is reported as such, because that tells the player
        // more. Every other wait that runs out is a plain time-out.
        Client_EndStep( TOVAK_CONNECTION_TERMINATED,
                        uPutOff == TOVAK_TERMINATED_SERVER_FULL ? TOVAK_TERMINATED_SERVER_FULL : TOVAK_TERMINATED_JOIN_TIMED_OUT,
                        "GAME CLIENT: Join Request Timed Out" );
    }
    else if ( bAsksAgain && g_xClientState.m_fRetryTimer > CLIENT_RETRY_SECONDS )
    {
        // The reason isn't cleared here, so a client that is put off keeps asking, each time after
        // more than 2 seconds, until it is admitted, refused or out of time.
        g_xClientState.m_fRetryTimer = 0.0f;
        Tovak_Game_Client::SendJoinRequest();
    }
}

// Called by JoinGame and again by StartGame. Each half runs only if it is still needed: after
// StopGame the core is normally still initialised and just has to be started.
void Client_StartGameCore()
{
    if ( !Tovak_Game_Core::IsInitialised() )
    {
        Tovak_Game_Core::Initialise( Tovak_Game_Mode::GetNumberOfLocalPlayers() );
        Tovak_Game_Info::Log( "GAME CLIENT: Game Core INITIALISED" );
    }
    if ( !Tovak_Game_Core::IsStarted() )
    {
        // Emptied only when the core is really started. The later call from StartGame then leaves
        // alone the players whose records came in while joining.
        g_xClientState.m_xClients.ResetAll();
        Tovak_Game_Info::Log( "GAME CLIENT : Histories CLEARED" );
        Tovak_Game_Core::Start();
        Tovak_Game_Info::Log( "GAME CLIENT: Game Core STARTED" );
    }
}
}

// ---- To the server

void Tovak_Game_Client_Network::Initialise( const Tovak_Game_Options& xOptions, float fTimeOut, float fProblemThreshold )
{
    if ( !MIREO_VERIFY( !Tovak_Game_Client::IsInitialised(), "already initialised!" ) )
        return;

    // Also clears the reason and the next mission that the last Shutdown kept, so whoever needs
    // them has to read them before this.
    g_xClientState = {};
    g_xClientState.m_bInitialised = g_xClientState.m_bNetwork = true;
    // A time-out of 0 or less turns into 1,000,000 seconds, while 30 stays 30.
    g_xClientState.m_fTimeOut = fTimeOut > CLIENT_SHORTEST_TIME_OUT ? fTimeOut : CLIENT_NO_TIME_OUT;
    g_xClientState.m_fProblemThreshold = fProblemThreshold;
    Mireo_String::Copy( g_xClientState.m_szServerAddress, xOptions.m_szServerAddress );
    Tovak_Game_Client::s_aiProfileSlots = xOptions.m_aiProfileIndex;
    Tovak_Game_Info::Log( "GAME CLIENT: Options COPIED" );

    // On the host the server has set mode and mission already, and a reset here would take them
    // from it.
    if ( !Client_IsOnHost() )
    {
        Tovak_Game_Mode::Reset();
        Tovak_Game_Mode::SetGameModeType( xOptions.m_xServerOptions.GetGameModeType() );
        Tovak_Game_Info::Log( "GAME CLIENT: Game mode type set to : [%d]", xOptions.m_xServerOptions.GetGameModeType() );
        Tovak_Mission_System::SetCurrentMissionId( xOptions.m_xServerOptions.m_iMission );
        Tovak_Game_Info::Log( "GAME CLIENT: Mission set to [%d]", xOptions.m_xServerOptions.m_iMission );
    }
    Tovak_Game_Info::Log( "GAME CLIENT: client INITIALISED" );
}

// Only opens the connection and returns. Whether it succeeds is found out by UpdateConnecting,
// which has to be called frame by frame until the status is settled.
void Tovak_Game_Client_Network::Connect()
{
    if ( !MIREO_VERIFY( IsInitialised(), "Not initialised!" ) ||
         !MIREO_VERIFY( !g_xClientState.m_bConnected, "already connected!" ) )
        return;

    if ( !Client_IsOnHost() )
        Client_ConnectToServer();
    Client_ShowConnecting();
    g_xClientState.m_bConnected = true;
    // A first guess that the match clock begins now. Client_OnServerTime corrects it with the
    // server's time.
    g_xClientState.m_fStartClock = Mireo_Timers::GetTotalRealTime();
    Tovak_Game_Info::Log( "GAME CLIENT: connection STARTED" );
}

// One step for each call, with the host done at once. Stop calling when the status is valid or
// terminated: a step that has ended leaves TOVAK_CONNECTING_NONE behind, and another call would
// begin the sequence again.
void Tovak_Game_Client_Network::UpdateConnecting()
{
    Mireo_Timers::Update();
    if ( Client_IsOnHost() )
    {
        g_xClientState.m_eStatus = TOVAK_CONNECTION_VALID;
        return;
    }

    // Before the state is judged, so that what arrived since the last frame is taken into account.
    Mireo_Network::DispatchReceivedMessages();
    g_xClientState.m_fConnectTimer += Mireo_Timers::GetFrameTime();
    switch ( g_xClientState.m_eConnecting )
    {
    case TOVAK_CONNECTING_NONE:
        g_xClientState.SetConnecting( TOVAK_CONNECTING_INITIALISING, "GAME CLIENT: changing to TOVAK_CONNECTING_INITIALISING" );
        break;
    case TOVAK_CONNECTING_INITIALISING:
        g_xClientState.SetConnecting( TOVAK_CONNECTING_WAITING, "GAME CLIENT: Changing to TOVAK_CONNECTING_WAITING" );
        break;
    // Reached from the third call on, since the first two only move the state forward.
    default: Client_AwaitConnection();
    }
    Mireo_Network::Update();
    Client_ShowProgress();
}

// ---- Into its game

bool Tovak_Game_Client_Network::LoadLevel()
{
    if ( !MIREO_VERIFY( g_xClientState.m_bConnected, "Not connected!" ) ||
         !MIREO_VERIFY( !g_xClientState.m_bLevelLoaded, "Level already loaded!" ) )
        return false;

    if ( !Client_IsOnHost() )
    {
        const char* const szLevel = Tovak_Mission_System::GetLevelFileName( Tovak_Mission_System::GetCurrentMission() );
        Tovak_Game_Info::Log( "GAME CLIENT : Loading Level \"%s\"", szLevel && *szLevel ? szLevel : "UNKNOWN MISSION" );
        // On failure m_bLevelLoaded stays false, so JoinGame refuses to go on and loading can be
        // tried again.
        if ( !Tovak_Game_Core::LoadLevel() )
            return false;
        Tovak_Game_Info::Log( "GAME CLIENT : Level Loaded." );
    }
    // Set on the host too, where the server has the level already, because JoinGame insists on it.
    g_xClientState.m_bLevelLoaded = true;
    Tovak_Game_Info::Log( "GAME CLIENT: level LOADED" );
    return true;
}

void Tovak_Game_Client_Network::JoinGame()
{
    if ( !MIREO_VERIFY( g_xClientState.m_bConnected, "not connected!" ) ||
         !MIREO_VERIFY( g_xClientState.m_bLevelLoaded, "Level not loaded!" ) ||
         !MIREO_VERIFY( !g_xClientState.m_bGameJoined, "already joined a game!" ) )
        return;

    // Connecting left the status at valid. Unless it is put back, the bar would be full and the
    // client would seem admitted before the server has answered. The timers start over for the
    // same reason.
    g_xClientState.m_eStatus = TOVAK_CONNECTION_IDLE;
    g_xClientState.m_eConnecting = TOVAK_CONNECTING_NONE;
    g_xClientState.m_uTerminationReason = TOVAK_TERMINATED_NONE;
    g_xClientState.m_fConnectTimer = g_xClientState.m_fRetryTimer = 0.0f;
    Tovak_Score_System::InitialiseClient();
    Tovak_Game_Info::Log( "GAME CLIENT: scores INITIALISED" );
    Client_StartGameCore();

    Client_ShowConnecting();
    Mireo_Music::Stop( CLIENT_MUSIC_FADE_SECONDS );
    Tovak_Game_Client::SendJoinRequest(); // last: the host's own client has its answer when this returns
    Tovak_Game_Info::Log( "GAME CLIENT : Joining the game." );
}

// Unlike UpdateConnecting this has no short cut for the host, whose own client is admitted by a
// join request like any other.
void Tovak_Game_Client_Network::UpdateJoining()
{
    Mireo_Timers::Update();
    Mireo_Network::DispatchReceivedMessages();
    g_xClientState.m_fConnectTimer += Mireo_Timers::GetFrameTime();
    g_xClientState.m_fRetryTimer += Mireo_Timers::GetFrameTime();
    Client_AwaitAdmission();
    Mireo_Network::Update();
    Client_ShowProgress();
}

void Tovak_Game_Client_Network::StartGame()
{
    if ( !MIREO_VERIFY( g_xClientState.m_bGameJoined, "Haven't joined a game!" ) ||
         !MIREO_VERIFY( !g_xClientState.m_bClientReady, "already playing a game!" ) )
        return;

    Tovak_Game_Info::Log( "GAME CLIENT: Starting the game" );
    g_xClientState.m_bClientReady = true;
    // Time spent before the start must not count as silence of the server.
    g_xClientState.m_fSilenceTimer = g_xClientState.m_fKeepAliveTimer = 0.0f;
    // Normally does nothing, as JoinGame has started the core. It matters only if the core was
    // stopped in between.
    Client_StartGameCore();
    Tovak_ClientEntity_AssassinationTarget::s_xTargetList.ForEach(
        []( Tovak_ClientEntity_AssassinationTarget& xTarget ) { xTarget.Reset(); } );
}

// ---- Out of it

void Tovak_Game_Client_Network::StopGame()
{
    // Both parts are ended only if they run, so this can be called for a game that never got
    // going, as Shutdown may do.
    if ( Tovak_Game_Core::IsStarted() )
    {
        Tovak_Game_Core::End();
        Tovak_Game_Info::Log( "GAME CLIENT: Game Core ENDED" );
    }
    if ( Tovak_Score_System::IsClientRunning() )
    {
        Tovak_Score_System::ShutdownClient();
        Tovak_Game_Info::Log( "GAME CLIENT : Scores SHUTDOWN" );
    }

    // m_bConnected stays up. The next mission is played over the same connection, through
    // LoadNextMission, LoadLevel, JoinGame and StartGame, whose checks need these flags to be
    // down.
    g_xClientState.m_bClientReady = g_xClientState.m_bGameJoined = g_xClientState.m_bLevelLoaded = false;
    g_xClientState.m_bNextMissionRequested = g_xClientState.m_bShutdownRequested = false;
    g_xClientState.m_eGameState = TOVAK_MATCH_NONE;
    Tovak_Game_Client::StopCountdownSound();
    // What wasn't sent yet belongs to the game that has just ended.
    g_xClientState.m_ausUnsentRequests.clear();
    g_xClientState.m_xClients.ResetAll();
    Tovak_Game_Info::Log( "GAME CLIENT: game STOPPED" );
}

void Tovak_Game_Client_Network::LoadNextMission()
{
    // Cleared before the early return, so the request counts as dealt with on the host and for an
    // unknown mission as well.
    g_xClientState.m_bNextMissionRequested = false;
    if ( Client_IsOnHost() || g_xClientState.m_eNextMission == TOVAK_MISSION_NULL )
        return;

    Mireo_Network::Update();
    Tovak_Game_Info::Log( "GAME CLIENT: Network UPDATED" );
    // Only chooses the mission. LoadLevel loads it, and needs StopGame to have run before.
    Tovak_Mission_System::SetCurrentMissionId( g_xClientState.m_eNextMission );
    Tovak_Game_Info::Log( "GAME CLIENT: Mission %d INITIALISED", g_xClientState.m_eNextMission );
}

void Tovak_Game_Client_Network::Shutdown()
{
    if ( !MIREO_VERIFY( IsInitialised(), "Not initialised!" ) )
        return;

    // The game has to be stopped while the core still exists, as the core is shut down right
    // after.
    StopGame();
    if ( Tovak_Game_Core::IsInitialised() )
    {
        Tovak_Game_Core::Shutdown();
        Tovak_Game_Info::Log( "GAME CLIENT: Game Core SHUTDOWN" );
    }
    Tovak_Menu_Splash_Screen_System::ReleaseLoadingScreen();
    // On the host both the network and the game mode belong to the server, which may go on using
    // them.
    if ( !Client_IsOnHost() )
    {
        if ( Mireo_Network::IsInitialised() )
            Mireo_Network::Shutdown();
        Tovak_Game_Info::Log( "GAME CLIENT : Network SHUTDOWN" );
        Tovak_Game_Mode::Shutdown();
        Tovak_Game_Info::Log( "GAME CLIENT: Game Mode SHUTDOWN>" );
    }

    Mireo_Network::SetPlayingOnInternet( false );
    Tovak_Game_Client::s_aiProfileSlots.reset();
    // These two outlive the client: they tell whoever asks afterwards why it ended and which
    // mission the server wanted. Everything else returns to its defaults.
    const uint32_t uReason = g_xClientState.m_uTerminationReason;
    const int32_t eNextMission = g_xClientState.m_eNextMission;
    g_xClientState = {};
    g_xClientState.m_uTerminationReason = uReason;
    g_xClientState.m_eNextMission = eNextMission;
    Tovak_Game_Info::Log( "GAME CLIENT: client SHUTDOWN" );
}

// True from Initialise until Shutdown clears the state, whether or not a connection has been made
// in between.
bool Tovak_Game_Client_Network::IsInitialised()
{
    return g_xClientState.m_bNetwork;
}
