/*
 * Turns an owner's requests into weapon states, changes of item and shots. Each frame Update runs
 * the equipped weapon and then the rock, which may call back into Fire; Fire spreads the direction
 * and hands the shot to FireBullet, LaunchProjectile or Melee, as the round type demands. Requests
 * must be made before Update, for it clears them at the end. A change of item goes through the
 * inventory's next and equipped pointers: the next one is named first, and becomes the equipped
 * one when the old weapon is slung.
 */
#include "Weapons/Tovak_Weapon_System.h"

#include "Core/Mireo_Assert.h"
#include "Entity/Tovak_ServerEntity_VolumeTrigger.h"
#include "Game/Tovak_Game_Mode.h"

#include <utility>

// A record that begins with neither holds only the inventory.
static constexpr uint32_t WEAPON_SYSTEM_VERSION_OLD = 0x2F7BADC;
static constexpr uint32_t WEAPON_SYSTEM_VERSION_CURRENT = 0x2F7BADD;
static constexpr uint32_t WEAPON_SYSTEM_TARGET_IS_PLACE = 0; // in place of a GUID

static bool CheckChoosableList( Tovak_Item_List eList )
{
    return MIREO_VERIFY( eList == TOVAK_LIST_WEAPONS || eList == TOVAK_LIST_ITEMS, "Invalid list" );
}

// ---- Life ----

void Tovak_Weapon_System::Reset()
{
    m_xInventory.Reset();
    ClearRequests();
    m_bAutomaticFire = false;
    m_uLastHitEntity = MIREO_GUID_UNREGISTERED;
    m_fLastHitDistance = 0.0f;
}

void Tovak_Weapon_System::Fields( Mireo_RecordCursor& xRecord )
{
    // Peek leaves the cursor in place, so a record that begins with neither version is read from
    // the same spot as an inventory. Writing takes the current version.
    uint32_t uVersion = xRecord.IsReading() ? xRecord.Peek<uint32_t>() : WEAPON_SYSTEM_VERSION_CURRENT;
    if ( uVersion == WEAPON_SYSTEM_VERSION_OLD || uVersion == WEAPON_SYSTEM_VERSION_CURRENT )
    {
        uint32_t uTarget = IsTargetPositionValid() ? WEAPON_SYSTEM_TARGET_IS_PLACE : m_uTarget;
        Mireo_Vector_3 xPosition = GetTargetPosition();
        xRecord.Field( uVersion, uTarget, xPosition );
        // The current version has four more bytes after the position, which hold nothing that is
        // used here; the old one goes straight on to the inventory.
        xRecord.Skip( uVersion == WEAPON_SYSTEM_VERSION_CURRENT ? sizeof( uint32_t ) : 0 );

        if ( xRecord.IsReading() && uTarget == WEAPON_SYSTEM_TARGET_IS_PLACE )
            SetTargetPosition( xPosition );
        else if ( xRecord.IsReading() )
            SetTarget( uTarget );
    }
    m_xInventory.Fields( xRecord );
}

// ---- Frame ----

void Tovak_Weapon_System::SetTarget( uint32_t uGuid )
{
    m_uTarget = uGuid;
    m_xTargetPosition.reset();
}

void Tovak_Weapon_System::SetTargetPosition( const Mireo_Vector_3& xPosition )
{
    m_uTarget = MIREO_GUID_UNREGISTERED;
    m_xTargetPosition = xPosition;
}

void Tovak_Weapon_System::RequestPrimaryFire()
{
    m_bPrimaryFireRequested = true;
    m_bSecondaryFireRequested = false;
}

void Tovak_Weapon_System::RequestSecondaryFire()
{
    m_bPrimaryFireRequested = false;
    m_bSecondaryFireRequested = true;
}

void Tovak_Weapon_System::RequestReload()
{
    m_bReloadRequested = true;
    m_fLastHitDistance = 0.0f;
}

void Tovak_Weapon_System::ClearRequests()
{
    m_bPrimaryFireRequested = m_bSecondaryFireRequested = m_bReloadRequested = m_bMissRequested = false;
    m_eItemToDrop = TOVAK_ITEM_NULL;
}

