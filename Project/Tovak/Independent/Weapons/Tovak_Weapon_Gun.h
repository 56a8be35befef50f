#pragma once

// A weapon with a magazine. It fires at its exact rate whatever the frame rate, at most once a frame, and reloads by itself.

#include "Weapons/Tovak_Weapon.h"

class Tovak_Weapon_Gun final : public Tovak_Weapon
{
public:
    Tovak_Weapon_Gun( Tovak_Item_Type eType, Tovak_Weapon_System& xParent ) : Tovak_Weapon( eType, xParent ) {}

    void OnAdded() override;
    void WriteState( Tovak_ItemRecord& xRecord ) const override;
    void ReadState( const Tovak_ItemRecord& xRecord ) override;

    void Update() override;

    void Fire() override;
    void Sling( bool bForce ) override { Tovak_Weapon::Sling( bForce || m_eState == TOVAK_WEAPON_EMPTY ); }
    void ResetState() override;
    void SetLoadedRounds( int iRounds ) override; // at most a magazine

    int GetLoadedRounds() const override { return m_iLoadedRounds; }
    bool IsFiring() const override;
    bool CanPutDown() const override;

private:
    std::span<const Tovak_Weapon_State> GetStates() const override;
    Tovak_DamageBlock_Type ChooseDamageBlock( float fRange, uint16_t usImpactFlags ) const override;

    void UpdateReady();
    void UpdateFiring();
    void LoadRounds();
    void Rest();
    Tovak_Weapon_State GetRestingState() const { return m_iLoadedRounds > 0 ? TOVAK_WEAPON_READY : TOVAK_WEAPON_EMPTY; }

    int m_iLoadedRounds = 0;
    float m_fShotEnd = 0.0f; // when it can fire again, by the game clock
};
