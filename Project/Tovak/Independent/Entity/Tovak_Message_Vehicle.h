#pragma once

// What the server half of a vehicle or gun nest tells its client halves.

#include "Entity/Dynamic/Vehicle/Tovak_VehicleState.h"
#include "Entity/Tovak_Message_Actor.h"

class Mireo_RecordCursor;

// MIREO_MSG_CLIENTUPDATE
struct Tovak_Message_Vehicle
{
    static constexpr uint32_t GetNumFields() { return Tovak_Message_Actor::GetNumFields() + TOVAK_MAX_SEATS + 4; }
    static void RegisterFields( Mireo_NetMsg& xType );

    // Each of a vehicle's door states has a bit among its state flags. Any other state is reported.
    static bool GetDoorAnimBit( uint32_t uStateFlags, int eDoorAnim );
    static void SetDoorAnimBit( uint32_t& uStateFlags, int eDoorAnim, bool bSet );

    Tovak_Message_Actor m_xActor;
    int32_t m_iVehicleType = TOVAK_VEHICLE_NULL;
    float m_fSpeed = 0.0f;
    uint32_t m_uBrokenParts = 0;
    uint32_t m_auPassengers[TOVAK_MAX_SEATS] = {};
    uint32_t m_uStateFlags = 0;
};
static_assert( sizeof( Tovak_Message_Vehicle ) == 112 );

// Angles are radians.
struct Tovak_Message_Tank
{
    static constexpr int NUM_GUNS = 2;
    static constexpr uint32_t GetNumFields() { return Tovak_Message_Vehicle::GetNumFields() + 2 * NUM_GUNS; }
    static void RegisterFields( Mireo_NetMsg& xType );

    Tovak_Message_Vehicle m_xVehicle;
    float m_afRotations[NUM_GUNS] = {};
    float m_afElevations[NUM_GUNS] = {};
};
static_assert( sizeof( Tovak_Message_Tank ) == 128 );

struct Tovak_Message_ArmouredCar
{
    Tovak_Message_Vehicle m_xVehicle;
    float m_fRotation = 0.0f;
    float m_fElevation = 0.0f;
};
static_assert( sizeof( Tovak_Message_ArmouredCar ) == 120 );

struct Tovak_Message_MachineGunNest
{
    static constexpr uint32_t GetNumFields() { return Tovak_Message_Actor::GetNumFields() + 3; }
    static void RegisterFields( Mireo_NetMsg& xType );

    Tovak_Message_Actor m_xActor;
    int8_t m_cNestType = 0;
    uint8_t m_ucGunType = 0;
    uint16_t m_usLoadedRounds = 0;
    float m_fRotation = 0.0f;
    float m_fElevation = 0.0f;
};
static_assert( sizeof( Tovak_Message_MachineGunNest ) == 76 );

// TOVAK_MSG_VEHICLE_PASSENGER: somebody gets in or out.
struct Tovak_Message_VehiclePassenger
{
    void Fields( Mireo_RecordCursor& xRecord );

    uint32_t m_uStateFlags = 0;
    uint32_t m_uPassenger = MIREO_GUID_UNREGISTERED;
    int32_t m_iSeat = 0;
    uint16_t m_usAnim = 0; // the human's
};
