/*
 * Carries an object's physical state and two flags from the server half to the client half. Pack
 * joins the flags in one byte, and Apply takes them apart again with the same masks.
 */
#include "Entity/Static/Tovak_Message_StaticObject.h"

#include "Entity/Tovak_ClientEntity_PhysicalObject.h"
#include "Entity/Tovak_ServerEntity_PhysicalObject.h"
#include "Network/Mireo_NetMsg.h"

namespace
{
constexpr unsigned STATIC_STATE_INACTIVE = 0x1;
constexpr unsigned STATIC_STATE_DIRECTOR_BUSY = 0x2;
}

Tovak_Message_StaticObject Tovak_Message_StaticObject::Pack( const Tovak_ServerEntity_PhysicalObject& xObject )
{
    // An object both inactive and busy gives 0x1 | 0x2 = 0x3.
    const unsigned uState =
        ( xObject.IsInactive() ? STATIC_STATE_INACTIVE : 0 ) | ( xObject.IsDirectorBusy() ? STATIC_STATE_DIRECTOR_BUSY : 0 );
    return { .m_xObject = xObject.FillClientUpdate(), .m_ucState = static_cast<uint8_t>( uState ) };
}

void Tovak_Message_StaticObject::Apply( Tovak_ClientEntity_PhysicalObject& xObject, float fTime ) const
{
    xObject.SetHidden( m_ucState & STATIC_STATE_INACTIVE, fTime );
    xObject.SetDirectorBusy( m_ucState & STATIC_STATE_DIRECTOR_BUSY, fTime );
    xObject.ApplyClientUpdate( m_xObject, fTime );
}

void Tovak_Message_StaticObject::RegisterFields( Mireo_NetMsg& xType )
{
    Mireo_ServerEntity_PhysicalObject::RegisterUpdateFields( xType );
    // This is the one field that GetNumFields adds to the engine's; a further one must be counted
    // there too.
    xType.Register( &Tovak_Message_StaticObject::m_ucState, Mireo_Threshold_AnyChange );
}
