#include "Entity/Static/Tovak_ServerEntity_AdvancedLight.h"

#include "Entity/Mireo_Entity_System.h"
#include "Network/Mireo_Message.h"

// Its block is no static one, for it may follow something.
Tovak_ServerEntity_AdvancedLight::Tovak_ServerEntity_AdvancedLight( uint32_t uGuid )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_StaticObject( false ),
      Tovak_ServerEntity_StaticObject( uGuid, MIREO_DYNAMIC_BLOCK_EXTERNAL )
{
    if ( m_pxDynamicObject )
        m_pxDynamicObject->m_bIgnore = true;
}

void Tovak_ServerEntity_AdvancedLight::Fields( Mireo_RecordCursor& xRecord )
{
    Mireo_ServerEntity_AdvancedLight::Fields( xRecord );
    Tovak_ServerEntity_StaticObject::Fields( xRecord );
}

void Tovak_ServerEntity_AdvancedLight::Process()
{
    Tovak_ServerEntity_StaticObject::Process();
    Mireo_ServerEntity_AdvancedLight::Process();
}

bool Tovak_ServerEntity_AdvancedLight::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !Mireo_ServerEntity_AdvancedLight::HandleMessage( pxMessage ) )
        return Tovak_ServerEntity_StaticObject::HandleMessage( pxMessage );

    // A new client half needs one too: only updates say whether it is on.
    if ( pxMessage->GetMsgID() != MIREO_MSG_REQUEST_CLIENTCREATE )
        RequestOneUpdate();
    else if ( Mireo_Entity_System::FindClientEntity( m_uGuid ) )
        Update();
    return true;
}
