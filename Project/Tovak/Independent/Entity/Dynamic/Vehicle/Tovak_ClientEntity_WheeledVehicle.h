#pragma once

// The client halves of the vehicles without a gun. Trucks, trains, motorbikes, cars and launchers differ only in their
// Tovak_VehiclePresentation: all steer as they turn, and roll their wheels while they go forwards.

#include "Entity/Dynamic/Vehicle/Tovak_ClientEntity_Vehicle.h"

class Tovak_ClientEntity_WheeledVehicle : public Tovak_ClientEntity_Vehicle
{
public:
    explicit Tovak_ClientEntity_WheeledVehicle( Tovak_Vehicle_Class eKind ) : Tovak_ClientEntity_Vehicle( eKind ) {}

protected:
    void UpdateMotionAnim( const Mireo_Vector_3& xVelocity ) override;
    void SetTrackSpeeds( float fForward ) override;
    void ResetAnims() override;

private:
    static constexpr float STRAIGHT_AHEAD = 0.5f;

    int m_iSteeringAnim = MIREO_INVALID_HANDLE;
    float m_fSteering = STRAIGHT_AHEAD; // the time of that animation
    int m_iRollingAnim = MIREO_INVALID_HANDLE;
};

class Tovak_ClientEntity_Halftrack final : public Tovak_ClientEntity_WheeledVehicle
{
public:
    Tovak_ClientEntity_Halftrack() : Tovak_ClientEntity_WheeledVehicle( TOVAK_VEHICLE_CLASS_HALFTRACK ) {}

private:
    void SetTrackSpeeds( float fForward ) override;
};

// Its propellers turn from its first move on.
class Tovak_ClientEntity_TaxiPlane final : public Tovak_ClientEntity_Vehicle
{
public:
    Tovak_ClientEntity_TaxiPlane() : Tovak_ClientEntity_Vehicle( TOVAK_VEHICLE_CLASS_PLANE ) {}

private:
    void UpdateMotionAnim( const Mireo_Vector_3& xVelocity ) override;
    void ResetAnims() override;

    int m_iPropellerAnim = MIREO_INVALID_HANDLE;
};
