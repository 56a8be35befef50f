/*
 * Ties a server entity to the shared systems for as long as it lives. The constructor sees to its
 * GUID, then enters it in the list of server entities and in the scheduler; the destructor takes
 * it out of both and out of the network messages. In between, the update methods pass its one
 * scheduler entry on, and a reset reads the kept level record again.
 */
#include "Entity/Mireo_ServerEntity.h"

#include "Entity/Mireo_Entity_System.h"
#include "Entity/Mireo_LevelRecords.h"
#include "Network/Mireo_NetMsg_System.h"
#include "Network/Mireo_Network.h"

Mireo_ServerEntity::Mireo_ServerEntity( uint32_t uGuid ) : Mireo_Entity( uGuid )
{
    // Every machine builds some of the level's records, such as glass; but only the server may think up a GUID.
    if ( uGuid == MIREO_GUID_UNREGISTERED )
    {
        MIREO_ASSERT( Mireo_Network::IsServer(), "creating server entity on non-server machine" );
        // Must come before AddEntity, so that the entity enters the list with its final GUID.
        Mireo_Entity_System::AllocateGuid( *this, false );
    }
    Mireo_Entity_System::AddEntity( Mireo_Entity_System::s_xServerEntities, this );
    AddToUpdateList( true );
}

Mireo_ServerEntity::~Mireo_ServerEntity()
{
    Mireo_Entity_System::RemoveEntity( Mireo_Entity_System::s_xServerEntities, this );
    Mireo_NetMsg_System::RemoveEntity( m_uGuid );
    RemoveFromUpdateList();
}

uint32_t Mireo_ServerEntity::GetChunkSize()
{
    // The meter runs through the same Fields as reading and writing do, so the size follows any
    // change made there.
    Mireo_RecordCursor xMeter = Mireo_RecordCursor::Meter();
    Fields( xMeter );
    return xMeter.GetPosition();
}

bool Mireo_ServerEntity::ResetForMultiplayer()
{
    std::optional<Mireo_RecordCursor> xRecord = Mireo_LevelRecords::Find( m_uGuid );
    if ( !xRecord )
        return false;

    ReadChunk( *xRecord );
    // RequestOneUpdate would enter an entity that had left the list, so one that is not listed is
    // left out.
    if ( m_xSchedulerEntry.IsListed() )
        RequestOneUpdate();
    return true;
}

void Mireo_ServerEntity::Update()
{
    MIREO_FAIL( "shouldn't get here" );
}

void Mireo_ServerEntity::AddToUpdateList( bool bEveryPass )
{
    Mireo_Entity_System::s_xScheduler.Add( m_xSchedulerEntry, bEveryPass );
}

void Mireo_ServerEntity::RequestUpdate()
{
    Mireo_Entity_System::s_xScheduler.Request( m_xSchedulerEntry );
}

void Mireo_ServerEntity::RequestOneUpdate()
{
    Mireo_Entity_System::s_xScheduler.RequestOnce( m_xSchedulerEntry );
}

void Mireo_ServerEntity::RemoveFromUpdateList()
{
    Mireo_Entity_System::s_xScheduler.Remove( m_xSchedulerEntry );
}

bool Mireo_ServerEntity::HandleMessage( const Mireo_Message* pxMessage )
{
    // A null message also goes to the base class; only a destruct is dealt with here.
    if ( !pxMessage || pxMessage->GetMsgID() != MIREO_MSG_DESTRUCT )
        return Mireo_Entity::HandleMessage( pxMessage );

    Destroy();
    return true;
}
