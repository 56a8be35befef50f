/*
 * Gives an actor its object flag and its dynamics block, and keeps it in the actor list for as
 * long as it lives.
 */
#include "Entity/Object/Mireo_ServerEntity_Actor.h"

#include "Dynamics/Mireo_Dynamics_System.h"

namespace
{
constexpr uint32_t ACTOR_VERSION = 0;
}

// Mireo_ServerEntity is a virtual base, so the most derived class constructs it and the GUID given
// here is then ignored.
Mireo_ServerEntity_Actor::Mireo_ServerEntity_Actor() : Mireo_ServerEntity( MIREO_GUID_UNREGISTERED )
{
    SetObjectFlag( OBJECT_ACTOR, true );
    Mireo_Dynamics_System::CreateBlock( m_pxDynamicObject, MIREO_DYNAMIC_BLOCK_DYNAMIC );
    s_xActorList.Add( this );
}

Mireo_ServerEntity_Actor::~Mireo_ServerEntity_Actor()
{
    s_xActorList.Remove( this );
}

void Mireo_ServerEntity_Actor::Fields( Mireo_RecordCursor& xRecord )
{
    const uint32_t uVersion = xRecord.Version( ACTOR_VERSION );
    MIREO_ASSERT( uVersion <= ACTOR_VERSION, "xData.m_iVersion == ChunkData::CURRENT_VERSION" );
}
