// The life of the game client: its connection, its clock and its part of a saved game.

#include "Multiplayer/Tovak_Game_Client.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_LoadEnvironment.h"
#include "Game/Tovak_Mission_State.h"
#include "Game/Tovak_Record_Parts.h"
#include "LoadAndSave/Mireo_SaveBlock.h"
#include "Multiplayer/Tovak_Game_Client_Network.h"
#include "Multiplayer/Tovak_Game_Client_State.h"
#include "Multiplayer/Tovak_Game_Mode_Strategy_Client.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Network/Mireo_GameSpy_GT2.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_Server.h"
#include "Scoring/Tovak_Score_System.h"
#include "Sound/Mireo_Sound_System.h"

namespace
{
constexpr float CLIENT_KEEP_ALIVE_INTERVAL = 5.0f; // seconds
constexpr uint32_t CLIENT_CHUNK_VERSION = 0;

constexpr int CLIENT_COUNTDOWN_SOUND = 5307;
constexpr float CLIENT_COUNTDOWN_VOLUME = 0.7f;
constexpr float CLIENT_COUNTDOWN_START = 30.0f; // seconds left
constexpr float CLIENT_COUNTDOWN_END = 1.0f;

constexpr int TEXT_FIRST_ENGINE_REASON = 1036;
constexpr int TEXT_FIRST_TRANSPORT_ERROR = 1048;
constexpr uint32_t NUMBER_OF_TRANSPORT_ERROR_TEXTS = 10;

constexpr std::pair<uint32_t, int> s_axTerminationTexts[] = {
    { MIREO_TERMINATION_TOO_MANY_PASSWORDS, 1710 },
    { TOVAK_TERMINATED_NONE, 1021 },
    { TOVAK_TERMINATED_GAME_ENDED, 1022 },
    { TOVAK_TERMINATED_PLAYER_LEFT, 1023 },
    { TOVAK_TERMINATED_HOST_ENDED, 1024 },
    { TOVAK_TERMINATED_PLAYER_REMOVED, 1025 },
    { TOVAK_TERMINATED_JOIN_TIMED_OUT, 1026 },
    { TOVAK_TERMINATED_SERVER_TIMED_OUT, 1027 },
    { TOVAK_TERMINATED_LEVEL_NOT_LOADED, 1028 },
    { TOVAK_TERMINATED_SERVER_FULL, 1029 },
    { TOVAK_TERMINATED_OUT_OF_RECORDS, 1030 },
    { TOVAK_TERMINATED_WRONG_GAME_MODE, 1031 },
    { TOVAK_TERMINATED_COOP_REFUSED, 1032 },
    { TOVAK_TERMINATED_WRONG_MISSION, 1033 },
    { TOVAK_TERMINATED_UNABLE_TO_CONNECT, 1035 },
};

void Client_InitialiseGameCore()
{
    g_xClientState.m_bClientReady = true;
    if ( !Tovak_Game_Core::IsInitialised() )
    {
        Tovak_Game_Core::Initialise( Tovak_Game_Mode::GetNumberOfLocalPlayers() );
        Tovak_Game_Info::Log( "CLIENT: Game Core INITIALISED" );
    }
    if ( !Tovak_Game_Core::IsStarted() )
    {
        Tovak_Game_Core::Start();
        Tovak_Game_Info::Log( "CLIENT: Game Core STARTED" );
    }
}

void Client_AwaitJoinAnswer()
{
    if ( g_xClientState.m_bGameJoined )
    {
        g_xClientState.SetConnecting( TOVAK_CONNECTING_RUNNING, "CLIENT: Changing to TOVAK_CONNECTING_RUNNING" );
    }
    else if ( g_xClientState.m_uTerminationReason != TOVAK_TERMINATED_NONE )
    {
        g_xClientState.SetConnecting( TOVAK_CONNECTING_NONE, "CLIENT: Server REFUSED joingame request" );
        Tovak_Game_Client::Terminate( g_xClientState.m_uTerminationReason );
    }
    else if ( g_xClientState.m_fConnectTimer >= g_xClientState.m_fTimeOut )
    {
        g_xClientState.SetConnecting( TOVAK_CONNECTING_NONE, "CLIENT: Join Request Timed Out" );
        Tovak_Game_Client::Terminate( TOVAK_TERMINATED_JOIN_TIMED_OUT );
    }
}

// Whatever the server sends is a word from it. That on this machine can't be lost.
void Client_ListenToServer()
{
    const uint32_t uHeard = Mireo_Network::GetNumberOfMessagesFrom( MIREO_LOCAL_MACHINE );
    if ( std::exchange( g_xClientState.m_uMessagesHeard, uHeard ) != uHeard || Tovak_Game_Server::IsInitialised() )
        g_xClientState.m_fSilenceTimer = 0.0f;
    else
        g_xClientState.m_fSilenceTimer += Mireo_Timers::GetFrameTime();
}

void Client_JudgeConnection()
{
    if ( g_xClientState.m_fSilenceTimer > g_xClientState.m_fTimeOut )
    {
        Tovak_Game_Info::Log( "CLIENT: Server Timed out, connection TERMINATED" );
        Tovak_Game_Client::Terminate( TOVAK_TERMINATED_SERVER_TIMED_OUT );
        return;
    }

    const bool bProblems = g_xClientState.m_fSilenceTimer > g_xClientState.m_fProblemThreshold;
    const Tovak_Connection_Status eStatus = bProblems ? TOVAK_CONNECTION_PROBLEMS : TOVAK_CONNECTION_VALID;
    if ( std::exchange( g_xClientState.m_eStatus, eStatus ) != eStatus )
        Tovak_Game_Info::Log( bProblems ? "CLIENT: Connection problems" : "CLIENT: Connection RESTORED" );
}

void Client_KeepAlive()
{
    const Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::GetPlayer( 0 );
    if ( !pxPlayer || g_xClientState.m_fKeepAliveTimer <= CLIENT_KEEP_ALIVE_INTERVAL )
        return;

    g_xClientState.m_fKeepAliveTimer = 0.0f;
    if ( Mireo_Message* const pxMessage = Tovak_Game_Info::CreateKeepAliveMessage( pxPlayer->GetGuid() ) )
        Mireo_Network::SendMessage( pxMessage );
}

bool Client_ChunkFields( Mireo_RecordCursor& xRecord, Tovak_Game_Client_State& xState )
{
    if ( !MIREO_VERIFY( xRecord.Version( CLIENT_CHUNK_VERSION ) <= CLIENT_CHUNK_VERSION, "Unrecognised chunk version" ) )
        return false;

    xRecord.Field( xState.m_eConnecting, xState.m_eStatus, xState.m_uTerminationReason, xState.m_eGameState,
                   xState.m_fProblemThreshold, xState.m_fTimeOut );
    Tovak_LoadEnvironment::LevelPathField( xRecord );
    xRecord.Field( xState.m_fConnectTimer, xState.m_fSilenceTimer, xState.m_fKeepAliveTimer, xState.m_fShutdownTimer,
                   xState.m_eNextMission, xState.m_fElapsedTime, xState.m_fStartClock );

    bool bAnswered = xState.m_bGameJoined;
    bool bSpare = false;
    Tovak_FlagWord( xRecord, { &xState.m_bGameJoined, &bAnswered, &xState.m_bClientReady, &bSpare, &bSpare, &bSpare,
                               &xState.m_bInitialised, &xState.m_bNextMissionRequested, &xState.m_bNextMissionChosenByServer,
                               &xState.m_bShutdownRequested } );
    return !xRecord.HasFailed();
}

const Mireo_UnicodeChar* Client_GetPlayerName( uint32_t uPlayer )
{
    const Tovak_Client_Record* const pxClient = g_xClientState.m_xClients.FindClientInfo( uPlayer, false );
    return pxClient ? pxClient->m_wszName : nullptr;
}

uint32_t Client_FindPlayerByName( const Mireo_UnicodeChar* wszName )
{
    for ( const Tovak_Client_Record& xClient : g_xClientState.m_xClients.GetActiveClients() )
    {
        if ( wszName && Mireo_String::CompareIgnoreCase( xClient.m_wszName, wszName ) == 0 )
            return xClient.m_uGuid;
    }
    return MIREO_GUID_UNREGISTERED;
}

const Tovak_Client_Record* Client_FindRecord( uint32_t uPlayer )
{
    const Tovak_PlayerEntity* const pxFirst = Tovak_Game_Core::GetPlayer( 0 );
    return g_xClientState.m_xClients.FindClientInfo( uPlayer == MIREO_GUID_UNREGISTERED && pxFirst ? pxFirst->GetGuid() : uPlayer,
                                                     true );
}
}

