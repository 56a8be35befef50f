// What a vehicle's model plays: its ride, its tracks and its doors.

#include "Entity/Dynamic/Vehicle/Tovak_ClientEntity_Vehicle.h"

#include "Animation/Mireo_Animation.h"
#include "Animation/Mireo_HierarchyAnim.h"
#include "Animation/Tovak_Animation.h"
#include "Animation/Tovak_Animation_Vehicle.h"
#include "Entity/Tovak_Message_Vehicle.h"
#include "Game/Tovak_Game_Core.h"

namespace
{
// The square of 0.001 metres a second, compared with a squared speed to save the root.
constexpr float VEHICLE_STANDING_SPEED_SQUARED = 1e-6f;
constexpr float VEHICLE_MOST_SPEED_UP = 3.0f;  // of its ride's animation
constexpr float VEHICLE_TRACK_DISTANCE = 1.8f; // metres from its middle
constexpr float VEHICLE_TRACK_SCROLL = 0.9f;   // textures a metre
constexpr int VEHICLE_NUM_HATCHES = 2;
}

void Tovak_ClientEntity_Vehicle::Render()
{
    const bool bInCutscene = Tovak_Game_Core::IsCutscenePlaying();
    if ( bInCutscene || IsHidden() )
        StopBurning();
    // A cutscene leaves here, before the base class renders anything.
    if ( bInCutscene )
        return KillGenerators();

    Tovak_ClientEntity_Machine::Render();
    UpdateFire();
    UpdateEscapeFire();
    UpdateGenerators();
}

void Tovak_ClientEntity_Vehicle::Update()
{
    if ( Tovak_Game_Core::IsPaused() )
        return;
    // A requested animation takes the whole frame: doors, tracks and passengers wait until it is
    // withdrawn. The dead ignore it.
    if ( !IsDead() && m_eRequestedAnim != TOVAK_ANIM_NULL )
        return PlayVehicleAnim( m_eRequestedAnim, Tovak_Animation::IsAnimToPlayLooped( m_eRequestedAnim ) );

    UpdateWeaponAnims();
    UpdateDoors();

    const Mireo_Vector_3 xVelocity = GetVelocityPerSecond().Horizontal();
    // A wreck counts as standing even while it slides, so its tracks are told to stop.
    const bool bMoving = !IsDead() && xVelocity.MagnitudeSquared() >= VEHICLE_STANDING_SPEED_SQUARED;
    if ( bMoving )
        UpdateMotionAnim( xVelocity );
    else
        SetTrackSpeeds( 0.0f );
    UpdatePassengerAnims( bMoving );
    if ( IsDead() )
        return;

    // Only the living get this far; otherwise rest would replace the death animation.
    if ( !bMoving )
        PlayVehicleAnim( TOVAK_ANIM_VEHICLE_REST, true );
    PlayMarkerSounds();
}

void Tovak_ClientEntity_Vehicle::UpdateMotionAnim( const Mireo_Vector_3& xVelocity )
{
    // The part of the velocity along its own forward axis: negative when it backs, and 0 when it
    // slides straight sideways.
    const float fForward = Mireo_Vector_3::DotProduct( GetOrientation().GetColumn( 2 ), xVelocity );
    // A broken part that matters, a missing or dead driver, or the disabled flag makes it shake,
    // but only forwards: reverse is chosen first.
    const bool bCrippled = ( m_uBrokenParts & Tovak_Animation_Vehicle::GetCripplingPartMask( m_iVehicleType ) ) ||
                           !HasLivingDriver() || ( m_xVehicleStateFlags & TOVAK_VEHICLE_DISABLED );
    PlayVehicleAnim( fForward < 0.0f ? TOVAK_ANIM_VEHICLE_REVERSE
                     : bCrippled     ? TOVAK_ANIM_VEHICLE_FORWARD_SHAKE
                                     : TOVAK_ANIM_VEHICLE_FORWARD,
                     true );

    // Read after PlayVehicleAnim, so that it is the record of the ride just chosen. An animation
    // made for 4 metres a second plays for at most 12, even at 20.
    if ( const Mireo_HierarchyAnim* const pxRecord = m_pxPrimaryAnim->m_xPrimary.m_pxAnimation;
         pxRecord && pxRecord->m_fMovementSpeed > 0.0f )
        SetPrimaryAnimSpeed( std::min( xVelocity.Magnitude(), pxRecord->m_fMovementSpeed * VEHICLE_MOST_SPEED_UP ) );
    SetTrackSpeeds( fForward );
}

