#include "Network/Tovak_Client.h"

#include "Camera/Tovak_Camera_Effects_System.h"
#include "Core/Mireo_Assert.h"
#include "Damage/Tovak_Damage_System.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Game/Tovak_Game_Core.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Multiplayer/Tovak_Multiplayer_Voting_System.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"
#include "Scoring/Tovak_Score_System.h"

namespace
{
// What the server tells all machines reaches one too that is still on its way into the game. It has no use for any of that, and
// learns the state of the match with the answer to its request. Only what is for its own player counts already.
bool Client_IsConcerned( const Mireo_Message& xMessage )
{
    return !Mireo_Network::IsExternalNetworkActive() || Tovak_Game_Client::IsGameJoined() ||
           xMessage.GetMsgID() == TOVAK_MSG_JOINGAME_ACCEPTED || xMessage.GetMsgID() == TOVAK_MSG_CLIENT_ERROR ||
           Tovak_Game_Core::FindPlayerByGuid( xMessage.m_uFrom );
}

void Client_DeliverIfThere( Mireo_Entity* pxEntity, const Mireo_Message* pxMessage )
{
    if ( pxEntity )
        pxEntity->HandleMessage( pxMessage );
}
}

void Tovak_Client::HandleClientMessage( const Mireo_Message* pxMessage )
{
    if ( !Client_IsConcerned( *pxMessage ) )
        return;

    const uint32_t uFrom = pxMessage->m_uFrom;
    switch ( pxMessage->GetMsgID() )
    {
    case TOVAK_MSG_INVENTORY_ADD:
    case TOVAK_MSG_INVENTORY_ITEM:
    case TOVAK_MSG_ITEM_SHOT_OFF:
    case TOVAK_MSG_RESPAWN_RESET:
    case TOVAK_MSG_PLAYER_KILLER:
    case TOVAK_MSG_CONSOLE:
    case TOVAK_MSG_CONSOLE_HASHED:
    case TOVAK_MSG_CONSOLE_RESET:
    case TOVAK_MSG_DIRECTOR_ACTION_DONE:
    case TOVAK_MSG_DECREMENT_PLANTABLE:
    case TOVAK_MSG_ACTION_OFFER:
    case TOVAK_MSG_PLAYER_POSTURE: {
        Tovak_PlayerEntity* const pxEntity = Tovak_Game_Core::FindPlayerByGuid( uFrom );
        if ( MIREO_VERIFY( pxEntity, "Couldn't find local player" ) )
            pxEntity->HandleMessage( pxMessage );
        break;
    }
    case TOVAK_MSG_PLAYER_FACING: Client_DeliverIfThere( Tovak_Game_Core::FindPlayerByGuid( uFrom ), pxMessage ); break;

    case TOVAK_MSG_FIRE_NOTIFY:
    case TOVAK_MSG_FIRE_NOTIFY_TRACER:
    case TOVAK_MSG_STOP_FIRING: Client_DeliverIfThere( Tovak_ClientEntity_Human::FindByGuid( uFrom ), pxMessage ); break;

    case TOVAK_MSG_IMPACT: Tovak_Damage_System::HandleImpactMessage( pxMessage ); break;
    case TOVAK_MSG_DECAL: Tovak_Damage_System::HandleDecalMessage( pxMessage ); break;
    case TOVAK_MSG_EXPLOSION: Tovak_Damage_System::HandleExplosionMessage( pxMessage ); break;
    case TOVAK_MSG_CAMERA_EFFECT: Tovak_Camera_Effects_System::HandleMessage( pxMessage ); break;

    case TOVAK_MSG_JOINGAME_ACCEPTED:
    case TOVAK_MSG_CLIENT_ERROR:
    case TOVAK_MSG_CLIENT_INFO:
    case TOVAK_MSG_NEXT_MISSION:
    case TOVAK_MSG_GAME_INFO:
    case TOVAK_MSG_GAME_STATE:
    case TOVAK_MSG_SERVER_SETTINGS:
    case TOVAK_MSG_GAME_ENDED:
    case TOVAK_MSG_ALL_TARGETS_DEAD:
    case TOVAK_MSG_MARK_TIME:
    case TOVAK_MSG_TEAM_REPLY: Tovak_Game_Client::HandleMessage( pxMessage ); break;

    case TOVAK_MSG_FRAGCOUNTS:
    case TOVAK_MSG_PLAYERSTATS:
    case TOVAK_MSG_MPSTATS:
    case TOVAK_MSG_TEAMSCORES:
        if ( Tovak_Score_System::IsClientRunning() )
            Tovak_Score_System::HandleScoreMessage( pxMessage );
        break;

    case TOVAK_MSG_VOTE_TEXT: // for this machine alone
        Tovak_Multiplayer_Voting_System::ForgetOwnVotes();
        for ( const auto& pxPlayer : Tovak_Game_Core::GetPlayers() )
            pxPlayer->HandleMessage( pxMessage );
        break;
    case TOVAK_MSG_VOTE_STATE:
        if ( !Tovak_Game_Server::IsInitialised() )
            Tovak_Multiplayer_Voting_System::ApplyVotingState( *pxMessage );
        break;

    default: MIREO_FAIL( "Unhandled message" );
    }
}
