// A human is hit, falls, bleeds and dies.

#include "Entity/Dynamic/Human/Tovak_ServerEntity_Human.h"

#include "Ai/Tovak_AI_Speech.h"
#include "Ai/Tovak_AI_System.h"
#include "Animation/Tovak_Animation.h"
#include "Animation/Tovak_Animation_Table.h"
#include "Animation/Tovak_Animation_Vehicle.h"
#include "Core/Mireo_Timers.h"
#include "Damage/Tovak_Damage_System.h"
#include "Director/Tovak_Director.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"
#include "Entity/Dynamic/Tovak_ServerEntity_ProjectileObject.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_Vehicle.h"
#include "Entity/Event/Tovak_BulletCamera.h"
#include "Entity/Static/Tovak_ServerEntity_PickupObject.h"
#include "Entity/Static/Tovak_ServerEntity_Tripwire.h"
#include "Entity/Tovak_ServerEntity_VolumeTrigger.h"
#include "Game/Tovak_Game_Mode.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"
#include "Scoring/Tovak_Score_System.h"
#include "Scoring/Tovak_Stats.h"
#include "Sound/Tovak_Sound.h"
#include "Weapons/Tovak_Attachment_Server.h"
#include "Weapons/Tovak_Weapon_System.h"

namespace
{
using HumanAnims = Tovak_Animation_Table;

// By Tovak_Body_Region; the last is for a bone that doesn't exist.
constexpr float s_afRegionDamageScale[TOVAK_NUM_BODY_REGIONS + 1] = { 2.0f, 1.0f, 0.66f, 0.66f, 0.75f, 0.75f, 1.0f };

constexpr int HUMAN_UNNAMED_ITEM_HIT = 165; // an attachment type without a model

// From HUMAN_LAST_WORDS_HEALTH down to nothing this takes 1.0 / 0.25 = 4 seconds.
constexpr float HUMAN_BLEED_RATE = 0.25f;       // health a second, while he is wounded
constexpr float HUMAN_LAST_WORDS_HEALTH = 1.0f; // below it he cries out once more
constexpr float HUMAN_CORPSE_BLEED_SECONDS = 5.0f;
constexpr float HUMAN_SEATED_CORPSE_BLEED_SECONDS = 7.0f;
constexpr float HUMAN_FADE_SECONDS = 15.0f; // the last so many of a fade-out are visible
constexpr float HUMAN_DOGTAG_SECONDS = 90.0f;
// The cosine of 45 degrees: for a level push of length one it cuts the circle round him into four
// quarters of 90 degrees.
constexpr float HUMAN_FRONTAL_HIT_COSINE = 0.7071f;

// Metres a second, and the damage of a landing at those speeds.
constexpr float FALL_HARMLESS_SPEED = 12.0f;
constexpr float FALL_DEADLY_SPEED = 30.0f;
constexpr float FALL_MAX_REFERENCE_SPEED = 100.0f;
constexpr float FALL_LEAST_DAMAGE = 5.0f;
constexpr float FALL_MOST_DAMAGE = 100.0f;

// Each is the first of two sounds; the second pair follows the first a moment later.
constexpr int FALL_SID_FEET = 6201;
// PlayLandingSounds plays the ID it gets and the next one, so the feet are 6201 and 6202 and the
// kit 6203 and 6204.
constexpr int FALL_SID_KIT = 6203;
constexpr float FALL_KIT_SOUND_DELAY = 0.1f; // seconds

// One row for each posture. UpdateDeathAnim and ApplyDamage index the table below by m_ePosture,
// so its rows must stand in the order of the posture enum. AdvanceWoundedAnim goes the other way
// and finds the row by the animation he is playing.
struct WoundedAnims
{
    int m_eFall, m_eLoop, m_eDeath;
};

// clang-format off
constexpr WoundedAnims s_axWoundedAnims[TOVAK_NUM_HUMAN_POSTURES] =
{
    { TOVAK_ANIM_SPECIAL_STAND_WOUNDED_FALL,  TOVAK_ANIM_SPECIAL_STAND_WOUNDED_LOOP,  TOVAK_ANIM_SPECIAL_STAND_WOUNDED_DEATH },
    { TOVAK_ANIM_SPECIAL_CROUCH_WOUNDED_FALL, TOVAK_ANIM_SPECIAL_CROUCH_WOUNDED_LOOP, TOVAK_ANIM_SPECIAL_CROUCH_WOUNDED_DEATH },
    { TOVAK_ANIM_SPECIAL_PRONE_WOUNDED_FALL,  TOVAK_ANIM_SPECIAL_PRONE_WOUNDED_LOOP,  TOVAK_ANIM_SPECIAL_PRONE_WOUNDED_DEATH }
};

// What goes off when a bullet hits it on his belt.
constexpr struct CarriedExplosive
{
    // What the bullet struck, and the key by which DetonateCarriedItem searches. An attachment
    // without a row here does not go off.
    Tovak_Attachment_Type m_eAttachment;
    Tovak_Item_Type m_eItem;
    void ( *m_pfnDetonate )( const Mireo_Vector_3& xPosition, uint32_t uAttacker );
} s_axCarriedExplosives[] =
{
    { TOVAK_ATTACHMENT_PINEAPPLE,    TOVAK_ITEM_PINEAPPLE_GRENADE, Tovak_ServerEntity_ProjectileObject::DetonatePineapple },
    { TOVAK_ATTACHMENT_STICKGRENADE, TOVAK_ITEM_STICK_GRENADE,     Tovak_ServerEntity_ProjectileObject::DetonateStickGrenade },
    { TOVAK_ATTACHMENT_SMOKEGRENADE, TOVAK_ITEM_SMOKE_GRENADE,     Tovak_ServerEntity_ProjectileObject::DetonateSmokeGrenade },
    { TOVAK_ATTACHMENT_FAUSTROCKET,  TOVAK_ITEM_ONESHOT_LAUNCHER,  Tovak_ServerEntity_ProjectileObject::DetonateLauncherRocket },
    { TOVAK_ATTACHMENT_TBOMB,        TOVAK_ITEM_BOMB,              Tovak_ServerEntity_ProjectileObject::DetonateTBomb },
    { TOVAK_ATTACHMENT_TNT,          TOVAK_ITEM_TNT,               Tovak_ServerEntity_ProjectileObject::DetonateTNT },
    { TOVAK_ATTACHMENT_TRIPBOMB,     TOVAK_ITEM_TRIPWIRE_GRENADE,  Tovak_ServerEntity_Tripwire::DetonateGrenade }
};
// clang-format on

// Which way the hit pushes him.
uint32_t GetDeathDirection( const Mireo_Matrix_3x3& xOrientation, const Mireo_Vector_3& xPush )
{
    const Mireo_Vector_3 xForward = xOrientation.GetColumn( 2 );
    // Positive when the push goes the way he faces, so a shot from behind throws him forward and
    // one from the front throws him back.
    const float fAlong = Mireo_Vector_3::DotProduct( xForward, xPush );
    if ( std::abs( fAlong ) >= HUMAN_FRONTAL_HIT_COSINE )
        return fAlong > 0.0f ? TOVAK_ANIMFLAG_FORWARD : TOVAK_ANIMFLAG_BACK;
    // Facing +z and pushed towards +x, the y of the cross product is 1 * 1 - 0 * 0 = 1, which
    // gives RIGHT. Pushed towards -x it is -1, which gives LEFT.
    return Mireo_Vector_3::CrossProduct( xForward, xPush ).y > 0.0f ? TOVAK_ANIMFLAG_RIGHT : TOVAK_ANIMFLAG_LEFT;
}

float GetFallDamage( float fSpeed )
{
    // At 21 metres a second the share is (21 - 12) / (30 - 12) = 0.5 and the damage 52.5. The
    // clamp holds it at 5 below a speed of 12 and at 100 from 30 up. As even a harmless speed
    // yields 5, Fall::Update has to test for a real fall first.
    const float fShare = ( fSpeed - FALL_HARMLESS_SPEED ) / ( FALL_DEADLY_SPEED - FALL_HARMLESS_SPEED );
    return Mireo_Maths::Lerp( FALL_LEAST_DAMAGE, FALL_MOST_DAMAGE, std::clamp( fShare, 0.0f, 1.0f ) );
}

void PlayLandingSounds( const Tovak_ServerEntity_Human& xHuman, int iFirstSoundID )
{
    constexpr float VOLUME = 0.6f, INNER_METRES = 2.0f, OUTER_METRES = 10.0f;
    for ( const int iSoundID : { iFirstSoundID, iFirstSoundID + 1 } )
        xHuman.SendPlaySound( iSoundID, VOLUME, INNER_METRES, OUTER_METRES, TOVAK_SOUND_RANGE_BODIES );
}

bool IsLiftedOrPutDownAnim( int eAnim )
{
    return eAnim >= TOVAK_ANIM_SPECIAL_CORPSE_LIFT && eAnim <= TOVAK_ANIM_SPECIAL_CORPSE_LOWER;
}
}

