// How a human shows that he has been hit: blood, cries, wounds, and death. What a hit does to him is the server's to say.

#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"

#include "Ai/Tovak_AI_Speech.h"
#include "Animation/Mireo_Animation.h"
#include "Animation/Tovak_Animation.h"
#include "Animation/Tovak_Animation_Table.h"
#include "Core/Mireo_LOS.h"
#include "Damage/Tovak_Damage_Message.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Ragdoll.h"
#include "Entity/Dynamic/Human/Tovak_Human_Layers.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_BadGuy.h"
#include "Entity/Event/Tovak_BulletCamera.h"
#include "Game/Tovak_Game_Mode.h"
#include "Sound/Tovak_Sound.h"
#include "SpecialFX/Mireo_Decal_System.h"
#include "SpecialFX/Mireo_Explosion.h"
#include "SpecialFX/Tovak_Material_System.h"
#include "SpecialFX/Tovak_SpecialFX.h"
#include "Weapons/Tovak_Attachment.h"

namespace
{
constexpr Tovak_ImpactFlag HIT_FALLING = TOVAK_IMPACT_NO_FRIENDLY_SCALE; // only a fall has it
constexpr Mireo_Vector_3 HIT_UPWARDS = { 0.0f, -1.0f, 0.0f };

constexpr int HIT_BLOOD_EFFECT = 514;
constexpr int HIT_HEAD_BLOOD_EFFECT = 534;
constexpr int FIRST_BLEED_EFFECT = 528, LAST_BLEED_EFFECT = 529;
constexpr int FIRST_BLOOD_DECAL = 7, LAST_BLOOD_DECAL = 10;

constexpr int HIT_BULLET_CAMERA_SOUND = 4328;
constexpr int FIRST_BULLET_HIT_SOUND = 4312, LAST_BULLET_HIT_SOUND = 4315;
constexpr int HIT_KNIFE_SOUND = 4810;
constexpr float HIT_VOLUME = 0.4f;
constexpr float HIT_KNIFE_PITCH_VARIATION = 0.15f;
constexpr int HIT_HEARD_ONE_IN = 8;

// Seconds between two cries.
constexpr float HIT_SHORTEST_CRY_PAUSE = 0.4f;
constexpr float HIT_LONGEST_CRY_PAUSE = 0.75f;

// What throws a body, as shares of the hit's direction.
constexpr float THROW_BY_BLAST = 0.5f;
constexpr float THROW_BY_BLAST_NETWORKED = 0.25f;
constexpr float THROW_BY_BULLET = 0.2f;
constexpr float THROW_SMALLEST_LIFT = 0.5f;
constexpr float THROW_HAND_GRENADE_SCALE = 0.5f;
constexpr float THROW_BY_BULLET_REST_TIME = 1.0f; // seconds: he may lie still as soon as he is down

struct Cry
{
    int m_iFirstSound, m_iLastSound;
    float m_fLoudest;
};
constexpr Cry CRY_OF_PAIN = { 8005, 8009, 0.8f };
constexpr Cry CRY_OF_PAIN_PLAYER = { 8010, 8011, 0.8f };
constexpr Cry CRY_OF_PAIN_HIGH = { 8012, 8013, 0.8f };
constexpr Cry CRY_OF_DEATH = { 8000, 8004, 1.0f };
constexpr Cry CRY_OF_DEATH_HIGH = { 8014, 8014, 1.0f };

bool Hits_HasHighVoice( int eSkinType )
{
    return eSkinType >= TOVAK_SKIN_RUSSIAN_VANTAR1 && eSkinType <= TOVAK_SKIN_RUSSIAN_VANTAR5;
}

void Hits_PlayCry( const Cry& xCry, const Mireo_Vector_3& xPosition )
{
    constexpr float VOLUME_SPREAD = 0.25f, PITCH_SPREAD = 0.15f;
    Tovak_Sound::PlaySoundAtPosition( Mireo_Maths::RandomIntInRange( xCry.m_iFirstSound, xCry.m_iLastSound ), xPosition,
                                      { .m_fVolume = xCry.m_fLoudest - Mireo_Maths::RandomFloatInRange( 0.0f, VOLUME_SPREAD ),
                                        .m_fPitch = 1.0f - Mireo_Maths::RandomFloatInRange( 0.0f, PITCH_SPREAD ),
                                        .m_iRangeClass = TOVAK_SOUND_RANGE_BODIES } );
}

// A drop that has died on the level has just bounced off it.
void Hits_LeaveBloodStain( Mireo_Extended_Particle* pxDrop )
{
    constexpr uint32_t STAINS = Mireo_Extended_Particle::FLAG_COLLIDES | Mireo_Extended_Particle::FLAG_DIES_AT_FIRST_HIT;
    constexpr float REACH = 0.25f; // metres
    if ( ( pxDrop->m_uFlags & STAINS ) != STAINS )
        return;

    const Mireo_Vector_3 xAway = pxDrop->m_xVelocity.Normalised();
    const Mireo_LOS_InputData xRay = { pxDrop->m_xPosition + xAway * REACH, -xAway, MIREO_GUID_UNREGISTERED, 2.0f * REACH };
    if ( const Mireo_LOS_OutputData& xHit = Mireo_LOS::TestStaticLOS( xRay ); xHit.m_fDistanceToIntersection < xRay.m_fMaxLength )
        Mireo_Decal_System::AddDecal( xRay.GetPointAt( xHit.m_fDistanceToIntersection ), xHit.m_xHitNormal,
                                      Mireo_Maths::RandomIntInRange( FIRST_BLOOD_DECAL, LAST_BLOOD_DECAL ), 1.0f );
}

Mireo_Vector_3 Hits_GetBlastImpulse( const Tovak_ImpactData& xImpact, float fShare )
{
    Mireo_Vector_3 xImpulse = xImpact.m_xDirection * fShare;
    xImpulse.y = std::min( xImpulse.y, -THROW_SMALLEST_LIFT );
    const bool bHandGrenade =
        xImpact.m_eWeaponType == TOVAK_ITEM_STICK_GRENADE || xImpact.m_eWeaponType == TOVAK_ITEM_PINEAPPLE_GRENADE;
    return bHandGrenade ? xImpulse * THROW_HAND_GRENADE_SCALE : xImpulse;
}
}

