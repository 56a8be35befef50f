#include "Network/Tovak_Client.h"

#include "Core/Mireo_Assert.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Network/Mireo_Message.h"
#include "Network/Tovak_MsgID.h"

void Tovak_Client::HandleClientMessage( const Mireo_Message* pxMessage )
{
    switch ( pxMessage->GetMsgID() )
    {
    case TOVAK_MSG_JOINGAME_ACCEPTED:
    case TOVAK_MSG_CLIENT_ERROR: Tovak_Game_Client::HandleMessage( pxMessage ); break;
    default: {
        MIREO_PENDING( "route the messages for entities, damage, the game's status, scores and votes" );
    }
    }
}
