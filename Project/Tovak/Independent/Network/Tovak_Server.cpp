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
void Server_OnPlayerCreated( const Mireo_Message& xMessage )
{
    if ( uint32_t uPlayer = 0; xMessage.Read( uPlayer ) )
        Tovak_Multiplayer_Voting_System::AddVoter( uPlayer );
}

void Server_RelayTeamChat( const Mireo_Message& xMessage )
{
    Mireo_Message_Chat xLine;
    const Tovak_ServerEntity_Player* const pxSender =
        xMessage.Read( xLine ) ? Tovak_ServerEntity_Player::FindByGuid( xLine.m_uSender ) : nullptr;
    if ( !pxSender )
        return;

    Tovak_ServerEntity_Player::s_xPlayerList.ForEach( [&]( const Tovak_ServerEntity_Player& xPlayer ) {
        if ( Tovak_Game_Mode::AreTeamMates( pxSender->m_eTeam, xPlayer.m_eTeam ) )
            Mireo_Network::CopyAndSendMessage( &xMessage, MIREO_DEST_PLAYER, xPlayer.GetGuid() );
    } );
}
}

void Tovak_Server::HandleServerMessage( const Mireo_Message* pxMessage )
{
    switch ( pxMessage->GetMsgID() )
    {
    case MIREO_MSG_PLAYER_CREATED: Server_OnPlayerCreated( *pxMessage ); break;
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
