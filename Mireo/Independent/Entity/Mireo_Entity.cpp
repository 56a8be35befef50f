/*
 * Gives entities their way out and their way to send messages. Marking queues an entity for
 * deletion, and the destructor takes it out of the queue, so a marked one may still be deleted
 * outright. A destruct message marks whoever handles it.
 */
#include "Entity/Mireo_Entity.h"

#include "Entity/Mireo_Entity_System.h"
#include "Network/Mireo_Network.h"

Mireo_Entity::~Mireo_Entity()
{
    if ( IsMarkedForDeletion() )
        Mireo_Entity_System::CancelDeletion( *this );
}

void Mireo_Entity::MarkForDeletion()
{
    // A second mark would take a new slot and leave the old one pointing here, so the entity would
    // be deleted twice.
    if ( !IsMarkedForDeletion() )
        Mireo_Entity_System::QueueDeletion( *this );
}

void Mireo_Entity::Destroy()
{
    MarkForDeletion();
    SendReliably( Mireo_Network::AllocateMessage( MIREO_MSG_DESTRUCT ) );
}

bool Mireo_Entity::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !MIREO_VERIFY( pxMessage, "pxMessage" ) )
        return false;

    if ( pxMessage->GetMsgID() != MIREO_MSG_DESTRUCT )
    {
        MIREO_FAIL( "Unhandled message (To: %d From: %d ID:%d)", pxMessage->m_uTo, pxMessage->m_uFrom, pxMessage->GetMsgID() );
        return false;
    }
    MarkForDeletion();
    return true;
}

void Mireo_Entity::SendMessage( Mireo_Message* pxMessage, uint32_t uTo, float fDelay ) const
{
    MIREO_ASSERT( m_uGuid != MIREO_GUID_UNREGISTERED, "Unregistered entity!" );
    MIREO_ASSERT( fDelay >= 0.0f, "negative delay time" );
    if ( !pxMessage )
        return;

    pxMessage->m_uTo = uTo == MIREO_GUID_UNREGISTERED ? m_uGuid : uTo;
    // Client halves are found by From, not To, so this must be the sender's own GUID.
    pxMessage->m_uFrom = m_uGuid;
    Mireo_Network::SendMessage( pxMessage );
}

void Mireo_Entity::SendReliably( Mireo_Message* pxMessage, uint32_t uTo ) const
{
    if ( pxMessage )
        pxMessage->m_bReliable = true;
    SendMessage( pxMessage, uTo );
}
