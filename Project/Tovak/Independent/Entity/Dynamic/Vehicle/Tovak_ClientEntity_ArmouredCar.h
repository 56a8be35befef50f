#pragma once

// The client half of an armoured car: a wheeled vehicle whose turret turns as its server half says.

#include "Entity/Dynamic/Vehicle/Tovak_ClientEntity_WheeledVehicle.h"
#include "Weapons/Tovak_MountedGun_Client.h"

class Tovak_ClientEntity_ArmouredCar final : public Tovak_ClientEntity_WheeledVehicle
{
public:
    Tovak_ClientEntity_ArmouredCar() : Tovak_ClientEntity_WheeledVehicle( TOVAK_VEHICLE_CLASS_ARMOURED_CAR ) {}

    void SetGunAngles( float fRotation, float fElevation, float fTime ) { m_xTurret.SetAngles( fRotation, fElevation, fTime ); }

private:
    void ReadClientUpdate( const Mireo_Message& xMessage ) override;
    void UpdateWeaponAnims() override;
    void ResetAnims() override;
    Tovak_MountedGun_Client* GetTurretSound() override { return &m_xTurret; }

    Tovak_MountedGun_Client m_xTurret;
};
