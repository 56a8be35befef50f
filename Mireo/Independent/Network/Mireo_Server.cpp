/*
 * Sorts the messages that have reached the server. Chat is recognised by its ID; the rest is
 * offered to Mireo_Platform_Network_GT2 first, and only what that does not handle goes on to the
 * game's handler. Team chat has no branch here, so it takes the same way as the rest.
 */
#include "Network/Mireo_Server.h"

#include "Core/Mireo_Assert.h"
#include "Network/Mireo_MessageRecords.h"
#include "Network/Mireo_Network.h"
#include "Network/Mireo_Platform_Network_GT2.h"

void Mireo_Server::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( pxMessage->GetMsgID() == MIREO_MSG_CHAT_ALL )
    {
        Mireo_Network::CopyAndSendMessage( pxMessage, MIREO_DEST_ALL_PLAYERS );
    }
    else if ( pxMessage->GetMsgID() == MIREO_MSG_CHAT_PRIVATE )
    {
        Mireo_Message_PrivateChat xChat;
        if ( pxMessage->Read( xChat ) )
            Mireo_Network::CopyAndSendMessage( pxMessage, MIREO_DEST_PLAYER, xChat.m_uRecipient );
    }
    else if ( !Mireo_Platform_Network_GT2::HandleServerMessage( *pxMessage ) )
    {
        // Without a handler the message is reported and dropped.
        const Mireo_MessageHandler pfnHandler = Mireo_Network::GetServerMessageHandler();
        if ( MIREO_VERIFY( pfnHandler, "This machine has been set to be server, but no server message handler has been provided "
                                       "for this project." ) )
            pfnHandler( pxMessage );
    }
}
