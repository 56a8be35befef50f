#pragma once

// The hands and pockets of one actor: it owns his inventory, runs the equipped weapon, and turns that weapon's shots into
// bullets, projectiles and strikes. Each frame the owner places the muzzle, makes his requests, and calls Update, which clears
// them.
//
//     Tovak_Weapon_System
//       _Client            the local player: traces his shots, and sends them to his server half
//       _Server            any actor on the server
//         _ServerPlayer    a player's body: replays the shots that he reports, and keeps his machine told of the inventory
//         _AI              a soldier: traces his own shots
//           _MountedGun    a gun of a nest or a vehicle

#include "Weapons/Tovak_Inventory.h"
#include "Weapons/Tovak_Weapon.h"
#include "Weapons/Tovak_Weapon_Message.h"

#include <optional>

class Tovak_Weapon_System
{
public:
    static constexpr float RAY_PULL_BACK = 1.2f; // metres: a ray starts behind the muzzle, which may stick through a wall

    using Type = Tovak_Item_Type;

    // ---- Life ----

    Tovak_Weapon_System( const Tovak_Weapon_System& ) = delete;
    virtual ~Tovak_Weapon_System() = default;

    virtual void Reset();                               // empties the inventory
    virtual void Fields( Mireo_RecordCursor& xRecord ); // its part of the owner's record: the target and the inventory

    // ---- Frame ----

    void SetMuzzlePosition( const Mireo_Vector_3& xPosition ) { m_xMuzzlePosition = xPosition; }
    void SetMuzzleOrientation( const Mireo_Matrix_3x3& xOrientation ) { m_xMuzzleOrientation = xOrientation; } // shoots along z
    void SetMuzzleIndex( uint8_t ucIndex ) { m_ucMuzzleIndex = ucIndex; }                                      // of a tank's two

    void SetTarget( uint32_t uGuid ); // each of the two clears the other
    void SetTargetPosition( const Mireo_Vector_3& xPosition );
    void ClearTarget() { SetTarget( MIREO_GUID_UNREGISTERED ); }

    void RequestPrimaryFire();
    void RequestSecondaryFire(); // throws a rock, whatever is equipped
    void CancelPrimaryFire() { m_bPrimaryFireRequested = false; }
    void RequestReload();
    void RequestMiss() { m_bMissRequested = true; } // a soldier's next bullet passes through his target
    void ClearRequests();

    virtual void Update();

    // ---- Choosing ----

    void SelectItem( Type eType, bool bForce ); // unforced, the equipped one is put away first
    void SetPointerSlot( Tovak_Item_List eList, Type eType );
    void CycleSlungWeapon( Tovak_Item_List eList, bool bForward ); // the hands follow a change of weapon

    // ---- Items (Tovak_Weapon_System_Items.cpp) ----

    virtual void AddItems( Type eType, uint32_t uNumber, Tovak_Item_Placement ePlacement = TOVAK_PLACEMENT_NONE,
                           int iLoadedRounds = 0 );
    virtual void RemoveItems( Type eType, uint32_t uNumber, Tovak_Item_Action eAction );

    void CreateWeaponPickup( Type eType ); // lays one on the ground; removing it is the caller's part
    void DropEquippedWeapon();             // of a soldier who dies

    // ---- For the weapons ----

    virtual void Fire();
    void SetItemToDrop( Type eType ) { m_eItemToDrop = eType; } // within this update

    // ---- Questions ----

    uint32_t GetOwnerGuid() const { return m_uOwner; }
    virtual bool IsOnServer() const = 0;
    virtual bool IsPlayer() const { return false; }

    Tovak_Inventory& GetInventory() { return m_xInventory; }
    const Tovak_Inventory& GetInventory() const { return m_xInventory; }
    int GetNumber( Type eType ) const { return m_xInventory.GetNumber( eType ); }
    int GetNumberAvailable( Type eType ) const; // but for the one in his hand, and one that is reserved
    int GetPickupAmount( Type eType, int iOffered ) const { return m_xInventory.GetPickupAmount( eType, iOffered ); }
    Type GetHeldItemOfGroup( Type eType ) const { return m_xInventory.GetHeldItemOfGroup( eType ); }
    virtual bool HasUnlimitedSupply( Type /*eType*/ ) const { return false; }
    virtual bool IsReserved( Type /*eType*/ ) const { return false; }

    // Null when there is no such item, or it is no weapon.
    Tovak_Weapon* FindWeapon( Type eType ) const;
    Tovak_Weapon* GetEquippedWeapon() const { return FindWeapon( GetEquippedType() ); }
    Tovak_Weapon* GetFiringWeapon() const; // the rock while secondary fire is requested

