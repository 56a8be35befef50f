/*
 * Chooses the animation states for the people in a vehicle and for the doors they use: getting in
 * and out, sitting, riding and dying. Seats are numbered from the driver's 0, and most results are
 * a first state plus an offset, so the order of the animation enum matters throughout. A seat's
 * transfer comes from a table by base type, its door from the side door count or else from one
 * door shared by the class. IsDoorAnimValid() runs the door sum backwards and asks the transfer
 * table whether somebody is shown at that door. Nothing is stored between calls.
 */
#include "Animation/Tovak_Animation_Vehicle.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Random.h"

#include <algorithm>

namespace
{
constexpr int DRIVER_SEAT = 0;
constexpr int FRONT_SEATS = 2;
constexpr int STATES_PER_DOOR = 2; // entering, then leaving

// The states of so many seats follow one another.
struct Seats_Run
{
    int m_iFirstState = TOVAK_ANIM_NULL;
    // At the default of 0 no seat passes the test in GetSeatTransferAnim(), so an empty run means
    // that nothing is shown.
    int m_iSeats = 0;
};

// The two directions are counted apart, since more seats may be shown leaving than entering: 3 and
// 4 for the T34, none and 4 for the Tiger. Rows are looked up by base type, so one with any other
// type would never be found.
struct Seats_Transfers
{
    Tovak_Vehicle_Type m_eBaseType;
    Seats_Run m_xEntering;
    Seats_Run m_xLeaving;
};

// clang-format off
constexpr Seats_Transfers s_axTransfers[] =
{
    { TOVAK_VEHICLE_T34,        { TOVAK_ANIM_SPECIAL_T34_DRIVER_ENTER, 3 },       { TOVAK_ANIM_SPECIAL_T34_DRIVER_EXIT, 4 }         },
    { TOVAK_VEHICLE_IS_2,       { TOVAK_ANIM_SPECIAL_IS_2_DRIVER_ENTER, 3 },      { TOVAK_ANIM_SPECIAL_IS_2_DRIVER_EXIT, 4 }        },
    { TOVAK_VEHICLE_KINGTIGER,  {},                                               { TOVAK_ANIM_SPECIAL_KINGTIGER_DRIVER_EXIT, 4 }   },
    { TOVAK_VEHICLE_TIGER,      {},                                               { TOVAK_ANIM_SPECIAL_TIGER_DRIVER_EXIT, 4 }       },
    { TOVAK_VEHICLE_OPEL,       { TOVAK_ANIM_SPECIAL_OPEL_DRIVER_ENTER, 8 },      { TOVAK_ANIM_SPECIAL_OPEL_DRIVER_EXIT, 8 }        },
    { TOVAK_VEHICLE_MOTORBIKE1, { TOVAK_ANIM_SPECIAL_MOTORBIKE1_DRIVER_ENTER, 2 },{ TOVAK_ANIM_SPECIAL_MOTORBIKE1_DRIVER_EXIT, 2 }  },
    { TOVAK_VEHICLE_KUBELWAGEN, {},                                               { TOVAK_ANIM_SPECIAL_KUBELWAGEN_DRIVER_EXIT, 4 }  },
    { TOVAK_VEHICLE_RHALFTRACK, {},                                               { TOVAK_ANIM_SPECIAL_RHALFTRACK_DRIVER_EXIT, 6 }  },
    { TOVAK_VEHICLE_GHALFTRACK, {},                                               { TOVAK_ANIM_SPECIAL_GHALFTRACK_DRIVER_EXIT, 7 }  },
    { TOVAK_VEHICLE_ARTILLERY,  { TOVAK_ANIM_SPECIAL_ARTILLERY_DRIVER_ENTER, 2 }, { TOVAK_ANIM_SPECIAL_ARTILLERY_DRIVER_EXIT, 2 }   },
    { TOVAK_VEHICLE_AAGUN,      { TOVAK_ANIM_SPECIAL_AAGUN_DRIVER_ENTER, 3 },     { TOVAK_ANIM_SPECIAL_AAGUN_DRIVER_EXIT, 3 }       },
};
// clang-format on

// Of its seats, from the driver's on; the others get in at the back, if at all.
int Seats_CountSideDoors( int iType )
{
    const int iBaseType = Tovak_Animation_Vehicle::GetBaseVehicleType( iType );
    if ( iBaseType == TOVAK_VEHICLE_KUBELWAGEN )
        return Tovak_Animation_Vehicle::GetSeatCount( iType );
    return iBaseType == TOVAK_VEHICLE_OPEL || iBaseType == TOVAK_VEHICLE_RHALFTRACK ? FRONT_SEATS : 0;
}

// The same state serves entering and leaving, unlike the side doors with their pair for each seat.
int Seats_GetSharedDoor( int iType )
{
    switch ( Tovak_Animation_Vehicle::GetVehicleAnimClass( iType ) )
    {
    case TOVAK_VEHICLE_CLASS_TANK: return TOVAK_ANIM_TANK_SECONDARY_HATCH_OPEN;
    case TOVAK_VEHICLE_CLASS_TRUCK:
    case TOVAK_VEHICLE_CLASS_HALFTRACK: return TOVAK_ANIM_VEHICLE_SECONDARY_BACKDOOR_OPEN;
    default: return TOVAK_ANIM_NULL;
    }
}
}

