/*
 * Packs a server tripwire into its record and registers the fields of an update. The wire's end
 * becomes the stake end, its start the grenade end.
 */
#include "Entity/Static/Tovak_Message_Tripwire.h"

#include "Entity/Static/Tovak_ServerEntity_Tripwire.h"
#include "Network/Mireo_NetMsg.h"

// An inactive one is withdrawn, for its state byte is not among the fields that are replicated.
Tovak_Message_Tripwire Tovak_Message_Tripwire::Pack( const Tovak_ServerEntity_Tripwire& xWire )
{
    // The static part is packed whole, though an update registers only the engine's fields of it.
    return { .m_xStatic = Tovak_Message_StaticObject::Pack( xWire ),
             .m_xStakeEnd = xWire.GetWireEnd(),
             .m_xGrenadeEnd = xWire.GetWireStart(),
             .m_uTeam = static_cast<uint32_t>( xWire.m_eTeam ),
             .m_uCarrierGuid = xWire.GetCarrierGuid(),
             .m_uState = ( xWire.IsInactive() ? STATE_WITHDRAWN : 0 ) | ( xWire.IsSetOff() ? STATE_SET_OFF : 0 ) };
}

void Tovak_Message_Tripwire::RegisterFields( Mireo_NetMsg& xType )
{
    Mireo_ServerEntity_PhysicalObject::RegisterUpdateFields( xType );
    xType.Register( &Tovak_Message_Tripwire::m_xStakeEnd, Mireo_Threshold_AnyChange );
    xType.Register( &Tovak_Message_Tripwire::m_xGrenadeEnd, Mireo_Threshold_AnyChange );
    xType.Register( &Tovak_Message_Tripwire::m_uCarrierGuid, Mireo_Threshold_AnyChange );
    // With this, four fields follow the engine's, as GetNumFields says. The team is not among
    // them.
    xType.Register( &Tovak_Message_Tripwire::m_uState, Mireo_Threshold_AnyChange );
}