    Type GetEquippedType() const { return m_xInventory.GetPointerItemType( TOVAK_PTR_EQUIPPED ); }
    Type GetHeldItemType() const; // what he is changing to, else the equipped one
    bool IsHoldingSecondItem() const { return GetHeldItemType() != GetEquippedType(); }
    Type GetSwitchTargetType() const; // the weapon that he has, or will have once his hands are free
    Type FindBestWeaponWithAmmo() const;
    bool HasAmmoFor( Type eType ) const;
    int GetLoadedRoundsOf( Type eType ) const;
    int GetEquippedLoadedRounds() const { return GetLoadedRoundsOf( GetEquippedType() ); }
    bool IsEquippedWeaponReloading() const;
    bool IsEquippedWeaponFiring() const;
    bool CanPutDownEquipped() const;
    bool IsExplosiveNeededForObjective() const; // the equipped charge can't be spared

    bool IsPrimaryFireRequested() const { return m_bPrimaryFireRequested; }
    bool IsSecondaryFireRequested() const { return m_bSecondaryFireRequested; }
    bool IsReloadRequested() const { return m_bReloadRequested; }
    bool IsMissRequested() const { return m_bMissRequested; }
    virtual bool IsTriggerHeld() const { return false; }
    virtual bool IsKeptLowered() const { return false; }
    virtual bool CanReload() const { return true; } // the dead can't

    const Mireo_Vector_3& GetMuzzlePosition() const { return m_xMuzzlePosition; }
    const Mireo_Matrix_3x3& GetMuzzleOrientation() const { return m_xMuzzleOrientation; }
    uint32_t GetTarget() const { return m_uTarget; }
    bool IsTargetPositionValid() const { return m_xTargetPosition.has_value(); }
    Mireo_Vector_3 GetTargetPosition() const { return m_xTargetPosition.value_or( Mireo_Vector_3{} ); }
    uint32_t GetLastHitEntity() const { return m_uLastHitEntity; }  // of the last shot: the target, if he was among those hit
    float GetLastHitDistance() const { return m_fLastHitDistance; } // 0 after a reload

    virtual float ModifyAccuracy( float fAccuracy ) const; // the radius of the spread, in radians
    virtual float GetThrowSpeedFactor() const { return 1.0f; }
    virtual float GetMovementPenalty() const { return 0.0f; }
    virtual float GetRecoilFactor() const { return 1.0f; }

protected:
    explicit Tovak_Weapon_System( uint32_t uOwner ) : m_uOwner( uOwner ), m_xInventory( *this ) {}

    virtual void FireBullet( const Mireo_Vector_3& /*xOrigin*/, const Mireo_Vector_3& /*xDirection*/ ) {}
    virtual void Melee( const Mireo_Vector_3& /*xOrigin*/, const Mireo_Vector_3& /*xDirection*/ ) {}
    virtual void LaunchProjectile( const Mireo_Vector_3& xOrigin, const Mireo_Vector_3& xDirection, float fSpeed,
                                   uint16_t usProjectileClass ) = 0;
    virtual bool ShootsExactly() const { return false; } // without any spread
    void MarkAutomaticFire();
    virtual void OnBurstEnded() {} // the last step of Update

    virtual void DropPendingItem() {}
    virtual void DropItem( Type eType, int iLoadedRounds, const Mireo_Vector_3& xPosition,
                           const Mireo_Matrix_3x3& xOrientation ) = 0;
    void ChooseInList( Type eType );

    virtual bool IsHoldingEquipped() const { return false; }
    virtual bool CanSwapSlung() const { return true; }
    virtual void UpdateSwapTimer( bool /*bReset*/ ) {}

    const uint32_t m_uOwner;
    Tovak_Inventory m_xInventory;

    Mireo_Vector_3 m_xMuzzlePosition = {};
    Mireo_Matrix_3x3 m_xMuzzleOrientation = MIREO_IDENTITY_3X3;
    uint8_t m_ucMuzzleIndex = 0;

    uint32_t m_uTarget = MIREO_GUID_UNREGISTERED;
    std::optional<Mireo_Vector_3> m_xTargetPosition;
    uint32_t m_uLastHitEntity = MIREO_GUID_UNREGISTERED;
    float m_fLastHitDistance = 0.0f;

    bool m_bPrimaryFireRequested = false;
    bool m_bSecondaryFireRequested = false;
    bool m_bReloadRequested = false;
    bool m_bMissRequested = false;
    Type m_eItemToDrop = TOVAK_ITEM_NULL;

private:
    bool UpdateEquippedWeapon(); // false while a slung weapon must wait to be taken out again
    void UnslingEquipped();

    // Tovak_Weapon_System_Accuracy.cpp. Gives the speed of a soldier's throw, if he has a target that isn't steeply above him.
    std::optional<float> ApplyAccuracy( Mireo_Vector_3& xDirection, const Tovak_Weapon& xWeapon ) const;
    std::optional<float> AimThrow( Mireo_Vector_3& xDirection, const Tovak_Weapon& xWeapon, float fAccuracy ) const;
    float GetRocketLob( const Tovak_Weapon& xWeapon ) const;

    bool m_bAutomaticFire = false; // a pistol or an automatic gun has fired in this frame
};
