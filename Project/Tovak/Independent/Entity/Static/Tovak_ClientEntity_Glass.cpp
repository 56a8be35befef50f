/*
 * Gives the engine's pane first claim on each message and passes on to the physical object what it
 * leaves.
 */
#include "Entity/Static/Tovak_ClientEntity_Glass.h"

#include "Entity/Object/Mireo_ServerEntity_Glass.h"
#include "Network/Mireo_Network.h"

void Tovak_ClientEntity_Glass::MarkForDeletion()
{
    Mireo_ClientEntity_Glass::MarkForDeletion();
    // Both halves go by the same guid, so the client's own finds the server half.
    Mireo_ServerEntity_Glass* const pxServerHalf = Mireo_ServerEntity_Glass::s_xGlassList.FindObject( m_uGuid );
    if ( pxServerHalf && !Mireo_Network::IsServer() )
        pxServerHalf->MarkForDeletion();
}

bool Tovak_ClientEntity_Glass::HandleMessage( const Mireo_Message* pxMessage )
{
    return Mireo_ClientEntity_Glass::HandleMessage( pxMessage ) || Tovak_ClientEntity_PhysicalObject::HandleMessage( pxMessage );
}
