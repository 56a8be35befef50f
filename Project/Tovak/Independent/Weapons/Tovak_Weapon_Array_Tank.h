#pragma once

// The two guns of a tank on the server. It arms them, keeps their muzzles on the model, and saves them. A slot that doesn't exist
// or is empty is reported: then nothing happens, and the answer is none, zero or false.

#include "Weapons/Tovak_Weapon_System_MountedGun.h"

class Tovak_ServerEntity_Vehicle;

enum Tovak_Tank_Gun : int
{
    TOVAK_TANK_MAIN_GUN,
    TOVAK_TANK_MACHINE_GUN,
    TOVAK_TANK_MAX_NUM_WEAPONS
};

class Tovak_Weapon_Array_Tank
{
public:
    // ---- Life and frame ----

    explicit Tovak_Weapon_Array_Tank( Tovak_ServerEntity_Vehicle& xOwner ) : m_xOwner( xOwner ) {}

    void CreateWeaponSystems(); // guns that are there keep their ammunition
    void RecreateWeaponSystems();
    void Fields( Mireo_RecordCursor& xRecord );

    void Update();

    // ---- Orders ----

    void RequestPrimaryFire( int iSlot );
    void RequestMiss( int iSlot );
    void SetTarget( int iSlot, uint32_t uGuid );
    void SetTargetPosition( int iSlot, const Mireo_Vector_3& xPosition );
    void ClearTarget( int iSlot ) { SetTarget( iSlot, MIREO_GUID_UNREGISTERED ); }
    void ClearTargets();
    void SetRotation( int iSlot, float fRotation );
    void SetElevation( int iSlot, float fElevation );

    // ---- Questions ----

    static Tovak_Item_Type GetWeaponType( int iSlot ); // TOVAK_ITEM_NULL, without a report, for any other
    Tovak_Weapon_System_MountedGun* GetGun( int iSlot ) const;

    uint32_t GetTarget( int iSlot ) const;
    Mireo_Vector_3 GetTargetPosition( int iSlot ) const;
    bool IsTargetPositionValid( int iSlot ) const;
    float GetRotation( int iSlot ) const;
    float GetElevation( int iSlot ) const;
    float GetTurretYawOffset( int iSlot ) const; // of a machine gun that turns with the turret

    float GetFireInterval( int iSlot ) const;
    float GetEquippedUnslingTime( int iSlot ) const; // so long it takes to load a shell
    float GetLaunchSpeed( int iSlot ) const;
    bool IsEquippedWeaponFiring( int iSlot ) const;
    bool HasAmmo( int iSlot ) const;
    bool CanFire( int iSlot ) const;
    bool IsAimedAtTarget( int iSlot ) const;
    bool IsFriendInLineOfFire( int iSlot, const Tovak_AI_System* pxAI ) const;

private:
    using Gun = Tovak_Weapon_System_MountedGun;

    Gun& MakeGun( int iSlot );
    void UpdateMuzzle( int iSlot ) const;
    const Tovak_Weapon* GetWeapon( int iSlot ) const;

    Tovak_ServerEntity_Vehicle& m_xOwner;
    std::array<std::unique_ptr<Gun>, TOVAK_TANK_MAX_NUM_WEAPONS> m_apxWeaponSystem;
};
