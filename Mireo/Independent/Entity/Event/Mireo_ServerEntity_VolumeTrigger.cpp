/*
 * Fires when the current camera's position is in the box. The base's Process makes the test, so it
 * runs only while the trigger is active.
 */
#include "Entity/Event/Mireo_ServerEntity_VolumeTrigger.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"

namespace
{
constexpr uint32_t VOLUMETRIGGER_VERSION = 0;
}

Mireo_ServerEntity_VolumeTrigger::Mireo_ServerEntity_VolumeTrigger( uint32_t uGuid, bool bActive, const Mireo_AABB& xBox )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_Trigger( bActive ), m_xBox( xBox )
{
    m_usClassification = MireoEntityClass_VolumeTrigger;
}

void Mireo_ServerEntity_VolumeTrigger::Fields( Mireo_RecordCursor& xRecord )
{
    Mireo_ServerEntity_Trigger::Fields( xRecord );

    const uint32_t uVersion = xRecord.Version( VOLUMETRIGGER_VERSION );
    MIREO_ASSERT( uVersion <= VOLUMETRIGGER_VERSION, "version==0" );
    xRecord.Field( m_xBox );
}

bool Mireo_ServerEntity_VolumeTrigger::IsTriggered()
{
    if ( !m_xBox.ContainsPoint( Mireo_Camera::GetCurrentCamera().m_xPosition ) )
        return false;

    // Cleared before the base sends the triggered block, so if that block leads to a new
    // activation, the activation isn't undone here.
    m_bActive = false;
    return true;
}