// ---- Life

void Tovak_Game_Client::InstallNetworkHooks()
{
    Mireo_Network::s_xProjectHooks = { .m_pfnMayClientSend = Tovak_Server::MayClientSend,
                                       .m_pfnGetPlayerName = Client_GetPlayerName,
                                       .m_pfnFindPlayerByName = Client_FindPlayerByName };
}

void Tovak_Game_Client::Start( float fTimeOut, float fProblemThreshold )
{
    g_xClientState.m_fStartClock = Mireo_Timers::GetTotalRealTime();
    if ( !MIREO_VERIFY( !IsInitialised(), "Tried to initialise the game client twice" ) )
        return;

    g_xClientState = {};
    g_xClientState.m_bInitialised = true;
    g_xClientState.m_fTimeOut = fTimeOut;
    g_xClientState.m_fProblemThreshold = fProblemThreshold;
    g_xClientState.m_eStatus = TOVAK_CONNECTION_CONNECTING;
    g_xClientState.m_fStartClock = Mireo_Timers::GetTotalRealTime();
    s_aiProfileSlots = { TOVAK_PROFILE_NONE, TOVAK_PROFILE_NONE };
    Tovak_Game_Info::Log( "GAME CLIENT : Starting a non-multiplayer game." );
    Tovak_Score_System::InitialiseClient();

    if ( !MIREO_VERIFY( Tovak_Game_Server::IsInitialised(), "A local game's server runs on the same machine" ) )
        Terminate( TOVAK_TERMINATED_UNABLE_TO_CONNECT );
}