// ---- Frame ----

void Tovak_ServerEntity_Human::UpdateWounded( float fSeconds )
{
    // The check for a player stands last, so it complains only about one who really is wounded and
    // solid.
    if ( !IsWounded() || !IsSolid() ||
         !MIREO_VERIFY( !IsPlayer(), "I didn't think Players could be wounded - change this code!" ) )
        return;

    // Comes before the bleeding, so that he is still alive when he speaks.
    if ( GetHealth() < HUMAN_LAST_WORDS_HEALTH )
        Tovak_AI_Speech::Say( TOVAK_SPEECH_DYING, m_uGuid );

    Bleed( HUMAN_BLEED_RATE * fSeconds );
}

void Tovak_ServerEntity_Human::Bleed( float fHealth )
{
    // Tested before the damage, while his health still shows that this loss will finish him: with
    // 0.004 left and a loss of 0.005 the message goes out. It is meant for a living man, since a
    // health of zero would pass this test as well.
    if ( GetHealth() <= fHealth )
        SendDamageStateMessages( DAMAGE_STATE_BLED_TO_DEATH );
    ApplyDamage( fHealth );

    // He may have died just now. Outside a network game the death then goes to the stats found
    // under m_uLinkedGuid, with no item and with TOVAK_NUM_BODY_REGIONS standing for no region.
    Tovak_Stats* const pxStats =
        IsDestroyed() && !Tovak_Game_Mode::IsGameNetworked() ? Tovak_Score_System::GetStats( m_uLinkedGuid ) : nullptr;
    if ( pxStats )
        pxStats->RegisterHit( TOVAK_ITEM_NULL, m_uGuid, TOVAK_NUM_BODY_REGIONS, true );
}

