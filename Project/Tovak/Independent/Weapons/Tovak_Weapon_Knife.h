#pragma once

// It strikes again and again while fire is requested.

#include "Weapons/Tovak_Weapon.h"

class Tovak_Weapon_Knife final : public Tovak_Weapon
{
public:
    static constexpr float RANGE = 1.0f;       // metres
    static constexpr float LUNGE_RANGE = 2.0f; // at a man whom he has in view

    Tovak_Weapon_Knife( Tovak_Item_Type eType, Tovak_Weapon_System& xParent ) : Tovak_Weapon( eType, xParent ) {}

    void Update() override;
    void Fire() override;

    int GetLoadedRounds() const override { return IsReady() || IsFiring() ? 1 : 0; }
    bool IsDeletionDelayed() const override { return true; }

private:
    std::span<const Tovak_Weapon_State> GetStates() const override;
};
