/*
 * Runs a tank's shell gun and machine gun as two slots, each with its own row of limits in
 * s_axTankMounts. CreateWeaponSystems makes and arms the guns, while Fields can make a missing one
 * and fill it from a record. Update then places each muzzle, lets the gun do its own update and
 * passes the resulting angles to the tank that is shown. Orders and questions about one slot reach
 * its gun through GetGun. The muzzle is worked out again only when the gun calls it stale.
 */
#include "Weapons/Tovak_Weapon_Array_Tank.h"

#include "Animation/Tovak_Animation_Vehicle.h"
#include "Entity/Dynamic/Vehicle/Tovak_ClientEntity_Tank.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_Vehicle.h"

namespace
{
constexpr uint32_t TANK_GUNS_VERSION = 30002;
// Stands in a record where a gun would be. Reading tells the two apart by the first word alone, so
// a gun's own data must not begin with this value.
constexpr uint32_t TANK_GUNS_EMPTY_SLOT = 0;
constexpr uint32_t TANK_SHELLS = 50;
constexpr float TANK_MUZZLE_HEIGHT = 2.0f; // metres, where there is no model to ask

// Radians, and radians a second.
struct TankMount
{
    Tovak_Item_Type m_eWeapon;
    float m_fMinRotation, m_fMaxRotation;
    float m_fMinElevation, m_fMaxElevation;
    float m_fRate;
    uint32_t m_uMarker;
};

constexpr float TANK_PI = Mireo_Maths::Pi;
// Indexed by slot, so the rows must keep the order of Tovak_Tank_Gun. The main gun turns full
// circle, the machine gun 45 degrees to either side. At 0.2 radians a second a full turn of the
// main gun takes about 31 seconds.
constexpr TankMount s_axTankMounts[TOVAK_TANK_MAX_NUM_WEAPONS] = {
    { TOVAK_ITEM_SHELL, 0.0f, 2 * TANK_PI, -TANK_PI / 18, TANK_PI / 6, 0.2f, Mireo_CalculateHashID( "muz" ) },
    { TOVAK_ITEM_MG42, -TANK_PI / 4, TANK_PI / 4, -0.384f, TANK_PI / 6, 0.4f, Mireo_CalculateHashID( "muz2" ) }
};

void ArmTankGun( Tovak_Weapon_System& xGun, Tovak_Item_Type eWeapon )
{
    // A gun that still has its weapon is only told to select it, which is why arming twice doesn't
    // refill it.
    if ( xGun.GetNumber( eWeapon ) > 0 )
        return xGun.SelectItem( eWeapon, true );

    xGun.Reset();
    // A shell is weapon and ammunition in one: firing removes an item of the same type, so there
    // is no second type to add.
    if ( eWeapon == TOVAK_ITEM_SHELL )
        return xGun.AddItems( eWeapon, TANK_SHELLS, TOVAK_PLACEMENT_EQUIP );

    const Tovak_Item_Type eAmmo = Tovak_Inventory::GetAmmoType( eWeapon );
    xGun.AddItems( eWeapon, 1, TOVAK_PLACEMENT_EQUIP, TOVAK_FULL_MAGAZINE );
    xGun.AddItems( eAmmo, Tovak_Inventory::GetAmmoMagazineSize( eAmmo ) );
}
}

// ---- Life and frame ----

Tovak_Weapon_System_MountedGun& Tovak_Weapon_Array_Tank::MakeGun( int iSlot )
{
    std::unique_ptr<Gun>& pxGun = m_apxWeaponSystem[iSlot];
    // An existing gun is kept with all it holds; only the settings below are applied again.
    if ( !pxGun )
        pxGun = std::make_unique<Gun>( m_xOwner.GetGuid() );

    const TankMount& xMount = s_axTankMounts[iSlot];
    pxGun->m_bUnlimitedBullets = pxGun->m_bUnlimitedRounds = true;
    pxGun->SetMuzzleIndex( static_cast<uint8_t>( iSlot ) );
    pxGun->SetRotationLimits( xMount.m_fMinRotation, xMount.m_fMaxRotation );
    pxGun->SetElevationLimits( xMount.m_fMinElevation, xMount.m_fMaxElevation );
    pxGun->m_fRotationRate = pxGun->m_fElevationRate = xMount.m_fRate;
    return *pxGun;
}