void Tovak_ServerEntity_Human::UpdateFalling()
{
    // Stands before the return below, so that a man who died while landing is rid of his landing
    // animation too.
    if ( m_bPlayingLandAnim && HasLandAnimEnded() )
        EndLandAnim();
    if ( IsDestroyed() || !m_pxDynamicObject )
    {
        // Measuring starts afresh: he must touch the ground again before another fall can count.
        m_xFall.m_bInAir = false;
        return;
    }

    // The timer is lowered inside the test, and once it is at or below zero the first half fails,
    // so the sound comes once. If the landing has killed him, the return above keeps it from
    // coming at all.
    if ( m_fLandingSoundTimer > 0.0f && ( m_fLandingSoundTimer -= Mireo_Timers::GetGameFrameTime() ) <= 0.0f )
        PlayLandingSounds( *this, FALL_SID_KIT );

    const Mireo_Dynamic_Object& xBlock = *m_pxDynamicObject;
    m_xFall.Update( xBlock.m_bOnGround || xBlock.m_bWasOnGround || xBlock.m_bOnFlatGround, xBlock.GetVelocity().y );
    // Must be read in the same call that sets it, because the next Fall::Update wipes it. That is
    // also what keeps one landing from hurting him twice.
    if ( m_xFall.m_bFallDamagePending )
        Land( m_xFall.m_fFallDamage );
}

void Tovak_ServerEntity_Human::Fall::Update( bool bOnGround, float fSpeed )
{
    // Ground contact sets this flag, and from then on Update leaves it set. Until that first
    // contact no fall is measured.
    if ( !m_bInAir )
    {
        *this = { .m_bInAir = bOnGround };
        return;
    }

    const float fGained = fSpeed - m_fFallSpeedReference;
    // The call that first notices a fall only sets m_bFallingFar; the damage is measured from the
    // next call on. With a reference of zero and the speeds 13, 21 and then the ground, the damage
    // becomes 52.5 in the second call and is pending in the third.
    const bool bFar = !bOnGround && fGained > FALL_HARMLESS_SPEED;
    if ( !m_bFallingFar )
    {
        *this = { .m_bInAir = true, .m_bFallingFar = bFar };
    }
    else if ( bFar && GetFallDamage( fGained ) >= m_fFallDamage )
    {
        // From 30 up the damage stays at 100, and the >= in the test lets such a fall go on. With
        // a plain > it would count as broken although he is still falling.
        m_fFallDamage = GetFallDamage( fGained );
    }
    else
    {
        // He has landed, or something has broken his fall: then the rest of it counts from this speed.
        m_bFallDamagePending = true;
        // Sends the next call into the first branch, which clears the pending damage after
        // UpdateFalling has handed it to Land.
        m_bFallingFar = false;
        if ( bFar )
            m_fFallSpeedReference = std::clamp( fSpeed, 0.0f, FALL_MAX_REFERENCE_SPEED );
    }
}