void Tovak_Weapon_System::Update()
{
    // Last frame's mark is kept while this frame's starts out false; the burst has ended when the
    // first is set and the second stays clear.
    const bool bWasFiringAutomatically = std::exchange( m_bAutomaticFire, false );
    // Asked before the equipped weapon's update, which may change what is equipped. A rock in hand
    // gets its update there, and mustn't have a second one in the same frame.
    const bool bRockIsEquipped = GetEquippedType() == TOVAK_ITEM_ROCK;
    const bool bMaySwap = UpdateEquippedWeapon();

    Tovak_Weapon* const pxRock = FindWeapon( TOVAK_ITEM_ROCK );
    if ( pxRock && !bRockIsEquipped )
        pxRock->Update();

    if ( const Type eChosenItem = m_xInventory.GetPointerItemType( TOVAK_PTR_ITEM ) )
        m_xInventory.DiscardEmptyItem( eChosenItem );

    // A weapon still in its firing state keeps the burst alive between two bullets. The requests
    // are cleared only after both weapon updates, since GetFiringWeapon and the shots read them.
    MarkAutomaticFire();
    ClearRequests();
    UpdateSwapTimer( bMaySwap );
    if ( bWasFiringAutomatically && !m_bAutomaticFire )
        OnBurstEnded();
}

// Any step may change what is equipped: a shot can kill the shooter, who then drops his weapon.
bool Tovak_Weapon_System::UpdateEquippedWeapon()
{
    Tovak_Weapon* pxWeapon = GetEquippedWeapon();
    if ( !pxWeapon )
        return true;

    // If none is left of what he is changing to, the next pointer goes back to the equipped type,
    // which calls off the change.
    if ( GetNumber( GetHeldItemType() ) == 0 )
        m_xInventory.SetPointer( TOVAK_PTR_NEXT, pxWeapon->GetType() );
    else if ( IsHoldingSecondItem() && !IsHoldingEquipped() )
        pxWeapon->Sling( false );

    pxWeapon->Update();
    // The weapon names the item to drop during its own update, so this has to follow it.
    if ( m_eItemToDrop != TOVAK_ITEM_NULL )
        DropPendingItem();

    bool bMaySwap = true;
    // Looked up again, because the update or the drop may have removed the weapon that the old
    // pointer refers to.
    pxWeapon = GetEquippedWeapon();
    if ( pxWeapon && pxWeapon->IsSlung() )
    {
        const Type eNext = m_xInventory.GetPointerItemType( TOVAK_PTR_NEXT );
        // Another type may come out at once, but the same type waits for CanSwapSlung. With no
        // next item the types differ too: SelectItem then does nothing, and the slung weapon
        // itself is taken out again.
        bMaySwap = eNext != pxWeapon->GetType() || CanSwapSlung();
        if ( bMaySwap )
        {
            // Forced, because the next pointer is usually set already, and an unforced call would
            // stop there without equipping it.
            SelectItem( eNext, true );
            pxWeapon = GetEquippedWeapon();
            if ( pxWeapon )
                pxWeapon->Unsling();
        }
    }

    // A weapon that has run out stays until its firing or putting down is over. UnslingEquipped
    // then looks up for itself what is equipped after the discard.
    if ( pxWeapon && GetNumber( pxWeapon->GetType() ) == 0 && !pxWeapon->IsPuttingDown() && !pxWeapon->IsFiring() )
    {
        m_xInventory.DiscardEmptyItem( pxWeapon->GetType() );
        UnslingEquipped();
    }
    return bMaySwap;
}

void Tovak_Weapon_System::UnslingEquipped()
{
    Tovak_Weapon* const pxWeapon = GetEquippedWeapon();
    if ( pxWeapon && pxWeapon->IsSlung() )
        pxWeapon->Unsling();
}

// ---- Choosing ----

void Tovak_Weapon_System::SelectItem( Type eType, bool bForce )
{
    if ( eType == TOVAK_ITEM_NULL || GetNumber( eType ) == 0 || Tovak_Inventory::GetList( eType ) == TOVAK_LIST_NULL )
        return;

    // A player's own machine has gone through the motions already.
    const bool bAtOnce = IsPlayer() && IsOnServer();
    // Read before the pointer is overwritten. If a change was already waiting, an unforced call
    // only replaces its goal, and UpdateEquippedWeapon completes it once the old weapon is slung.
    const bool bHadNext = m_xInventory.GetPointerItemType( TOVAK_PTR_NEXT ) != TOVAK_ITEM_NULL;
    m_xInventory.SetPointer( TOVAK_PTR_NEXT, eType );
    if ( ( bHadNext && !bForce && !bAtOnce ) || GetEquippedType() == eType )
        return;

    // Taken before the equipped pointer moves, after which the same call would give the new
    // weapon.
    Tovak_Weapon* const pxFormer = GetEquippedWeapon();
    m_xInventory.SetPointer( TOVAK_PTR_EQUIPPED, eType );
    if ( !bAtOnce )
        return;

    if ( pxFormer )
        pxFormer->SetSlung();
    UnslingEquipped();
}

