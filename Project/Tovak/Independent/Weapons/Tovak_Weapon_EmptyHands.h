#pragma once

// What is equipped when nothing else is. Changing to it and from it takes no time.

#include "Weapons/Tovak_Weapon.h"

class Tovak_Weapon_EmptyHands final : public Tovak_Weapon
{
public:
    Tovak_Weapon_EmptyHands( Tovak_Item_Type eType, Tovak_Weapon_System& xParent ) : Tovak_Weapon( eType, xParent ) {}

    void Sling( bool /*bForce*/ ) override { SetSlung(); }
    void Unsling() override { ResetState(); }

private:
    std::span<const Tovak_Weapon_State> GetStates() const override;
};
