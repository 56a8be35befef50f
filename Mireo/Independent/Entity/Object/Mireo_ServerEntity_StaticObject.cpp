/*
 * Gives a placed object its static dynamics block and holds back its client updates once the first
 * has gone out, unless a network game or its destruction calls for more.
 */
#include "Entity/Object/Mireo_ServerEntity_StaticObject.h"

#include "Dynamics/Mireo_Dynamics_System.h"
#include "Network/Mireo_Network.h"

#include <utility>

namespace
{
constexpr uint32_t SERVER_STATIC_OBJECT_VERSION = 0;
}

Mireo_ServerEntity_StaticObject::Mireo_ServerEntity_StaticObject( bool bCreateDynamics )
    : Mireo_ServerEntity( MIREO_GUID_UNREGISTERED )
{
    m_usClassification = MireoEntityClass_StaticObject;
    SetObjectFlag( OBJECT_STATIC, true );

    if ( bCreateDynamics )
        Mireo_Dynamics_System::CreateBlock( m_pxDynamicObject, MIREO_DYNAMIC_BLOCK_STATIC );
    // Null when the derived class asked for no block.
    if ( m_pxDynamicObject )
        m_pxDynamicObject->m_bKeepFlag400 = true;
}

void Mireo_ServerEntity_StaticObject::Fields( Mireo_RecordCursor& xRecord )
{
    // Only a version is stored, but it must still be read to keep the record in step.
    const uint32_t uVersion = xRecord.Version( SERVER_STATIC_OBJECT_VERSION );
    MIREO_ASSERT( uVersion <= SERVER_STATIC_OBJECT_VERSION, "xData.m_iVersion == ChunkData::CURRENT_VERSION" );
}

void Mireo_ServerEntity_StaticObject::Update()
{
    // The exchange stands first so that the flag is set at the first call, whatever the other
    // conditions say.
    if ( !std::exchange( m_bUpdateSent, true ) || Mireo_Network::IsExternalNetworkActive() || IsDestroyed() )
        SendClientUpdate( Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, FillClientUpdate(), m_usClassification ) );
}
