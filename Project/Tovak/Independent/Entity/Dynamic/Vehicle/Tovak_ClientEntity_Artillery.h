#pragma once

// The client half of a gun that fires for show, for as long as a living gunner sits at it.

#include "Entity/Dynamic/Vehicle/Tovak_ClientEntity_Vehicle.h"

class Tovak_ClientEntity_Artillery final : public Tovak_ClientEntity_Vehicle
{
public:
    Tovak_ClientEntity_Artillery() : Tovak_ClientEntity_Vehicle( TOVAK_VEHICLE_CLASS_TOWED_GUN ) {}

    bool GetMuzzlePoint( Mireo_Vector_3& xPosition, Mireo_Matrix_3x3* pxOrientation, int iMuzzle ) const override;

private:
    void UpdateWeaponAnims() override;
    void CeaseFire();
    int GetDeathExplosionId() const override;
    int GetBurningExplosionId() const override;

    bool m_bFiring = false;
    bool m_bNextShotSounds = true; // every second one of the second muzzle does
};
