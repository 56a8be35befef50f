/*
 * Carries an actor's shots and item changes into the server's world. RemoveItems decides whether
 * items are spent or handed back, and DropItem turns one into an entity on the ground. A
 * projectile weapon goes through LaunchProjectile, which spawns the object and then reports the
 * shot by PlayFireSound; MakeImpact and ToggleShotSide serve a derived class that deals with
 * bullets. The actor is known here only by m_uOwner and is looked up anew when needed, as he may
 * be gone by then.
 */
#include "Weapons/Tovak_Weapon_System_Server.h"

#include "Core/Mireo_Platform_Maths.h"
#include "Damage/Tovak_Damage_Message.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_Human.h"
#include "Entity/Dynamic/Tovak_ServerEntity_DroppedObject.h"
#include "Entity/Dynamic/Tovak_ServerEntity_ProjectileObject.h"
#include "Sound/Tovak_Sound.h"
#include "SpecialFX/Tovak_Material_System.h"
#include "Weapons/Tovak_Weapon_Sender.h"

static constexpr float SHOT_AUDIBLE_TIME = 0.2f; // seconds

// ---- Items ----

void Tovak_Weapon_System_Server::RemoveItems( Type eType, uint32_t uNumber, Tovak_Item_Action eAction )
{
    // Read before anything is taken, because what is handed back at the end is limited by it.
    const uint32_t uHeld = GetNumber( eType );
    MIREO_ASSERT( uHeld >= uNumber, "Too few items!" );
    if ( eAction == TOVAK_ITEM_ACTION_DROP || eAction == TOVAK_ITEM_ACTION_REMOVE )
        return Tovak_Weapon_System::RemoveItems( eType, uNumber, eAction );

    // Use is reached only for the use action, with an item found and a number above zero. It is
    // called once, whatever uNumber is, and its answer decides whether the items go.
    Tovak_Inventory_Item* const pxItem = m_xInventory.FindItem( eType );
    if ( MIREO_VERIFY( eAction == TOVAK_ITEM_ACTION_USE, "Unhandled action" ) &&
         MIREO_VERIFY( pxItem, "No corresponding item class" ) && uNumber > 0 && pxItem->Use() )
        return Tovak_Weapon_System::RemoveItems( eType, uNumber, eAction );

    // Taken and given again, for a player's machine has removed them already, and must hear of it.
    const int iRounds = GetLoadedRoundsOf( eType );
    // The loaded rounds are read before this removal, so that a gun comes back as full as it was.
    // AddItems is virtual: for a player its override sends the message.
    m_xInventory.RemoveItems( eType, uNumber, true );
    AddItems( eType, std::min( uNumber, uHeld ), TOVAK_PLACEMENT_NONE, iRounds );
}

bool Tovak_Weapon_System_Server::HasUnlimitedSupply( Type eType ) const
{
    // These types are sorted out first, so one that also counts as ammunition still follows
    // m_bUnlimitedRounds and not m_bUnlimitedBullets.
    if ( eType == TOVAK_ITEM_SHELL || eType == TOVAK_ITEM_ONESHOT_LAUNCHER || eType == TOVAK_ITEM_ROCKET ||
         Tovak_Inventory::IsThrownFromHand( eType ) )
        return m_bUnlimitedRounds;
    if ( Tovak_Inventory::IsAmmunition( eType ) )
        return m_bUnlimitedBullets;
    return eType == TOVAK_ITEM_ROCK;
}

void Tovak_Weapon_System_Server::DropItem( Type eType, int iLoadedRounds, const Mireo_Vector_3& xPosition,
                                           const Mireo_Matrix_3x3& xOrientation )
{
    Tovak_ServerEntity_DroppedObject::Drop( eType, iLoadedRounds, xPosition, xOrientation );
}

// ---- Shots ----

