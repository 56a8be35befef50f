/*
 * Registers the rat's behaviour after the physical object's fields, to be sent on any change.
 */
#include "Entity/Tovak_Message_Rat.h"

#include "Network/Mireo_NetMsg.h"

void Tovak_Message_Rat::RegisterFields( Mireo_NetMsg& xType )
{
    Tovak_Message_PhysicalObject::RegisterFields( xType );
    xType.Register( &Tovak_Message_Rat::m_uBehaviour, Mireo_Threshold_AnyChange );
}
