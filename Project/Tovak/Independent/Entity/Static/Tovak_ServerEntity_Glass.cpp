#include "Entity/Static/Tovak_ServerEntity_Glass.h"

#include "ChunkSystem/Mireo_Chunk_Entity.h"
#include "Damage/Tovak_Damage_Message.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Static/Tovak_ClientEntity_Glass.h"

namespace
{
constexpr float GLASS_HIT_STRENGTH = 0.1f; // a blast's is up to 1
}

void Tovak_ServerEntity_Glass::Create( uint32_t uGuid, Mireo_RecordCursor xRecord )
{
    const auto* const pxServerHalf = Mireo_Chunk_Entity::Create<Tovak_ServerEntity_Glass>( uGuid, xRecord );
    if ( !pxServerHalf )
        return;

    // A message may have made the client half already.
    const Mireo_Entity_System::PendingClientGuid xPending( pxServerHalf->GetGuid() );
    Tovak_ClientEntity_PhysicalObject* const pxClientHalf =
        Tovak_ClientEntity_PhysicalObject::FindByGuid( pxServerHalf->GetGuid() );
    ( pxClientHalf ? pxClientHalf : new Tovak_ClientEntity_Glass )->ReadChunk( xRecord );
}

bool Tovak_ServerEntity_Glass::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( pxMessage && pxMessage->GetMsgID() == MIREO_MSG_DESTRUCT )
        return Tovak_ServerEntity_PhysicalObject::HandleMessage( pxMessage );
    return Mireo_ServerEntity_Glass::HandleMessage( pxMessage );
}

void Tovak_ServerEntity_Glass::ApplyDamage( const Tovak_ImpactData& xImpact, uint32_t /*uExceptForPlayer*/ )
{
    if ( xImpact.HasFlag( TOVAK_IMPACT_BULLET ) || xImpact.HasFlag( TOVAK_IMPACT_KNIFE ) ||
         xImpact.HasFlag( TOVAK_IMPACT_PROJECTILE ) )
        Smash( xImpact.m_xPosition, GLASS_HIT_STRENGTH, xImpact.m_xDirection );
}
