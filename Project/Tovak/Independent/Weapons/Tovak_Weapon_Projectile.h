#pragma once

// What is thrown, planted or launched, and is its own ammunition. After each it counts as slung, so that the weapon system takes
// out the next. The rock is never equipped: it is thrown by secondary fire.

#include "Weapons/Tovak_Weapon.h"

class Tovak_Weapon_Projectile final : public Tovak_Weapon
{
public:
    Tovak_Weapon_Projectile( Tovak_Item_Type eType, Tovak_Weapon_System& xParent ) : Tovak_Weapon( eType, xParent ) {}

    void Update() override;

    void Fire() override;
    void StartWindUp() override;
    void Interrupt() override;
    void Unsling() override;
    void ResetState() override { SetState( IsHeld() ? TOVAK_WEAPON_READY : TOVAK_WEAPON_EMPTY ); }

    bool IsDeletionDelayed() const override { return true; }
    bool IsInFiringMotion() const override;
    bool IsHeldInHand() const override;
    bool CanPutDown() const override { return IsReady(); }
    bool IsSpentAfterFiring() const { return m_eType == TOVAK_ITEM_ONESHOT_LAUNCHER; }
    float GetWindUpTime() const; // seconds

private:
    std::span<const Tovak_Weapon_State> GetStates() const override;

    void UpdateReady();
    void Release();
};
