#pragma once

// What both halves of a vehicle and its director share.

#include "Animation/Tovak_Vehicle_Type.h"
#include "Entity/Tovak_EntityClass.h"

#include <array>
#include <cstdint>

inline constexpr int TOVAK_MAX_SEATS = 8;
inline constexpr int TOVAK_DRIVERS_SEAT = 0;

constexpr bool Tovak_IsSeat( int iSeat )
{
    return iSeat >= 0 && iSeat < TOVAK_MAX_SEATS;
}

// By Tovak_Vehicle_Class.
inline constexpr std::array<uint16_t, TOVAK_NUM_VEHICLE_CLASSES> g_ausVehicleClassifications = {
    TovakEntityClass_Tank,        TovakEntityClass_Truck,     TovakEntityClass_Train,     TovakEntityClass_Motorbike,
    TovakEntityClass_Car,         TovakEntityClass_Halftrack, TovakEntityClass_TaxiPlane, TovakEntityClass_Launcher,
    TovakEntityClass_ArmouredCar, TovakEntityClass_Artillery
};

// They reach files and peers.
enum Tovak_VehicleStateFlag : uint32_t
{
    TOVAK_VEHICLE_DOORS = 0x3FF,            // through Tovak_Message_Vehicle::SetDoorAnimBit
    TOVAK_VEHICLE_BURNING_STARTS = 1 << 10, // a tank's driver is about to climb out
    TOVAK_VEHICLE_ESCAPING = 1 << 11,       // he does
    TOVAK_VEHICLE_CENTRE_TURRET = 1 << 12,  // it blocks the hatch
    TOVAK_VEHICLE_BURNT_OUT = 1 << 13,      // he burns no more
    TOVAK_VEHICLE_DISABLED = 1 << 14,
    TOVAK_VEHICLE_CREWED = 1 << 15 // somebody has sat in it
};

// Markers of the vehicle's model.
struct Tovak_VehicleSeat
{
    const char* m_szBoardingMarker;
    const char* m_szMarker;
};

// clang-format off
inline constexpr std::array<Tovak_VehicleSeat, TOVAK_MAX_SEATS> g_axVehicleSeats =
{ {
    { "dboard",   "driver" },
    { "pboard",   "passenger" },
    { "rp1board", "rearpassenger1" },
    { "rp2board", "rearpassenger2" },
    { "rp3board", "rearpassenger3" },
    { "rp4board", "rearpassenger4" },
    { "rp5board", "rearpassenger5" },
    { "rp6board", "rearpassenger6" },
} };
// clang-format on
