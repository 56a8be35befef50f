/*
 * Draws an actor's body and shows on it the shots it fires and the holes it gets. Render lets
 * Update choose the animation, then PlaceBody poses the body and carries the muzzle smoke along. A
 * fire message runs through PlayFireEffects, which shows flashes, tracer and cartridge and ends in
 * PlayShotSound; that either feeds the fire loop, which Process keeps going, or plays a single
 * shot. Wounds are turned from the world into the space of the bone that was hit and wait in
 * m_xWound as pending. The body may be missing, so what reads it checks for null first.
 */
#include "Entity/Dynamic/Tovak_ClientEntity_Actor.h"
#include "Entity/Dynamic/Tovak_ClientEntity_ProjectileObject.h"

#include "Animation/Mireo_Animation.h"
#include "Animation/Tovak_Animation_Posable.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Event/Tovak_BulletCamera.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Entity/Tovak_EntityClass.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Network/Tovak_MsgID.h"
#include "Sound/Tovak_Sound.h"
#include "SpecialFX/Mireo_Extended_Particle.h"
#include "SpecialFX/Tovak_SpecialFX.h"
#include "Weapons/Tovak_Inventory.h"
#include "Weapons/Tovak_Weapon_Message.h"

namespace
{
// A body that nobody sees is posed this often, for the rays; each actor at another moment.
constexpr float ACTOR_FULL_UPDATE_INTERVAL = 0.25f; // seconds
// The guid picks the moment: 20 gives 20 % 16 = 4, so that timer starts at 0.25 * 1.25 = 0.3125 s.
// It starts with at least one whole interval, so the first PlaceBody poses in full.
constexpr uint32_t ACTOR_FULL_UPDATE_PHASES = 16;

constexpr float ACTOR_TARGET_DEPTH = 1.5f;     // metres
constexpr float ACTOR_CARTRIDGE_RANGE = 30.0f; // from a local player

// Compares squares, so 30 m is tested as 900. False when there is no local player.
bool Actor_IsNearLocalPlayer( const Mireo_Vector_3& xPosition, float fRange )
{
    for ( int iPlayer = 0; iPlayer < Tovak_Game_Core::GetNumberOfPlayers(); ++iPlayer )
    {
        const Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::GetPlayer( iPlayer );
        if ( pxPlayer && pxPlayer->GetPosition().IsWithinDistanceSquared( xPosition, fRange * fRange ) )
            return true;
    }
    return false;
}
}

// ---- Life ----

Tovak_ClientEntity_Actor::Tovak_ClientEntity_Actor()
    : m_fFullUpdateTimer( ACTOR_FULL_UPDATE_INTERVAL *
                          ( 1.0f + static_cast<float>( GetGuid() % ACTOR_FULL_UPDATE_PHASES ) / ACTOR_FULL_UPDATE_PHASES ) ),
      m_xFireLoop( *this )
{
    // Each actor holds these records for its whole life. They belong to the pool, so the
    // destructor hands them back instead of deleting them.
    for ( Mireo_OwnerMotionRecord*& pxSmoke : m_apxMuzzleSmoke )
        pxSmoke = Mireo_Extended_Particle::TakeOwnerMotionRecord();
    s_xActorList.Add( this );
}

Tovak_ClientEntity_Actor::~Tovak_ClientEntity_Actor()
{
    s_xActorList.Remove( this );
    for ( Mireo_OwnerMotionRecord* pxSmoke : m_apxMuzzleSmoke )
        Mireo_Extended_Particle::ReturnOwnerMotionRecord( pxSmoke );
}

// ---- Frame ----

void Tovak_ClientEntity_Actor::Process()
{
    Tovak_ClientEntity_PhysicalObject::Process();
    if ( !Tovak_Game_Core::IsCutscenePlaying() )
        m_xFireLoop.Update();
}

void Tovak_ClientEntity_Actor::Render()
{
    // Without a body not even Update is called here, so a derived class can't count on this path
    // to make its first body there.
    if ( !m_pxPrimaryAnim || ( IsHiddenInCutscene() && Tovak_Game_Core::IsCutscenePlaying() ) )
        return;
    Update();
    PlaceBody( GetBodyPosition() );
}

