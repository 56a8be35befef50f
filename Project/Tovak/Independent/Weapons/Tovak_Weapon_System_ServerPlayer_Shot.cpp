/*
 * Takes a shot that a player's machine reports, checks it and carries it out on the server.
 * HandleFireMessage sets the order: CheckShot tidies the list of hits, TakeWeaponForShot finds the
 * weapon, the judge agrees, the weapon fires, and then either a projectile is launched or
 * ReplayBullet deals with the hits one by one. The order matters, as the weapon is looked up only
 * by a type found valid, and no round is spent before the judge agrees. For a scoped bullet,
 * ScopedKillRule looks at all the hits together, and a near miss is announced when it met nobody.
 */
#include "Ai/Tovak_AI_Hearing.h"
#include "Damage/Tovak_Damage_System.h"
#include "Entity/Event/Tovak_BulletCamera.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Mode.h"
#include "Network/Mireo_Message.h"
#include "Network/Tovak_MsgID.h"
#include "Scoring/Tovak_Stats.h"
#include "Weapons/Tovak_Weapon_System_ServerPlayer.h"

namespace
{
constexpr float SHOT_DEAD_GRACE_TIME = 0.5f;    // seconds: a shot that was on its way when he died
constexpr float SHOT_MAX_SPEED_FACTOR = 1.501f; // the strongest throw, and its rounding
constexpr float SHOT_DIRECTION_TOLERANCE = 0.05f;
constexpr float SHOT_NEAR_MISS_COSINE = 0.9962f; // 5 degrees
constexpr int SHOT_SHOWN_ONE_IN = 3;             // of a burst, in networked games
constexpr int SHOT_CHEAT_EXPLOSION_KIND = 4;

// A scoped bullet through the head kills; so does one through two chests, or through three men by chest or collar. Any other shot
// does what its damage does.
class ScopedKillRule
{
public:
    // A first pass over the whole bullet, because the verdict on one hit depends on how many
    // others there are. GetFlags relies on these totals, which don't change afterwards.
    explicit ScopedKillRule( const Tovak_Weapon_Message& xShot )
    {
        for ( const Tovak_LOS_BulletHit& xHit : xShot.GetHits() )
        {
            const Tovak_ServerEntity_Human* const pxHuman = FindLivingHuman( xHit );
            // Counted before the helmet is ruled out, so a bullet that meets only a helmet still
            // hits somebody, and no near miss is announced.
            m_iHumans += pxHuman != nullptr;
            if ( !pxHuman || IsOnHelmet( xHit ) )
                continue;
            // The comparison relies on the order of the enumeration: every region up to and
            // including the torso counts as vital.
            const bool bVital = pxHuman->GetHitRegion( xHit.GetHitBoneID() ) <= TOVAK_BODY_REGION_TORSO;
            m_iVitalHits += bVital;
            m_iStrongHits += bVital || IsOnCollar( xHit );
        }
    }

    bool HitsAnybody() const { return m_iHumans > 0; }

    uint16_t GetFlags( const Tovak_LOS_BulletHit& xHit ) const
    {
        const Tovak_ServerEntity_Human* const pxHuman = FindLivingHuman( xHit );
        if ( !pxHuman || !pxHuman->IsSolid() || IsOnHelmet( xHit ) )
            return 0;

        const Tovak_Body_Region eRegion = pxHuman->GetHitRegion( xHit.GetHitBoneID() );
        if ( eRegion == TOVAK_BODY_REGION_HEAD )
            return TOVAK_IMPACT_HEAD_SHOT | TOVAK_IMPACT_KILL_OUTRIGHT;
        // Two torso hits and one on a collar outside that region make m_iVitalHits 2 and
        // m_iStrongHits 3, so all three get the flag. One torso hit and one such collar make 1 and
        // 2, and neither gets it.
        const bool bKills =
            ( eRegion == TOVAK_BODY_REGION_TORSO && m_iVitalHits >= 2 ) || ( IsOnCollar( xHit ) && m_iStrongHits >= 3 );
        return bKills ? TOVAK_IMPACT_KILL_OUTRIGHT : 0;
    }

private:
    static const Tovak_ServerEntity_Human* FindLivingHuman( const Tovak_LOS_BulletHit& xHit )
    {
        const Tovak_ServerEntity_Human* const pxHuman = Tovak_ServerEntity_Human::FindByGuid( xHit.m_uEntity );
        return pxHuman && !pxHuman->IsDestroyed() ? pxHuman : nullptr;
    }
    static bool IsOnHelmet( const Tovak_LOS_BulletHit& xHit )
    {
        return xHit.GetAttachmentType() == TOVAK_ATTACHMENT_YIELDS_TO_BODY;
    }
    static bool IsOnCollar( const Tovak_LOS_BulletHit& xHit )
    {
        return xHit.GetHitBoneID() == TOVAK_BONE_LEFT_COLLAR || xHit.GetHitBoneID() == TOVAK_BONE_RIGHT_COLLAR;
    }