void Tovak_Game_Client::Shutdown()
{
    if ( !MIREO_VERIFY( IsInitialised(), "Trying to shut down when not initialised" ) )
        return;

    if ( !Tovak_Game_Server::IsInitialised() )
        Tovak_Game_Mode::Shutdown();
    s_aiProfileSlots.reset();
    Tovak_Score_System::ShutdownClient();
    g_xClientState = {};
}

bool Tovak_Game_Client::IsInitialised()
{
    return g_xClientState.m_bInitialised;
}

bool Tovak_Game_Client::WriteChunk( Mireo_SaveBlock& xBlock )
{
    return xBlock.AddChunk( CHUNK_TAG, CLIENT_CHUNK_VERSION,
                            []( Mireo_RecordCursor& xRecord ) { Client_ChunkFields( xRecord, g_xClientState ); } );
}

// The connection and the clock readings are those of the run that saved, and mean nothing to this one.
bool Tovak_Game_Client::ReadChunk( Mireo_RecordCursor& xBody )
{
    Tovak_Game_Client_State xSaved;
    if ( !Client_ChunkFields( xBody, xSaved ) )
        return false;

    g_xClientState.m_fElapsedTime = xSaved.m_fElapsedTime;
    g_xClientState.m_fStartClock = Mireo_Timers::GetTotalRealTime() - xSaved.m_fElapsedTime;
    g_xClientState.m_bNextMissionRequested = xSaved.m_bNextMissionRequested;
    return true;
}

// ---- Frame

void Tovak_Game_Client::Update()
{
    if ( g_xClientState.m_eStatus == TOVAK_CONNECTION_CONNECTING )
        UpdateConnectingOnHost();
    else
        WatchConnection();
    if ( Tovak_Mission_State::HasMissionEnded() && !g_xClientState.m_bNextMissionRequested &&
         !g_xClientState.m_bShutdownRequested )
        RequestShutdown();
    g_xClientState.m_fElapsedTime = Mireo_Timers::GetTotalRealTime() - g_xClientState.m_fStartClock;
}

