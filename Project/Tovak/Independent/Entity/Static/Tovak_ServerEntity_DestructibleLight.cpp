/*
 * Joins the engine's lamp to the static object: a record holds the lamp's fields first and the
 * static object's after them, and an update is the lamp's own with the light taken out while
 * inactive.
 */
#include "Entity/Static/Tovak_ServerEntity_DestructibleLight.h"

#include "Entity/Object/Mireo_LightRecords.h"
#include "Network/Mireo_Network.h"

Tovak_ServerEntity_DestructibleLight::Tovak_ServerEntity_DestructibleLight( uint32_t uGuid )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_StaticObject( uGuid )
{
}

void Tovak_ServerEntity_DestructibleLight::Fields( Mireo_RecordCursor& xRecord )
{
    Mireo_ServerEntity_DestructibleLight::Fields( xRecord );
    Tovak_ServerEntity_StaticObject::Fields( xRecord );
}

void Tovak_ServerEntity_DestructibleLight::Update()
{
    Mireo_Message_DestructibleLight_Update xUpdate = FillLightUpdate();
    if ( IsInactive() )
    {
        // Only the outgoing message is darkened. The lamp keeps its own values, so the next update
        // after activation shows it lit again.
        xUpdate.m_xLight.m_fRange = 0.0f;
        xUpdate.m_xLight.m_ucFlags &= ~MIREO_LIGHT_HAS_GLOW;
    }
    SendClientUpdate( Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, xUpdate, m_usClassification ) );
}