void Tovak_ServerEntity_Human::Land( float fDamage )
{
    // GetFallDamage gives at least 5, so a value that is not positive belongs to a fall that ended
    // before it was measured. He then gets the sounds but no animation.
    if ( fDamage > 0.0f && m_ePosture != TOVAK_HUMAN_POSTURE_PRONE )
    {
        m_eRequestedAnim = m_ePosture == TOVAK_HUMAN_POSTURE_STAND ? TOVAK_ANIM_STAND_MACH_LAND : TOVAK_ANIM_CROUCH_MACH_LAND;
        // UpdatePuppet holds his body still while this is set; UpdateFalling clears it again
        // through EndLandAnim.
        m_bPlayingLandAnim = true;
    }
    // If this leaves him dying, HasLandAnimEnded notices it on the next call and the animation
    // requested above is withdrawn.
    Tovak_Damage_System::ApplyFallingDamage( fDamage, m_uGuid );
    PlayLandingSounds( *this, FALL_SID_FEET );
    m_fLandingSoundTimer = FALL_KIT_SOUND_DELAY;
}

// Also when something else has taken its place: he stands still until then.
bool Tovak_ServerEntity_Human::HasLandAnimEnded() const
{
    // Land asks for nothing when he is prone, so a man who has gone prone since is done with
    // landing as well.
    return !HumanAnims::IsAnimOfType( m_eRequestedAnim, TOVAK_ANIMTYPE_LAND ) || m_ePosture == TOVAK_HUMAN_POSTURE_PRONE ||
           m_ePuppetAnim != TOVAK_ANIM_NULL || IsDying() || HasShownToEnd( m_eRequestedAnim );
}

void Tovak_ServerEntity_Human::EndLandAnim()
{
    m_bPlayingLandAnim = false;
    // Another request may have replaced the landing by now, and that one is kept.
    if ( HumanAnims::IsAnimOfType( m_eRequestedAnim, TOVAK_ANIMTYPE_LAND ) )
        m_eRequestedAnim = TOVAK_ANIM_NULL;
}

void Tovak_ServerEntity_Human::UpdateBleedMessages()
{
    if ( !m_bBleedRequested )
        return;

    // A client half that was made later, as after a load, has missed the first message.
    const Tovak_ClientEntity_Human* const pxClient = GetClientHuman();
    // The request stays set here, so the message is repeated until the client half reports that it
    // is bleeding.
    if ( !Mireo_Network::IsExternalNetworkActive() && pxClient && !pxClient->IsBleeding() )
        return SendMessage( Mireo_Network::AllocateMessage( TOVAK_MSG_START_BLEEDING ), MIREO_DEST_CLIENT_ENTITY );
    // A corpse keeps the request open until m_fDeadTime has passed 5 seconds, or 7 in a vehicle.
    if ( IsDestroyed() && m_fDeadTime <= ( m_bInVehicle ? HUMAN_SEATED_CORPSE_BLEED_SECONDS : HUMAN_CORPSE_BLEED_SECONDS ) )
        return;

    m_bBleedRequested = false;
    // With neither a client half nor a network there is nobody to tell, but the request is closed
    // all the same.
    if ( pxClient || Mireo_Network::IsExternalNetworkActive() )
        SendMessage( Mireo_Network::AllocateMessage( TOVAK_MSG_STOP_BLEEDING ), MIREO_DEST_CLIENT_ENTITY );
}

void Tovak_ServerEntity_Human::UpdateFadeOut( float fSeconds )
{
    if ( !m_bFadingOut || IsInactive() )
        return;

    // Passed on again in each call with the time that is left, so a client half made halfway joins
    // the fade at the right point. With 20 seconds to go, nothing shows for the first 5.
    if ( Tovak_ClientEntity_Human* const pxClient = GetClientHuman() )
        pxClient->StartFade( m_fFadeOutTime, HUMAN_FADE_SECONDS );
    m_fFadeOutTime -= fSeconds;
    // m_bFadingOut stays set. It is the test of IsInactive above that ends the countdown.
    if ( m_fFadeOutTime <= 0.0f )
        SetInactive( true );
}

// Who squeezes past a comrade, or falls dead, goes through the others.
void Tovak_ServerEntity_Human::UpdateCollisionRules()
{
    if ( !m_pxDynamicObject )
        return;

    const bool bSqueezing = !IsDying() && GetAISystem() && GetAISystem()->IsSqueezing();
    // A wounded man is dying but not destroyed, so on that account alone he does not lose his
    // collision. Both flags are written anew in each call, so a value set elsewhere does not last.
    m_pxDynamicObject->m_bNoDynamicCollision = bSqueezing || ( IsDestroyed() && !m_pxDynamicObject->m_bIgnore );
    m_pxDynamicObject->m_bCanStep = !IsDying();
}

