#include "Entity/Static/Tovak_Message_Building.h"

#include "Entity/Static/Tovak_ServerEntity_Building.h"
#include "Network/Mireo_NetMsg.h"

// The record can't say that it is inactive, only that nothing of it is there.
Tovak_Message_Building Tovak_Message_Building::Pack( const Tovak_ServerEntity_Building& xBuilding )
{
    Tovak_Message_Building xUpdate = { xBuilding.GetDamageStates() };
    if ( xBuilding.IsInactive() )
        xUpdate.m_aucStates.fill( TOVAK_BUILDING_PART_GONE );
    return xUpdate;
}

void Tovak_Message_Building::RegisterFields( Mireo_NetMsg& xType )
{
    xType.RegisterField( Mireo_FieldType_uchar, 0, uMIREO_NETMSG_BITS_PER_BYTE, GetNumFields(), Mireo_Threshold_AnyChange );
}
