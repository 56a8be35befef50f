#include "Entity/Dynamic/Vehicle/Tovak_ClientEntity_WheeledVehicle.h"

#include "Animation/Mireo_Animation.h"
#include "Core/Mireo_Timers.h"

namespace
{
constexpr float WHEELED_STEER_PER_BEND = 6.0f;
constexpr float WHEELED_MOST_STEER = 0.8f;
constexpr float WHEELED_STEERING_RATE = 0.2f;      // of its animation, a second
constexpr float WHEELED_STILL_DURATION = 72000.0f; // seconds for one turn: they keep their angle
}

void Tovak_ClientEntity_WheeledVehicle::UpdateMotionAnim( const Mireo_Vector_3& xVelocity )
{
    Tovak_ClientEntity_Vehicle::UpdateMotionAnim( xVelocity );

    const float fBend = GetAngularVelocityPerSecond().y / ( GetVelocityPerSecond().Magnitude() + 1.0f );
    const float fSteer = std::clamp( fBend * WHEELED_STEER_PER_BEND, -WHEELED_MOST_STEER, WHEELED_MOST_STEER );
    const float fWanted = STRAIGHT_AHEAD + ( m_ePrimaryAnim == TOVAK_ANIM_VEHICLE_REVERSE ? -fSteer : fSteer ) / 2.0f;
    const float fMost = WHEELED_STEERING_RATE * Mireo_Timers::GetGameFrameTime();
    const float fStep = std::clamp( fWanted - m_fSteering, -fMost, fMost );
    const uint32_t uAnim = GetAnim( TOVAK_ANIM_VEHICLE_SECONDARY_WHEEL_TURN );
    if ( fStep == 0.0f || uAnim == MIREO_HASH_ID_UNSET )
        return;

    if ( m_iSteeringAnim != MIREO_INVALID_HANDLE )
    {
        if ( !HasFinished( m_iSteeringAnim ) )
            return;
        m_pxPrimaryAnim->RemoveAnimation( m_iSteeringAnim );
    }
    m_iSteeringAnim = m_pxPrimaryAnim->AddAnimation( uAnim, 1.0f, m_fSteering, m_fSteering + fStep, 0 );
    m_fSteering += fStep;
}

void Tovak_ClientEntity_WheeledVehicle::SetTrackSpeeds( float fForward )
{
    const bool bRolls = fForward > 0.0f && !IsDead();
    if ( m_iRollingAnim == MIREO_INVALID_HANDLE )
    {
        const uint32_t uAnim = GetAnim( TOVAK_ANIM_VEHICLE_SECONDARY_WHEEL_FORWARD );
        if ( !bRolls || uAnim == MIREO_HASH_ID_UNSET )
            return;
        m_iRollingAnim = m_pxPrimaryAnim->AddAnimationWithWeight( uAnim, 1.0f, MireoAnimationFlag_Loop );
        if ( !MIREO_VERIFY( m_iRollingAnim != MIREO_INVALID_HANDLE, "Couldn't start wheel turn anim." ) )
            return;
    }

    if ( bRolls )
        m_pxPrimaryAnim->SetMovementSpeed( fForward, m_iRollingAnim );
    else
        m_pxPrimaryAnim->SetDuration( WHEELED_STILL_DURATION, m_iRollingAnim );
}

void Tovak_ClientEntity_WheeledVehicle::ResetAnims()
{
    Tovak_ClientEntity_Vehicle::ResetAnims();
    m_iSteeringAnim = m_iRollingAnim = MIREO_INVALID_HANDLE;
    m_fSteering = STRAIGHT_AHEAD;
}

void Tovak_ClientEntity_Halftrack::SetTrackSpeeds( float fForward )
{
    Tovak_ClientEntity_WheeledVehicle::SetTrackSpeeds( fForward );
    UpdateTracks( fForward );
}

void Tovak_ClientEntity_TaxiPlane::UpdateMotionAnim( const Mireo_Vector_3& xVelocity )
{
    Tovak_ClientEntity_Vehicle::UpdateMotionAnim( xVelocity );
    const uint32_t uAnim = GetAnim( TOVAK_ANIM_PLANE_SECONDARY_ROTOR_TURN );
    if ( m_iPropellerAnim == MIREO_INVALID_HANDLE && uAnim != MIREO_HASH_ID_UNSET )
        m_iPropellerAnim = m_pxPrimaryAnim->AddAnimationWithWeight( uAnim, 1.0f, MireoAnimationFlag_Loop );
}

void Tovak_ClientEntity_TaxiPlane::ResetAnims()
{
    Tovak_ClientEntity_Vehicle::ResetAnims();
    m_iPropellerAnim = MIREO_INVALID_HANDLE;
}