void Tovak_ServerEntity_Human::UpdateDeathAnim()
{
    if ( !IsDying() )
    {
        // ApplyDamage picks an animation only while this is null, so it has to be cleared for a
        // man who recovers, or he could not fall a second time.
        m_eDeathAnimToPlay = TOVAK_ANIM_NULL;
        return;
    }

    // The director of his corpse has the word; and who is getting in or out of a vehicle falls when its director lets go of him.
    if ( m_ePuppetAnim == TOVAK_ANIM_SPECIAL_CORPSE_DOWN || IsLiftedOrPutDownAnim( m_ePuppetAnim ) )
        m_eDeathAnimToPlay = m_ePuppetAnim;
    // ApplyDamage gives way in the same case, so the choice is left to this method once the
    // transfer is over.
    if ( m_eDeathAnimToPlay == TOVAK_ANIM_NULL && HumanAnims::IsVehicleTransferAnim( m_ePuppetAnim ) )
        return;

    // He has been put down alive. He already lies, so he goes straight to the loop and not through
    // the fall.
    if ( m_eDeathAnimToPlay == TOVAK_ANIM_SPECIAL_CORPSE_DOWN && IsWounded() && !IsCarried() )
        m_eDeathAnimToPlay = s_axWoundedAnims[m_ePosture].m_eLoop;
    if ( m_eDeathAnimToPlay == TOVAK_ANIM_NULL )
    {
        // Reached when he is dying but no hit has chosen an animation, as after Kill or after a
        // hit during a vehicle transfer.
        m_eDeathAnimToPlay = ChooseAnimWithoutHit();
        if ( m_eDeathAnimToPlay != TOVAK_ANIM_NULL )
            Update(); // as after a hit
    }

    // Null is still possible while the bullet camera runs, and the choice is tried again on the
    // next call. The two corpse poses are neither moved nor advanced from here.
    if ( m_eDeathAnimToPlay == TOVAK_ANIM_NULL || m_eDeathAnimToPlay == TOVAK_ANIM_SPECIAL_CORPSE_STAND ||
         m_eDeathAnimToPlay == TOVAK_ANIM_SPECIAL_CORPSE_DOWN )
        return;
    // The m_eDeath animations have to count as death animations here, since AdvanceWoundedAnim
    // does not look for them and would report a failure.
    if ( HumanAnims::IsDeathAnim( m_eDeathAnimToPlay ) )
        MoveWithDeathAnim();
    else
        AdvanceWoundedAnim();
}

int Tovak_ServerEntity_Human::ChooseAnimWithoutHit() const
{
    if ( IsWounded() )
        return s_axWoundedAnims[m_ePosture].m_eFall;
    if ( Tovak_BulletCamera::IsRunning() )
        return TOVAK_ANIM_NULL; // his bullet is still on its way

    constexpr uint32_t auDIRECTIONS[] = { TOVAK_ANIMFLAG_LEFT, TOVAK_ANIMFLAG_RIGHT, TOVAK_ANIMFLAG_FORWARD,
                                          TOVAK_ANIMFLAG_BACK };
    // Without a hit there is no direction to fall in, so one of the four is drawn.
    const int eAnim = GetHumanAnim( TOVAK_ANIMTYPE_DEATH, auDIRECTIONS[Mireo_Maths::RandomIntInRange( 0, 3 )] );
    MIREO_ASSERT( eAnim != TOVAK_ANIM_NULL, "Death/wounded anim not set" );
    return eAnim;
}

void Tovak_ServerEntity_Human::MoveWithDeathAnim()
{
    MIREO_ASSERT( IsDestroyed() || IsLiftedOrPutDownAnim( m_eDeathAnimToPlay ), "Playing a death anim, but we aren't dead!" );
    const Tovak_ClientEntity_Human* const pxClient = GetClientHuman();
    // A living man can be lifted or put down with these animations too, and then his body is left
    // alone.
    if ( !IsDestroyed() || !pxClient )
        return;

    // The root motion comes from what the client half is showing, so it is used only while that is
    // this very animation. The movement of another one would carry the body astray.
    if ( pxClient->GetPrimaryAnim() == m_eDeathAnimToPlay && !pxClient->IsRagdoll() )
        ApplyRootMotion( *pxClient );
    else
        StopBody();
    PushCorpseClear( *pxClient );
}