    int m_iHumans = 0;
    int m_iVitalHits = 0;
    int m_iStrongHits = 0;
};
}

void Tovak_Weapon_System_ServerPlayer::HandleFireMessage( const Mireo_Message* pxMessage )
{
    Tovak_Weapon_Message xShot;
    if ( !CheckMessage( pxMessage, TOVAK_MSG_FIRE ) || pxMessage->GetDataSize() == 0 ||
         !MIREO_VERIFY( pxMessage->Read( xShot ), "Invalid fire message" ) || !CheckShot( xShot ) )
        return;

    const Tovak_ServerEntity_Player* const pxShooter = Tovak_ServerEntity_Player::FindByGuid( m_uOwner );
    if ( !MIREO_VERIFY( pxShooter, "No player found." ) || pxShooter->IsInactive() ||
         pxShooter->m_fDeadTime > SHOT_DEAD_GRACE_TIME )
        return;

    // This may change the weapon he holds. It comes before the judge, who has to be given the
    // weapon; if either refuses, no round has been spent.
    Tovak_Weapon* const pxWeapon = TakeWeaponForShot( xShot.m_eWeaponType );
    if ( !pxWeapon || !m_xJudge.MayFire( xShot, *pxWeapon, pxMessage->m_fSentTime ) )
        return;

    if ( pxWeapon->GetRoundType() == TOVAK_ROUND_PROJECTILE )
    {
        // For a projectile the direction in the message holds the whole velocity: Normalise
        // returns its length as the speed and leaves a unit vector. With a launch speed of 20,
        // anything above 30.02 is refused, as are zero and values that aren't finite.
        const float fSpeed = xShot.m_xDirection.Normalise();
        if ( !MIREO_VERIFY( std::isnormal( fSpeed ) && fSpeed <= pxWeapon->GetLaunchSpeed() * SHOT_MAX_SPEED_FACTOR,
                            "Invalid launch velocity" ) )
            return;
        pxWeapon->Fire();
        // TakeDropPermit draws on this count when the used launcher is thrown away.
        m_iSpentLaunchers += xShot.m_eWeaponType == TOVAK_ITEM_ONESHOT_LAUNCHER;
        LaunchProjectile( xShot.m_xOrigin, xShot.m_xDirection, fSpeed, pxWeapon->GetProjectileClass() );
    }
    else if ( MIREO_VERIFY( pxWeapon->GetRoundType() != TOVAK_ROUND_NONE, "Unknown round type" ) &&
              MIREO_VERIFY( std::abs( xShot.m_xDirection.Magnitude() - 1.0f ) <= SHOT_DIRECTION_TOLERANCE,
                            "xDirection not normalised" ) )
    {
        // The weapon fires before the hits are looked at, so a message without hits still costs
        // him the shot.
        pxWeapon->Fire();
        if ( !MIREO_VERIFY( xShot.m_ucNumHits > 0, "No LOS hits" ) )
            return;
        if ( Tovak_Stats* const pxStats = pxShooter->GetStats() )
            pxStats->CountShot( xShot.m_eWeaponType );
        ReplayBullet( xShot, *pxWeapon );
    }
}

