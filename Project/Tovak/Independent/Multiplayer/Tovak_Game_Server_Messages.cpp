// What the game server tells its clients, and how it answers them.

#include "Multiplayer/Tovak_Game_Server.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Mission_State.h"
#include "Game/Tovak_Mission_System.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Multiplayer/Tovak_Game_Mode_Strategy_Server.h"
#include "Multiplayer/Tovak_Game_Server_State.h"
#include "Multiplayer/Tovak_Message_ServerSettings.h"
#include "Network/Mireo_MessageRecords.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"
#include "Scoring/Tovak_Score_System.h"

namespace
{
void Server_Send( Mireo_Message* pxMessage, uint32_t uDestination, bool bReliable )
{
    if ( Tovak_Game_Info::AddressToClients( pxMessage, uDestination, bReliable ) )
        Mireo_Network::SendMessage( pxMessage );
}

const Mireo_UnicodeChar* Server_GetName( uint32_t uPlayer )
{
    const Tovak_Client_Record* const pxClient = g_xServerState.m_xClients.FindClientInfo( uPlayer, false );
    return pxClient ? pxClient->m_wszName : u"";
}

// A machine may speak for its own players only, and each of them joins once.
bool Server_MayJoin( const Mireo_Message& xMessage, uint32_t uPlayer )
{
    return Mireo_Network::FindMachineOfPlayer( uPlayer ) == xMessage.m_iSourceMachine &&
           !g_xServerState.m_xClients.FindClientInfo( uPlayer, true );
}

Tovak_Message_ClientError Server_ValidateJoinRequest( const Mireo_Message& xMessage, const Tovak_Message_JoinRequest& xRequest )
{
    const uint32_t uPlayer = xMessage.m_uFrom;
    const bool bTwo = xRequest.m_uSecondPlayer != MIREO_GUID_UNREGISTERED;
    if ( !Server_MayJoin( xMessage, uPlayer ) ||
         ( bTwo && ( xRequest.m_uSecondPlayer == uPlayer || !Server_MayJoin( xMessage, xRequest.m_uSecondPlayer ) ) ) )
    {
        Tovak_Game_Info::Log( "GAME SERVER: Player (%d) %S isn't connected yet requested to join the game", uPlayer,
                              xRequest.m_wszName );
        return { TOVAK_TERMINATED_SERVER_CLIENT_NOT_IN_GAME };
    }

    const int iPlayers = g_xServerState.m_xClients.GetNumberOfClients() + ( bTwo ? 2 : 1 );
    const Tovak_Match_State eMatch = g_xServerState.m_eMatchState;
    const Tovak_Game_Mode_Type eMode = Tovak_Game_Mode::GetGameModeType();
    if ( iPlayers > Tovak_Game_Mode::GetMaxPlayers() )
        return { TOVAK_TERMINATED_SERVER_FULL };
    if ( xMessage.m_iSourceMachine != MIREO_LOCAL_MACHINE && ( eMatch == TOVAK_MATCH_NONE || eMatch == TOVAK_MATCH_NEXT_MAP ) )
        return { TOVAK_TERMINATED_SERVER_NOT_READY };
    if ( !MIREO_VERIFY( iPlayers <= TOVAK_MAX_CLIENTS, "Ran out of client histories" ) )
        return { TOVAK_TERMINATED_OUT_OF_RECORDS };
    if ( xRequest.m_eMission != Tovak_Mission_System::GetCurrentMission() )
        return { TOVAK_TERMINATED_WRONG_MISSION, Tovak_Mission_System::GetCurrentMission() };
    if ( !g_xServerState.m_bGameRunning )
        return { TOVAK_TERMINATED_SERVER_NOT_READY };
    if ( xRequest.m_eGameModeType != eMode )
        return { TOVAK_TERMINATED_WRONG_GAME_MODE, eMode };
    if ( eMode == TOVAK_GAME_MODE_COOP_NETWORK && xRequest.m_uVersion != Tovak_Client_Identity::VERSION )
        return { TOVAK_TERMINATED_COOP_REFUSED };
    return {};
}

void Server_AdmitPlayer( const Tovak_Client_Identity& xIdentity, uint32_t uPlayer, int iNumberAtMachine )
{
    Tovak_Client_Record xClient = { xIdentity, uPlayer };
    xClient.m_bActive = true;
    xClient.m_fLastHeard = Mireo_Timers::GetNetworkTime();
    xClient.m_eStatus = TOVAK_CONNECTION_VALID;
    xClient.m_eConnectingState = TOVAK_CONNECTING_REQUEST_JOINGAME;
    g_xServerState.m_xClients.AddClient( xClient );

    Tovak_ServerEntity_Player* pxPlayer = Tovak_ServerEntity_Player::FindByGuid( uPlayer );
    if ( !pxPlayer )
    {
        const std::optional<int> iSkin = iNumberAtMachine == 1 ? std::optional( xIdentity.m_iSkin ) : std::nullopt;
        pxPlayer = Tovak_ServerEntity_Player::Create( uPlayer, iSkin );
        Tovak_Game_Info::Log( "GAME SERVER:  ServerEntity_Player %d (%u) Created", iNumberAtMachine, uPlayer );
    }
    if ( pxPlayer )
        Tovak_Game_Server::GetStrategy().OnPlayerJoined( *pxPlayer );
}

void Server_MarkPlayerPresent( uint32_t uPlayer )
{
    if ( Tovak_Game_Mode::IsGameNetworked() )
        MIREO_PENDING( "put the player into the match" );
    else if ( Tovak_ServerEntity_Player* const pxPlayer = Tovak_ServerEntity_Player::FindByGuid( uPlayer ) )
        pxPlayer->SetReady();
}

uint32_t Server_GetEndFlags()
{
    using enum Tovak_Message_NextMission::Flags;
    const auto fnFlag = []( bool bSet, Tovak_Message_NextMission::Flags eFlag ) { return bSet ? uint32_t{ eFlag } : 0; };
    return fnFlag( Tovak_Mission_State::IsQuitRequested(), QUIT ) | fnFlag( Tovak_Mission_State::IsMissionFailed(), FAILED ) |
           fnFlag( Tovak_Mission_State::IsMissionCompleted(), COMPLETED ) |
           fnFlag( Tovak_Mission_State::IsRelayedEnd(), RELAYED_END ) | fnFlag( Tovak_Mission_State::IsLoadRequested(), LOAD );
}
}