void Tovak_ServerEntity_Human::AdvanceWoundedAnim()
{
    for ( const WoundedAnims& xAnims : s_axWoundedAnims )
    {
        // Matching the animation and not m_ePosture keeps him in the row he fell with, even if his
        // posture has changed since.
        if ( m_eDeathAnimToPlay != xAnims.m_eFall && m_eDeathAnimToPlay != xAnims.m_eLoop )
            continue;

        // Killed in mid-fall, he first falls to the end and then goes to m_eDeath without the
        // loop. Killed in the loop, he changes over on the next call, without waiting for the loop
        // to finish.
        if ( m_eDeathAnimToPlay == xAnims.m_eLoop || HasShownToEnd( xAnims.m_eFall ) )
            m_eDeathAnimToPlay = IsDestroyed() ? xAnims.m_eDeath : xAnims.m_eLoop;
        else
            TurnToLieClear();
        return;
    }
    MIREO_FAIL( "Playing wrong sort of anim, not death/wounded" );
}

// ---- Events ----

void Tovak_ServerEntity_Human::ApplyDamage( const Tovak_ImpactData& xImpact, uint32_t uExceptForPlayer )
{
    // Comes first because the tests below read the state it leaves; IsWounded, for one, goes by
    // his health.
    Tovak_ServerEntity_Actor::ApplyDamage( xImpact, uExceptForPlayer );
    // Stands ahead of the test for damage, since a hit on something he carries may do none:
    // GetWeaponDamageScale gives 0 for most such items.
    if ( xImpact.HasFlag( TOVAK_IMPACT_BULLET ) && xImpact.HasFlag( TOVAK_IMPACT_SCOPED ) &&
         !xImpact.HasFlag( TOVAK_IMPACT_MISSED ) )
        DetonateCarriedItem( xImpact );

    // The first hit that fells him decides how he falls; later ones leave the chosen animation
    // alone.
    if ( !HasObjectFlag( OBJECT_SOLID ) || IsMarkedForDeletion() || xImpact.m_fDamage <= 0.0f ||
         m_eDeathAnimToPlay != TOVAK_ANIM_NULL || HumanAnims::IsVehicleTransferAnim( m_ePuppetAnim ) )
        return;

    if ( xImpact.HasFlag( TOVAK_IMPACT_KILLING ) )
    {
        m_eDeathAnimToPlay = ChooseDeathAnim( xImpact );
        MIREO_ASSERT( m_eDeathAnimToPlay != TOVAK_ANIM_NULL, "No death anim set" );
    }
    else if ( IsWounded() )
    {
        m_eDeathAnimToPlay = s_axWoundedAnims[m_ePosture].m_eFall;
    }
    if ( m_eDeathAnimToPlay != TOVAK_ANIM_NULL )
        Update(); // at once, not with the next round: he gives way in the frame of the bullet
}

void Tovak_ServerEntity_Human::DetonateCarriedItem( const Tovak_ImpactData& xImpact )
{
    const auto pxExplosive = std::ranges::find( s_axCarriedExplosives, xImpact.m_eAttachment, &CarriedExplosive::m_eAttachment );
    if ( pxExplosive == std::end( s_axCarriedExplosives ) )
        return;

    // A charge that the mission still needs is spared.
    const Tovak_Item_Type eItem = pxExplosive->m_eItem;
    // Grenades and rockets skip this test, which concerns the bomb and the TNT alone.
    if ( ( eItem == TOVAK_ITEM_BOMB || eItem == TOVAK_ITEM_TNT ) &&
         Tovak_ServerEntity_VolumeTrigger::IsTypeCounterPositive( eItem ) )
        return;

    // Taken first: the blast kills him, and he would drop it whole.
    if ( Tovak_Weapon_System* const pxWeapons = GetWeaponSystem() )
    {
        // If he has a weapon system but none of the item in it, nothing goes off.
        if ( !MIREO_VERIFY( pxWeapons->GetNumber( eItem ) > 0, "No items of given type!" ) )
            return;
        // A player's item is not removed on the spot; the loss goes out as a message that names
        // the bone.
        if ( IsPlayer() )
            Tovak_Damage_System::SendItemLossMessage( eItem, xImpact.m_sBone, m_uGuid );
        else
            pxWeapons->RemoveItems( eItem, 1, TOVAK_ITEM_ACTION_DROP );
    }
    // Whoever fired the shot is passed on as the attacker of the blast. A man without a weapon
    // system gets here too, with nothing to take from him.
    pxExplosive->m_pfnDetonate( xImpact.m_xPosition, xImpact.m_uAttacker );
}