// Asking for the state that is already playing does nothing, so Update can ask every frame without
// starting it over. Rest waits for a recoil to finish, while other states cut it short. Tanks, and
// the first animation of a model, start without a blend.
void Tovak_ClientEntity_Vehicle::PlayVehicleAnim( int eState, bool bLoop )
{
    if ( !MIREO_VERIFY( eState > TOVAK_ANIM_VEHICLE_START && eState < TOVAK_ANIM_VEHICLE_END, "Invalid anim" ) ||
         !m_pxPrimaryAnim || eState == m_ePrimaryAnim ||
         ( eState == TOVAK_ANIM_VEHICLE_REST && Tovak_Animation_Vehicle::IsRecoilAnim( m_ePrimaryAnim ) &&
           !IsPrimaryAnimFinished() ) ||
         !MIREO_VERIFY( GetAnim( eState ) != MIREO_HASH_ID_UNSET, "Couldn't find animation" ) )
        return;
    m_pxPrimaryAnim->PlayPrimaryDefaultTween( GetAnim( eState ), bLoop, !IsTank() && m_ePrimaryAnim != TOVAK_ANIM_NULL );
    m_ePrimaryAnim = eState;
}

// This only forgets the handles and removes nothing, so it belongs after the old animation has
// gone.
void Tovak_ClientEntity_Vehicle::ResetAnims()
{
    m_axDoors = {};
    m_axTracks = {};
}

// ---- Tracks ----

void Tovak_ClientEntity_Vehicle::UpdateTracks( float fForward )
{
    // Turning adds to one track what it takes from the other: at 5 forward and a turn of 0.5
    // radians a second, 0.5 * 1.8 = 0.9, so the left runs at 5.9 and the right at 4.1. On the spot
    // they run opposite ways.
    const float fTurning = GetAngularVelocityPerSecond().y * VEHICLE_TRACK_DISTANCE;
    UpdateTrack( 0, IsDead() ? 0.0f : fForward + fTurning );
    UpdateTrack( 1, IsDead() ? 0.0f : fForward - fTurning );
}

void Tovak_ClientEntity_Vehicle::UpdateTrack( int iSide, float fSpeed )
{
    const int iPart = Tovak_Animation_Vehicle::GetPartOfHitId( m_iVehicleType, TOVAK_HIT_TRACK_LEFT + iSide );
    // Set before the wheel animation is sought, so a track scrolls even on a model without one. At
    // 5 metres a second it moves 4.5 textures a second.
    if ( iPart != TOVAK_VEHICLE_PART_NONE && m_ppxAttachments[iPart] )
        m_ppxAttachments[iPart]->m_afPhaseRate[0] = fSpeed * VEHICLE_TRACK_SCROLL;

    Track& xTrack = m_axTracks[iSide];
    // The exchange compares the old speed with the new while storing it: from 2 to 0 is a stop,
    // from 2 to 5 is neither.
    const bool bStartsOrStops = ( std::exchange( xTrack.m_fSpeed, fSpeed ) == 0.0f ) != ( fSpeed == 0.0f );
    const bool bTurnsRound = std::exchange( xTrack.m_bReversing, fSpeed < 0.0f ) != ( fSpeed < 0.0f );
    const uint32_t uAnim = GetAnim( TOVAK_ANIM_VEHICLE_SECONDARY_WHEEL_LEFT + iSide );
    if ( uAnim == MIREO_HASH_ID_UNSET )
        return;

    float fTime = 0.0f;
    if ( xTrack.m_iAnimation != MIREO_INVALID_HANDLE && ( bStartsOrStops || bTurnsRound || IsDead() ) )
    {
        // Looping and direction are given when an animation is added, so a change of either needs
        // a new one. It takes over the old one's time, or the wheels would jump.
        fTime = std::clamp( m_pxPrimaryAnim->GetAnimationTime( xTrack.m_iAnimation ), 0.0f, 1.0f );
        m_pxPrimaryAnim->RemoveAnimation( std::exchange( xTrack.m_iAnimation, MIREO_INVALID_HANDLE ) );
    }
    if ( IsDead() )
        return;

    const uint32_t uFlags =
        ( fSpeed != 0.0f ? MireoAnimationFlag_Loop : 0u ) | ( xTrack.m_bReversing ? MireoAnimationFlag_Backwards : 0u );
    if ( xTrack.m_iAnimation == MIREO_INVALID_HANDLE )
        xTrack.m_iAnimation = m_pxPrimaryAnim->AddAnimation( uAnim, 1.0f, fTime, fTime, uFlags );
    // The direction is already in the flags, so only the size of the speed is given.
    if ( MIREO_VERIFY( xTrack.m_iAnimation != MIREO_INVALID_HANDLE, "Failed to start track wheel anim" ) )
        m_pxPrimaryAnim->SetMovementSpeed( std::abs( fSpeed ), xTrack.m_iAnimation );
}

// ---- Doors ----

