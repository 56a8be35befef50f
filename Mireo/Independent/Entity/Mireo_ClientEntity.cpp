/*
 * Keeps client halves in the client list for as long as they live, and blocks their GUIDs when
 * they go. The list finds an entity by its GUID, so the base must have it before AddEntity runs.
 */
#include "Entity/Mireo_ClientEntity.h"

#include "Entity/Mireo_Entity_System.h"
#include "Network/Mireo_NetMsg_System.h"

Mireo_ClientEntity::Mireo_ClientEntity() : Mireo_Entity( Mireo_Entity_System::PendingClientGuid::Take() )
{
    Mireo_Entity_System::AddEntity( Mireo_Entity_System::s_xClientEntities, this );
}

Mireo_ClientEntity::Mireo_ClientEntity( uint32_t uGuid ) : Mireo_Entity( uGuid )
{
    MIREO_ASSERT( uGuid != MIREO_GUID_UNREGISTERED, "uGuid!=MIREO_GUID_UNREGISTERED" );
    Mireo_Entity_System::AddEntity( Mireo_Entity_System::s_xClientEntities, this );
}

Mireo_ClientEntity::~Mireo_ClientEntity()
{
    Mireo_Entity_System::RemoveEntity( Mireo_Entity_System::s_xClientEntities, this );
    Mireo_NetMsg_System::RemoveEntity( m_uGuid );
    Mireo_Entity_System::NoteDestroyedGuid( m_uGuid );
}

// The GUID is noted here already, because lookups miss a marked entity and a late message could
// otherwise build a second one.
void Mireo_ClientEntity::MarkForDeletion()
{
    Mireo_Entity::MarkForDeletion();
    Mireo_Entity_System::NoteDestroyedGuid( m_uGuid );
}