// ---- To the clients

void Tovak_Game_Server::SendServerMessage( uint32_t uDestination, uint16_t usMsgID, bool bReliable )
{
    const Tovak_Message_GameState xState = { g_xServerState.m_fElapsedTime, g_xServerState.m_eMatchState,
                                             g_xServerState.m_iGamesPlayed };
    Mireo_Message* pxMessage = nullptr;
    if ( usMsgID == TOVAK_MSG_GAME_INFO )
        pxMessage = Mireo_Network::CreateMessage( usMsgID, xState.m_fElapsedTime );
    else if ( usMsgID == TOVAK_MSG_GAME_STATE )
        pxMessage = Mireo_Network::CreateMessage( usMsgID, xState );
    else if ( usMsgID == TOVAK_MSG_SERVER_SETTINGS )
        pxMessage = Mireo_Network::CreateMessage( usMsgID, Tovak_Message_ServerSettings{ xState, Tovak_Game_Mode::GetGameOptions() } );
    Server_Send( pxMessage, uDestination, bReliable );
}

void Tovak_Game_Server::SendScores( uint32_t uDestination )
{
    Tovak_Score_System::RefreshScores();
    Server_Send( Tovak_Score_System::CreateScoreMessage(), uDestination, false );
}

void Tovak_Game_Server::SendTeamScores( uint32_t uDestination, bool bReliable )
{
    Server_Send( Tovak_Score_System::CreateTeamScoreMessage(), uDestination, bReliable );
}