void Tovak_ClientEntity_Vehicle::UpdateDoors()
{
    for ( int iDoor = 0; iDoor < VEHICLE_NUM_HATCHES; ++iDoor )
        UpdateHatch( m_axDoors[iDoor], TOVAK_ANIM_TANK_SECONDARY_HATCH_OPEN + iDoor );
    // Doors 2 to 5 become steps of 0, 2, 4 and 6 from the driver's enter state, as each has an
    // enter and an exit.
    for ( int iDoor = VEHICLE_NUM_HATCHES; iDoor < NUM_DOORS; ++iDoor )
        UpdateSideDoor( m_axDoors[iDoor], TOVAK_ANIM_VEHICLE_SECONDARY_DOOR_DRIVER_ENTER + 2 * ( iDoor - VEHICLE_NUM_HATCHES ) );
}

// It closes by running its opening backwards, from wherever that is.
void Tovak_ClientEntity_Vehicle::UpdateHatch( Channel& xHatch, int eState )
{
    const bool bOpen = Tovak_Message_Vehicle::GetDoorAnimBit( m_xVehicleStateFlags, eState );
    if ( xHatch.m_iAnimation == MIREO_INVALID_HANDLE )
    {
        if ( bOpen && GetAnim( eState ) != MIREO_HASH_ID_UNSET )
            xHatch = { m_pxPrimaryAnim->AddAnimationWithWeight( GetAnim( eState ), 1.0f, 0 ) };
    }
    else if ( bOpen == xHatch.m_bReversing )
    {
        // The wish and the direction disagree, so it turns round where it is: told to shut at 0.3
        // of its opening, it runs from 0.3 back to 0. The time must be read before Stop removes
        // the animation.
        const float fTime = m_pxPrimaryAnim->GetAnimationTime( xHatch.m_iAnimation );
        Stop( xHatch );
        xHatch = { m_pxPrimaryAnim->AddAnimation( GetAnim( eState ), 1.0f, fTime, bOpen ? 1.0f : 0.0f, 0 ), !bOpen };
    }
    else if ( !bOpen && HasFinished( xHatch.m_iAnimation ) )
    {
        // Only a shut hatch gives up its animation; an open one keeps it, finished, to stay open.
        Stop( xHatch );
    }
}

// Either of its animations opens and shuts it.
void Tovak_ClientEntity_Vehicle::UpdateSideDoor( Channel& xDoor, int eEnterState )
{
    // For these doors m_bReversing tells which animation runs, true for exit, and not a direction.
    const bool bEnter = Tovak_Message_Vehicle::GetDoorAnimBit( m_xVehicleStateFlags, eEnterState );
    const bool bExit = Tovak_Message_Vehicle::GetDoorAnimBit( m_xVehicleStateFlags, eEnterState + 1 );
    const bool bRunning = xDoor.m_iAnimation != MIREO_INVALID_HANDLE;
    if ( bEnter == bExit )
    {
        // With neither bit set, a running animation is left to finish, so that the door isn't left
        // half open.
        if ( MIREO_VERIFY( !bEnter, "Trying to play two anims on the same door" ) && bRunning &&
             HasFinished( xDoor.m_iAnimation ) )
            Stop( xDoor );
        return;
    }
    if ( bRunning && xDoor.m_bReversing == bExit )
        return;

    MIREO_ASSERT( !bRunning, "Killing door anim" );
    Stop( xDoor );
    // Adding bExit picks the neighbouring exit state. Without such an animation the channel stays
    // empty.
    if ( const uint32_t uAnim = GetAnim( eEnterState + bExit ); uAnim != MIREO_HASH_ID_UNSET )
        xDoor = { m_pxPrimaryAnim->AddAnimationWithWeight( uAnim, 1.0f, MireoAnimationFlag_Tween ), bExit };
}

// The channel is emptied as well, so stopping it twice does nothing more.
void Tovak_ClientEntity_Vehicle::Stop( Channel& xChannel )
{
    if ( xChannel.m_iAnimation != MIREO_INVALID_HANDLE )
        m_pxPrimaryAnim->RemoveAnimation( xChannel.m_iAnimation );
    xChannel = {};
}

// ---- Questions ----

uint32_t Tovak_ClientEntity_Vehicle::GetAnim( int eState ) const
{
    return Tovak_Animation_Vehicle::GetVehicleAnim( m_iVehicleType, eState );
}

bool Tovak_ClientEntity_Vehicle::HasFinished( int iAnimation ) const
{
    const Mireo_AnimationStatus* const pxStatus = m_pxPrimaryAnim->GetStatus( iAnimation );
    // An animation that is no longer known counts as finished, so callers let go of its handle.
    return !pxStatus || !pxStatus->m_pxAnimation || pxStatus->m_uFinished;
}