bool Tovak_Weapon_System_ServerPlayer::CheckShot( Tovak_Weapon_Message& xShot )
{
    // This count can't overtake the hit being read, so kept hits are written over the front of the
    // same array while xHit, a copy, is examined.
    uint8_t ucKept = 0;
    for ( Tovak_LOS_BulletHit xHit : std::span( xShot.m_axHits ).first( xShot.m_ucNumHits ) )
    {
        if ( !MIREO_VERIFY( xHit.IsValid() && xHit.GetDistance() < WORLD_LIMIT && IsPlaceInWorld( xHit.m_xNormal ),
                            "LOS hit not valid" ) )
            return false;
        // An impossible bone number becomes no bone and doesn't refuse the shot: the body still
        // counts as hit.
        if ( xHit.GetHitBoneID() >= TOVAK_NUM_HUMAN_BONES )
            xHit.m_ucBone = Tovak_LOS_BulletHit::NO_BONE;
        if ( xHit.m_uEntity != MIREO_GUID_UNREGISTERED && !Tovak_ServerEntity_PhysicalObject::FindByGuid( xHit.m_uEntity ) )
            xHit.m_uEntity = 0; // another's shot has broken it, but he doesn't see that yet

        // One round meets a body once. Where two stretches of a scoped bullet's way join, his machine may find the same one
        // twice.
        const auto axKept = std::span( xShot.m_axHits ).first( ucKept );
        // Only the entity is compared, so the level and the value 0 also keep just their first
        // hit. Hits on A, B and A become A and B; two vanished bodies leave a single entry of 0.
        if ( std::ranges::count( axKept, xHit.m_uEntity, &Tovak_LOS_BulletHit::m_uEntity ) == 0 )
            xShot.m_axHits[ucKept++] = xHit;
    }
    xShot.m_ucNumHits = ucKept;
    return MIREO_VERIFY( Tovak_Inventory::IsValidType( xShot.m_eWeaponType ), "Invalid weapon type" ) &&
           MIREO_VERIFY( IsPlaceInWorld( xShot.m_xOrigin ), "Invalid origin of a shot" );
}

// Null when he can't have fired it.
Tovak_Weapon* Tovak_Weapon_System_ServerPlayer::TakeWeaponForShot( Type eType )
{
    // An old request must not last into this shot. A rock asks for secondary fire and leaves the
    // weapon in hand as it is; any other type has to be equipped, and the result of SelectItem is
    // checked.
    m_bSecondaryFireRequested = false;
    if ( eType == TOVAK_ITEM_ROCK )
    {
        RequestSecondaryFire();
    }
    else if ( GetEquippedType() != eType )
    {
        SelectItem( eType, true );
        if ( !MIREO_VERIFY( GetEquippedType() == eType, "Couldn't switch to correct weapon" ) )
            return nullptr;
    }

    Tovak_Weapon* const pxWeapon = GetFiringWeapon();
    return pxWeapon && MIREO_VERIFY( HasAmmoFor( eType ), " Player tried to fire ammo he doesn't have" ) ? pxWeapon : nullptr;
}

bool Tovak_Weapon_System_ServerPlayer::CountShotForClients( Type eType )
{
    if ( !Tovak_Inventory::IsSidearmOrAutomatic( eType ) || !Tovak_Game_Mode::IsGameNetworked() )
        return true;
    // The value before the step is compared, so it runs 0, 1, 2, 0, and shots 1, 4 and 7 of a
    // burst are shown. Each call advances the count, so one bullet may ask only once.
    return std::exchange( m_iShotCounter, ( m_iShotCounter + 1 ) % SHOT_SHOWN_ONE_IN ) == 0;
}