// The class is asked first, which covers tanks and trains without a case for each type. A type
// that is not listed has 0 seats, so GetSeatDoorAnim() reports any seat number given for it.
int Tovak_Animation_Vehicle::GetSeatCount( int iType )
{
    const Tovak_Vehicle_Class eClass = GetVehicleAnimClass( iType );
    if ( eClass == TOVAK_VEHICLE_CLASS_TANK )
        return 5;
    if ( eClass == TOVAK_VEHICLE_CLASS_TRAIN )
        return 4;
    switch ( GetBaseVehicleType( iType ) )
    {
    case TOVAK_VEHICLE_TAXIPLANE: return 1;
    case TOVAK_VEHICLE_MOTORBIKE1:
    case TOVAK_VEHICLE_BM13:
    case TOVAK_VEHICLE_ARTILLERY: return 2;
    case TOVAK_VEHICLE_AAGUN: return 3;
    case TOVAK_VEHICLE_KUBELWAGEN: return 4;
    case TOVAK_VEHICLE_RHALFTRACK: return 6;
    case TOVAK_VEHICLE_GHALFTRACK: return 7;
    case TOVAK_VEHICLE_OPEL: return 8;
    default: return 0;
    }
}

// A negative seat is reported, but one beyond the run is normal and gives TOVAK_ANIM_NULL. Seat 3
// of a T34 has no entering state, as 3 < 3 fails, yet leaves with the first leaving state + 3.
int Tovak_Animation_Vehicle::GetSeatTransferAnim( int iType, int iSeat, bool bEntering )
{
    const auto* pxTransfers = std::ranges::find( s_axTransfers, GetBaseVehicleType( iType ), &Seats_Transfers::m_eBaseType );
    if ( !MIREO_VERIFY( iSeat >= 0, "Invalid seat" ) || pxTransfers == std::end( s_axTransfers ) )
        return TOVAK_ANIM_NULL;
    const Seats_Run& xRun = bEntering ? pxTransfers->m_xEntering : pxTransfers->m_xLeaving;
    return iSeat < xRun.m_iSeats ? xRun.m_iFirstState + iSeat : TOVAK_ANIM_NULL;
}

// Seat 1 leaving by a side door gives the driver's entering state + 1 * 2 + 1, the fourth door
// state. Seats past the side doors get the shared door, which is TOVAK_ANIM_NULL for classes
// without one.
int Tovak_Animation_Vehicle::GetSeatDoorAnim( int iType, int iSeat, bool bEntering )
{
    if ( !MIREO_VERIFY( iSeat >= 0 && iSeat < GetSeatCount( iType ), "Invalid seat number" ) )
        return TOVAK_ANIM_NULL;
    if ( iSeat >= Seats_CountSideDoors( iType ) )
        return Seats_GetSharedDoor( iType );
    return TOVAK_ANIM_VEHICLE_SECONDARY_DOOR_DRIVER_ENTER + iSeat * STATES_PER_DOOR + !bEntering;
}

bool Tovak_Animation_Vehicle::IsDoorAnimValid( int iType, int eAnim )
{
    if ( !MIREO_VERIFY( eAnim >= TOVAK_ANIM_TANK_SECONDARY_HATCH_OPEN && eAnim <= TOVAK_ANIM_VEHICLE_SECONDARY_DOOR_RPASS2_EXIT,
                        "Not a door anim" ) )
        return false;
    // A shared door belongs to no seat, so it can only be compared with the one of this type's
    // class.
    if ( IsVehicleExitAnim( eAnim ) )
        return eAnim == Seats_GetSharedDoor( iType );

    // A door moves only for somebody who is shown going through it.
    const int iDoorState = eAnim - TOVAK_ANIM_VEHICLE_SECONDARY_DOOR_DRIVER_ENTER;
    // Undoes the sum in GetSeatDoorAnim(): door state 3 is seat 1, and the remainder 1 means
    // leaving. On a Kubelwagen state 0 is refused, because its entering run is empty, while state
    // 1 is accepted.
    const int iSeat = iDoorState / STATES_PER_DOOR;
    return iSeat < Seats_CountSideDoors( iType ) &&
           GetSeatTransferAnim( iType, iSeat, iDoorState % STATES_PER_DOOR == 0 ) != TOVAK_ANIM_NULL;
}