void Tovak_Weapon_System::SetPointerSlot( Tovak_Item_List eList, Type eType )
{
    if ( CheckChoosableList( eList ) )
        m_xInventory.SetPointer( eList == TOVAK_LIST_WEAPONS ? TOVAK_PTR_WEAPON : TOVAK_PTR_ITEM, eType );
}

void Tovak_Weapon_System::ChooseInList( Type eType )
{
    const Tovak_Item_List eList = Tovak_Inventory::GetList( eType );
    // Types of other lists are passed over silently, as SetPointerSlot would report them as
    // invalid.
    if ( eList == TOVAK_LIST_WEAPONS || eList == TOVAK_LIST_ITEMS )
        SetPointerSlot( eList, eType );
}

void Tovak_Weapon_System::CycleSlungWeapon( Tovak_Item_List eList, bool bForward )
{
    m_xInventory.CycleList( eList, bForward );
    if ( eList == TOVAK_LIST_WEAPONS )
        m_xInventory.SetPointer( TOVAK_PTR_NEXT, m_xInventory.GetPointerItemType( TOVAK_PTR_WEAPON ) );
}

// ---- The shot ----

void Tovak_Weapon_System::Fire()
{
    const Tovak_Weapon* const pxWeapon = GetFiringWeapon();
    if ( !MIREO_VERIFY( pxWeapon, "No weapon!" ) )
        return;

    const Mireo_Vector_3 xOrigin = m_xMuzzlePosition;
    Mireo_Vector_3 xDirection = m_xMuzzleOrientation.GetColumn( 2 );
    // ApplyAccuracy alters xDirection itself. An exact shot skips it, so its direction stays that
    // of the muzzle and no aimed speed is given.
    const std::optional<float> fAimedSpeed = ShootsExactly() ? std::nullopt : ApplyAccuracy( xDirection, *pxWeapon );

    switch ( pxWeapon->GetRoundType() )
    {
    // Marked here as well as at the end of Update, so that the shot counts even if the weapon has
    // left its firing state by then.
    case TOVAK_ROUND_BULLET: MarkAutomaticFire(); return FireBullet( xOrigin, xDirection );
    case TOVAK_ROUND_PROJECTILE: {
        float fSpeed = pxWeapon->GetLaunchSpeed();
        // An aimed throw uses its computed speed as it is; otherwise the factor scales the
        // weapon's own, so that 20 with a factor of 0.5 becomes 10. Launchers ignore both.
        if ( pxWeapon->IsThrowable() )
            fSpeed = fAimedSpeed ? *fAimedSpeed : fSpeed * GetThrowSpeedFactor();
        return LaunchProjectile( xOrigin, xDirection, fSpeed, pxWeapon->GetProjectileClass() );
    }
    case TOVAK_ROUND_MELEE: return Melee( xOrigin, xDirection );
    case TOVAK_ROUND_NONE: MIREO_FAIL( "Unknown round type" );
    }
}

void Tovak_Weapon_System::MarkAutomaticFire()
{
    if ( Tovak_Inventory::IsSidearmOrAutomatic( GetEquippedType() ) && IsEquippedWeaponFiring() )
        m_bAutomaticFire = true;
}

// ---- Questions ----

int Tovak_Weapon_System::GetNumberAvailable( Type eType ) const
{
    int iNumber = GetNumber( eType );
    if ( iNumber == 0 )
        return 0;

    const Tovak_Weapon* const pxEquipped = eType == GetEquippedType() ? GetEquippedWeapon() : nullptr;
    if ( pxEquipped && pxEquipped->IsHeldInHand() )
        --iNumber;
    // Of three, with one in his hand and one reserved, 3 - 1 - 1 = 1 is available. If the only one
    // is in his hand the result is 0, and the reserve can't push it below that.
    return iNumber > 0 && IsReserved( eType ) ? iNumber - 1 : iNumber;
}

Tovak_Weapon* Tovak_Weapon_System::FindWeapon( Type eType ) const
{
    Tovak_Inventory_Item* const pxItem = m_xInventory.FindItem( eType );
    return pxItem ? pxItem->GetWeapon() : nullptr;
}

Tovak_Weapon* Tovak_Weapon_System::GetFiringWeapon() const
{
    return m_bSecondaryFireRequested ? FindWeapon( TOVAK_ITEM_ROCK ) : GetEquippedWeapon();
}

Tovak_Item_Type Tovak_Weapon_System::GetHeldItemType() const
{
    const Type eNext = m_xInventory.GetPointerItemType( TOVAK_PTR_NEXT );
    return eNext != TOVAK_ITEM_NULL ? eNext : GetEquippedType();
}

