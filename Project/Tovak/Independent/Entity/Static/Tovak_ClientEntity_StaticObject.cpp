/*
 * Sends create and update messages to the virtual OnStateMessage, which derived classes replace,
 * and the others to the physical object. Start applies the create message before it makes the
 * dynamics, so they find the state in place.
 */
#include "Entity/Static/Tovak_ClientEntity_StaticObject.h"

#include "Entity/Static/Tovak_Message_StaticObject.h"
#include "Network/Tovak_MsgID.h"

void Tovak_ClientEntity_StaticObject::Start( const Mireo_Message* pxMessage )
{
    HandleMessage( pxMessage );
    CreateDynamics();
}

bool Tovak_ClientEntity_StaticObject::HandleMessage( const Mireo_Message* pxMessage )
{
    const uint16_t usMsgID = pxMessage ? pxMessage->GetMsgID() : uint16_t{ MIREO_MSG_NONE };
    // A null message leaves here, so the dereference below is sound.
    if ( usMsgID != MIREO_MSG_CLIENTUPDATE && usMsgID != TOVAK_MSG_CLIENTCREATE )
        return Tovak_ClientEntity_PhysicalObject::HandleMessage( pxMessage );

    OnStateMessage( *pxMessage );
    if ( usMsgID == MIREO_MSG_CLIENTUPDATE )
        GetCollisionObject();
    return true;
}

void Tovak_ClientEntity_StaticObject::OnStateMessage( const Mireo_Message& xMessage )
{
    if ( Tovak_Message_StaticObject xUpdate; ReadUpdate( xMessage, xUpdate ) )
        xUpdate.Apply( *this, xMessage.m_fSentTime );
}
