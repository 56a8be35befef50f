#pragma once

// An item that can be taken into the hands: a state machine that the weapon system runs every frame while it is equipped, and
// that calls back to shoot and to take ammunition. All kinds share one set of states; each has those that it needs, and its own
// numbers for them in records. What is constant for a type stands in its Tovak_Weapon_Info.

#include "Damage/Tovak_DamageBlock_Type.h"
#include "Weapons/Tovak_Inventory_Item.h"

#include <span>

enum Tovak_Weapon_State : uint8_t
{
    TOVAK_WEAPON_READY,
    TOVAK_WEAPON_FIRING, // also striking, or just released
    TOVAK_WEAPON_RELOAD_START,
    TOVAK_WEAPON_RELOADING,
    TOVAK_WEAPON_RELOAD_END,
    TOVAK_WEAPON_EMPTY,
    TOVAK_WEAPON_SLUNG,
    TOVAK_WEAPON_UNSLINGING,
    TOVAK_WEAPON_SLINGING,
    TOVAK_WEAPON_PUTTING_DOWN,
    TOVAK_WEAPON_SPENT, // the tube of a one-shot launcher, about to be thrown away
    TOVAK_WEAPON_WINDING_UP
};

enum Tovak_Round_Type : uint8_t
{
    TOVAK_ROUND_NONE,
    TOVAK_ROUND_BULLET,
    TOVAK_ROUND_PROJECTILE,
    TOVAK_ROUND_MELEE
};

// Times are seconds.
struct Tovak_Weapon_Info
{
    static const Tovak_Weapon_Info& Get( Tovak_Item_Type eType ); // that of empty hands for what is no weapon

    Tovak_Item_Type m_eType;
    Tovak_Round_Type m_eRoundType;
    int m_iNoiseKind;
    float m_fAccuracy; // the radius of the spread, in radians
    float m_fAIAccuracy;
    float m_fSlingTime;
    float m_fUnslingTime;
    float m_fReloadStartTime;
    float m_fReloadLoopTime;
    float m_fReloadEndTime;
    Tovak_DamageBlock_Type m_eBlock; // before the rules of range
    Tovak_DamageBlock_Type m_eAIBlock;
    float m_fScopeValue = 0.0f;
    uint16_t m_usProjectileClass = 0;
    float m_fLaunchSpeed = 0.0f; // metres a second
};

struct Tovak_DamageBlock;

class Tovak_Weapon : public Tovak_Inventory_Item
{
public:
    static constexpr float MIN_RECOIL_FACTOR = 1.0f;
    static constexpr float MAX_RECOIL_FACTOR = 1.8f;
    static constexpr float MOST_HASTE = 0.9f; // of an interval: after a long frame the next shot comes so much sooner

    // ---- Life ----

    void OnAdded() override { SetSlung(); }
    void WriteState( Tovak_ItemRecord& xRecord ) const override;
    void ReadState( const Tovak_ItemRecord& xRecord ) override;

    // ---- Events ----

    virtual void Fire() {}
    virtual void StartWindUp() {}
    virtual void Interrupt() {}
    virtual void Sling( bool bForce ); // unforced, only when it is doing nothing
    virtual void Unsling() { SetState( TOVAK_WEAPON_UNSLINGING ); }
    void SetSlung() { SetState( TOVAK_WEAPON_SLUNG ); }
    virtual void ResetState() { SetState( TOVAK_WEAPON_READY ); } // in the hands, at once
    void PutDown( bool bForce );                                  // on the ground; a knife and empty hands can't
    virtual void SetLoadedRounds( int /*iRounds*/ ) {}

    // ---- Its state ----

    Tovak_Weapon* GetWeapon() override { return this; }
    Tovak_Weapon_State GetState() const { return m_eState; }

    virtual int GetLoadedRounds() const { return IsReady() ? 1 : 0; }
    int GetAmmoInInventory() const;