void Tovak_Game_Client::WatchConnection()
{
    if ( g_xClientState.m_eStatus != TOVAK_CONNECTION_VALID && g_xClientState.m_eStatus != TOVAK_CONNECTION_PROBLEMS )
        return;

    Client_ListenToServer();
    Client_JudgeConnection();
    Client_KeepAlive();
    g_xClientState.m_fShutdownTimer += Mireo_Timers::GetFrameTime();
    g_xClientState.m_fKeepAliveTimer += Mireo_Timers::GetFrameTime();
}

void Tovak_Game_Client::UpdateCountdownSound()
{
    const float fLeft = GetTimeRemaining();
    const bool bCounting =
        Tovak_Game_Mode::GetRoundTimeLimit() != 0 && fLeft < CLIENT_COUNTDOWN_START && fLeft > CLIENT_COUNTDOWN_END;
    int& iSound = g_xClientState.m_iCountdownSound;
    if ( !bCounting )
        return StopCountdownSound();
    if ( iSound != MIREO_INVALID_HANDLE )
        return;

    iSound = Mireo_Sound_System::CreateSound( CLIENT_COUNTDOWN_SOUND );
    if ( iSound == MIREO_INVALID_HANDLE )
        return;
    Mireo_Sound_System::SetSoundVolume( iSound, CLIENT_COUNTDOWN_VOLUME );
    Mireo_Sound_System::PlaySound( iSound, true );
}

void Tovak_Game_Client::StopCountdownSound()
{
    if ( g_xClientState.m_iCountdownSound != MIREO_INVALID_HANDLE )
        Mireo_Sound_System::DestroySound( g_xClientState.m_iCountdownSound );
}

void Tovak_Game_Client::UpdateConnectingOnHost()
{
    g_xClientState.m_fConnectTimer += Mireo_Timers::GetFrameTime();
    switch ( g_xClientState.m_eConnecting )
    {
    case TOVAK_CONNECTING_NONE:
        g_xClientState.SetConnecting( TOVAK_CONNECTING_WAITING, "CLIENT: changing to TOVAK_CONNECTING_INITIALISING" );
        break;
    case TOVAK_CONNECTING_WAITING:
        Mireo_Network::DispatchReceivedMessages();
        Client_InitialiseGameCore();
        Tovak_Game_Info::Log( "CLIENT: Game Started" );
        g_xClientState.SetConnecting( TOVAK_CONNECTING_REQUEST_JOINGAME,
                                      "CLIENT: Changing to TOVAK_CONNECTING_REQUEST_JOINGAME" );
        SendJoinRequest();
        Tovak_Game_Info::Log( "CLIENT: Joingame Message Sent" );
        Mireo_Network::Update();
        break;
    case TOVAK_CONNECTING_REQUEST_JOINGAME:
        Mireo_Network::DispatchReceivedMessages();
        Client_AwaitJoinAnswer();
        Mireo_Network::Update();
        break;
    case TOVAK_CONNECTING_RUNNING:
        g_xClientState.SetConnecting( TOVAK_CONNECTING_NONE, "CLIENT: Changing to TOVAK_CONNECTION_VALID" );
        g_xClientState.m_eStatus = TOVAK_CONNECTION_VALID;
        break;
    default: MIREO_FAIL( "unhandle client game state." );
    }
}

// ---- The connection

void Tovak_Game_Client::Terminate( uint32_t uReason )
{
    g_xClientState.m_eStatus = TOVAK_CONNECTION_TERMINATED;
    g_xClientState.m_uTerminationReason = uReason;
}

Tovak_Connection_Status Tovak_Game_Client::GetConnectionStatus()
{
    return g_xClientState.m_eStatus;
}

bool Tovak_Game_Client::HasConnectionEnded()
{
    const uint32_t uEnginesReason = Mireo_Network::GetTerminationReason();
    if ( !IsTerminated() && uEnginesReason == MIREO_TERMINATION_NONE )
        return false;

    const bool bEngineKnowsMore =
        GetTerminationReason() == TOVAK_TERMINATED_UNABLE_TO_CONNECT && uEnginesReason != MIREO_TERMINATION_NONE;
    if ( !IsTerminated() || bEngineKnowsMore )
        Terminate( uEnginesReason );
    return true;
}

