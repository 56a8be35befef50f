#pragma once

// The weapon system of an actor on the server. This one launches projectiles and drops things, but fires no bullets.

#include "Weapons/Tovak_Weapon_System.h"

struct Tovak_ImpactData;

class Tovak_Weapon_System_Server : public Tovak_Weapon_System
{
public:
    explicit Tovak_Weapon_System_Server( uint32_t uOwner ) : Tovak_Weapon_System( uOwner ) {}

    void RemoveItems( Type eType, uint32_t uNumber, Tovak_Item_Action eAction ) override; // what can't be used is kept

    bool IsOnServer() const override { return true; }
    bool HasUnlimitedSupply( Type eType ) const override; // rocks always

    bool m_bUnlimitedBullets = false;
    bool m_bUnlimitedRounds = false; // shells, rockets, grenades and charges

protected:
    void LaunchProjectile( const Mireo_Vector_3& xOrigin, const Mireo_Vector_3& xDirection, float fSpeed,
                           uint16_t usProjectileClass ) override;
    void OnBurstEnded() override;
    void DropItem( Type eType, int iLoadedRounds, const Mireo_Vector_3& xPosition,
                   const Mireo_Matrix_3x3& xOrientation ) override;

    // The soldiers hear the shot; with bNotify the clients are told to show it.
    void PlayFireSound( const Tovak_Weapon& xWeapon, const Mireo_Vector_3& xAimPoint, bool bNotify ) const;
    Tovak_ImpactData MakeImpact( const Tovak_Weapon& xWeapon, const Mireo_Vector_3& xOrigin, const Mireo_Vector_3& xDirection,
                                 const Tovak_LOS_BulletHit& xHit ) const;
    void ToggleShotSide( const Tovak_Weapon& xWeapon ) const;
};