void Tovak_Weapon_System_Server::LaunchProjectile( const Mireo_Vector_3& xOrigin, const Mireo_Vector_3& xDirection, float fSpeed,
                                                   uint16_t usProjectileClass )
{
    const Tovak_Weapon* const pxWeapon = GetFiringWeapon(); // now: the projectile may go off at once, and kill him
    Tovak_ServerEntity_ProjectileObject::Spawn( usProjectileClass, xOrigin,
                                                Mireo_Platform_Maths::MatrixFromDirection( xDirection ), fSpeed, m_uOwner );
    if ( MIREO_VERIFY( pxWeapon && !pxWeapon->IsUsingTracer(), "Projectile weapons can't have tracer fire!" ) )
        PlayFireSound( *pxWeapon, {}, true );
}

void Tovak_Weapon_System_Server::PlayFireSound( const Tovak_Weapon& xWeapon, const Mireo_Vector_3& xAimPoint, bool bNotify ) const
{
    // Hearing is served before bNotify is looked at, so a shot that clients aren't told of here
    // still reaches it.
    Tovak_Sound::ReportAudibleSound(
        { SHOT_AUDIBLE_TIME, xWeapon.GetInfo().m_iNoiseKind, m_uOwner, m_xMuzzlePosition, xWeapon.GetFireSoundId() } );
    if ( !bNotify )
        return;

    // A player's own machine has shown it already.
    const Tovak_Weapon_Sender xSender = { m_uOwner, IsPlayer() ? MIREO_DEST_OTHER_CLIENTS : MIREO_DEST_CLIENT_ENTITY, false };
    const Tovak_Message_FireNotify xShot = { xWeapon.GetType(), m_ucMuzzleIndex };
    if ( xWeapon.IsUsingTracer() )
        xSender.Send( TOVAK_MSG_FIRE_NOTIFY_TRACER, Tovak_Message_FireNotifyTracer{ xShot, xAimPoint } );
    else
        xSender.Send( TOVAK_MSG_FIRE_NOTIFY, xShot );
}

Tovak_ImpactData Tovak_Weapon_System_Server::MakeImpact( const Tovak_Weapon& xWeapon, const Mireo_Vector_3& xOrigin,
                                                         const Mireo_Vector_3& xDirection, const Tovak_LOS_BulletHit& xHit ) const
{
    // An unregistered guid means that the bullet met the level. Such an impact has a damage of 1
    // and neither bone nor attachment; for a body the damage starts at 0, and bone and attachment
    // are passed on.
    const bool bLevel = xHit.m_uEntity == MIREO_GUID_UNREGISTERED;
    return { .m_xPosition = xOrigin + xDirection * xHit.GetDistance(),
             .m_xDirection = xDirection,
             .m_xNormal = xHit.m_xNormal,
             .m_fDamage = bLevel ? 1.0f : 0.0f,
             .m_uAttacker = m_uOwner,
             .m_usFlags = xWeapon.GetRoundFlags(),
             .m_sBone = static_cast<int16_t>( bLevel ? TOVAK_BONE_NONE : xHit.GetHitBoneID() ),
             .m_eAttachment = bLevel ? TOVAK_ATTACHMENT_NULL : xHit.GetAttachmentType(),
             .m_ucMaterial = Tovak_Material_System::GetMaterialType( xHit.m_sMaterialID ),
             .m_eWeaponType = xWeapon.GetType() };
}

void Tovak_Weapon_System_Server::ToggleShotSide( const Tovak_Weapon& xWeapon ) const
{
    // The xor flips the lowest bit with each shot of a single-shot gun: 0, 1, 0. Other weapons
    // leave it alone.
    Tovak_ServerEntity_Human* const pxHuman = Tovak_ServerEntity_Human::FindByGuid( m_uOwner );
    if ( pxHuman && Tovak_Inventory::IsSingleShotGun( xWeapon.GetType() ) )
        pxHuman->m_ucShotSide ^= 1;
}

void Tovak_Weapon_System_Server::OnBurstEnded()
{
    // Who leaves a match in the middle of a burst can no longer be found in his last frame.
    if ( const Tovak_ServerEntity_Actor* const pxActor = Tovak_ServerEntity_Actor::FindByGuid( m_uOwner ) )
        pxActor->SendActorUpdate();
}
