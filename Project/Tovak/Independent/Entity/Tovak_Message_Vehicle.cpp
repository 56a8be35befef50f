#include "Entity/Tovak_Message_Vehicle.h"

#include "Animation/Tovak_AnimStates.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"
#include "Entity/Dynamic/Tovak_VehicleState.h"

namespace
{
constexpr int VEHICLE_FIRST_DOOR_ANIM = TOVAK_ANIM_TANK_SECONDARY_HATCH_OPEN;
constexpr int VEHICLE_LAST_DOOR_ANIM = TOVAK_ANIM_VEHICLE_SECONDARY_DOOR_RPASS2_EXIT;
static_assert( ( 2u << ( VEHICLE_LAST_DOOR_ANIM - VEHICLE_FIRST_DOOR_ANIM ) ) - 1 == TOVAK_VEHICLE_DOORS );

uint32_t Vehicle_GetDoorMask( int eDoorAnim )
{
    return MIREO_VERIFY( eDoorAnim >= VEHICLE_FIRST_DOOR_ANIM && eDoorAnim <= VEHICLE_LAST_DOOR_ANIM, "Not a door anim" )
               ? 1u << ( eDoorAnim - VEHICLE_FIRST_DOOR_ANIM )
               : 0;
}
}

bool Tovak_Message_Vehicle::GetDoorAnimBit( uint32_t uStateFlags, int eDoorAnim )
{
    return uStateFlags & Vehicle_GetDoorMask( eDoorAnim );
}

void Tovak_Message_Vehicle::SetDoorAnimBit( uint32_t& uStateFlags, int eDoorAnim, bool bSet )
{
    const uint32_t uMask = Vehicle_GetDoorMask( eDoorAnim );
    uStateFlags = bSet ? uStateFlags | uMask : uStateFlags & ~uMask;
}

void Tovak_Message_VehiclePassenger::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_uStateFlags, m_uPassenger, m_iSeat, m_usAnim );
    xRecord.Skip( 2 );
}