// ---- A hit ----

void Tovak_ClientEntity_Human::OnDamage( const Tovak_ImpactData& xImpact )
{
    const bool bAttachmentOnly = xImpact.m_fDamage == 0.0f && xImpact.m_eAttachment != TOVAK_ATTACHMENT_NULL;
    if ( xImpact.HasFlag( TOVAK_IMPACT_MISSED ) || ( xImpact.m_fDamage <= 0.0f && !bAttachmentOnly ) )
        return;

    if ( !bAttachmentOnly && !xImpact.HasFlag( HIT_FALLING ) )
        Tovak_SpecialFX::CreateExplosion( xImpact.m_xPosition,
                                          xImpact.HasFlag( TOVAK_IMPACT_HEAD_SHOT ) ? HIT_HEAD_BLOOD_EFFECT : HIT_BLOOD_EFFECT,
                                          xImpact.m_xNormal, false, Hits_LeaveBloodStain );
    PlayHitSound( xImpact, bAttachmentOnly );
    if ( !m_pxPrimaryAnim )
        return;

    if ( xImpact.HasFlag( TOVAK_IMPACT_KILLING ) )
        OnKillingHit( xImpact );
    else if ( !IsDead() )
        OnWoundingHit( xImpact, bAttachmentOnly );
}

void Tovak_ClientEntity_Human::PlayHitSound( const Tovak_ImpactData& xImpact, bool bAttachmentOnly ) const
{
    constexpr Tovak_SoundParams THUD = { .m_fVolume = HIT_VOLUME, .m_iRangeClass = TOVAK_SOUND_RANGE_WEAPONS };
    const bool bBullet = xImpact.HasFlag( TOVAK_IMPACT_BULLET ), bKilling = xImpact.HasFlag( TOVAK_IMPACT_KILLING );
    if ( bAttachmentOnly && bBullet )
    {
        int iSoundID = 0, iSecondID = 0;
        Tovak_Material_System::GetMaterialSound( Tovak_Material_Type{ xImpact.m_ucMaterial }, iSoundID, iSecondID );
        Tovak_Sound::PlaySoundAtPosition( iSoundID, xImpact.m_xPosition, THUD );
        return;
    }
    if ( !bKilling && !xImpact.HasFlag( TOVAK_IMPACT_ALWAYS_AUDIBLE ) &&
         Mireo_Maths::RandomIntInRange( 1, HIT_HEARD_ONE_IN ) != 1 )
        return;

    if ( bBullet && bKilling && Tovak_BulletCamera::IsRunning() )
        Tovak_Sound::PlaySound( HIT_BULLET_CAMERA_SOUND );
    else if ( bBullet )
        Tovak_Sound::PlaySoundAtPosition( Mireo_Maths::RandomIntInRange( FIRST_BULLET_HIT_SOUND, LAST_BULLET_HIT_SOUND ),
                                          xImpact.m_xPosition, THUD );
    else if ( xImpact.HasFlag( TOVAK_IMPACT_KNIFE ) )
        Tovak_Sound::PlayKnifeSound( HIT_KNIFE_SOUND, HIT_KNIFE_SOUND, xImpact.m_xPosition, xImpact.m_uAttacker,
                                     HIT_KNIFE_PITCH_VARIATION );
}