bool Tovak_Game_Client::IsShutdownComplete()
{
    return g_xClientState.m_bShutdownRequested && g_xClientState.m_fShutdownTimer >= SHUTDOWN_SECONDS;
}

uint32_t Tovak_Game_Client::GetTerminationReason()
{
    return g_xClientState.m_uTerminationReason;
}

const Mireo_UnicodeChar* Tovak_Game_Client::GetTerminationReasonText( uint32_t uReason )
{
    switch ( uReason )
    {
    case MIREO_TERMINATION_NONE: return u"ST_TERMINATED_MIREO_NDR_NOTDISCONNECTED";
    case TOVAK_TERMINATED_SERVER_NOT_READY: return u"TOVAK_TERMINATED_SERVER_NOT_READY";
    case TOVAK_TERMINATED_SERVER_CLIENT_NOT_IN_GAME: return u"TOVAK_TERMINATED_SERVER_CLIENT_NOT_IN_GAME";
    case MIREO_TERMINATION_TRANSPORT_FAILURE: {
        const auto uKind = static_cast<uint32_t>( Mireo_GameSpy_GT2::GetErrorKind() );
        return uKind < NUMBER_OF_TRANSPORT_ERROR_TEXTS ? Mireo_LocalisedText::GetText( TEXT_FIRST_TRANSPORT_ERROR + uKind )
                                                       : u"UNHANDLED GT2 ERROR";
    }
    }

    if ( uReason < MIREO_TERMINATION_TRANSPORT_FAILURE )
        return Mireo_LocalisedText::GetText( TEXT_FIRST_ENGINE_REASON + uReason - MIREO_TERMINATION_UNKNOWN );
    for ( const auto& [uKnown, iText] : s_axTerminationTexts )
    {
        if ( uReason == uKnown )
            return Mireo_LocalisedText::GetText( iText );
    }
    return u"UNHANDLED ERROR";
}

// ---- The game

bool Tovak_Game_Client::IsClientReady()
{
    return g_xClientState.m_bClientReady;
}

bool Tovak_Game_Client::IsGameJoined()
{
    return g_xClientState.m_bGameJoined;
}

bool Tovak_Game_Client::IsNextMissionRequested()
{
    return g_xClientState.m_bNextMissionRequested;
}

Tovak_Match_State Tovak_Game_Client::GetGameState()
{
    return g_xClientState.m_eGameState;
}

int32_t Tovak_Game_Client::GetNextMission()
{
    return g_xClientState.m_eNextMission;
}

int Tovak_Game_Client::GetGameNumber()
{
    return g_xClientState.m_iGamesPlayed + 1;
}

float Tovak_Game_Client::GetTimeRemaining()
{
    const float fElapsed = g_xClientState.m_fElapsedTime;
    if ( !IsInitialised() || !Tovak_Game_Mode::IsGameNetworked() )
        return fElapsed;
    if ( GetGameState() != TOVAK_MATCH_PLAYING )
        return 0.0f;

    const int iLimit = Tovak_Game_Mode::GetRoundTimeLimit();
    return iLimit == 0 ? fElapsed : std::max( static_cast<float>( iLimit ) - fElapsed, 0.0f );
}

Tovak_Game_Info& Tovak_Game_Client::GetClients()
{
    return g_xClientState.m_xClients;
}

int Tovak_Game_Client::GetRoleTurns( uint32_t uPlayerGuid )
{
    const Tovak_Client_Record* const pxClient = Client_FindRecord( uPlayerGuid );
    return pxClient ? pxClient->m_iRoleTurns : -1;
}

int Tovak_Game_Client::GetLivesLeft( uint32_t uPlayerGuid )
{
    const Tovak_Client_Record* const pxClient = Client_FindRecord( uPlayerGuid );
    return pxClient && Tovak_Game_Client_Network::GetStrategy().IsInSecondRole( pxClient->m_uGuid ) ? pxClient->m_iLives - 1 : -1;
}
