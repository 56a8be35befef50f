#pragma once

// The client half of a tank. Its two guns turn as its server half says; it rocks when it fires, and shakes the ground.

#include "Entity/Dynamic/Vehicle/Tovak_ClientEntity_Vehicle.h"
#include "Weapons/Tovak_MountedGun_Client.h"

class Tovak_ClientEntity_Tank final : public Tovak_ClientEntity_Vehicle
{
public:
    Tovak_ClientEntity_Tank() : Tovak_ClientEntity_Vehicle( TOVAK_VEHICLE_CLASS_TANK ) {}

    void Render() override;

    bool HandleMessage( const Mireo_Message* pxMessage ) override;
    void SetGunAngles( int iGun, float fRotation, float fElevation ); // as of now; a gun that it hasn't got is ignored

    bool GetMuzzlePoint( Mireo_Vector_3& xPosition, Mireo_Matrix_3x3* pxOrientation, int iMuzzle ) const override;

private:
    void ReadClientUpdate( const Mireo_Message& xMessage ) override;
    void UpdateWeaponAnims() override;
    void SetTrackSpeeds( float fForward ) override { UpdateTracks( fForward ); }
    void ResetAnims() override;
    void Recoil();
    Tovak_MountedGun_Client* GetTurretSound() override { return &m_axGuns[0]; }

    Tovak_MountedGun_Client m_axGuns[2] = { Tovak_MountedGun_Client( true ), Tovak_MountedGun_Client( false ) };
    float m_fShakeTimer = 1.0f; // seconds
};