void Tovak_Weapon_Array_Tank::CreateWeaponSystems()
{
    for ( int iSlot = 0; iSlot < TOVAK_TANK_MAX_NUM_WEAPONS; ++iSlot )
        ArmTankGun( MakeGun( iSlot ), GetWeaponType( iSlot ) );
}

void Tovak_Weapon_Array_Tank::RecreateWeaponSystems()
{
    // The old guns must go first, or CreateWeaponSystems would keep them and their ammunition.
    // Pointers got from GetGun before this are dangling afterwards.
    m_apxWeaponSystem = {};
    CreateWeaponSystems();
}

// One routine serves both reading and writing, so the order of the steps is the format: the
// marker, the number of slots, then for each slot an empty word or the gun's own fields.
void Tovak_Weapon_Array_Tank::Fields( Mireo_RecordCursor& xRecord )
{
    if ( !MIREO_VERIFY( xRecord.Marker( TANK_GUNS_VERSION ), "Invalid chunk version" ) )
        return xRecord.Fail();

    const uint32_t uSlots = xRecord.Count( TOVAK_TANK_MAX_NUM_WEAPONS, sizeof( TANK_GUNS_EMPTY_SLOT ) );
    MIREO_ASSERT( uSlots <= TOVAK_TANK_MAX_NUM_WEAPONS, "Too many weapon slots in chunk" );
    for ( uint32_t uSlot = 0; uSlot < uSlots && !xRecord.HasFailed(); ++uSlot )
    {
        // The loop is written to get past slots beyond the array too, so the array may be touched
        // only where this is true.
        const bool bKnown = uSlot < TOVAK_TANK_MAX_NUM_WEAPONS;
        // Reading looks at the next word without consuming it, since it belongs to the gun if the
        // slot isn't empty. Writing goes by the pointer. A gun that is in the record but not on
        // the tank is made by MakeGun first, so that it has its limits; it isn't armed, as its
        // contents are read.
        if ( xRecord.IsReading() ? xRecord.Peek<uint32_t>() == TANK_GUNS_EMPTY_SLOT : !m_apxWeaponSystem[uSlot] )
        {
            MIREO_ASSERT( !bKnown || !m_apxWeaponSystem[uSlot], "Info: chunk is missing a weapon system" );
            xRecord.Skip( sizeof( TANK_GUNS_EMPTY_SLOT ) );
        }
        else if ( bKnown )
        {
            ( m_apxWeaponSystem[uSlot] ? *m_apxWeaponSystem[uSlot] : MakeGun( uSlot ) ).Fields( xRecord );
        }
        else
        {
            Gun( m_xOwner.GetGuid() ).Fields( xRecord ); // only to get past it: the tank's own part follows
        }
    }
}

void Tovak_Weapon_Array_Tank::Update()
{
    // Null if nothing is shown for this owner or if it isn't a tank. The guns still run then, and
    // only the passing on of angles is left out.
    auto* const pxShown = dynamic_cast<Tovak_ClientEntity_Tank*>( Tovak_ClientEntity_Actor::FindByGuid( m_xOwner.GetGuid() ) );
    for ( int iSlot = 0; iSlot < TOVAK_TANK_MAX_NUM_WEAPONS; ++iSlot )
    {
        Gun* const pxGun = m_apxWeaponSystem[iSlot].get();
        if ( !pxGun )
            continue;

        // The muzzle has to be in place before the gun's update, which may fire from it. On a
        // destroyed or inactive tank it stays where it was, though the gun is still updated.
        if ( !m_xOwner.IsDestroyed() && !m_xOwner.IsInactive() )
            UpdateMuzzle( iSlot );
        pxGun->Update();
        if ( pxShown )
            pxShown->SetGunAngles( iSlot, pxGun->m_fRotation, pxGun->m_fElevation );
    }
}

