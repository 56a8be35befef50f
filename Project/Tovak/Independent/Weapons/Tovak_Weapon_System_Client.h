#pragma once

// The weapon system of a local player. His shots are decided here, against the bodies as he sees them, and sent to his server
// half; so is all that he uses and drops. What he gains comes from there.

#include "Weapons/Tovak_Weapon_System.h"

class Tovak_PlayerEntity;

class Tovak_Weapon_System_Client : public Tovak_Weapon_System
{
public:
    Tovak_Weapon_System_Client( Tovak_PlayerEntity* pxPlayer, uint32_t uPlayerGuid ) // the player may be null
        : Tovak_Weapon_System( uPlayerGuid ), m_pxPlayer( pxPlayer )
    {
    }

    void Update() override;

    // For TOVAK_MSG_INVENTORY_ADD and TOVAK_MSG_INVENTORY_ITEM. Both ignore dog tags, and report a type that doesn't exist.
    void AddItems( Type eType, uint32_t uNumber, Tovak_Item_Placement ePlacement = TOVAK_PLACEMENT_NONE,
                   int iLoadedRounds = 0 ) override;
    void HandleInventoryItemState( Tovak_Item_Placement ePlacement, const Tovak_ItemRecord& xItem );

    void SendItemAction( Type eType, uint32_t uNumber, Tovak_Item_Action eAction ); // removes them here and on the server
    void RequestDropSlungWeapon( Type eType );
    void DropItemsToEmptyHands(); // a two-handed item falls to the ground, unless it is a scoped rifle

    bool IsOnServer() const override { return false; }
    bool IsPlayer() const override { return true; }
    float ModifyAccuracy( float fAccuracy ) const override;
    float GetThrowSpeedFactor() const override;
    float GetMovementPenalty() const override;
    float GetRecoilFactor() const override;
    bool CanReload() const override;

    float m_fThrowPower = 1.0f;   // 0.1 to 1
    bool m_bHoldEquipped = false; // the change to the next item waits; the player clears it after each Update

protected:
    // Tovak_Weapon_System_Client_Shot.cpp
    void FireBullet( const Mireo_Vector_3& xOrigin, const Mireo_Vector_3& xDirection ) override;
    void Melee( const Mireo_Vector_3& xOrigin, const Mireo_Vector_3& xDirection ) override;
    void LaunchProjectile( const Mireo_Vector_3& xOrigin, const Mireo_Vector_3& xDirection, float fSpeed,
                           uint16_t usProjectileClass ) override;

    bool ShootsExactly() const override;
    void OnBurstEnded() override;
    void DropPendingItem() override;
    void DropItem( Type eType, int iLoadedRounds, const Mireo_Vector_3& xPosition,
                   const Mireo_Matrix_3x3& xOrientation ) override;
    bool IsHoldingEquipped() const override { return m_bHoldEquipped; }

private:
    void UpdateRecoil();
    void UpdateMovementPenalty();
    bool IsLookingThroughScope() const;
    float GetCrosswind( const Mireo_Vector_3& xDirection ) const;
    void SendFireMessage( const Tovak_Weapon_Message& xShot );
    void NoteHit( std::span<const Tovak_LOS_BulletHit> axHits );

    Tovak_PlayerEntity* m_pxPlayer;
    float m_fMovementPenalty = 0.0f;
    float m_fRecoil = 0.0f;              // 0 to 1
    float m_fTimeSinceRecoilShot = 0.0f; // seconds
};
