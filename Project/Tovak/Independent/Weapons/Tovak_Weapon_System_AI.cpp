/*
 * Resolves a soldier's shots on the server. A bullet is traced once, and each hit on an entity is
 * turned into scaled damage, after which a player who was its target may be told of a near miss.
 * Difficulty and mission affect both the damage and the spread, while the distance to the target
 * sets the strength of a throw that has no aimed speed.
 */
#include "Weapons/Tovak_Weapon_System_AI.h"

#include "Animation/Tovak_Skin_Type.h"
#include "Damage/Tovak_Damage_System.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"
#include "Entity/Dynamic/Tovak_ServerEntity_Actor.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Mission_System.h"

static constexpr float s_afSpreadOfAccuracyType[TOVAK_NUM_ACCURACY_TYPES] = { 2.0f, 1.0f, 0.5f, 0.25f };
static constexpr int AI_LAST_GENTLE_LEVEL = 1;     // up to it their bullets do half the damage
static constexpr int AI_MISSION_OF_THE_AGENT = 11; // in which his do double

// ---- Shots ----

void Tovak_Weapon_System_AI::FireBullet( const Mireo_Vector_3& xOrigin, const Mireo_Vector_3& xDirection )
{
    const Tovak_Weapon* const pxWeapon = GetFiringWeapon();
    if ( !MIREO_VERIFY( pxWeapon, "Null weapon" ) )
        return;

    // Distances count from this point, not from the muzzle: a hit at 0.8 lies 0.4 metres behind
    // the muzzle.
    const Mireo_Vector_3 xStart = xOrigin - xDirection * RAY_PULL_BACK;
    Tovak_LOS::BulletLOSTest( { xStart, xDirection, m_uOwner }, false, false,
                              m_bMissRequested ? m_uTarget : MIREO_GUID_UNREGISTERED );
    // Copied, because the trace leaves its hits in a shared static array, which another trace
    // would overwrite.
    const auto axHits = std::to_array( Tovak_LOS::s_axBulletHit );

    m_uLastHitEntity = MIREO_GUID_UNREGISTERED;
    m_fLastHitDistance = 0.0f;

    // What lies behind the muzzle stops the shot, unless he is aiming over it.
    const bool bPointBlank = axHits[0].IsValid() && axHits[0].GetDistance() < RAY_PULL_BACK;
    const Tovak_ClientEntity_Human* const pxBody = bPointBlank ? Tovak_ClientEntity_Human::FindByGuid( m_uOwner ) : nullptr;
    if ( bPointBlank && !( pxBody && pxBody->IsAimingHigh() ) )
    {
        // The shot ends here, before any damage or sound; only the distance is recorded.
        m_fLastHitDistance = axHits[0].GetDistance();
        return;
    }

    bool bTargetHit = false;
    for ( const Tovak_LOS_BulletHit& xHit : axHits )
    {
        if ( !xHit.IsValid() || xHit.m_uEntity == 0 )
            continue;

        Tovak_ImpactData xImpact = MakeImpact( *pxWeapon, xStart, xDirection, xHit );
        xImpact.m_usFlags |= bPointBlank ? TOVAK_IMPACT_NO_DECAL : 0;
        m_fLastHitDistance = xHit.GetDistance();
        // A hit without a registered entity gets an impact but no damage, and doesn't change the
        // last entity hit.
        if ( xHit.m_uEntity == MIREO_GUID_UNREGISTERED )
        {
            Tovak_Damage_System::DeliverImpact( nullptr, xImpact );
            continue;
        }

        m_uLastHitEntity = xHit.m_uEntity;
        bTargetHit |= xHit.m_uEntity == m_uTarget;
        const Tovak_DamageBlock xBlock =
            pxWeapon->GetDamageBlock( xHit.GetDistance(), xImpact.m_usFlags ) * GetBulletDamageScale();
        Tovak_Damage_System::ApplyDamage( xBlock, xImpact, xHit.m_uEntity, xStart );
    }
    Tovak_Damage_System::FlushUnlessHeldBack();

    // The loop leaves the last entity along the ray, so the target is put back if he was hit
    // before another.
    if ( bTargetHit )
        m_uLastHitEntity = m_uTarget;
    const Mireo_Vector_3 xEnd = xStart + xDirection * axHits[0].GetDistance();
    // A scoped weapon reports each shot that fails to hit its target, others only a miss that was
    // requested.
    if ( m_bMissRequested || ( pxWeapon->IsScoped() && !bTargetHit ) )
        TellTargetOfNearMiss( *pxWeapon, xEnd, xDirection );
    PlayFireSound( *pxWeapon, xEnd, true );
    ToggleShotSide( *pxWeapon );
}