void Tovak_Weapon_Array_Tank::UpdateMuzzle( int iSlot ) const
{
    // The slot must hold a gun, which both callers check first. The method can be const because
    // the gun is reached through a pointer, and so isn't const itself.
    Gun& xGun = *m_apxWeaponSystem[iSlot];
    if ( !xGun.IsMuzzleStale() )
        return;

    const Tovak_ClientEntity_Actor* const pxShown = Tovak_ClientEntity_Actor::FindByGuid( m_xOwner.GetGuid() );
    Mireo_Vector_3 xMuzzle;
    // Without a marker the muzzle is put above the position of the shown body, or of the owner if
    // none is shown. Up is negative y here, so the height is subtracted: a tank at y = 5 gets its
    // muzzle at y = 3.
    if ( !pxShown || !pxShown->GetMarkerPosition( s_axTankMounts[iSlot].m_uMarker, xMuzzle ) )
        xMuzzle =
            ( pxShown ? pxShown->GetPosition() : m_xOwner.GetPosition() ) - Mireo_Vector_3{ 0.0f, TANK_MUZZLE_HEIGHT, 0.0f };
    xGun.SetMuzzlePosition( xMuzzle );

    // The gun's angles are relative to the hull, so they are added to the hull's own: a hull yaw
    // of 0.5 and a gun rotation of 0.25 give 0.75. The hull's roll is kept as it is.
    Mireo_Euler_3 xAngles = Mireo_Euler_3::FromMatrix( m_xOwner.GetOrientation() );
    xAngles.y += xGun.m_fRotation + GetTurretYawOffset( iSlot );
    xAngles.x += xGun.m_fElevation;
    xGun.SetMuzzleOrientation( xAngles.ToMatrix() );
    xGun.MarkMuzzleUpdated();
}

// ---- Orders ----

void Tovak_Weapon_Array_Tank::RequestPrimaryFire( int iSlot )
{
    if ( Gun* const pxGun = GetGun( iSlot ) )
        pxGun->RequestPrimaryFire();
}

void Tovak_Weapon_Array_Tank::RequestMiss( int iSlot )
{
    if ( Gun* const pxGun = GetGun( iSlot ) )
        pxGun->RequestMiss();
}

void Tovak_Weapon_Array_Tank::SetTarget( int iSlot, uint32_t uGuid )
{
    if ( Gun* const pxGun = GetGun( iSlot ) )
        pxGun->SetTarget( uGuid );
}

void Tovak_Weapon_Array_Tank::SetTargetPosition( int iSlot, const Mireo_Vector_3& xPosition )
{
    if ( Gun* const pxGun = GetGun( iSlot ) )
        pxGun->SetTargetPosition( xPosition );
}

void Tovak_Weapon_Array_Tank::ClearTargets()
{
    // Goes over the array itself instead of using GetGun, so an empty slot is passed over without
    // a report.
    for ( const std::unique_ptr<Gun>& pxGun : m_apxWeaponSystem )
    {
        if ( pxGun )
            pxGun->ClearTarget();
    }
}

void Tovak_Weapon_Array_Tank::SetRotation( int iSlot, float fRotation )
{
    // Takes effect at once: neither the limits nor the turning rate are applied here.
    if ( Gun* const pxGun = GetGun( iSlot ) )
        pxGun->m_fRotation = fRotation;
}

void Tovak_Weapon_Array_Tank::SetElevation( int iSlot, float fElevation )
{
    if ( Gun* const pxGun = GetGun( iSlot ) )
        pxGun->m_fElevation = fElevation;
}

// ---- Questions ----

Tovak_Item_Type Tovak_Weapon_Array_Tank::GetWeaponType( int iSlot )
{
    return iSlot >= 0 && iSlot < TOVAK_TANK_MAX_NUM_WEAPONS ? s_axTankMounts[iSlot].m_eWeapon : TOVAK_ITEM_NULL;
}

Tovak_Weapon_System_MountedGun* Tovak_Weapon_Array_Tank::GetGun( int iSlot ) const
{
    if ( !MIREO_VERIFY( iSlot >= 0 && iSlot < TOVAK_TANK_MAX_NUM_WEAPONS, "Invalid index" ) )
        return nullptr;
    MIREO_ASSERT( m_apxWeaponSystem[iSlot], "Null weapon system" );
    // The array keeps ownership; callers only borrow the gun.
    return m_apxWeaponSystem[iSlot].get();
}

const Tovak_Weapon* Tovak_Weapon_Array_Tank::GetWeapon( int iSlot ) const
{
    const Gun* const pxGun = GetGun( iSlot );
    return pxGun ? pxGun->GetEquippedWeapon() : nullptr;
}

