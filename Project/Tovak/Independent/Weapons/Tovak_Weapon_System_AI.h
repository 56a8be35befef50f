#pragma once

// The weapon system of a soldier. His bullets are traced here, on the server, and spread by his skill and the difficulty.

#include "Weapons/Tovak_Weapon_System_Server.h"

class Tovak_Weapon_System_AI : public Tovak_Weapon_System_Server
{
public:
    using Tovak_Weapon_System_Server::Tovak_Weapon_System_Server;

    float ModifyAccuracy( float fAccuracy ) const override;
    float GetThrowSpeedFactor() const override; // by the target's distance

protected:
    void FireBullet( const Mireo_Vector_3& xOrigin, const Mireo_Vector_3& xDirection ) override;
    void DropPendingItem() override;

private:
    float GetBulletDamageScale() const;
    void TellTargetOfNearMiss( const Tovak_Weapon& xWeapon, const Mireo_Vector_3& xEnd, const Mireo_Vector_3& xDirection ) const;
};