float Tovak_Weapon_System_AI::GetBulletDamageScale() const
{
    const Tovak_Difficulty_Options* const pxOptions = Tovak_Game_Mode::GetDifficultyOptions();
    // Both factors can meet: on a gentle level the agent's bullets do 2 * 0.5 = 1 times the
    // damage.
    const float fScale = pxOptions && pxOptions->m_iAILevel <= AI_LAST_GENTLE_LEVEL ? 0.5f : 1.0f;
    if ( Tovak_Mission_System::GetCurrentMission() != AI_MISSION_OF_THE_AGENT )
        return fScale;

    const Tovak_ClientEntity_Human* const pxBody = Tovak_ClientEntity_Human::FindByGuid( m_uOwner );
    return pxBody && pxBody->GetSkinType() == TOVAK_SKIN_AGENT1 ? 2.0f * fScale : fScale;
}

void Tovak_Weapon_System_AI::TellTargetOfNearMiss( const Tovak_Weapon& xWeapon, const Mireo_Vector_3& xEnd,
                                                   const Mireo_Vector_3& xDirection ) const
{
    Tovak_ServerEntity_Actor* const pxTarget = Tovak_ServerEntity_Actor::FindByGuid( m_uTarget );
    // Only players are told; a target who is gone or is another soldier gets nothing.
    if ( !pxTarget || !pxTarget->IsPlayer() )
        return;

    Tovak_Damage_System::DeliverImpact( pxTarget,
                                        { .m_xPosition = xEnd,
                                          .m_xDirection = xDirection,
                                          .m_uAttacker = m_uOwner,
                                          .m_usFlags = static_cast<uint16_t>( xWeapon.GetRoundFlags() | TOVAK_IMPACT_MISSED ),
                                          .m_eWeaponType = xWeapon.GetType() } );
}

// ---- Items ----

void Tovak_Weapon_System_AI::DropPendingItem()
{
    const Type eType = std::exchange( m_eItemToDrop, TOVAK_ITEM_NULL );
    CreateWeaponPickup( eType );
    // The pickup is only laid on the ground, so the item must leave the inventory here. The used
    // launcher is the exception, and nothing is removed for it.
    if ( eType != TOVAK_ITEM_USED_LAUNCHER )
        RemoveItems( eType, 1, TOVAK_ITEM_ACTION_DROP );
}

// ---- Questions ----

float Tovak_Weapon_System_AI::ModifyAccuracy( float fAccuracy ) const
{
    if ( const Tovak_ServerEntity_Actor* const pxActor = Tovak_ServerEntity_Actor::FindByGuid( m_uOwner ) )
    {
        const Tovak_Difficulty_Options* const pxOptions = Tovak_Game_Mode::GetDifficultyOptions();
        int iBonus = pxOptions ? pxOptions->m_iAILevel : 0;
        if ( iBonus == 1 && Tovak_Mission_System::GetCurrentMission() == Tovak_Mission_System::TUTORIAL_MISSION )
            iBonus = 0;

        // The level moves him up the table, where later types spread less: type 1 with a bonus of
        // 1 becomes type 2, and his factor falls from 1 to 0.5. The minimum keeps the index within
        // the table.
        const int eType =
            iBonus > 0 ? std::min( pxActor->m_eAccuracyType + iBonus, TOVAK_NUM_ACCURACY_TYPES - 1 ) : pxActor->m_eAccuracyType;
        if ( MIREO_VERIFY( eType >= 0 && eType < TOVAK_NUM_ACCURACY_TYPES, "Unknown accuracy type." ) )
            fAccuracy *= s_afSpreadOfAccuracyType[eType];
    }
    return Tovak_Weapon_System_Server::ModifyAccuracy( fAccuracy );
}

float Tovak_Weapon_System_AI::GetThrowSpeedFactor() const
{
    constexpr float FULL_THROW_DISTANCE = 15.0f;

    const Tovak_ServerEntity_PhysicalObject* const pxTarget = Tovak_ServerEntity_PhysicalObject::FindByGuid( m_uTarget );
    if ( !pxTarget )
        return 1.0f;
    const float fDistance = ( pxTarget->GetPosition() - m_xMuzzlePosition ).Magnitude();
    // At 15 metres this gives 1 + 0.13 = 1.13; at 3 metres 0.33 is raised to 0.5, and at 30 metres
    // 2.13 is cut to 2. The random part comes after the clamp, so the result may lie between 0.4
    // and 2.1.
    return std::clamp( fDistance / FULL_THROW_DISTANCE + 0.13f, 0.5f, 2.0f ) + Mireo_Maths::RandomFloatInRange( -0.1f, 0.1f );
}
