/*
 * Decides which messages a client's machine may send to the server, and passes on those that the
 * server handles itself. MayClientSend holds a message against a table of ids, sizes and
 * addressees; HandleServerMessage picks the game server or the voting system by the id, or relays
 * team chat. Messages for a player's own body stand in the table only and have no case in the
 * switch. Neither function calls the other, so permission has to be asked for before a message is
 * handed over.
 */
#include "Network/Tovak_Server.h"

#include "Core/Mireo_Assert.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Mode.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Multiplayer/Tovak_Multiplayer_Voting_System.h"
#include "Network/Mireo_MessageRecords.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"

namespace
{
constexpr uint32_t SERVER_ANY_SIZE = UINT32_MAX; // its receiver reads it whole, or not at all

enum Server_Receiver
{
    // Addressed to MIREO_DEST_SERVER itself.
    SERVER_RECEIVER_GAME,
    // Addressed to a player, who must belong to the machine that sends it.
    SERVER_RECEIVER_OWN_BODY
};

// clang-format off
constexpr struct
{
    // The search stops at the first row with this id, so a second one would have no effect. A new
    // message for the game needs a case in HandleServerMessage too, or it ends in the default
    // there.
    uint16_t m_usMsgID;
    Server_Receiver m_eReceiver;
    // Must match exactly and is no upper limit: a vote of 8 bytes is refused where the row says 4,
    // and 0 means that no data may come along.
    uint32_t m_uSize; // bytes
} s_axServerClientMessages[] =
{
    { TOVAK_MSG_REQUEST_JOINGAME,      SERVER_RECEIVER_GAME,     SERVER_ANY_SIZE }, // a wrong one is answered
    { TOVAK_MSG_KEEP_ALIVE,            SERVER_RECEIVER_GAME,     0 },
    { TOVAK_MSG_REQUEST_SHUTDOWN,      SERVER_RECEIVER_GAME,     0 },
    { TOVAK_MSG_REQUEST_SKIN,          SERVER_RECEIVER_GAME,     4 },
    { TOVAK_MSG_REQUEST_SUICIDE,       SERVER_RECEIVER_GAME,     0 },
    { TOVAK_MSG_CONTINUE,              SERVER_RECEIVER_GAME,     0 },
    { TOVAK_MSG_READY,                 SERVER_RECEIVER_GAME,     0 },
    { TOVAK_MSG_REQUEST_TEAM,          SERVER_RECEIVER_GAME,     4 },
    { TOVAK_MSG_CAST_VOTE,             SERVER_RECEIVER_GAME,     4 },
    { TOVAK_MSG_START_KICK_VOTE,       SERVER_RECEIVER_GAME,     4 },
    { TOVAK_MSG_START_MAP_VOTE,        SERVER_RECEIVER_GAME,     4 },

    { TOVAK_MSG_PLAYER_INPUT,          SERVER_RECEIVER_OWN_BODY, SERVER_ANY_SIZE },
    { TOVAK_MSG_PLAYER_UPDATE_PACKAGE, SERVER_RECEIVER_OWN_BODY, SERVER_ANY_SIZE },
    { TOVAK_MSG_FIRE,                  SERVER_RECEIVER_OWN_BODY, SERVER_ANY_SIZE },
    { TOVAK_MSG_DROP_ITEM,             SERVER_RECEIVER_OWN_BODY, SERVER_ANY_SIZE },
    { TOVAK_MSG_ITEM_ACTION,           SERVER_RECEIVER_OWN_BODY, SERVER_ANY_SIZE },
    { TOVAK_MSG_ACTION_REQUEST,        SERVER_RECEIVER_OWN_BODY, SERVER_ANY_SIZE },
    { TOVAK_MSG_PLAYER_HIDDEN_MODE,    SERVER_RECEIVER_OWN_BODY, 4 },
    { TOVAK_MSG_PLAYER_FOV,            SERVER_RECEIVER_OWN_BODY, 4 },
    { TOVAK_MSG_RESPAWN_REQUEST,       SERVER_RECEIVER_OWN_BODY, SERVER_ANY_SIZE },
    { TOVAK_MSG_PLAYER_FACING,         SERVER_RECEIVER_OWN_BODY, 0 },
};
// clang-format on

void Server_RelayTeamChat( const Mireo_Message& xMessage )
{
    Mireo_Message_Chat xLine;
    // A line that can't be read is dropped just like one whose sender has no player here.
    const Tovak_ServerEntity_Player* const pxSender =
        xMessage.Read( xLine ) ? Tovak_ServerEntity_Player::FindByGuid( xLine.m_uSender ) : nullptr;
    if ( !pxSender )
        return;

    // The message goes on as it came, one copy for each player who passes the test. The sender is
    // in the list as well and is not left out.
    Tovak_ServerEntity_Player::s_xPlayerList.ForEach( [&]( const Tovak_ServerEntity_Player& xPlayer ) {
        // Who has no team yet is nobody's opponent, and would read both sides.
        if ( xPlayer.m_eTeam == pxSender->m_eTeam && Tovak_Game_Mode::AreTeamMates( pxSender->m_eTeam, xPlayer.m_eTeam ) )
            Mireo_Network::CopyAndSendMessage( &xMessage, MIREO_DEST_PLAYER, xPlayer.GetGuid() );
    } );
}
}

