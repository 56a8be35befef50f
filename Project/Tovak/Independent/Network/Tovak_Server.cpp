#include "Network/Tovak_Server.h"

#include "Core/Mireo_Assert.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Network/Mireo_Message.h"
#include "Network/Tovak_MsgID.h"

void Tovak_Server::HandleServerMessage( const Mireo_Message* pxMessage )
{
    switch ( pxMessage->GetMsgID() )
    {
    case TOVAK_MSG_REQUEST_JOINGAME: Tovak_Game_Server::HandleMessage( pxMessage ); break;
    default: {
        MIREO_PENDING( "route players who come and go, team chat, the other requests and votes" );
    }
    }
}