// The seat is not checked: on the motorbike and the artillery each seat but 0 counts as the
// passenger's, and on the AA gun each but 1 and 2 as the driver's.
int Tovak_Animation_Vehicle::GetSeatRestAnim( int iType, int iSeat )
{
    switch ( GetLiveVehicleType( iType ) )
    {
    case TOVAK_VEHICLE_MOTORBIKE1:
        return iSeat == DRIVER_SEAT ? TOVAK_ANIM_SPECIAL_MOTORBIKE1_DRIVER_REST : TOVAK_ANIM_SPECIAL_MOTORBIKE1_PASSENGER_REST;
    case TOVAK_VEHICLE_ARTILLERY:
        return iSeat == DRIVER_SEAT ? TOVAK_ANIM_SPECIAL_ARTILLERY_DRIVER_REST : TOVAK_ANIM_SPECIAL_ARTILLERY_PASSENGER_REST;
    case TOVAK_VEHICLE_AAGUN:
        return iSeat == 1   ? TOVAK_ANIM_SPECIAL_AAGUN_PASSENGER_REST
               : iSeat == 2 ? TOVAK_ANIM_SPECIAL_AAGUN_RPASS1_REST
                            : TOVAK_ANIM_SPECIAL_AAGUN_DRIVER_REST;
    default: return TOVAK_ANIM_SPECIAL_VEHICLE_SITTING_REST;
    }
}

// Compares the type as it is given, without reducing it to a live or base type, so each variant
// that needs its own state has to be named here. The motorbike keeps its resting states on the
// move.
int Tovak_Animation_Vehicle::GetSeatMoveAnim( int iType, bool bPassenger )
{
    if ( iType == TOVAK_VEHICLE_MOTORBIKE1 )
        return bPassenger ? TOVAK_ANIM_SPECIAL_MOTORBIKE1_PASSENGER_REST : TOVAK_ANIM_SPECIAL_MOTORBIKE1_DRIVER_REST;
    if ( !bPassenger && ( iType == TOVAK_VEHICLE_KUBELWAGEN || iType == TOVAK_VEHICLE_KUBELWAGEN_CLOSED ) )
        return TOVAK_ANIM_SPECIAL_KUBELWAGEN_DRIVER_MOVE;
    if ( !bPassenger && ( iType == TOVAK_VEHICLE_OPEL || iType == TOVAK_VEHICLE_RTRUCK ) )
        return TOVAK_ANIM_SPECIAL_OPEL_DRIVER_MOVE;
    return TOVAK_ANIM_SPECIAL_VEHICLE_SITTING_MOVE;
}

// In a tank the seat makes no difference. A passenger's death is drawn anew on each call, so a
// caller that needs the same state twice has to keep it.
int Tovak_Animation_Vehicle::GetPassengerDeathAnim( int iType, bool bPassenger )
{
    if ( GetVehicleAnimClass( iType ) == TOVAK_VEHICLE_CLASS_TANK )
        return TOVAK_ANIM_SPECIAL_TANK_BURNING_DEATH;
    if ( !bPassenger )
        return iType == TOVAK_VEHICLE_MOTORBIKE1 ? TOVAK_ANIM_SPECIAL_MOTORBIKE1_DRIVER_DEATH
                                                 : TOVAK_ANIM_SPECIAL_VEHICLE_DRIVER_DEATH;

    // A draw of 0.2 gives the first death, 0.5 the second and 0.9 the third.
    constexpr float THIRD = 0.3333f;
    const float fChance = Mireo_Random::ToUnit( Mireo_Random::GetValue() );
    return fChance < THIRD       ? TOVAK_ANIM_SPECIAL_VEHICLE_PASSENGER_DEATH
           : fChance < 2 * THIRD ? TOVAK_ANIM_SPECIAL_VEHICLE_PASSENGER_DEATH_1
                                 : TOVAK_ANIM_SPECIAL_VEHICLE_PASSENGER_DEATH_2;
}