void Tovak_ClientEntity_Human::OnWoundingHit( const Tovak_ImpactData& xImpact, bool bAttachmentOnly )
{
    if ( m_fTimeSinceHit > m_fFlinchInterval )
    {
        m_fTimeSinceHit = 0.0f;
        m_fFlinchInterval = Mireo_Maths::RandomFloatInRange( HIT_SHORTEST_CRY_PAUSE, HIT_LONGEST_CRY_PAUSE );
        Hits_PlayCry( Hits_HasHighVoice( m_eSkinType ) ? CRY_OF_PAIN_HIGH
                      : IsPlayer()                     ? CRY_OF_PAIN_PLAYER
                                                       : CRY_OF_PAIN,
                      GetPosition() );
    }
    if ( xImpact.HasFlag( HIT_FALLING ) || ( bAttachmentOnly && xImpact.m_eAttachment == TOVAK_ATTACHMENT_YIELDS_TO_BODY ) )
        return;

    // A hit on his kit only jolts him, as every hit does a player.
    const bool bFromBehind = Mireo_Vector_3::DotProduct( xImpact.m_xDirection, GetOrientation().GetColumn( 2 ) ) > 0.0f;
    const uint32_t uDirection = bFromBehind ? TOVAK_ANIMFLAG_FORWARD : TOVAK_ANIMFLAG_BACK;
    Flinch( xImpact.m_sBone, bAttachmentOnly ? uDirection | TOVAK_ANIMFLAG_PLAYER : uDirection );
}

void Tovak_ClientEntity_Human::OnKillingHit( const Tovak_ImpactData& xImpact )
{
    Tovak_AI_Speech::Silence( GetGuid() );
    if ( Tovak_Game_Mode::IsGameNetworked() )
    {
        ThrowBody( xImpact );
    }
    else if ( xImpact.HasFlag( TOVAK_IMPACT_AREA ) && !( IsPlayer() && Tovak_Game_Mode::IsGameCoop() ) )
    {
        Tovak_ServerEntity_BadGuy* const pxSoldier = Tovak_ServerEntity_BadGuy::FindByGuid( GetGuid() );
        if ( !( pxSoldier && pxSoldier->m_bNoRagdoll ) &&
             StartRagdoll( Hits_GetBlastImpulse( xImpact, THROW_BY_BLAST ), TOVAK_BONE_CHEST, 0.0f, true ) && pxSoldier )
            pxSoldier->m_bRagdoll = true;
    }

    if ( !xImpact.HasFlag( TOVAK_IMPACT_QUIET ) && !IsCarried() )
        Hits_PlayCry( Hits_HasHighVoice( m_eSkinType ) ? CRY_OF_DEATH_HIGH : CRY_OF_DEATH, GetPosition() );
}

// In a network game every kill may do it.
void Tovak_ClientEntity_Human::ThrowBody( const Tovak_ImpactData& xImpact )
{
    const Tovak_Custom_Rules& xRules = Tovak_Game_Mode::GetModeOptions().m_xCustomRules;
    if ( !xRules.m_bEnabled || !xRules.m_bHitReactions )
        return;

    Mireo_Vector_3 xPush = xImpact.m_xDirection * THROW_BY_BULLET;
    xPush.y = std::max( xPush.y, 0.0f );
    if ( xImpact.HasFlag( TOVAK_IMPACT_AREA ) )
        StartRagdoll( Hits_GetBlastImpulse( xImpact, THROW_BY_BLAST_NETWORKED ), TOVAK_BONE_CHEST, 0.0f, true );
    else if ( xImpact.HasFlag( HIT_FALLING ) )
        StartRagdoll( HIT_UPWARDS, xImpact.m_sBone, 0.0f, false );
    else
        StartRagdoll( xPush, xImpact.m_sBone, THROW_BY_BULLET_REST_TIME, false );
}

// ---- Wounds ----

