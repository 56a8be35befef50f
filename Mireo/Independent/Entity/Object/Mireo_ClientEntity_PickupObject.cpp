/*
 * An update is split in two here: the item passes its own time check, the rest goes to the
 * physical object's ApplyUpdate, both under the message's sent time.
 */
#include "Entity/Object/Mireo_ClientEntity_PickupObject.h"

bool Mireo_ClientEntity_PickupObject::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !MIREO_VERIFY( pxMessage, "pxMessage" ) )
        return false;
    // A collected message is reported as handled though nothing is done with it here.
    if ( pxMessage->GetMsgID() != MIREO_MSG_PICKUP_CLIENTUPDATE )
        return pxMessage->GetMsgID() == MIREO_MSG_PICKUP_COLLECTED;

    if ( Mireo_Message_PickupObject_Update xUpdate; ReadUpdate( *pxMessage, xUpdate ) )
    {
        SetItem( xUpdate.m_uItem, pxMessage->m_fSentTime );
        ApplyUpdate( xUpdate.m_xObject, pxMessage->m_fSentTime );
    }
    return true;
}

void Mireo_ClientEntity_PickupObject::SetItem( uint32_t uItem, float fTime )
{
    if ( TakeIfNewer( m_fItemTime, fTime ) )
        m_uItem = uItem;
}