int Tovak_ServerEntity_Human::ChooseDeathAnim( const Tovak_ImpactData& xImpact ) const
{
    if ( m_bInVehicle )
    {
        MIREO_ASSERT( IsCarried(), "Couldn't find carrier" );
        // The last argument is true for anyone who is not in the driver's seat. If no vehicle is
        // found, one of two passenger deaths is drawn instead.
        if ( const auto* const pxVehicle = Tovak_ServerEntity_Vehicle::FindByGuid( m_uCarriedByGuid ) )
            return Tovak_Animation_Vehicle::GetPassengerDeathAnim( pxVehicle->GetVehicleType(),
                                                                   pxVehicle->FindSeatOfGuid( m_uGuid ) != TOVAK_DRIVERS_SEAT );
        return Mireo_Maths::RandomIntInRange( TOVAK_ANIM_SPECIAL_VEHICLE_PASSENGER_DEATH,
                                              TOVAK_ANIM_SPECIAL_VEHICLE_PASSENGER_DEATH_2 );
    }
    // UpdateDeathAnim leaves this pose as it is, so a carried man does not start to fall.
    if ( IsCarried() )
        return TOVAK_ANIM_SPECIAL_CORPSE_STAND;

    constexpr uint32_t QUIET_DEATH = TOVAK_ANIMFLAG_RIGHT_ARM; // the deaths' own use of that bit
    // One direction goes in, with at most one of the two extras: a head shot takes precedence over
    // a quiet hit.
    uint32_t uFlags = GetDeathDirection( GetOrientation(), xImpact.m_xDirection );
    if ( xImpact.HasFlag( TOVAK_IMPACT_HEAD_SHOT ) )
        uFlags |= TOVAK_ANIMFLAG_HEAD_SHOT;
    else if ( xImpact.HasFlag( TOVAK_IMPACT_QUIET ) )
        uFlags |= QUIET_DEATH;

    const Tovak_ClientEntity_Human* const pxClient = GetClientHuman();
    // In the midst of a change m_ePosture can differ from what is seen, so the death starts from
    // the posture on show.
    const bool bChanging = pxClient && pxClient->IsInPostureTransition();
    return GetHumanAnim( TOVAK_ANIMTYPE_DEATH, uFlags, bChanging ? pxClient->GetDisplayedPosture() : m_ePosture );
}

void Tovak_ServerEntity_Human::Kill()
{
    // No animation is chosen here. If he has none yet, UpdateDeathAnim draws one for him.
    SetHealth( 0.0f );
    if ( m_pxDynamicObject )
        StopBody();
    // The director is found through m_uLockingGuid, so he has to be told while the lock still
    // stands.
    if ( Tovak_Director* const pxDirector = GetLeadingDirector() )
        pxDirector->OnActorKilled( m_uGuid );
    StopMovement();
    SendDamageStateMessages( DAMAGE_STATE_DESTROYED );
}

void Tovak_ServerEntity_Human::SetGorePoint( int iGorePoint )
{
    // Valid points run from 0 to TOVAK_NUM_GORE_POINTS - 1; any other is reported and dropped.
    if ( MIREO_VERIFY( iGorePoint >= 0 && iGorePoint < TOVAK_NUM_GORE_POINTS, "Invalid gore point passed in" ) )
        m_pxAttachment->SetGorePoint( iGorePoint );
}

void Tovak_ServerEntity_Human::StartFadeOut( float fSeconds )
{
    // A second call does not restart the countdown, and in a network game nobody fades this way.
    if ( Mireo_Network::IsExternalNetworkActive() || m_bFadingOut || IsInactive() )
        return;

    m_fFadeOutTime = fSeconds;
    m_bFadingOut = true;
    if ( Tovak_ClientEntity_Human* const pxClient = GetClientHuman() )
        pxClient->StartFade( fSeconds, HUMAN_FADE_SECONDS );
}

void Tovak_ServerEntity_Human::GiveDogtag()
{
    Tovak_Weapon_System* const pxWeapons = GetWeaponSystem();
    if ( !Mireo_Network::IsExternalNetworkActive() || !pxWeapons || Tovak_Game_Mode::GetDogTagMode() == TOVAK_DOG_TAGS_OFF )
        return;

    pxWeapons->AddItems( TOVAK_ITEM_DOGTAG, 1 );
    // Holds only if he had no tag before, so the old one must be gone before he is given another.
    MIREO_ASSERT( pxWeapons->GetNumber( TOVAK_ITEM_DOGTAG ) == 1, "Player has wrong number of dogtags" );
}