void Tovak_ClientEntity_Human::UpdateGoreDecals( uint32_t uGorePoints )
{
    for ( int iPoint = 0; iPoint < TOVAK_NUM_GORE_POINTS; ++iPoint )
    {
        GorePoint& xPoint = m_axGorePoints[iPoint];
        const bool bActive = uGorePoints & ( 1u << iPoint );
        if ( bActive == ( xPoint.m_pxEntry != nullptr ) )
            continue;

        if ( !bActive || xPoint.m_pxExit )
        {
            xPoint.m_pxEntry.reset();
            xPoint.m_pxExit.reset();
        }
        else if ( m_pxPrimaryAnim && Tovak_Animation::GetBoneHitLocation( m_xWound.m_iBone ) == iPoint )
        {
            // An older wound that never got a decal leaves this one's for the point that it belongs to.
            xPoint.m_pxEntry = CreateGoreDecal( iPoint, true );
            xPoint.m_pxExit = CreateGoreDecal( iPoint, false );
            m_xWound = {};
        }
    }
}

Tovak_ClientEntity_Human::Model Tovak_ClientEntity_Human::CreateGoreDecal( int iGorePoint, bool bEntry )
{
    const Tovak_Wound::Hole& xHole = m_xWound.GetHole( bEntry );
    if ( !xHole.m_bPending )
        return nullptr;

    const int eType = Tovak_Animation::GetGoreAttachmentType( iGorePoint, bEntry );
    Model pxDecal = CreateModel( eType );
    if ( !MIREO_VERIFY( pxDecal, "Failed to create gore decal" ) ||
         !m_pxPrimaryAnim->AttachChildAtTransform( pxDecal.get(), xHole.m_xPosition, xHole.m_xOrientation, m_xWound.m_iBone,
                                                   false, eType ) )
        return nullptr;
    return pxDecal;
}

void Tovak_ClientEntity_Human::UpdateBleeding()
{
    if ( !m_bBleeding )
        return;

    for ( int iPoint = 0; iPoint < TOVAK_NUM_GORE_POINTS; iPoint += IsPlayer() ? 1 : 2 )
    {
        Mireo_Vector_3 xPosition;
        if ( !GetMarkerOnBody( Mireo_CalculateHashID( Tovak_Attachment::GetGorePointName( iPoint ) ), xPosition ) )
            continue;

        uint32_t& uEffect = m_axGorePoints[iPoint].m_uBleedEffect;
        if ( Mireo_Explosion* const pxRunning = uEffect != MIREO_NO_EFFECT ? Tovak_SpecialFX::FindExplosion( uEffect ) : nullptr )
        {
            pxRunning->SetPosition( xPosition );
            continue;
        }
        const Mireo_Explosion* const pxNew = Tovak_SpecialFX::CreateExplosion(
            xPosition, Mireo_Maths::RandomIntInRange( FIRST_BLEED_EFFECT, LAST_BLEED_EFFECT ), HIT_UPWARDS, false );
        uEffect = pxNew ? pxNew->m_uId : MIREO_NO_EFFECT;
    }
}

// ---- Death ----

void Tovak_ClientEntity_Human::OnDestroyed()
{
    PrepareForDeath();
}

void Tovak_ClientEntity_Human::PrepareForDeath()
{
    // Until his death animation comes he keeps his arms as they are: it starts from there.
    if ( m_eRequestedDeathAnim != TOVAK_ANIM_NULL )
        StopLayers();
    StopBlink();
    PlayEyeAnim( TOVAK_ANIM_EYE_REST );
    m_fTimeSinceHit = 0.0f;
    if ( m_ePosture != TOVAK_HUMAN_POSTURE_PRONE )
        m_pxLayers->m_xLook.Stop();
}

void Tovak_ClientEntity_Human::InstantDeath()
{
    if ( m_eRequestedDeathAnim == TOVAK_ANIM_NULL )
        return; // the server hasn't chosen one yet

    // One who was killed as he fell wounded dies at the end of that fall.
    PrepareForDeath();
    m_fTimeSinceHit = Mireo_Maths::LargeFloat;
    m_xGroundTilt.m_bAtOnce = true;
    if ( const Tovak_ServerEntity_Human* const pxServerHalf = Tovak_ServerEntity_Human::FindByGuid( GetGuid() ) )
        m_fDeadTime = pxServerHalf->m_fDeadTime;
    if ( !m_pxPrimaryAnim ||
         !MIREO_VERIFY( Tovak_Animation_Table::IsDeathAnim( m_ePrimaryAnim ) ||
                            Tovak_Animation_Table::IsCorpseAnim( m_ePrimaryAnim ) ||
                            Tovak_Animation_Table::IsWoundedAnim( m_ePrimaryAnim ),
                        "Instant death, but no death anim is playing" ) ||
         m_pxPrimaryAnim->IsLooped() )
        return;

    m_pxPrimaryAnim->SetTweenDuration( 0.0f );
    m_pxPrimaryAnim->SetDuration( 0.0f );
    m_pxPrimaryAnim->SetAnimationTime( 1.0f );
}
