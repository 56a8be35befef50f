#pragma once

// What both halves of a vehicle and its director share.

#include <array>
#include <cstdint>

inline constexpr int TOVAK_MAX_SEATS = 8;
inline constexpr int TOVAK_DRIVERS_SEAT = 0;

constexpr bool Tovak_IsSeat( int iSeat )
{
    return iSeat >= 0 && iSeat < TOVAK_MAX_SEATS;
}

// They reach files and peers.
enum Tovak_VehicleStateFlag : uint32_t
{
    TOVAK_VEHICLE_DOORS = 0x3FF // through Tovak_Message_Vehicle::SetDoorAnimBit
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