void Tovak_Game_Server::SendClientInfo( uint32_t uPlayer )
{
    const Tovak_Client_Record* const pxClient = GetClients().FindClientInfo( uPlayer, false );
    if ( !MIREO_VERIFY( pxClient, "Invalid client history number" ) )
        return;

    if ( Mireo_Message* const pxMessage = Mireo_Network::CreateMessage( TOVAK_MSG_CLIENT_INFO, *pxClient ) )
    {
        pxMessage->m_uTo = MIREO_DEST_OTHER_CLIENTS;
        pxMessage->m_uFrom = uPlayer;
        pxMessage->m_bReliable = true;
        Mireo_Network::SendMessage( pxMessage );
    }
}

void Tovak_Game_Server::SendAllClientInfo( uint32_t uPlayer )
{
    const Tovak_Client_Record* const pxReceiver = GetClients().FindClientInfo( uPlayer, false );
    if ( !MIREO_VERIFY( pxReceiver, "Invalid client history number" ) ||
         !MIREO_VERIFY( pxReceiver->m_bActive, "Cannot send complete client info to unconnected client" ) )
        return;

    for ( const Tovak_Client_Record& xClient : GetClients().GetActiveClients() )
        Server_Send( Mireo_Network::CreateMessage( TOVAK_MSG_CLIENT_INFO, xClient ), uPlayer, true );
}

void Tovak_Game_Server::SendClientError( uint32_t uPlayer, uint32_t uReason, int iValue )
{
    Server_Send( Mireo_Network::CreateMessage( TOVAK_MSG_CLIENT_ERROR, Tovak_Message_ClientError{ uReason, iValue } ), uPlayer,
                 true );
    Tovak_Game_Info::Log( "GAME SERVER: Client Error [%S] SENT to (%d) %S.",
                          Tovak_Game_Client::GetTerminationReasonText( uReason ), uPlayer, Server_GetName( uPlayer ) );
}

void Tovak_Game_Server::SendNextMissionMessage()
{
    Tovak_Game_Info::Log( "SERVER: Next Mission Requested" );
    Server_Send( Tovak_Score_System::CreateStatsUpdateMessage(), MIREO_DEST_ALL_CLIENTS, true );
    Tovak_Game_Info::Log( "SERVER: Stats Update Message Sent." );

    if ( Tovak_Game_Mode::IsGameNetworked() )
        MIREO_PENDING( "move the rotation on, and name its mission" );
    Server_Send( Mireo_Network::CreateMessage( TOVAK_MSG_NEXT_MISSION, Tovak_Message_NextMission{ Server_GetEndFlags() } ),
                 MIREO_DEST_ALL_CLIENTS, true );
    Tovak_Game_Info::Log( "SERVER: Next Mission Message Sent." );
}

void Tovak_Game_Server::CheckClientTimeouts()
{
    for ( Tovak_Client_Record& xClient : GetClients().GetActiveClients() )
    {
        const uint32_t uPlayer = xClient.m_uGuid;
        if ( Mireo_Timers::GetNetworkTime() - xClient.m_fLastHeard < g_xServerState.m_fClientTimeOut )
        {
            Server_MarkPlayerPresent( uPlayer );
        }
        else if ( !Tovak_Game_Core::FindPlayerByGuid( uPlayer ) )
        {
            Tovak_Game_Info::Log( "GAME SERVER: Client %u TIMED OUT", uPlayer );
            xClient.m_bActive = false;
            Mireo_Network::RemovePlayer( uPlayer, MIREO_TERMINATION_TIMED_OUT );
            SendClientInfo( uPlayer );
            Tovak_Game_Info::Log( "GAME SERVER: Client %u REMOVED", uPlayer );
        }
    }
}

// ---- From them

bool Tovak_Game_Server::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !IsInitialised() )
        return false;

    const bool bNetworked = Tovak_Game_Mode::IsGameNetworked();
    switch ( pxMessage->GetMsgID() )
    {
    case MIREO_MSG_PLAYER_LEFT:
        if ( Mireo_Message_PlayerLeft xLeft; pxMessage->Read( xLeft ) )
            ProcessLeave( xLeft.m_uPlayer );
        return false;
    case TOVAK_MSG_REQUEST_JOINGAME:
        Tovak_Game_Info::Log( "SERVER: Joingame Request RECEIVED" );
        ProcessJoinRequest( *pxMessage );
        return true;
    case TOVAK_MSG_KEEP_ALIVE: ProcessKeepAlive( pxMessage->m_uFrom ); return true;
    case TOVAK_MSG_REQUEST_SHUTDOWN:
        if ( !bNetworked )
            ProcessShutdownRequest( pxMessage->m_uFrom );
        return true;
    default:
        if ( bNetworked )
            MIREO_PENDING( "answer the requests of a match: skin, suicide, continue, ready and team" );
        return false;
    }
}