void Tovak_ClientEntity_Actor::PlaceBody( const Mireo_Vector_3& xPosition )
{
    // Only one interval is taken off in a frame, and the rest is carried over, which keeps the
    // actors' moments apart. After a frame longer than 0.25 s the next one is full too.
    const bool bFull = m_fFullUpdateTimer >= ACTOR_FULL_UPDATE_INTERVAL;
    if ( bFull )
        m_fFullUpdateTimer -= ACTOR_FULL_UPDATE_INTERVAL;
    m_fFullUpdateTimer += Mireo_Timers::GetGameFrameTime();

    m_pxPrimaryAnim->Update( xPosition, GetBodyOrientation(), MIREO_ANIM_STEP_FRAME_TIME,
                             bFull ? uint32_t{ MIREO_POSE_ALWAYS } : 0 );
    // Comes after the pose, since the muzzles move with the body.
    UpdateMuzzleSmoke();
}

void Tovak_ClientEntity_Actor::UpdateMuzzleSmoke()
{
    if ( m_fSmokeTime <= 0.0f )
        return;
    // Taken off before the loop, so the pass in which the time runs out still writes a motion of
    // zero. Otherwise the smoke would keep the last motion it was given.
    m_fSmokeTime -= Mireo_Timers::GetGameFrameTime();

    for ( int iMuzzle = 0; iMuzzle < TOVAK_NUM_MUZZLES; ++iMuzzle )
    {
        Mireo_OwnerMotionRecord* const pxSmoke = m_apxMuzzleSmoke[iMuzzle];
        if ( !pxSmoke )
            continue;
        Mireo_Vector_3 xPoint;
        const bool bFollows = m_fSmokeTime > 0.0f && GetSmokePoint( iMuzzle, xPoint );
        // The motion is the way since the last frame: from x = 2.0 to 2.1 it is 0.1. The exchange
        // yields the old point and stores the new one for the next frame.
        pxSmoke->m_xMotion = bFollows ? xPoint - std::exchange( pxSmoke->m_xLastPosition, xPoint ) : Mireo_Vector_3{};
    }
}

// The second is a launcher's back, or a tank's machine gun.
bool Tovak_ClientEntity_Actor::GetSmokePoint( int iMuzzle, Mireo_Vector_3& xPosition ) const
{
    if ( iMuzzle == 0 || GetClassification() == TovakEntityClass_Tank )
        return GetMuzzlePoint( xPosition, nullptr, iMuzzle );
    return GetMuzzleBackPoint( xPosition, nullptr );
}

// ---- Events ----

bool Tovak_ClientEntity_Actor::HandleMessage( const Mireo_Message* pxMessage )
{
    // Everything else, a null message too, is left to the base class.
    if ( !pxMessage || pxMessage->GetMsgID() != TOVAK_MSG_STOP_FIRING )
        return Tovak_ClientEntity_PhysicalObject::HandleMessage( pxMessage );
    StopFireLoop( pxMessage->m_fSentTime );
    return true;
}

void Tovak_ClientEntity_Actor::SetAnimRequest( int eDeathAnim, int eRequestedAnim, int ePuppetAnim, float fTime )
{
    // The three are taken together or not at all. The flag below has a time of its own, so a newer
    // flag doesn't make a request look old.
    if ( !TakeIfNewer( m_fAnimRequestTime, fTime ) )
        return;
    m_eRequestedDeathAnim = eDeathAnim;
    m_eRequestedAnim = eRequestedAnim;
    m_ePuppetAnim = ePuppetAnim;
}

void Tovak_ClientEntity_Actor::SetAnimRequestFlag( bool bFlag, float fTime )
{
    if ( TakeIfNewer( m_fAnimFlagTime, fTime ) )
        m_bAnimRequestFlag = bFlag;
}

void Tovak_ClientEntity_Actor::SetPrimaryAnimSpeed( float fSpeed )
{
    // Without a body the speed is dropped, not kept for a later one.
    if ( m_pxPrimaryAnim )
        m_pxPrimaryAnim->SetMovementSpeed( fSpeed );
}

void Tovak_ClientEntity_Actor::HandleFireMessage( const Mireo_Message& xMessage )
{
    const bool bTracer = xMessage.GetMsgID() == TOVAK_MSG_FIRE_NOTIFY_TRACER;
    Tovak_Message_FireNotifyTracer xFire;
    // The tracer message contains the plain shot, so both kinds fill the same struct. After a
    // plain one the aim point is unset, but without bTracer it isn't used.
    if ( bTracer ? ReadUpdate( xMessage, xFire ) : ReadUpdate( xMessage, xFire.m_xShot ) )
        PlayFireEffects( xFire.m_xShot.m_eWeaponType, xFire.m_xShot.m_ucMuzzleIndex, xFire.m_xAimPoint, bTracer,
                         xMessage.m_fSentTime );
}

