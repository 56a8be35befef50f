/*
 * Creation, drawing and messages of this client entity go straight to MIREO_PENDING, whose result
 * Create and HandleMessage return.
 */
#include "Entity/Dynamic/Tovak_ClientEntity_BadGuy.h"

Tovak_ClientEntity_BadGuy* Tovak_ClientEntity_BadGuy::Create( const Mireo_Message* )
{
    return MIREO_PENDING( "create" );
}

void Tovak_ClientEntity_BadGuy::Render()
{
    MIREO_PENDING( "render" );
}

bool Tovak_ClientEntity_BadGuy::HandleMessage( const Mireo_Message* )
{
    return MIREO_PENDING( "handle message" );
}
