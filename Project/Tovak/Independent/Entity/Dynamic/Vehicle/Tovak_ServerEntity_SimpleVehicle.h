#pragma once

// The server halves of the vehicles without a gun that does harm. They differ from the base by little more than their kind.

#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_Vehicle.h"

class Tovak_ServerEntity_SimpleVehicle : public Tovak_ServerEntity_Vehicle
{
public:
    ~Tovak_ServerEntity_SimpleVehicle() override = 0;

protected:
    explicit Tovak_ServerEntity_SimpleVehicle( Tovak_Vehicle_Class eKind ) : Tovak_ServerEntity_Vehicle( eKind ) {}

    void Fields( Mireo_RecordCursor& xRecord ) override;
};

template <Tovak_Vehicle_Class eKIND> class Tovak_ServerEntity_PlainVehicle final : public Tovak_ServerEntity_SimpleVehicle
{
public:
    explicit Tovak_ServerEntity_PlainVehicle( uint32_t uGuid )
        : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_SimpleVehicle( eKIND )
    {
    }
};

using Tovak_ServerEntity_Motorbike = Tovak_ServerEntity_PlainVehicle<TOVAK_VEHICLE_CLASS_MOTORBIKE>;
using Tovak_ServerEntity_Car = Tovak_ServerEntity_PlainVehicle<TOVAK_VEHICLE_CLASS_CAR>;
using Tovak_ServerEntity_Halftrack = Tovak_ServerEntity_PlainVehicle<TOVAK_VEHICLE_CLASS_HALFTRACK>;
using Tovak_ServerEntity_TaxiPlane = Tovak_ServerEntity_PlainVehicle<TOVAK_VEHICLE_CLASS_PLANE>;
using Tovak_ServerEntity_Launcher = Tovak_ServerEntity_PlainVehicle<TOVAK_VEHICLE_CLASS_ROCKET_LAUNCHER>;

// A hit on its fuel tanks counts twice.
class Tovak_ServerEntity_Truck final : public Tovak_ServerEntity_SimpleVehicle
{
public:
    explicit Tovak_ServerEntity_Truck( uint32_t uGuid );

    float GetWeaponDamageScale( Tovak_Attachment_Type eHitAttachment ) const override;
};

// Its noise is reported, moving or not, but soldiers don't heed it.
class Tovak_ServerEntity_Train final : public Tovak_ServerEntity_SimpleVehicle
{
public:
    explicit Tovak_ServerEntity_Train( uint32_t uGuid );

    void Process() override;

private:
    float m_fSoundTimer = 0.0f; // seconds
};

// It never drives, and fires only for show: that is its client half's doing.
class Tovak_ServerEntity_Artillery final : public Tovak_ServerEntity_SimpleVehicle
{
public:
    explicit Tovak_ServerEntity_Artillery( uint32_t uGuid );

    void Process() override;
};