void Tovak_ClientEntity_Actor::PlayFireEffects( int eWeaponType, int iMuzzle, const Mireo_Vector_3& xAimPoint, bool bTracer,
                                                float fTime )
{
    if ( !MIREO_VERIFY( eWeaponType >= 0 && eWeaponType < TOVAK_NUMBER_OF_ITEM_TYPES, "Invalid weapon type" ) )
        return;
    const Tovak_Item_Type eType{ eWeaponType };
    // It indexes the two smoke records, so a 7 from the message becomes 1.
    iMuzzle = std::clamp( iMuzzle, 0, TOVAK_NUM_MUZZLES - 1 );

    // The sound is played at xMuzzle even if no muzzle is found, so it starts at the actor's own
    // place.
    Mireo_Vector_3 xMuzzle = GetPosition();
    Mireo_Matrix_3x3 xOrientation = GetOrientation();
    // A weapon without a flash shows no tracer either.
    if ( GetMuzzlePoint( xMuzzle, &xOrientation, iMuzzle ) && Tovak_Inventory::HasMuzzleFlash( eType ) )
    {
        ShowFlash( eType, iMuzzle, xMuzzle, xOrientation, false );
        if ( bTracer )
            Tovak_SpecialFX::CreateTracer( xMuzzle, xAimPoint );
    }

    Mireo_Vector_3 xBack;
    // The back takes smoke record 1, the one that GetSmokePoint follows with the launcher's back.
    if ( Tovak_Inventory::IsRocketLauncher( eType ) && GetMuzzleBackPoint( xBack, &xOrientation ) )
        ShowFlash( eType, 1, xBack, xOrientation, true );

    if ( !IsVehicle() && Tovak_Inventory::IsBulletGun( eType ) && Mireo_Maths::RandomIntInRange( 0, 1 ) &&
         Actor_IsNearLocalPlayer( GetPosition(), ACTOR_CARTRIDGE_RANGE ) )
        EjectCartridge( eType );

    PlayShotSound( eType, iMuzzle, xMuzzle, fTime );
}

void Tovak_ClientEntity_Actor::ShowFlash( int eWeaponType, int iSmoke, const Mireo_Vector_3& xPosition,
                                          const Mireo_Matrix_3x3& xOrientation, bool bBack )
{
    // Longer than any smoke hangs at a muzzle. In between the muzzles aren't followed, so they start afresh.
    constexpr float SMOKE_TIME = 3.0f;
    // A shot while smoke still hangs only sets the time back to 3 s. After a pause the old points
    // are stale: had he walked 20 m since, the smoke would be thrown 20 m in one frame.
    if ( std::exchange( m_fSmokeTime, SMOKE_TIME ) <= 0.0f )
    {
        // Both muzzles start afresh, not just the one that fired, because UpdateMuzzleSmoke
        // follows both.
        for ( int iMuzzle = 0; iMuzzle < TOVAK_NUM_MUZZLES; ++iMuzzle )
        {
            if ( m_apxMuzzleSmoke[iMuzzle] )
                GetSmokePoint( iMuzzle, m_apxMuzzleSmoke[iMuzzle]->m_xLastPosition );
        }
    }

    // Null if the pool was empty; the flash is shown all the same.
    const Mireo_OwnerMotionRecord* const pxSmoke = m_apxMuzzleSmoke[iSmoke];
    Tovak_SpecialFX::CreateMuzzleFlash( xPosition, xOrientation.GetColumn( 2 ), GetGuid(),
                                        pxSmoke ? &pxSmoke->m_xMotion : nullptr, Tovak_Item_Type{ eWeaponType }, bBack );
}

void Tovak_ClientEntity_Actor::EjectCartridge( int eWeaponType ) const
{
    Mireo_Vector_3 xPosition;
    Mireo_Matrix_3x3 xOrientation;
    GetEjectPoint( xPosition, &xOrientation );
    const Mireo_Dynamic_Object* const pxBlock = GetDynamicObject();
    Tovak_ClientEntity_ProjectileObject::CreateBulletVisual( xPosition, xOrientation, eWeaponType,
                                                             pxBlock ? pxBlock->GetId() : MIREO_NO_DYNAMIC_ID );
}