bool Tovak_ServerEntity_Human::RemoveDogtag()
{
    Tovak_Weapon_System* const pxWeapons = GetWeaponSystem();
    // A man without a weapon system counts as having no tag.
    const int iTags = pxWeapons ? pxWeapons->GetNumber( TOVAK_ITEM_DOGTAG ) : 0;
    if ( iTags == 0 )
        return false;

    MIREO_ASSERT( iTags == 1, "Human has more than one dogtag!" );
    pxWeapons->RemoveItems( TOVAK_ITEM_DOGTAG, static_cast<uint32_t>( iTags ), TOVAK_ITEM_ACTION_REMOVE );
    MIREO_ASSERT( pxWeapons->GetNumber( TOVAK_ITEM_DOGTAG ) == 0, "Failed to remove dogtag!" );
    return true;
}

void Tovak_ServerEntity_Human::DropDogtag()
{
    // The order matters: RemoveDogtag takes the tag as it answers, so it must not run outside a
    // network game. Once the tag is gone it answers no, and a second call spawns nothing.
    if ( Mireo_Network::IsExternalNetworkActive() && RemoveDogtag() )
    {
        Tovak_ServerEntity_RuntimePickup::Spawn( TOVAK_ITEM_DOGTAG, GetPosition(), GetOrientation(), m_eTeam, this, m_uLinkedGuid,
                                                 HUMAN_DOGTAG_SECONDS );
    }
}

// ---- Questions ----

bool Tovak_ServerEntity_Human::IsWounded() const
{
    // Worked out afresh each time and not stored, so healing to m_fAITuneH or above ends the
    // state, as does clearing the flag.
    return !IsDestroyed() && GetHealth() < m_fAITuneH && m_abAIFlag[TOVAK_AIFLAG_MAY_BE_WOUNDED];
}

bool Tovak_ServerEntity_Human::IsNonSolid() const
{
    // An inactive player passes this test, but in a network game the next one makes him non-solid
    // after all.
    if ( ( IsInactive() && !IsPlayer() ) || m_bInVehicle )
        return true;
    if ( Mireo_Network::IsExternalNetworkActive() )
        return IsInactive();

    // Whatever else he is, he first falls to the ground.
    if ( !IsDying() || ( m_pxDynamicObject && !IsCarried() && !HasContact() ) )
        return false;
    // Gets this far only for a dying man outside a network game who has contact, is carried or has
    // no physics object.
    if ( IsWounded() || IsCarried() || HumanAnims::IsWoundedAnim( m_eDeathAnimToPlay ) )
        return true;

    const Tovak_ClientEntity_Human* const pxClient = GetClientHuman();
    // A dead man stays solid until his death has been shown to its end or he has become a ragdoll
    // or a corpse pose. Without a client half this is false, and he stays solid.
    return pxClient && ( pxClient->IsRagdoll() || HumanAnims::IsCorpseAnim( pxClient->GetPrimaryAnim() ) ||
                         HasShownToEnd( m_eDeathAnimToPlay ) );
}

Tovak_ServerEntity_Actor* Tovak_ServerEntity_Human::GetVehicle() const
{
    // What carries him need not be a vehicle, and then the answer is null, as it is when nothing
    // is found.
    Tovak_ServerEntity_Actor* const pxCarrier = Tovak_ServerEntity_Actor::FindByGuid( m_uCarriedByGuid );
    return pxCarrier && pxCarrier->IsVehicle() ? pxCarrier : nullptr;
}

Tovak_Body_Region Tovak_ServerEntity_Human::GetHitRegion( int iBone ) const
{
    // The value past the last region is a legal index into s_afRegionDamageScale: bone -1 ends at
    // the extra entry there and gets a scale of 1.0.
    return iBone >= 0 && iBone < TOVAK_NUM_HUMAN_BONES ? Tovak_Animation::GetBoneBodyRegion( iBone ) : TOVAK_NUM_BODY_REGIONS;
}

float Tovak_ServerEntity_Human::GetLocationDamageScale( int iBone ) const
{
    return s_afRegionDamageScale[GetHitRegion( iBone )];
}

float Tovak_ServerEntity_Human::GetWeaponDamageScale( Tovak_Attachment_Type eHit ) const
{
    // Most of what he holds or has slung stops a bullet.
    const bool bItem = eHit >= TOVAK_ATTACHMENT_SPRINGFIELD && eHit <= TOVAK_ATTACHMENT_TRIPBOMB_STAKE &&
                       eHit != TOVAK_ATTACHMENT_SCHRECKROCKET && eHit != TOVAK_ATTACHMENT_ROCK &&
                       eHit != TOVAK_ATTACHMENT_BINOCULARS;
    // 0 takes away all the damage and 1 leaves it whole. The test above goes by a range of the
    // enum, so a type added between its two ends stops bullets unless it is excepted there.
    return bItem || eHit == HUMAN_UNNAMED_ITEM_HIT || eHit == TOVAK_ATTACHMENT_YIELDS_TO_BODY ? 0.0f : 1.0f;
}