uint32_t Tovak_Weapon_Array_Tank::GetTarget( int iSlot ) const
{
    const Gun* const pxGun = GetGun( iSlot );
    return pxGun ? pxGun->GetTarget() : MIREO_GUID_UNREGISTERED;
}

Mireo_Vector_3 Tovak_Weapon_Array_Tank::GetTargetPosition( int iSlot ) const
{
    const Gun* const pxGun = GetGun( iSlot );
    return pxGun ? pxGun->GetTargetPosition() : Mireo_Vector_3{};
}

bool Tovak_Weapon_Array_Tank::IsTargetPositionValid( int iSlot ) const
{
    const Gun* const pxGun = GetGun( iSlot );
    return pxGun && pxGun->IsTargetPositionValid();
}

float Tovak_Weapon_Array_Tank::GetRotation( int iSlot ) const
{
    const Gun* const pxGun = GetGun( iSlot );
    return pxGun ? pxGun->m_fRotation : 0.0f;
}

float Tovak_Weapon_Array_Tank::GetElevation( int iSlot ) const
{
    const Gun* const pxGun = GetGun( iSlot );
    return pxGun ? pxGun->m_fElevation : 0.0f;
}

float Tovak_Weapon_Array_Tank::GetTurretYawOffset( int iSlot ) const
{
    // Zero for every case but the machine gun of an IS-2. There the main gun's rotation is carried
    // over and half a turn added, so with the main gun at 0.5 the result is about 3.64.
    // UpdateMuzzle adds this to the machine gun's own rotation.
    if ( iSlot != TOVAK_TANK_MACHINE_GUN ||
         Tovak_Animation_Vehicle::GetBaseVehicleType( m_xOwner.GetVehicleType() ) != TOVAK_VEHICLE_IS_2 )
        return 0.0f;
    return GetRotation( TOVAK_TANK_MAIN_GUN ) + Mireo_Maths::Deg180; // it sits in the turret's back
}

float Tovak_Weapon_Array_Tank::GetFireInterval( int iSlot ) const
{
    const Tovak_Weapon* const pxWeapon = GetWeapon( iSlot );
    return pxWeapon ? pxWeapon->GetFireInterval() : 0.0f;
}

float Tovak_Weapon_Array_Tank::GetEquippedUnslingTime( int iSlot ) const
{
    const Tovak_Weapon* const pxWeapon = GetWeapon( iSlot );
    return pxWeapon ? pxWeapon->GetUnslingTime() : 0.0f;
}

float Tovak_Weapon_Array_Tank::GetLaunchSpeed( int iSlot ) const
{
    const Tovak_Weapon* const pxWeapon = GetWeapon( iSlot );
    // Unlike the fire interval and the unsling time, a launch speed asked for without a weapon is
    // reported.
    return MIREO_VERIFY( pxWeapon, "Null weapon" ) ? pxWeapon->GetLaunchSpeed() : 0.0f;
}

bool Tovak_Weapon_Array_Tank::IsEquippedWeaponFiring( int iSlot ) const
{
    const Gun* const pxGun = GetGun( iSlot );
    return pxGun && pxGun->IsEquippedWeaponFiring();
}

bool Tovak_Weapon_Array_Tank::HasAmmo( int iSlot ) const
{
    const Gun* const pxGun = GetGun( iSlot );
    return pxGun && pxGun->HasAmmoFor( pxGun->GetEquippedType() );
}

bool Tovak_Weapon_Array_Tank::CanFire( int iSlot ) const
{
    // HasAmmo is false when there is no gun, so the second GetGun can be used without a check.
    return HasAmmo( iSlot ) && !GetGun( iSlot )->IsEquippedWeaponReloading();
}

bool Tovak_Weapon_Array_Tank::IsAimedAtTarget( int iSlot ) const
{
    const Gun* const pxGun = GetGun( iSlot );
    if ( !pxGun )
        return false;
    // The question may come before this frame's Update, and the aim would then be judged by an old
    // muzzle. A destroyed tank gets no exception here, as it does in Update.
    UpdateMuzzle( iSlot );
    return pxGun->IsAimedAtTarget();
}

bool Tovak_Weapon_Array_Tank::IsFriendInLineOfFire( int iSlot, const Tovak_AI_System* pxAI ) const
{
    const Gun* const pxGun = GetGun( iSlot );
    return pxGun && pxGun->IsFriendInLineOfFire( pxAI );
}
