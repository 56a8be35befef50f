#pragma once

// What is only held: binoculars, a bucket, a crate of food.

#include "Weapons/Tovak_Weapon.h"

class Tovak_Weapon_Slingable final : public Tovak_Weapon
{
public:
    Tovak_Weapon_Slingable( Tovak_Item_Type eType, Tovak_Weapon_System& xParent ) : Tovak_Weapon( eType, xParent ) {}

    void Update() override;
    void ResetState() override { SetState( IsHeld() ? TOVAK_WEAPON_READY : TOVAK_WEAPON_EMPTY ); }

    bool IsDeletionDelayed() const override { return true; }
    bool CanPutDown() const override { return IsReady(); }

private:
    std::span<const Tovak_Weapon_State> GetStates() const override;
};