// A strike of the knife too.
void Tovak_Weapon_System_ServerPlayer::ReplayBullet( const Tovak_Weapon_Message& xShot, const Tovak_Weapon& xWeapon )
{
    ToggleShotSide( xWeapon );
    const bool bSend = CountShotForClients( xWeapon.GetType() );
    // Built before any damage is dealt: a man killed by an earlier hit of this bullet would no
    // longer be counted as living.
    const ScopedKillRule xKillRule( xShot );
    m_uLastHitEntity = MIREO_GUID_UNREGISTERED;
    m_fLastHitDistance = 0.0f;
    // Cleared here and read after the loop, so that a request left from before this bullet creates
    // no camera.
    Tovak_Damage_System::s_bBulletCameraRequested = false;

    bool bTargetHit = false;
    uint16_t usFirstFlag = TOVAK_IMPACT_FIRST_OF_BULLET;
    for ( const Tovak_LOS_BulletHit& xHit : xShot.GetHits() )
    {
        Tovak_ImpactData xImpact = MakeImpact( xWeapon, xShot.m_xOrigin, xShot.m_xDirection, xHit );
        xImpact.m_usFlags |= TOVAK_IMPACT_ALWAYS_AUDIBLE | std::exchange( usFirstFlag, 0 );
        if ( xShot.IsScoped() && Tovak_Game_Mode::IsCheatFlag1Active() )
            Tovak_Damage_System::Detonate( xImpact.m_xPosition, TOVAK_BLOCK_ROCKET, SHOT_CHEAT_EXPLOSION_KIND,
                                           TOVAK_ITEM_ROCKET_LAUNCHER, m_uOwner );
        if ( xShot.IsScoped() )
            xImpact.m_usFlags |= TOVAK_IMPACT_SCOPED | xKillRule.GetFlags( xHit );

        if ( xHit.m_uEntity == MIREO_GUID_UNREGISTERED )
        {
            Tovak_Damage_System::QueueImpact( nullptr, xImpact, bSend );
        }
        else if ( xHit.m_uEntity != 0 )
        {
            // Each body overwrites the one before; after the loop the target takes the place of
            // the last if it was among them.
            m_uLastHitEntity = xHit.m_uEntity;
            m_fLastHitDistance = xHit.GetDistance();
            bTargetHit |= xHit.m_uEntity == m_uTarget;
            // The scope's flags have to be set by now, because GetDamageBlock is given them along
            // with the distance.
            Tovak_Damage_System::ApplyDamage( xWeapon.GetDamageBlock( xHit.GetDistance(), xImpact.m_usFlags ), xImpact,
                                              xHit.m_uEntity, xShot.m_xOrigin, bSend );
        }
        else if ( xWeapon.GetType() != TOVAK_ITEM_KNIFE )
        {
            Tovak_AI_Hearing::NoteBullet( xImpact );
        }
    }

    if ( Tovak_Damage_System::s_bBulletCameraRequested )
        Tovak_BulletCamera::Create( xShot, m_uOwner );
    Tovak_Damage_System::FlushUnlessHeldBack();

    // The others see a shot by its first impact; only one without any needs a notice of its own.
    PlayFireSound( xWeapon, xShot.GetHitPosition( 0 ),
                   xShot.GetHit( 0 ).m_uEntity == 0 && xWeapon.GetType() != TOVAK_ITEM_KNIFE );
    if ( bTargetHit )
        m_uLastHitEntity = m_uTarget;
    if ( xShot.IsScoped() && !xKillRule.HitsAnybody() )
        SendNearMissNotice( xShot );
}

void Tovak_Weapon_System_ServerPlayer::SendNearMissNotice( const Tovak_Weapon_Message& xShot ) const
{
    // The direction is only nearly of unit length. Left at 1.05, it would let a player 18 degrees
    // off pass a limit meant for 5.
    const Mireo_Vector_3 xDirection = xShot.m_xDirection.Normalised();
    // Starting at the limit rules out everybody beyond it, and each better match raises the bar.
    // Of players at 4 and 2 degrees, with cosines of 0.9976 and 0.9994, the second is taken even
    // if he is farther away.
    float fBestCosine = SHOT_NEAR_MISS_COSINE;
    uint32_t uNearest = MIREO_GUID_UNREGISTERED;
    Tovak_ServerEntity_Player::s_xPlayerList.ForEach( [&]( const Tovak_ServerEntity_Player& xPlayer ) {
        if ( xPlayer.GetGuid() == m_uOwner || xPlayer.IsDestroyed() || xPlayer.IsMarkedForDeletion() )
            return;
        const float fCosine =
            Mireo_Vector_3::DotProduct( ( xPlayer.GetTargetPosition() - xShot.m_xOrigin ).Normalised(), xDirection );
        if ( fCosine > fBestCosine )
        {
            fBestCosine = fCosine;
            uNearest = xPlayer.GetGuid();
        }
    } );
    if ( uNearest == MIREO_GUID_UNREGISTERED )
        return;

    // Hit 0 exists here: HandleFireMessage lets no bullet through without hits, and CheckShot
    // keeps the first of any list it accepts.
    Tovak_Damage_System::SendImpactMessage( { .m_xPosition = xShot.GetHitPosition( 0 ),
                                              .m_xDirection = xDirection,
                                              .m_xNormal = xShot.GetHit( 0 ).m_xNormal,
                                              .m_uAttacker = m_uOwner,
                                              .m_usFlags = TOVAK_IMPACT_BULLET | TOVAK_IMPACT_MISSED,
                                              .m_sBone = TOVAK_BONE_ROOT,
                                              .m_eWeaponType = xShot.m_eWeaponType },
                                            uNearest );
}