void Tovak_ClientEntity_Actor::PlayShotSound( int eWeaponType, int iMuzzle, const Mireo_Vector_3& xMuzzle, float fTime )
{
    const Tovak_Item_Type eType{ eWeaponType };
    // These weapons make no single sound here; the loop takes over each of their shots.
    if ( Tovak_Inventory::IsSidearmOrAutomatic( eType ) )
        return m_xFireLoop.Start( eType, iMuzzle, xMuzzle, fTime );

    // A tank's machine gun goes on beside its cannon.
    if ( eType != TOVAK_ITEM_SHELL )
        StopFireLoop( fTime );
    // Asked only after the loop has been started or stopped, so the loop's state stays right while
    // single shots are silent.
    if ( Tovak_BulletCamera::IsRunning() )
        return;

    int iSoundID = Tovak_Inventory::GetFireSoundId( eType );
    // Changes only what is heard; eType still goes to the sound call as it was.
    if ( IsPlayer() && Tovak_Sound::IsRifleFireSound( iSoundID ) && !Tovak_Game_Mode::IsGameNetworked() &&
         Tovak_Game_Mode::IsCheatFlag2Active() )
        iSoundID = TOVAK_SID_PISTOL_SILENCED_FIRE;

    const Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::FindPlayerByGuid( GetGuid() );
    Tovak_Sound::PlayWeaponFireSound( iSoundID, eType, xMuzzle, pxPlayer, pxPlayer && pxPlayer->IsInFirstPersonMode() );
}

void Tovak_ClientEntity_Actor::RecordWound( const Mireo_Vector_3& xPoint, const Mireo_Quat& xOrientation, int iBone, bool bEntry )
{
    if ( !m_pxPrimaryAnim )
    {
        // An older wound must not stay pending when there is no body to place it on.
        m_xWound = {};
        return;
    }

    // Both holes lie in one bone.
    if ( iBone != m_xWound.m_iBone )
        m_xWound = { .m_iBone = iBone };

    // The inverse of the body's pose takes the hole from the world into model space. With an
    // unturned body at (10, 0, 5), a hit at (10, -1.4, 5.1) becomes (0, -1.4, 0.1).
    const Mireo_BonePose xInModel =
        Mireo_BonePose{ GetBodyPosition(), Mireo_Quat::FromMatrix( GetBodyOrientation() ) }.Inverse() *
        Mireo_BonePose{ xPoint, xOrientation };
    Tovak_Wound::Hole& xHole = m_xWound.GetHole( bEntry );
    // Pending only if the bone could be reckoned with, so no decal is asked for at an unset place.
    xHole.m_bPending = m_pxPrimaryAnim->GetBoneRelativeTransform( xInModel.m_xPosition, xInModel.m_xRotation, iBone,
                                                                  &xHole.m_xPosition, &xHole.m_xOrientation );
}

