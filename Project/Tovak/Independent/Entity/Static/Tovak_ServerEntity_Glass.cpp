/*
 * Builds a pane's server and client halves from one record and shares its messages between two
 * bases. Destruct messages go to the physical object's handler, all others to the engine's glass.
 */
#include "Entity/Static/Tovak_ServerEntity_Glass.h"

#include "ChunkSystem/Mireo_Chunk_Entity.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Static/Tovak_ClientEntity_Glass.h"

void Tovak_ServerEntity_Glass::Create( uint32_t uGuid, Mireo_RecordCursor xRecord )
{
    const auto* const pxServerHalf = Mireo_Chunk_Entity::Create<Tovak_ServerEntity_Glass>( uGuid, xRecord );
    // Without a server half there is no GUID to pair with, so no client half is made either.
    if ( !pxServerHalf )
        return;

    // A message may have made the client half already.
    const Mireo_Entity_System::PendingClientGuid xPending( pxServerHalf->GetGuid() );
    // An existing client half is reused and reads the record; a second one would share its GUID.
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
