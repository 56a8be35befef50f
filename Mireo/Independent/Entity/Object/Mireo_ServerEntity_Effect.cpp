#include "Entity/Object/Mireo_ServerEntity_Effect.h"

#include "Entity/Object/Mireo_EffectRecords.h"
#include "Network/Mireo_Message.h"

Mireo_Message_Effect Mireo_ServerEntity_Effect::Describe( Command eCommand ) const
{
    return { .m_xEffect = { m_uTemplateID, m_xPosition, m_xOrientation.GetColumn( 2 ) },
             .m_uGuid = GetGuid(),
             .m_bStop = eCommand == COMMAND_STOP,
             .m_bCreateOnly = eCommand == COMMAND_CREATE_ONLY };
}

void Mireo_ServerEntity_Effect::SendToClients( Mireo_Message* pxMessage ) const
{
    if ( pxMessage )
        pxMessage->m_bReliable = true;
    SendMessage( pxMessage, MIREO_DEST_CLIENT_ENTITY );
}
