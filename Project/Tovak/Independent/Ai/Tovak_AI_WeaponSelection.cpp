/*
 * Decides what a soldier holds and when he reloads. Update first brings the wanted item into his
 * hands, if this is a moment to choose, and then looks at the rounds in the equipped gun. The wish
 * is worked out afresh from his orders, his target and his inventory and is not stored, so a
 * change that can't be made now is simply tried again with a later Update.
 */
#include "Ai/Tovak_AI_WeaponSelection.h"

#include "Ai/Tovak_AI_Mind.h"
#include "Weapons/Tovak_Weapon_System.h"

void Tovak_AI_WeaponSelection::Update()
{
    // A director who wants his hands empty sees to that himself.
    const Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    if ( xSoldier.IsLocked() )
        return;

    const Tovak_Item_Type eHeld = xSoldier.GetWeaponSystem()->GetHeldItemType();
    // Something to throw counts as idle, so a soldier who has calmed down with a grenade in his
    // hand takes up a gun again.
    const bool bHandsAreIdle =
        eHeld == TOVAK_ITEM_NULL || eHeld == TOVAK_ITEM_EMPTYHANDS || Tovak_Inventory::IsThrownFromHand( eHeld );
    // A calm soldier with something else in his hands keeps it, even if FindWantedItem would name
    // a better one.
    if ( !GetMind().IsCalm() || bHandsAreIdle || xSoldier.m_abBehaviourFlag[TOVAK_BEHAVIOUR_HANDS_UP] )
        ChooseWeapon();
    ReloadIfDue();
}

void Tovak_AI_WeaponSelection::ChooseWeapon()
{
    Tovak_Weapon_System& xWeapons = *GetSoldier().GetWeaponSystem();
    const Tovak_Item_Type eWanted = FindWantedItem();
    // A change would cut short the reload or the shot that is under way.
    if ( eWanted != xWeapons.GetHeldItemType() && !xWeapons.IsEquippedWeaponReloading() && !xWeapons.IsEquippedWeaponFiring() )
        xWeapons.SelectItem( eWanted, false );
}

Tovak_Item_Type Tovak_AI_WeaponSelection::FindWantedItem() const
{
    const Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    if ( xSoldier.m_abBehaviourFlag[TOVAK_BEHAVIOUR_HANDS_UP] )
        return TOVAK_ITEM_EMPTYHANDS;

    // Having no grenade doesn't leave him without a weapon: the search goes on to the guns, and
    // with no gun he gets empty hands.
    const Tovak_Item_Type eGrenade = GetMind().m_xAlerted.IsAboutToThrow() ? FindGrenade() : TOVAK_ITEM_NULL;
    const Tovak_Item_Type eWeapon = eGrenade != TOVAK_ITEM_NULL ? eGrenade : FindGun();
    return eWeapon != TOVAK_ITEM_NULL ? eWeapon : TOVAK_ITEM_EMPTYHANDS;
}

void Tovak_AI_WeaponSelection::ReloadIfDue() const
{
    Tovak_Weapon_System& xWeapons = *GetSoldier().GetWeaponSystem();
    const Tovak_Weapon* const pxGun = xWeapons.GetEquippedWeapon();
    // Without spare rounds a request would be useless, and it would come again with every Update.
    if ( !pxGun || !pxGun->IsReady() || !Tovak_Inventory::IsFirearm( pxGun->GetType() ) || pxGun->GetAmmoInInventory() == 0 )
        return;

    const bool bSafe = !GetTarget().IsEnemyInSight() || GetMind().m_xAlerted.IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_IN_COVER );
    // If RELOAD_SHARE were 0.5, a magazine of 30 would be refilled below 15 rounds in cover or
    // with no enemy in sight. Otherwise the limit is 1, so he reloads only when it is empty.
    const float fLeastRounds =
        bSafe ? Tovak_Inventory::GetMagazineSize( pxGun->GetType() ) * Tovak_AI_Tuning::RELOAD_SHARE : 1.0f;
    if ( pxGun->GetLoadedRounds() >= fLeastRounds )
        return;

    xWeapons.RequestReload();
    // Without a target there is no fight in which to call it out.
    if ( GetTarget().IsValid() )
        GetMind().Say( TOVAK_SPEECH_RELOADING );
}

bool Tovak_AI_WeaponSelection::HasVantarRifle() const
{
    return std::ranges::any_of( GetSoldier().GetWeaponSystem()->GetInventory().GetListedTypes(), Tovak_Inventory::IsScopedRifle );
}

bool Tovak_AI_WeaponSelection::IsFiringAllowed() const
{
    // Goes by what he could take up against his present target, not by what he holds.
    return FindGun() != TOVAK_ITEM_NULL;
}

float Tovak_AI_WeaponSelection::GetUsefulRange() const
{
    const Tovak_Item_Type eGun = GetSoldier().GetWeaponSystem()->GetHeldItemType();
    // Whatever is neither a pistol nor automatic, empty hands included, has no limit.
    return Tovak_Inventory::IsPistol( eGun )         ? Tovak_AI_Tuning::PISTOL_RANGE
           : Tovak_Inventory::IsAutomaticGun( eGun ) ? Tovak_AI_Tuning::AUTOMATIC_RANGE
                                                     : Mireo_Maths::LargeFloat;
}

Tovak_Item_Type Tovak_AI_WeaponSelection::FindLauncher( const Tovak_ServerEntity_Actor& xActor )
{
    const Tovak_Weapon_System* const pxWeapons = xActor.GetWeaponSystem();
    if ( !pxWeapons )
        return TOVAK_ITEM_NULL;
    // The rocket launcher comes first but needs ammunition; for the one-shot launcher it is enough
    // to have one.
    if ( pxWeapons->GetNumber( TOVAK_ITEM_ROCKET_LAUNCHER ) > 0 && pxWeapons->HasAmmoFor( TOVAK_ITEM_ROCKET_LAUNCHER ) )
        return TOVAK_ITEM_ROCKET_LAUNCHER;
    return pxWeapons->GetNumber( TOVAK_ITEM_ONESHOT_LAUNCHER ) > 0 ? TOVAK_ITEM_ONESHOT_LAUNCHER : TOVAK_ITEM_NULL;
}

Tovak_Item_Type Tovak_AI_WeaponSelection::FindGrenade() const
{
    for ( const Tovak_Item_Type eGrenade : { TOVAK_ITEM_STICK_GRENADE, TOVAK_ITEM_PINEAPPLE_GRENADE } )
    {
        if ( GetSoldier().GetWeaponSystem()->GetNumber( eGrenade ) > 0 )
            return eGrenade;
    }
    return TOVAK_ITEM_NULL;
}

Tovak_Item_Type Tovak_AI_WeaponSelection::FindGun() const
{
    const Tovak_ServerEntity_Actor* const pxTarget = Tovak_ServerEntity_Actor::FindByGuid( GetTarget().m_uGuid );
    // Launchers are kept for targets that aren't human. With no target, or one whose GUID finds no
    // actor, the choice falls to the guns.
    const Tovak_Item_Type eLauncher = pxTarget && !pxTarget->IsHuman() ? FindLauncher( GetSoldier() ) : TOVAK_ITEM_NULL;
    if ( eLauncher != TOVAK_ITEM_NULL )
        return eLauncher;

    const Tovak_Item_Type eBest = GetSoldier().GetWeaponSystem()->FindBestWeaponWithAmmo();
    // The best weapon may be something that fires no bullets; it is then turned down, and no
    // second best is sought.
    return Tovak_Inventory::IsBulletGun( eBest ) ? eBest : TOVAK_ITEM_NULL;
}