void Tovak_Game_Server::ProcessJoinRequest( const Mireo_Message& xMessage )
{
    const uint32_t uPlayer = xMessage.m_uFrom;
    Tovak_Message_JoinRequest xRequest;
    if ( !MIREO_VERIFY( xMessage.Read( xRequest ), "" ) )
        return SendClientError( uPlayer, TOVAK_TERMINATED_MALFORMED_REQUEST );

    // One who has asked for another mode is told the right one, and admitted.
    const Tovak_Message_ClientError xAnswer = Server_ValidateJoinRequest( xMessage, xRequest );
    if ( xAnswer.m_uReason != TOVAK_TERMINATED_NONE )
    {
        SendClientError( uPlayer, xAnswer.m_uReason, xAnswer.m_iValue );
        if ( xAnswer.m_uReason != TOVAK_TERMINATED_WRONG_GAME_MODE )
            return;
    }

    const bool bTwo = xRequest.m_uSecondPlayer != MIREO_GUID_UNREGISTERED;
    Tovak_Game_Info::Log( "GAME SERVER:  Adding client [%u]", uPlayer );
    Server_AdmitPlayer( xRequest, uPlayer, 1 );
    if ( bTwo )
        Server_AdmitPlayer( xRequest, xRequest.m_uSecondPlayer, 2 );

    Server_Send( Mireo_Network::AllocateMessage( TOVAK_MSG_JOINGAME_ACCEPTED ), uPlayer, true );
    Tovak_Game_Info::Log( "GAME SERVER:  Joingame Response sent." );
    SendClientInfo( uPlayer );
    if ( bTwo )
        SendClientInfo( xRequest.m_uSecondPlayer );
    SendAllClientInfo( uPlayer );
    SendServerMessage( uPlayer, TOVAK_MSG_SERVER_SETTINGS, true );
    Tovak_Game_Info::Log( "GAME SERVER:  Joingame Request PROCESSED" );
}

void Tovak_Game_Server::ProcessShutdownRequest( uint32_t uPlayer )
{
    Tovak_Game_Info::Log( "SERVER: Shutdown Request RECEIVED" );
    Tovak_Game_Info::Log( "GAME SERVER: Processing Shutdown Request" );
    Server_Send( Tovak_Score_System::CreateStatsUpdateMessage(), uPlayer, true );
    Tovak_Game_Info::Log( "GAME SERVER: Stats Update Message Sent to client." );
    const Tovak_Message_NextMission xQuit = { Tovak_Message_NextMission::QUIT };
    Server_Send( Mireo_Network::CreateMessage( TOVAK_MSG_NEXT_MISSION, xQuit ), uPlayer, true );
    Tovak_Game_Info::Log( "GAME SERVER: Next Mission Message Sent to client." );
}

void Tovak_Game_Server::ProcessLeave( uint32_t uPlayer )
{
    Tovak_Game_Info::Log( "GAME SERVER: Player (%d) %S requested to leave the game", uPlayer, Server_GetName( uPlayer ) );
    if ( Tovak_Client_Record* const pxClient = GetClients().FindClientInfo( uPlayer, true ) )
    {
        pxClient->Clear();
        SendClientInfo( uPlayer );
    }
}

void Tovak_Game_Server::ProcessKeepAlive( uint32_t uPlayer )
{
    Server_MarkPlayerPresent( uPlayer );
    if ( Tovak_Client_Record* const pxClient = GetClients().FindClientInfo( uPlayer, true ) )
        pxClient->m_fLastHeard = Mireo_Timers::GetNetworkTime();
}
