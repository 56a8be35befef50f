/*
 * Registers the update records of vehicles, tanks and gun nests, and handles the door bits in a
 * vehicle's state flags. Each RegisterFields first calls that of the record embedded at its start,
 * so the fields run from the actor's outwards. The door accessors share one helper, which maps a
 * run of animation states to bits from 0 up.
 */
#include "Entity/Tovak_Message_Vehicle.h"

#include "Animation/Tovak_AnimStates.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"
#include "Network/Mireo_NetMsg.h"

namespace
{
constexpr float VEHICLE_LEAST_CHANGE = 0.01f; // of a speed or an angle, to be worth sending

constexpr int VEHICLE_FIRST_DOOR_ANIM = TOVAK_ANIM_TANK_SECONDARY_HATCH_OPEN;
constexpr int VEHICLE_LAST_DOOR_ANIM = TOVAK_ANIM_VEHICLE_SECONDARY_DOOR_RPASS2_EXIT;
// TOVAK_VEHICLE_DOORS must be exactly one low bit for each state of the range: three states would
// give ( 2u << 2 ) - 1 = 7. A state added between the two ends fails here until the constant
// follows.
static_assert( ( 2u << ( VEHICLE_LAST_DOOR_ANIM - VEHICLE_FIRST_DOOR_ANIM ) ) - 1 == TOVAK_VEHICLE_DOORS );

// The empty mask for any other state makes the getter say false and the setter leave the flags as
// they were.
uint32_t Vehicle_GetDoorMask( int eDoorAnim )
{
    return MIREO_VERIFY( eDoorAnim >= VEHICLE_FIRST_DOOR_ANIM && eDoorAnim <= VEHICLE_LAST_DOOR_ANIM, "Not a door anim" )
               ? 1u << ( eDoorAnim - VEHICLE_FIRST_DOOR_ANIM )
               : 0;
}
}

void Tovak_Message_Vehicle::RegisterFields( Mireo_NetMsg& xType )
{
    Tovak_Message_Actor::RegisterFields( xType );
    xType.Register( &Tovak_Message_Vehicle::m_iVehicleType, Mireo_Threshold_AnyChange );
    xType.Register( &Tovak_Message_Vehicle::m_fSpeed, Mireo_Threshold_Magnitude, VEHICLE_LEAST_CHANGE );
    xType.Register( &Tovak_Message_Vehicle::m_uBrokenParts, Mireo_Threshold_AnyChange );
    xType.Register( &Tovak_Message_Vehicle::m_auPassengers, Mireo_Threshold_AnyChange );
    xType.Register( &Tovak_Message_Vehicle::m_uStateFlags, Mireo_Threshold_AnyChange );
}

void Tovak_Message_Tank::RegisterFields( Mireo_NetMsg& xType )
{
    Tovak_Message_Vehicle::RegisterFields( xType );
    xType.Register( &Tovak_Message_Tank::m_afRotations, Mireo_Threshold_Magnitude, VEHICLE_LEAST_CHANGE );
    xType.Register( &Tovak_Message_Tank::m_afElevations, Mireo_Threshold_AnyChange );
}

// Type, gun and rounds travel as one word.
void Tovak_Message_MachineGunNest::RegisterFields( Mireo_NetMsg& xType )
{
    Tovak_Message_Actor::RegisterFields( xType );
    // Takes the four bytes straight after the actor, so the nest type, gun type and rounds must
    // stay there, in front of the rotation.
    xType.RegisterField( Mireo_FieldType_uint, sizeof( Tovak_Message_Actor ), sizeof( uint32_t ) * uMIREO_NETMSG_BITS_PER_BYTE, 1,
                         Mireo_Threshold_AnyChange );
    xType.Register( &Tovak_Message_MachineGunNest::m_fRotation, Mireo_Threshold_Magnitude, VEHICLE_LEAST_CHANGE );
    xType.Register( &Tovak_Message_MachineGunNest::m_fElevation, Mireo_Threshold_Magnitude, VEHICLE_LEAST_CHANGE );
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
    // Fills up the two-byte animation to a whole word: 4 + 4 + 4 + 2 + 2 = 16 bytes.
    xRecord.Skip( 2 );
}