Tovak_Item_Type Tovak_Weapon_System::GetSwitchTargetType() const
{
    const auto Counts = []( Type eType ) {
        return eType != TOVAK_ITEM_NULL && eType != TOVAK_ITEM_BINOCULARS &&
               Tovak_Inventory::GetList( eType ) != TOVAK_LIST_ITEMS;
    };

    const Tovak_Weapon* const pxEquipped = GetEquippedWeapon();
    // During a change to a second item the equipped weapon still counts, until it is being slung
    // or is slung.
    if ( IsHoldingSecondItem() && pxEquipped && Counts( GetEquippedType() ) && !pxEquipped->IsSlinging() &&
         !pxEquipped->IsSlung() )
        return GetEquippedType();

    for ( const Tovak_Inventory_Ptr ePtr : { TOVAK_PTR_NEXT, TOVAK_PTR_EQUIPPED } )
    {
        if ( Counts( m_xInventory.GetPointerItemType( ePtr ) ) )
            return m_xInventory.GetPointerItemType( ePtr );
    }
    return m_xInventory.GetPointerItemType( TOVAK_PTR_WEAPON );
}

Tovak_Item_Type Tovak_Weapon_System::FindBestWeaponWithAmmo() const
{
    Type eBest = TOVAK_ITEM_NULL;
    for ( const Type eType : m_xInventory.GetListedTypes() )
    {
        const int iChoice = Tovak_Inventory::GetInfo( eType ).m_iChoice;
        // The lowest choice number wins, and 0 rules a type out: of 3, 0 and 2, all with
        // ammunition, the type with 2 is taken. On a tie the one listed first stays.
        if ( iChoice != 0 && ( eBest == TOVAK_ITEM_NULL || iChoice < Tovak_Inventory::GetInfo( eBest ).m_iChoice ) &&
             HasAmmoFor( eType ) )
            eBest = eType;
    }
    return eBest;
}

bool Tovak_Weapon_System::HasAmmoFor( Type eType ) const
{
    if ( !m_xInventory.FindItem( eType ) || GetNumber( eType ) == 0 )
        return false;
    const Tovak_Weapon* const pxWeapon = FindWeapon( eType );
    // An item that is no weapon needs no rounds: having one is enough.
    return !pxWeapon || pxWeapon->GetAmmoInInventory() > 0 || pxWeapon->GetLoadedRounds() > 0;
}

int Tovak_Weapon_System::GetLoadedRoundsOf( Type eType ) const
{
    const Tovak_Weapon* const pxWeapon = FindWeapon( eType );
    return pxWeapon ? pxWeapon->GetLoadedRounds() : 0;
}

bool Tovak_Weapon_System::IsEquippedWeaponReloading() const
{
    const Tovak_Weapon* const pxWeapon = GetEquippedWeapon();
    return pxWeapon && pxWeapon->IsReloading();
}

bool Tovak_Weapon_System::IsEquippedWeaponFiring() const
{
    const Tovak_Weapon* const pxWeapon = GetEquippedWeapon();
    return pxWeapon && pxWeapon->IsFiring();
}

bool Tovak_Weapon_System::CanPutDownEquipped() const
{
    const Tovak_Weapon* const pxWeapon = GetEquippedWeapon();
    return pxWeapon && Tovak_Inventory::IsTwoHandedItem( pxWeapon->GetType() ) && pxWeapon->CanPutDown();
}

bool Tovak_Weapon_System::IsExplosiveNeededForObjective() const
{
    const Type eEquipped = GetEquippedType();
    if ( ( eEquipped != TOVAK_ITEM_TNT && eEquipped != TOVAK_ITEM_BOMB ) || Tovak_Game_Mode::IsGameNetworked() )
        return false;

    using Trigger = Tovak_ServerEntity_VolumeTrigger;
    // With three TNT, one bomb and one trigger for each, two TNT and no bomb are spare. If one
    // trigger takes either, 1 >= 2 fails and a TNT can be spared, but the bomb can't, since none
    // of its kind is spare. With two such triggers neither can.
    const int iSpareTNT = std::max( GetNumber( TOVAK_ITEM_TNT ) - Trigger::GetTypeCounter( TOVAK_TRIGGER_TNT ), 0 );
    const int iSpareBombs = std::max( GetNumber( TOVAK_ITEM_BOMB ) - Trigger::GetTypeCounter( TOVAK_TRIGGER_BOMB ), 0 );
    return Trigger::GetTypeCounter( TOVAK_TRIGGER_EITHER_EXPLOSIVE ) >= iSpareTNT + iSpareBombs ||
           ( eEquipped == TOVAK_ITEM_TNT ? iSpareTNT : iSpareBombs ) == 0;
}
