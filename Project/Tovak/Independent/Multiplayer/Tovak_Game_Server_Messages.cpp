// What the game server tells its clients, and how it answers them.

#include "Multiplayer/Tovak_Game_Server.h"

#include "Animation/Tovak_Animation.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Damage/Tovak_Damage_System.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Mission_State.h"
#include "Game/Tovak_Mission_System.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Multiplayer/Tovak_Game_Mode_Strategy_Server.h"
#include "Multiplayer/Tovak_Game_Server_Network.h"
#include "Multiplayer/Tovak_Game_Server_State.h"
#include "Multiplayer/Tovak_Message_ServerSettings.h"
#include "Multiplayer/Tovak_Multiplayer_Voting_System.h"
#include "Network/Mireo_MessageRecords.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"
#include "Scoring/Tovak_Score_System.h"

namespace
{
// Handed to the damage system as falling damage by ProcessSuicide, so the death takes the usual
// way of damage.
constexpr float SERVER_SUICIDE_DAMAGE = 100.0f;
constexpr float SERVER_LEAVER_SECONDS = 2.0f;    // in which he can read why he was removed
constexpr float SERVER_LOST_LINE_SECONDS = 0.5f; // longer than a change is repeated

// A slow machine may load its level for a minute, and its player may ask to join for half of one.
constexpr float SERVER_OUTSIDER_SECONDS = 120.0f;

// Each answer makes everything known to everybody anew. An honest client asks again after two seconds.
constexpr float SERVER_SOONEST_ANSWER = 1.0f;

// Inactive records count too. The result is never null, so it can go straight into a log line; for
// a player without a record it is empty.
const Mireo_UnicodeChar* Server_GetName( uint32_t uPlayer )
{
    const Tovak_Client_Record* const pxClient = g_xServerState.m_xClients.FindClientInfo( uPlayer, false );
    return pxClient ? pxClient->m_wszName : u"";
}

// A machine may speak for its own players only. One who has been removed is told so until his connection is closed.
bool Server_MayJoin( const Mireo_Message& xMessage, uint32_t uPlayer )
{
    // Three conditions: the player belongs to the machine that sent the message, he has no active
    // record yet, and he isn't waiting in m_axLeavers for his connection to be closed.
    return Mireo_Network::FindMachineOfPlayer( uPlayer ) == xMessage.m_iSourceMachine &&
           !g_xServerState.m_xClients.FindClientInfo( uPlayer, true ) &&
           std::ranges::count( g_xServerState.m_axLeavers, uPlayer, &Tovak_Game_Server_State::Leaver::m_uPlayer ) == 0;
}

// The records are those of the last map then, and nobody can join yet. The host's own player is the first to.
bool Server_IsBetweenMaps( const Mireo_Message& xMessage )
{
    // Messages of the host's own machine are never held back here, which lets its player join
    // first.
    const Tovak_Match_State eMatch = g_xServerState.m_eMatchState;
    return xMessage.m_iSourceMachine != MIREO_LOCAL_MACHINE && ( eMatch == TOVAK_MATCH_NONE || eMatch == TOVAK_MATCH_NEXT_MAP );
}

Tovak_Message_ClientError Server_ValidateJoinRequest( const Mireo_Message& xMessage, const Tovak_Message_JoinRequest& xRequest )
{
    // The first check that fails decides the answer. Room, mission and readiness are tested before
    // the mode, because ProcessJoinRequest admits a player in spite of
    // TOVAK_TERMINATED_WRONG_GAME_MODE; behind it, a full server could still take him in.
    const uint32_t uPlayer = xMessage.m_uFrom;
    const bool bTwo = xRequest.m_uSecondPlayer != MIREO_GUID_UNREGISTERED;
    // A second player must pass the same test and must differ from the first, or one GUID would be
    // admitted twice.
    if ( !Server_MayJoin( xMessage, uPlayer ) ||
         ( bTwo && ( xRequest.m_uSecondPlayer == uPlayer || !Server_MayJoin( xMessage, xRequest.m_uSecondPlayer ) ) ) )
    {
        Tovak_Game_Info::Log( "GAME SERVER: Player (%d) %S isn't connected yet requested to join the game", uPlayer,
                              xRequest.m_wszName );
        return { TOVAK_TERMINATED_SERVER_CLIENT_NOT_IN_GAME };
    }

    // Two players of one machine are admitted together or not at all. With 7 clients and room for
    // 8, one more makes 8 and passes, while a pair makes 9 and is told that the server is full.
    const int iPlayers = g_xServerState.m_xClients.GetNumberOfClients() + ( bTwo ? 2 : 1 );
    const Tovak_Game_Mode_Type eMode = Tovak_Game_Mode::GetGameModeType();
    if ( iPlayers > Tovak_Game_Mode::GetMaxPlayers() )
        return { TOVAK_TERMINATED_SERVER_FULL };
    // The limit above comes from the mode; this one is the fixed number of records, which also
    // bounds the loop in CheckClientTimeouts.
    if ( !MIREO_VERIFY( iPlayers <= TOVAK_MAX_CLIENTS, "Ran out of client histories" ) )
        return { TOVAK_TERMINATED_OUT_OF_RECORDS };
    // The current mission goes along as the value, so the client learns which one is being played.
    // The answer about the mode carries the right mode in the same way.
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

void Server_CheckSkin( Tovak_Client_Identity& xIdentity )
{
    // A skin not allowed in a networked game is replaced by the one that a fresh identity has.
    // Local games keep whatever was asked for.
    if ( Tovak_Game_Mode::IsGameNetworked() && !Tovak_Animation::IsSkinValidForMultiplayer( xIdentity.m_iSkin ) )
        xIdentity.m_iSkin = Tovak_Client_Identity{}.m_iSkin;
}

uint32_t Server_GetEndFlags()
{
    using enum Tovak_Message_NextMission::Flags;
    // Turns each question into its bit or into zero, so that several can hold at once: a failed
    // mission with a load request gives FAILED | LOAD.
    const auto fnFlag = []( bool bSet, Tovak_Message_NextMission::Flags eFlag ) { return bSet ? uint32_t{ eFlag } : 0; };
    return fnFlag( Tovak_Mission_State::IsQuitRequested(), QUIT ) | fnFlag( Tovak_Mission_State::IsMissionFailed(), FAILED ) |
           fnFlag( Tovak_Mission_State::IsMissionCompleted(), COMPLETED ) |
           fnFlag( Tovak_Mission_State::IsRelayedEnd(), RELAYED_END ) | fnFlag( Tovak_Mission_State::IsLoadRequested(), LOAD );
}
}

// ---- To the clients

void Tovak_Game_Server::SendServerMessage( uint32_t uDestination, uint16_t usMsgID, bool bReliable )
{
    // The three messages build on each other: game info carries only the elapsed time, game state
    // adds the match state and the games played, and the settings add the options of the mode.
    // Callers must pass one of these three IDs, as no other makes a message.
    const Tovak_Message_GameState xState = { g_xServerState.m_fElapsedTime, g_xServerState.m_eMatchState,
                                             g_xServerState.m_iGamesPlayed };
    Mireo_Message* pxMessage = nullptr;
    if ( usMsgID == TOVAK_MSG_GAME_INFO )
        pxMessage = Mireo_Network::CreateMessage( usMsgID, xState.m_fElapsedTime );
    else if ( usMsgID == TOVAK_MSG_GAME_STATE )
        pxMessage = Mireo_Network::CreateMessage( usMsgID, xState );
    else if ( usMsgID == TOVAK_MSG_SERVER_SETTINGS )
        pxMessage =
            Mireo_Network::CreateMessage( usMsgID, Tovak_Message_ServerSettings{ xState, Tovak_Game_Mode::GetGameOptions() } );
    Tovak_Game_Info::SendToClients( pxMessage, uDestination, bReliable );
}

void Tovak_Game_Server::SendScores( uint32_t uDestination )
{
    // The message is built from the score system, so the scores are refreshed first. It is sent
    // unreliably, since SendRegularMessages soon sends another.
    Tovak_Score_System::RefreshScores();
    Tovak_Game_Info::SendToClients( Tovak_Score_System::CreateScoreMessage(), uDestination, false );
}

void Tovak_Game_Server::SendTeamScores( uint32_t uDestination, bool bReliable )
{
    Tovak_Game_Info::SendToClients( Tovak_Score_System::CreateTeamScoreMessage(), uDestination, bReliable );
}

void Tovak_Game_Server::SendClientInfo( uint32_t uPlayer )
{
    // Looks among inactive records too, because ProcessLeave sends the record that it has just
    // cleared.
    const Tovak_Client_Record* const pxClient = GetClients().FindClientInfo( uPlayer, false );
    if ( !MIREO_VERIFY( pxClient, "Invalid client history number" ) )
        return;

    Mireo_Network::SendReliably( Mireo_Network::CreateMessage( TOVAK_MSG_CLIENT_INFO, *pxClient ), MIREO_DEST_OTHER_CLIENTS,
                                 uPlayer );
}

void Tovak_Game_Server::SendAllClientInfo( uint32_t uPlayer )
{
    const Tovak_Client_Record* const pxReceiver = GetClients().FindClientInfo( uPlayer, false );
    if ( !MIREO_VERIFY( pxReceiver, "Invalid client history number" ) ||
         !MIREO_VERIFY( pxReceiver->m_bActive, "Cannot send complete client info to unconnected client" ) )
        return;

    // One reliable message for each active client. His own record is among them, as he is active
    // himself.
    for ( const Tovak_Client_Record& xClient : GetClients().GetActiveClients() )
        Tovak_Game_Info::SendToClients( Mireo_Network::CreateMessage( TOVAK_MSG_CLIENT_INFO, xClient ), uPlayer, true );
}

void Tovak_Game_Server::SendClientError( uint32_t uPlayer, uint32_t uReason, int iValue )
{
    Tovak_Game_Info::SendToClients(
        Mireo_Network::CreateMessage( TOVAK_MSG_CLIENT_ERROR, Tovak_Message_ClientError{ uReason, iValue } ), uPlayer, true );
    // The name is empty for a player who was refused before he ever had a record.
    Tovak_Game_Info::Log( "GAME SERVER: Client Error [%S] SENT to (%d) %S.",
                          Tovak_Game_Client::GetTerminationReasonText( uReason ), uPlayer, Server_GetName( uPlayer ) );
}

void Tovak_Game_Server::SendStatsUpdate()
{
    Tovak_Game_Info::SendToClients( Tovak_Score_System::CreateStatsUpdateMessage(), MIREO_DEST_ALL_CLIENTS, true );
    Tovak_Game_Info::Log( "SERVER: Stats Update Message Sent." );
}

void Tovak_Game_Server::SendNextMission( int eChosen )
{
    // Update passes no mission, so the flags alone tell how this one ended. A chosen mission is
    // marked FROM_ROTATION, which sets it apart from the default.
    Tovak_Message_NextMission xNext = { Server_GetEndFlags(), eChosen };
    if ( eChosen != TOVAK_MISSION_NULL )
        xNext.m_uFlags |= Tovak_Message_NextMission::FROM_ROTATION;
    Tovak_Game_Info::SendToClients( Mireo_Network::CreateMessage( TOVAK_MSG_NEXT_MISSION, xNext ), MIREO_DEST_ALL_CLIENTS, true );
    Tovak_Game_Info::Log( "SERVER: Next Mission Message Sent." );
}

// ---- Who is there

// Any message of his machine counts as word from a player.
void Tovak_Game_Server::CheckClientTimeouts()
{
    // Goes through the slots by index, since m_auMessagesHeard is kept by slot and not by player.
    for ( int iClient = 0; iClient < TOVAK_MAX_CLIENTS; ++iClient )
    {
        Tovak_Client_Record* const pxClient = GetClients().GetClientInfo( iClient, true );
        if ( !pxClient )
            continue;

        const uint32_t uPlayer = pxClient->m_uGuid;
        const uint32_t uMessages = Mireo_Network::GetNumberOfMessagesFrom( Mireo_Network::FindMachineOfPlayer( uPlayer ) );
        // Stores the new count and compares it with the last one: 40 then 43 means that he was
        // heard, 43 then 43 that his machine was silent. Testing for a difference, not for growth,
        // also holds when the slot has passed to another player whose count is lower.
        if ( std::exchange( g_xServerState.m_auMessagesHeard[iClient], uMessages ) != uMessages )
        {
            // What has changed meanwhile didn't reach him, and he would see the dead standing for some seconds more.
            if ( Mireo_Timers::GetNetworkTime() - pxClient->m_fLastHeard > SERVER_LOST_LINE_SECONDS )
                Tovak_Game_Server_Network::BriefAllClients();
            pxClient->m_fLastHeard = Mireo_Timers::GetNetworkTime();
        }

        // Silence shorter than the time-out counts as presence, even if nothing has come since the
        // last check.
        if ( Mireo_Timers::GetNetworkTime() - pxClient->m_fLastHeard < g_xServerState.m_fClientTimeOut )
        {
            MarkPlayerPresent( uPlayer );
        }
        else if ( !Tovak_Game_Core::FindPlayerByGuid( uPlayer ) )
        {
            // Reached only for a player whom Tovak_Game_Core doesn't find; one whom it finds is
            // kept, however long he has been silent.
            Tovak_Game_Info::Log( "GAME SERVER: Client %u TIMED OUT", uPlayer );
            if ( !Mireo_Network::RemovePlayer( uPlayer, MIREO_TERMINATION_TIMED_OUT ) )
                ProcessLeave( uPlayer ); // the network had forgotten him
            Tovak_Game_Info::Log( "GAME SERVER: Client %u REMOVED", uPlayer );
        }
    }
}

bool Tovak_Game_Server::MarkPlayerPresent( uint32_t uPlayer )
{
    // In a networked game the answer is that of PutPlayerInGame, and ProcessKeepAlive stops when
    // it is false. In a local game it is true even if the player has no body yet.
    if ( Tovak_Game_Mode::IsGameNetworked() )
        return Tovak_Game_Server_Network::PutPlayerInGame( uPlayer );
    if ( Tovak_ServerEntity_Player* const pxPlayer = Tovak_ServerEntity_Player::FindByGuid( uPlayer ) )
        pxPlayer->SetReady();
    return true;
}

// Their places are free again once their connections are closed.
void Tovak_Game_Server::UpdateLeavers( float fSeconds )
{
    for ( Tovak_Game_Server_State::Leaver& xLeaver : g_xServerState.m_axLeavers )
        xLeaver.m_fSecondsLeft -= fSeconds;

    // At most one leaver is handled in a call, since closing his connection may change the list.
    // If two are due in the same frame, the second goes with the next call.
    const auto pxDue =
        std::ranges::find_if( g_xServerState.m_axLeavers, []( const auto& xLeaver ) { return xLeaver.m_fSecondsLeft <= 0.0f; } );
    if ( pxDue == g_xServerState.m_axLeavers.end() )
        return;
    // Looked up before the erase, after which pxDue may no longer be used.
    const int iMachine = Mireo_Network::FindMachineOfPlayer( pxDue->m_uPlayer );
    g_xServerState.m_axLeavers.erase( pxDue ); // first: what follows is told of as a leaving too
    // Closes the connection of the whole machine, and with it that of a second player there. The
    // host's own machine is left alone.
    if ( iMachine > MIREO_LOCAL_MACHINE )
        Mireo_Network::RemoveMachine( iMachine );
}

// Who has connected and never joins would keep a place from others for good. All are outside while a new map loads.
void Tovak_Game_Server::UpdateOutsiders( float fSeconds )
{
    for ( uint32_t uIndex = 0; uIndex < Mireo_Network::GetNumberOfPlayers(); ++uIndex )
    {
        const uint32_t uPlayer = Mireo_Network::GetPlayerGuid( uIndex );
        float& fOutside = g_xServerState.m_xSecondsOutside[uPlayer];
        // Starts from zero again whenever he has an active record, so the time counts one unbroken
        // stay outside. At 119.99 seconds a frame of 0.02 brings him to 120.01, and he is removed.
        fOutside = GetClients().FindClientInfo( uPlayer, true ) ? 0.0f : fOutside + fSeconds;
        // The host's own players may stay outside for any time.
        if ( fOutside < SERVER_OUTSIDER_SECONDS || Mireo_Network::FindMachineOfPlayer( uPlayer ) == MIREO_LOCAL_MACHINE )
            continue;
        Tovak_Game_Info::Log( "GAME SERVER: Player %u has connected without joining, and is REMOVED", uPlayer );
        Mireo_Network::RemovePlayer( uPlayer, MIREO_TERMINATION_TIMED_OUT );
    }
}

// ---- From them

bool Tovak_Game_Server::HandleMessage( const Mireo_Message* pxMessage )
{
    // A player's body may outlive the game.
    if ( !IsInitialised() && pxMessage->GetMsgID() != MIREO_MSG_PLAYER_LEFT )
        return false;

    // The sender of the message. For MIREO_MSG_PLAYER_LEFT the one who left is named in the body
    // instead.
    const uint32_t uPlayer = pxMessage->m_uFrom;
    switch ( pxMessage->GetMsgID() )
    {
    // Returns false although the server has acted on it, so that the caller doesn't take the
    // message as used up.
    case MIREO_MSG_PLAYER_LEFT:
        if ( Mireo_Message_PlayerLeft xLeft; pxMessage->Read( xLeft ) )
            ProcessLeave( xLeft.m_uPlayer );
        return false;
    case TOVAK_MSG_REQUEST_JOINGAME:
        Tovak_Game_Info::Log( "SERVER: Joingame Request RECEIVED" );
        ProcessJoinRequest( *pxMessage );
        return true;
    case TOVAK_MSG_KEEP_ALIVE: ProcessKeepAlive( uPlayer ); return true;
    // In a networked game the request is consumed without effect, so a client can't end the game
    // for the others.
    case TOVAK_MSG_REQUEST_SHUTDOWN:
        if ( !Tovak_Game_Mode::IsGameNetworked() )
            ProcessShutdownRequest( uPlayer );
        return true;
    default: return Tovak_Game_Mode::IsGameNetworked() && HandleMatchRequest( *pxMessage );
    }
}

bool Tovak_Game_Server::HandleMatchRequest( const Mireo_Message& xMessage )
{
    const uint32_t uPlayer = xMessage.m_uFrom;
    // Keeps the wish of whichever case reads it. A message that can't be read changes nothing, but
    // still counts as handled.
    int32_t iWanted = 0; // a skin or a team
    switch ( xMessage.GetMsgID() )
    {
    case TOVAK_MSG_REQUEST_SUICIDE: ProcessSuicide( uPlayer ); return true;
    // A wish to continue is counted by machine, readiness by player, so two players on one machine
    // give one of the first and two of the second.
    case TOVAK_MSG_CONTINUE: Tovak_Game_Server_Network::AddContinue( xMessage.m_iSourceMachine ); return true;
    case TOVAK_MSG_READY: Tovak_Game_Server_Network::AddReadyPlayer( uPlayer ); return true;
    case TOVAK_MSG_REQUEST_SKIN:
        if ( xMessage.Read( iWanted ) )
            ProcessChangeSkin( iWanted, uPlayer );
        return true;
    case TOVAK_MSG_REQUEST_TEAM:
        if ( xMessage.Read( iWanted ) )
            Tovak_Game_Server_Network::RequestTeamChange( uPlayer, iWanted );
        return true;
    default: return false;
    }
}

void Tovak_Game_Server::ProcessJoinRequest( const Mireo_Message& xMessage )
{
    const uint32_t uPlayer = xMessage.m_uFrom;
    Tovak_Message_JoinRequest xRequest;
    if ( !MIREO_VERIFY( xMessage.Read( xRequest ), "" ) )
        return SendClientError( uPlayer, TOVAK_TERMINATED_MALFORMED_REQUEST );

    // Must come before the search for a record: between maps the old records are still there, and
    // a player of the last map would be answered as if he had joined this one.
    if ( Server_IsBetweenMaps( xMessage ) )
        return SendClientError( uPlayer, TOVAK_TERMINATED_SERVER_NOT_READY );

    // One who asks again has missed the answers. His record, with the turns that he has had, stays as it is.
    if ( const Tovak_Client_Record* const pxClient = GetClients().FindClientInfo( uPlayer, true ) )
    {
        // Answered at 10.0 seconds, a repeat at 10.4 is passed over in silence and one at 12.0 is
        // answered in full again.
        if ( Mireo_Timers::GetNetworkTime() - pxClient->m_fLastAnswered >= SERVER_SOONEST_ANSWER )
            SendJoinAnswers( uPlayer );
        return;
    }

    // One who has asked for another mode is told the right one, and admitted.
    const Tovak_Message_ClientError xAnswer = Server_ValidateJoinRequest( xMessage, xRequest );
    if ( xAnswer.m_uReason != TOVAK_TERMINATED_NONE )
    {
        SendClientError( uPlayer, xAnswer.m_uReason, xAnswer.m_iValue );
        if ( xAnswer.m_uReason != TOVAK_TERMINATED_WRONG_GAME_MODE )
            return;
    }

    // Changes the request itself, so both players of the machine are admitted with the checked
    // skin.
    Server_CheckSkin( xRequest );
    AdmitPlayer( xRequest, uPlayer, 1 );
    if ( xRequest.m_uSecondPlayer != MIREO_GUID_UNREGISTERED )
    {
        AdmitPlayer( xRequest, xRequest.m_uSecondPlayer, 2 );
        // Both records are made and sent out before SendJoinAnswers, whose list of all clients
        // then holds the pair.
        SendClientInfo( xRequest.m_uSecondPlayer );
    }
    SendClientInfo( uPlayer );
    SendJoinAnswers( uPlayer );
    Tovak_Game_Info::Log( "GAME SERVER:  Joingame Request PROCESSED" );
}

void Tovak_Game_Server::AdmitPlayer( const Tovak_Client_Identity& xIdentity, uint32_t uPlayer, int iNumberAtMachine )
{
    Tovak_Game_Info::Log( "GAME SERVER:  Adding client [%u]", uPlayer );
    Tovak_Client_Record xClient = { xIdentity, uPlayer };
    xClient.m_bActive = true;
    // Time-outs are counted from here. Without it the next check could measure his silence from a
    // time before he came.
    xClient.m_fLastHeard = Mireo_Timers::GetNetworkTime();
    xClient.m_eStatus = TOVAK_CONNECTION_VALID;
    xClient.m_eConnectingState = TOVAK_CONNECTING_REQUEST_JOINGAME;
    // Before the strategy and the network part hear of him, so that his record can already be
    // found.
    GetClients().AddClient( xClient );

    // A body that exists already is kept and only joined to the new record; its skin isn't set
    // here.
    Tovak_ServerEntity_Player* pxPlayer = Tovak_ServerEntity_Player::FindByGuid( uPlayer );
    if ( !pxPlayer )
    {
        // The request holds one skin, which goes to the first player. For the second none is
        // named, and the choice is left to Create.
        const std::optional<int> iSkin = iNumberAtMachine == 1 ? std::optional( xIdentity.m_iSkin ) : std::nullopt;
        pxPlayer = Tovak_ServerEntity_Player::Create( uPlayer, iSkin );
        Tovak_Game_Info::Log( "GAME SERVER:  ServerEntity_Player %d (%u) Created", iNumberAtMachine, uPlayer );
    }
    GetStrategy().OnPlayerJoined( *pxPlayer );
    if ( Tovak_Game_Mode::IsGameNetworked() )
    {
        Tovak_Game_Server_Network::PutPlayerInGame( uPlayer );
        Tovak_Multiplayer_Voting_System::AddVoter( uPlayer );
    }
}

void Tovak_Game_Server::SendJoinAnswers( uint32_t uPlayer )
{
    // Noted for ProcessJoinRequest, which measures from here how soon a repeated request may be
    // answered.
    if ( Tovak_Client_Record* const pxClient = GetClients().FindClientInfo( uPlayer, true ) )
        pxClient->m_fLastAnswered = Mireo_Timers::GetNetworkTime();
    // The order matters: first the acceptance, then all records, then the settings, which let him
    // in. By then he knows who is playing.
    Tovak_Game_Info::SendToClients( Mireo_Network::AllocateMessage( TOVAK_MSG_JOINGAME_ACCEPTED ), uPlayer, true );
    Tovak_Game_Info::Log( "GAME SERVER:  Joingame Response sent." );
    SendAllClientInfo( uPlayer );
    if ( Tovak_Game_Mode::IsGameNetworked() )
        Tovak_Game_Server_Network::TellOfEarlierGames( uPlayer ); // first, for the settings let him in
    SendServerMessage( uPlayer, TOVAK_MSG_SERVER_SETTINGS, true );
    if ( Tovak_Game_Mode::IsGameNetworked() )
        Tovak_Game_Server_Network::BriefJoiner( uPlayer );
}

void Tovak_Game_Server::ProcessShutdownRequest( uint32_t uPlayer )
{
    Tovak_Game_Info::Log( "SERVER: Shutdown Request RECEIVED" );
    Tovak_Game_Info::Log( "GAME SERVER: Processing Shutdown Request" );
    // The same two messages as at the end of a mission, statistics first, but sent only to the
    // player who asked and with QUIT as the only flag.
    Tovak_Game_Info::SendToClients( Tovak_Score_System::CreateStatsUpdateMessage(), uPlayer, true );
    Tovak_Game_Info::Log( "GAME SERVER: Stats Update Message Sent to client." );
    const Tovak_Message_NextMission xQuit = { Tovak_Message_NextMission::QUIT };
    Tovak_Game_Info::SendToClients( Mireo_Network::CreateMessage( TOVAK_MSG_NEXT_MISSION, xQuit ), uPlayer, true );
    Tovak_Game_Info::Log( "GAME SERVER: Next Mission Message Sent to client." );
}

// It is told of twice: when he leaves or is removed, and when his machine's connection is closed.
void Tovak_Game_Server::ProcessLeave( uint32_t uPlayer )
{
    // Logged first, while the record still holds his name.
    Tovak_Game_Info::Log( "GAME SERVER: Player (%d) %S requested to leave the game", uPlayer, Server_GetName( uPlayer ) );
    // The body is told to go by a message and not deleted here, so the pointer serves for this
    // call only.
    if ( const Tovak_ServerEntity_Player* const pxBody = Tovak_ServerEntity_Player::FindByGuid( uPlayer ) )
        pxBody->SendMessage( Mireo_Network::AllocateMessage( MIREO_MSG_DESTRUCT ), uPlayer );
    // Only an active record is cleared and sent, so once it is inactive, being told of the same
    // leaving again sends nothing more to the others.
    if ( Tovak_Client_Record* const pxClient = GetClients().FindClientInfo( uPlayer, true ) )
    {
        pxClient->Clear();
        SendClientInfo( uPlayer );
    }
    Tovak_Game_Server_Network::ForgetPlayer( uPlayer );

    // A player of another machine stays connected for SERVER_LEAVER_SECONDS; UpdateLeavers counts
    // them down and then closes the connection. Until then Server_MayJoin refuses him.
    if ( Mireo_Network::FindMachineOfPlayer( uPlayer ) > MIREO_LOCAL_MACHINE )
        g_xServerState.m_axLeavers.push_back( { uPlayer, SERVER_LEAVER_SECONDS } );
}

void Tovak_Game_Server::ProcessKeepAlive( uint32_t uPlayer )
{
    // Someone who couldn't be put into the game doesn't get his time renewed by this message.
    if ( !MarkPlayerPresent( uPlayer ) )
        return;
    if ( Tovak_Client_Record* const pxClient = GetClients().FindClientInfo( uPlayer, true ) )
        pxClient->m_fLastHeard = Mireo_Timers::GetNetworkTime();
}

void Tovak_Game_Server::ProcessSuicide( uint32_t uPlayer )
{
    Tovak_ServerEntity_Player* const pxPlayer = Tovak_ServerEntity_Player::FindByGuid( uPlayer );
    // A request may arrive late: the body must exist and be alive, the record be active and the
    // game in progress, or nothing happens.
    if ( pxPlayer && !pxPlayer->IsDestroyed() && GetClients().FindClientInfo( uPlayer, true ) &&
         Tovak_Game_Server_Network::IsGameInProgress() )
        Tovak_Damage_System::ApplyFallingDamage( SERVER_SUICIDE_DAMAGE, uPlayer );
}

void Tovak_Game_Server::ProcessChangeSkin( int iSkin, uint32_t uPlayer )
{
    // The skin isn't changed here; the strategy of the running mode decides what becomes of the
    // wish. Without a body there is nothing to pass on.
    Tovak_ServerEntity_Player* const pxPlayer = Tovak_ServerEntity_Player::FindByGuid( uPlayer );
    if ( MIREO_VERIFY( pxPlayer, "Received change skin message for unknown player" ) )
        GetStrategy().OnSkinChanged( iSkin, *pxPlayer );
}