    bool IsReady() const { return m_eState == TOVAK_WEAPON_READY; }
    virtual bool IsFiring() const { return m_eState == TOVAK_WEAPON_FIRING || IsWindingUp(); }
    virtual bool IsInFiringMotion() const { return IsFiring(); } // what others see of it
    bool IsWindingUp() const { return m_eState == TOVAK_WEAPON_WINDING_UP; }
    bool IsReloading() const { return m_eState >= TOVAK_WEAPON_RELOAD_START && m_eState <= TOVAK_WEAPON_RELOAD_END; }
    bool IsEarlyInReload() const;
    bool IsSlung() const { return m_eState == TOVAK_WEAPON_SLUNG; }
    bool IsSlinging() const { return m_eState == TOVAK_WEAPON_SLINGING; }
    bool IsUnslinging() const { return m_eState == TOVAK_WEAPON_UNSLINGING; }
    bool IsChangingHands() const { return IsSlinging() || IsUnslinging() || IsPuttingDownOnly(); }
    bool IsPuttingDown() const { return IsPuttingDownOnly() || m_eState == TOVAK_WEAPON_SPENT; }
    bool IsPuttingDownOnly() const { return m_eState == TOVAK_WEAPON_PUTTING_DOWN; }
    virtual bool IsHeldInHand() const { return true; } // one of its count is there while it is equipped
    virtual bool CanPutDown() const { return false; }
    bool CanSwitch() const;

    // ---- Its type, for this owner and this kind of game ----

    const Tovak_Weapon_Info& GetInfo() const { return m_xInfo; }
    Tovak_Round_Type GetRoundType() const { return m_xInfo.m_eRoundType; }
    uint16_t GetRoundFlags() const; // of Tovak_ImpactFlag
    uint16_t GetProjectileClass() const { return m_xInfo.m_usProjectileClass; }
    float GetLaunchSpeed() const;
    float GetAccuracy() const;
    float GetFireInterval() const;
    float GetReloadTime() const; // from the last round in it to the next, at the least
    float GetRecoilPerShot() const { return GetFireInterval(); }
    float GetScopeValue() const { return m_xInfo.m_fScopeValue; }
    float GetSlingTime() const { return m_xInfo.m_fSlingTime; }
    float GetUnslingTime() const { return m_xInfo.m_fUnslingTime; }
    int GetFireSoundId() const;
    int GetReloadSoundId() const;
    const Tovak_DamageBlock& GetDamageBlock( float fRange, uint16_t usImpactFlags ) const;

    bool IsNotBulletWeapon() const; // it has no magazine
    bool IsScoped() const { return m_xInfo.m_fScopeValue > 0.0f; }
    bool IsSilenced() const;
    bool IsUsingTracer() const;
    bool IsSecondaryFireWeapon() const { return m_eType == TOVAK_ITEM_ROCK; }
    bool HasRecoilBuildUp() const;

protected:
    Tovak_Weapon( Tovak_Item_Type eType, Tovak_Weapon_System& xParent );

    virtual std::span<const Tovak_Weapon_State> GetStates() const = 0; // in the order of their numbers in records
    virtual Tovak_DamageBlock_Type ChooseDamageBlock( float fRange, uint16_t usImpactFlags ) const;

    void SetState( Tovak_Weapon_State eState );
    bool HasState( Tovak_Weapon_State eState ) const;
    bool IsHeld() const { return GetAmmoInInventory() > 0; }
    bool IsOnServerPlayer() const;

    void UpdateSlinging(); // out of the hands, into them, and from empty to slung when there is another
    void UpdatePuttingDown( Tovak_Item_Type eDropped ); // of what is its own ammunition

    // Each is true once its time is up and the owner's body has finished the motion too.
    bool HasFinishedSlinging() const { return IsWeaponAnimationDone( m_fTimer - GetSlingTime() ); }
    bool HasFinishedUnslinging() const { return IsWeaponAnimationDone( m_fTimer - GetUnslingTime() ); }
    bool HasFinishedPuttingDown() const;

    const Tovak_Weapon_Info& m_xInfo;
    Tovak_Weapon_State m_eState = TOVAK_WEAPON_SLUNG;
    float m_fTimer = 0.0f; // seconds in the state; a firing gun's, since its last shot was due

private:
    bool IsWeaponAnimationDone( float fOvertime ) const;
};