// The limb is a tube of oval section along its bone's x.
void Tovak_ClientEntity_Actor::RecordWoundsAlongRay( const Mireo_Vector_3& xStart, const Mireo_Vector_3& xDirection, int iBone )
{
    // Cleared first, so each early return below leaves no hole pending.
    m_xWound = { .m_iBone = iBone };
    const Tovak_BoneShape xTube = Tovak_Animation_Posable::GetBoneShape( iBone );

    // From the point of the ray that is nearest to him: a float can't square the way from a far muzzle.
    const Mireo_Vector_3 xNear = xStart + xDirection * Mireo_Vector_3::DotProduct( GetPosition() - xStart, xDirection );
    Mireo_Vector_3 xOrigin;
    Mireo_Quat xModelToBone;
    // The half sizes are divisors below, so a bone without a section is refused here.
    if ( !m_pxPrimaryAnim || xTube.m_fHalfHeight <= 0.0f || xTube.m_fHalfDepth <= 0.0f ||
         !m_pxPrimaryAnim->GetBoneRelativeTransform( GetBodyOrientation().InverseRotate( xNear - GetBodyPosition() ),
                                                     MIREO_IDENTITY_QUAT, iBone, &xOrigin, &xModelToBone ) )
        return;
    // Only turned, so it is still a unit vector and distances along it stay in metres.
    const Mireo_Vector_3 xAlong = xModelToBone.RotateVector( GetBodyOrientation().InverseRotate( xDirection ) );

    // Where the section is the unit circle.
    const auto fnAcross = [&]( const Mireo_Vector_3& xVector ) {
        // With half sizes of 0.05 and 0.04, the point y = 0.03, z = 0.032 becomes (0.6, 0.8),
        // which has length 1 and so lies on the skin.
        return Mireo_Vector_2{ xVector.y / xTube.m_fHalfHeight, xVector.z / xTube.m_fHalfDepth };
    };
    const Mireo_Vector_2 xFrom = fnAcross( xOrigin - xTube.m_xStart ), xStep = fnAcross( xAlong );
    const float fHalfB = Mireo_Vector_2::DotProduct( xFrom, xStep );
    // From |xFrom + xStep * t| = 1, a quadratic in t. Using half of its middle factor drops the
    // usual 4 and 2.
    const float fDiscriminant = fHalfB * fHalfB - xStep.MagnitudeSquared() * ( xFrom.MagnitudeSquared() - 1.0f );
    // The ray misses or only grazes. A ray straight along the bone has a step of zero and ends
    // here too, which keeps the division below from being by zero.
    if ( fDiscriminant <= 0.0f )
        return;

    for ( const bool bEntry : { true, false } )
    {
        // The smaller root is the entry. With half sizes of 0.05 and a ray along y that starts 0.2
        // before the axis, xFrom is -4 and xStep 20, so the roots are (80 - 20) / 400 = 0.15 and
        // (80 + 20) / 400 = 0.25.
        const float fDistance = ( -fHalfB + ( bEntry ? -1.0f : 1.0f ) * std::sqrt( fDiscriminant ) ) / xStep.MagnitudeSquared();
        const Mireo_Vector_3 xPoint = xOrigin + xAlong * fDistance;
        const Mireo_Vector_2 xOnCircle = xFrom + xStep * fDistance;
        // Dividing by the half sizes once more gives the normal of the oval rather than of the
        // circle. It points outward at both holes.
        const Mireo_Vector_3 xNormal = { 0.0f, xOnCircle.x / xTube.m_fHalfHeight, xOnCircle.y / xTube.m_fHalfDepth };
        // The quadratic knows no ends of the tube, so each hole is checked on its own: a slanting
        // ray may leave only one.
        const float fOnBone = xPoint.x - xTube.m_xStart.x;
        m_xWound.GetHole( bEntry ) = { xPoint, Mireo_Quat::FromMatrix( Mireo_Platform_Maths::MatrixFromDirection( xNormal ) ),
                                       fOnBone >= xTube.m_fFrom && fOnBone <= xTube.m_fTo };
    }
}

// ---- Questions ----

Mireo_Vector_3 Tovak_ClientEntity_Actor::GetTargetPoint() const
{
    // Y grows downward, so this lies 1.5 m above his position.
    return GetPosition() - Mireo_Vector_3{ 0.0f, ACTOR_TARGET_DEPTH, 0.0f };
}

bool Tovak_ClientEntity_Actor::IsPrimaryAnimFinished() const
{
    // No body counts as finished, so waiting for the end doesn't last forever.
    return !m_pxPrimaryAnim || m_pxPrimaryAnim->m_xPrimary.m_uFinished;
}

bool Tovak_ClientEntity_Actor::GetMarkerLocal( uint32_t uMarkerHash, Mireo_Vector_3& xPosition,
                                               Mireo_Matrix_3x3* pxOrientation ) const
{
    return m_pxPrimaryAnim && m_pxPrimaryAnim->GetMarkerPointTransformByHash( uMarkerHash, &xPosition, pxOrientation );
}

bool Tovak_ClientEntity_Actor::GetMarkerPosition( uint32_t uMarkerHash, Mireo_Vector_3& xPosition,
                                                  Mireo_Matrix_3x3* pxOrientation ) const
{
    if ( !GetMarkerLocal( uMarkerHash, xPosition, pxOrientation ) )
        return false;

    const Mireo_Matrix_3x3& xBody = GetBodyOrientation();
    // Turned first, then moved; the other way round would turn the body's place as well.
    xPosition = xBody * xPosition + GetBodyPosition();
    if ( pxOrientation )
        *pxOrientation = xBody * *pxOrientation;
    return true;
}
