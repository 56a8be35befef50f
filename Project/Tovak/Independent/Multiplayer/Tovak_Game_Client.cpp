#include "Multiplayer/Tovak_Game_Client.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Mission_System.h"
#include "Game/Tovak_ProfileData.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"
#include "Scoring/Tovak_Score_System.h"

namespace
{
struct Tovak_ClientState
{
    bool m_bInitialised = false;
    Tovak_Connection_Status m_eStatus = TOVAK_CONNECTION_IDLE;
    Tovak_Connecting_State m_eConnecting = TOVAK_CONNECTING_NONE;
    uint32_t m_uTerminationReason = TOVAK_TERMINATED_NONE;
    bool m_bGameJoined = false;
    float m_fConnectTimer = 0.0f; // seconds in the present step
    float m_fTimeOut = 0.0f;
    float m_fProblemThreshold = 0.0f;
};
Tovak_ClientState s_xClient;

void InitialiseGameCore()
{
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

void SendJoin()
{
    const Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::GetPlayer( 0 );
    if ( !MIREO_VERIFY( pxPlayer, "Failed to find player - player must be created" ) )
        return;

    Tovak_Message_JoinRequest xRequest;
    xRequest.m_eGameModeType = Tovak_Game_Mode::GetGameModeType();
    xRequest.m_eMission = Tovak_Mission_System::GetCurrentMission();
    if ( const Tovak_ProfileData* const pxProfile = Tovak_Game_Mode::GetPlayerProfile( 0 ) )
    {
        Mireo_String::Copy( xRequest.m_wszName, pxProfile->m_wszName );
        xRequest.m_iSkin = pxProfile->m_iSkin;
    }
    if ( const Tovak_PlayerEntity* const pxSecondPlayer = Tovak_Game_Core::GetPlayer( 1 ) )
        xRequest.m_uSecondPlayer = pxSecondPlayer->GetGuid();

    if ( Mireo_Message* const pxMessage = Mireo_Network::CreateMessage( TOVAK_MSG_REQUEST_JOINGAME, xRequest ) )
    {
        pxMessage->m_uTo = MIREO_DEST_SERVER;
        pxMessage->m_uFrom = pxPlayer->GetGuid();
        pxMessage->m_bReliable = true;
        Tovak_Game_Info::Log( "GAME CLIENT : Requesting to join the game(%f)....", Mireo_Timers::GetNetworkTime() );
        Mireo_Network::SendMessage( pxMessage );
    }
}

void SetConnectingState( Tovak_Connecting_State eState, const char* szTrace )
{
    s_xClient.m_eConnecting = eState;
    s_xClient.m_fConnectTimer = 0.0f;
    Tovak_Game_Info::Log( szTrace );
}

void AwaitJoinAnswer()
{
    if ( s_xClient.m_bGameJoined )
    {
        SetConnectingState( TOVAK_CONNECTING_RUNNING, "CLIENT: Changing to TOVAK_CONNECTING_RUNNING" );
    }
    else if ( s_xClient.m_fConnectTimer >= s_xClient.m_fTimeOut )
    {
        SetConnectingState( TOVAK_CONNECTING_NONE, "CLIENT: Join Request Timed Out" );
        Tovak_Game_Client::Terminate( TOVAK_TERMINATED_JOIN_TIMED_OUT );
    }
}

void UpdateConnecting()
{
    s_xClient.m_fConnectTimer += Mireo_Timers::GetFrameTime();
    switch ( s_xClient.m_eConnecting )
    {
    case TOVAK_CONNECTING_NONE:
    case TOVAK_CONNECTING_INITIALISING:
        SetConnectingState( TOVAK_CONNECTING_WAITING, "CLIENT: changing to TOVAK_CONNECTING_INITIALISING" );
        break;
    case TOVAK_CONNECTING_WAITING:
        Mireo_Network::DispatchReceivedMessages();
        InitialiseGameCore();
        Tovak_Game_Info::Log( "CLIENT: Game Started" );
        SetConnectingState( TOVAK_CONNECTING_REQUEST_JOINGAME, "CLIENT: Changing to TOVAK_CONNECTING_REQUEST_JOINGAME" );
        SendJoin();
        Tovak_Game_Info::Log( "CLIENT: Joingame Message Sent" );
        Mireo_Network::Update();
        break;
    case TOVAK_CONNECTING_REQUEST_JOINGAME:
        Mireo_Network::DispatchReceivedMessages();
        AwaitJoinAnswer();
        Mireo_Network::Update();
        break;
    case TOVAK_CONNECTING_RUNNING:
        SetConnectingState( TOVAK_CONNECTING_NONE, "CLIENT: Changing to TOVAK_CONNECTION_VALID" );
        s_xClient.m_eStatus = TOVAK_CONNECTION_VALID;
        break;
    }
}
}

void Tovak_Game_Client::Start( float fTimeOut, float fProblemThreshold )
{
    if ( !MIREO_VERIFY( !IsInitialised(), "Tried to initialise the game client twice" ) )
        return;

    MIREO_PENDING( "select the mode's strategy, clear the client records, and start the game's clock" );
    Tovak_Score_System::InitialiseClient();
    s_xClient = { .m_bInitialised = true,
                  .m_eStatus = TOVAK_CONNECTION_CONNECTING,
                  .m_fTimeOut = fTimeOut,
                  .m_fProblemThreshold = fProblemThreshold };
    s_aiProfileSlots = { TOVAK_PROFILE_NONE, TOVAK_PROFILE_NONE };

    if ( !Tovak_Game_Server::IsInitialised() )
    {
        MIREO_PENDING( "start the network as a client, and connect to the server's machine" );
        Terminate( TOVAK_TERMINATED_UNABLE_TO_CONNECT );
    }
}

void Tovak_Game_Client::Shutdown()
{
    if ( !MIREO_VERIFY( IsInitialised(), "Trying to shut down when not initialised" ) )
        return;

    if ( !Tovak_Game_Server::IsInitialised() )
        Tovak_Game_Mode::Shutdown();
    s_aiProfileSlots.reset();
    Tovak_Score_System::ShutdownClient();
    s_xClient = {};
}

bool Tovak_Game_Client::IsInitialised()
{
    return s_xClient.m_bInitialised;
}

void Tovak_Game_Client::Update()
{
    if ( s_xClient.m_eStatus == TOVAK_CONNECTION_CONNECTING )
        UpdateConnecting();
    MIREO_PENDING( "watch a valid connection, and keep the time played" );
}

bool Tovak_Game_Client::HandleMessage( const Mireo_Message* pxMessage )
{
    switch ( pxMessage->GetMsgID() )
    {
    case TOVAK_MSG_JOINGAME_ACCEPTED:
        s_xClient.m_bGameJoined = true;
        Tovak_Game_Info::Log( "GAME CLIENT : Server accepted the join game request." );
        return true;
    case TOVAK_MSG_CLIENT_ERROR:
        MIREO_PENDING( "take over the server's mode or mission, and wait for a full server" );
        if ( Tovak_Message_ClientError xError; pxMessage->Read( xError ) )
            Terminate( xError.m_uReason );
        return true;
    default: {
        return MIREO_PENDING( "take the client records, the next mission and the server's status" );
    }
    }
}

void Tovak_Game_Client::Terminate( uint32_t uReason )
{
    s_xClient.m_eStatus = TOVAK_CONNECTION_TERMINATED;
    s_xClient.m_uTerminationReason = uReason;
}

Tovak_Connection_Status Tovak_Game_Client::GetConnectionStatus()
{
    return s_xClient.m_eStatus;
}

uint32_t Tovak_Game_Client::GetTerminationReason()
{
    return s_xClient.m_uTerminationReason;
}

float Tovak_Game_Client::GetTimeRemaining()
{
    return MIREO_PENDING( "keep the time played" );
}

int Tovak_Game_Client::GetRoleTurns( uint32_t /*uPlayerGuid*/ )
{
    MIREO_PENDING( "read the role turns from the client record" );
    return -1;
}

int Tovak_Game_Client::GetLivesLeft( uint32_t /*uPlayerGuid*/ )
{
    MIREO_PENDING( "read the lives from the client record" );
    return -1;
}

bool Tovak_Game_Client::IsClientReady()
{
    return IsInitialised() && Tovak_Game_Core::IsInitialised();
}

bool Tovak_Game_Client::IsGameJoined()
{
    return s_xClient.m_bGameJoined;
}

bool Tovak_Game_Client::WriteChunk( Mireo_SaveBlock& )
{
    return MIREO_PENDING( "write chunk" );
}

bool Tovak_Game_Client::ReadChunk( Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read chunk" );
}

void Tovak_Game_Client::RequestNewSkin( int )
{
    MIREO_PENDING( "request new skin" );
}

void Tovak_Game_Client::RequestSuicide()
{
    MIREO_PENDING( "request suicide" );
}

void Tovak_Game_Client::RequestShutdown()
{
    MIREO_PENDING( "request shutdown" );
}

bool Tovak_Game_Client::HasConnectionEnded()
{
    return MIREO_PENDING( "has connection ended" );
}

bool Tovak_Game_Client::IsShutdownComplete()
{
    return MIREO_PENDING( "is shutdown complete" );
}

const Mireo_UnicodeChar* Tovak_Game_Client::GetTerminationReasonText( uint32_t )
{
    return MIREO_PENDING( "get termination reason text" );
}

bool Tovak_Game_Client::IsNextMissionRequested()
{
    return MIREO_PENDING( "is next mission requested" );
}

int Tovak_Game_Client::GetGameNumber()
{
    return MIREO_PENDING( "get game number" );
}

Tovak_Game_Info& Tovak_Game_Client::GetClients()
{
    MIREO_PENDING( "get clients" );
    static Tovak_Game_Info s_xNone;
    return s_xNone;
}

Tovak_Match_State Tovak_Game_Client::GetGameState()
{
    return MIREO_PENDING( "the state of the match" );
}
