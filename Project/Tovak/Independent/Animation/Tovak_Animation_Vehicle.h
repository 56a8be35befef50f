#pragma once

// The catalogue of vehicles: their models and wrecks, their own animations, the parts that can be shot, and their seats.
// All of it is constant. A type that doesn't exist is reported, and the answer is null, 0 or -1.

#include "Animation/Tovak_AnimStates.h"
#include "Animation/Tovak_Attachment_Type.h"
#include "Animation/Tovak_Vehicle_Type.h"

#include <cstdint>

class Mireo_Hierarchy;

inline constexpr int TOVAK_VEHICLE_PART_NONE = -1;

// A tank has a wreck for each.
enum Tovak_Vehicle_DeathDirection : int32_t
{
    TOVAK_VEHICLE_DEATH_FRONT,
    TOVAK_VEHICLE_DEATH_BACK,
    TOVAK_VEHICLE_DEATH_LEFT,
    TOVAK_VEHICLE_DEATH_RIGHT,
    TOVAK_NUM_VEHICLE_DEATH_DIRECTIONS
};

class Tovak_Animation_Vehicle
{
public:
    // Types and models
    static const char* GetVehicleName( int iType ); // null for the unused types
    static const Mireo_Hierarchy* GetVehicleSkin( int iType );
    static Tovak_Vehicle_Class GetVehicleAnimClass( int iType );
    static int GetLiveVehicleType( int iType ); // any number that is no wreck gives itself
    static bool IsDeadVehicleType( int iType ) { return GetLiveVehicleType( iType ) != iType; }
    static int GetDeathModel( int iLiveType, int iDirection );        // itself, without a wreck
    static int GetBaseVehicleType( int iType );                       // whose animations and seats it uses
    static bool IsDifferentVehicleModel( int iType, int iOtherType ); // the one can't go on with the other's animations

    // Animations. A state that the vehicle doesn't have gives null or 0 without a report.
    static void BuildVehicleAnimTables();                            // the first time only; GetVehicleAnim does it when needed
    static const char* MakeVehicleAnimName( int iType, int iState ); // good until the next call
    static uint32_t GetVehicleAnim( int iType, int iState );
    static int GetVehicleAnimFromHash( int iType, uint32_t uHash );
    static uint32_t GetTurretRotateAnim( int iType, int iGun );
    static uint32_t GetTurretPitchAnim( int iType, int iGun );
    static int GetVehicleDeathAnim( int iType ); // that ends in this wreck
    static bool IsVehicleDeathAnim( int iState );
    static bool IsRecoilAnim( int iState );
    static bool IsVehicleExitAnim( int iState ); // the hatch or the back door

    // Parts, numbered within their class (Tovak_Animation_Vehicle_Parts.cpp)
    static int GetVehiclePartCount( int iClass );
    static const char* GetPartMarkerName( int iType, int iPart );
    static int GetPartHitId( int iType, int iPart );
    static int GetPartOfHitId( int iType, int iHitId );
    static int GetParentPart( int iType, int iPart ); // a cap sits on its tank
    static bool IsCapHitId( int iHitId ) { return iHitId == TOVAK_HIT_FUEL_CAP || iHitId == TOVAK_HIT_DRUM_CAP; }
    static bool IsWheelHitId( int iHitId ) { return iHitId >= TOVAK_HIT_FRONT_WHEEL_LEFT && iHitId <= TOVAK_HIT_SIDE_WHEEL; }
    static uint32_t GetCripplingPartMask( int iType );                     // a bit for each part without which it drives badly
    static int GetPartAttachment( int iType, int iPart, bool bDestroyed ); // what shows it, or TOVAK_ATTACHMENT_NULL

    // Seats, the driver's first (Tovak_Animation_Vehicle_Seats.cpp). Doors are the vehicle's states, all others a human's.
    static int GetSeatCount( int iType );
    static int GetSeatTransferAnim( int iType, int iSeat, bool bEntering );
    static int GetSeatDoorAnim( int iType, int iSeat, bool bEntering );
    static bool IsDoorAnimValid( int iType, int eAnim );
    static int GetSeatRestAnim( int iType, int iSeat );
    static int GetSeatMoveAnim( int iType, bool bPassenger );
    static int GetPassengerDeathAnim( int iType, bool bPassenger );
};