void Tovak_Server::HandleServerMessage( const Mireo_Message* pxMessage )
{
    switch ( pxMessage->GetMsgID() )
    {
    case MIREO_MSG_PLAYER_CREATED: break; // he counts once he has joined
    case MIREO_MSG_CHAT_TEAM: Server_RelayTeamChat( *pxMessage ); break;

    case MIREO_MSG_PLAYER_LEFT:
    case TOVAK_MSG_REQUEST_JOINGAME:
    case TOVAK_MSG_KEEP_ALIVE:
    case TOVAK_MSG_REQUEST_SHUTDOWN:
    case TOVAK_MSG_REQUEST_SKIN:
    case TOVAK_MSG_REQUEST_SUICIDE:
    case TOVAK_MSG_CONTINUE:
    case TOVAK_MSG_READY:
    case TOVAK_MSG_REQUEST_TEAM: Tovak_Game_Server::HandleMessage( pxMessage ); break;

    case TOVAK_MSG_CAST_VOTE:
    case TOVAK_MSG_START_KICK_VOTE:
    case TOVAK_MSG_START_MAP_VOTE: Tovak_Multiplayer_Voting_System::HandleRequest( *pxMessage ); break;

    default: MIREO_FAIL( "Unhandled message" );
    }
}

bool Tovak_Server::MayClientSend( const Mireo_Message& xMessage )
{
    // Has to come before the search, because these ids have no row and would be refused there.
    if ( xMessage.GetMsgID() < MIREO_MSG_PROJECT_START ) // chat: who hasn't joined can't be voted out
        return Tovak_Game_Server::GetClients().FindClientInfo( xMessage.m_uFrom, true );

    const auto pxRow =
        std::ranges::find( s_axServerClientMessages, xMessage.GetMsgID(), []( const auto& xRow ) { return xRow.m_usMsgID; } );
    // An id without a row is refused. This is tested first, since the row may not be read when the
    // search has come to the end.
    if ( pxRow == std::end( s_axServerClientMessages ) ||
         ( pxRow->m_uSize != SERVER_ANY_SIZE && pxRow->m_uSize != xMessage.GetDataSize() ) )
        return false;

    const auto fnIsSendersPlayer = [&]( uint32_t uPlayer ) {
        return Mireo_Network::FindMachineOfPlayer( uPlayer ) == xMessage.m_iSourceMachine;
    };
    // The addressee is the player here, so it is he who must live on the sending machine.
    if ( pxRow->m_eReceiver == SERVER_RECEIVER_OWN_BODY )
        return fnIsSendersPlayer( xMessage.m_uTo );
    const bool bForMachine = pxRow->m_usMsgID == TOVAK_MSG_CONTINUE; // which counts for all players of the machine
    // If machine 2 sends TOVAK_MSG_READY in the name of a player on machine 3, it is refused;
    // TOVAK_MSG_CONTINUE would pass.
    return xMessage.m_uTo == MIREO_DEST_SERVER && ( bForMachine || fnIsSendersPlayer( xMessage.m_uFrom ) );
}
