/*
 * Angles arrive as timed samples and leave as blends, volumes and pitches. SetAngles keeps the
 * newest angle of each axis, its change and the gap between the samples; Extrapolate runs on from
 * there at the same rate. GetRotation and GetElevation bring the result into range, and
 * UpdateAnimations has Scrub play each animation from its last blend to the new one. The loops
 * follow the rate of the samples, not the extrapolated angle, so they change only when a sample
 * comes with a positive gap.
 */
#include "Weapons/Tovak_MountedGun_Client.h"

#include "Animation/Mireo_Animation.h"
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_Timers.h"
#include "Sound/Mireo_Sound_System.h"

#include <algorithm>
#include <utility>

static float ClampToHalfCircle( float fAngle )
{
    return std::clamp( fAngle, -Mireo_Maths::Deg90, Mireo_Maths::Deg90 );
}

// Minus 90 degrees gives 0, straight ahead 0.5 and plus 90 degrees 1.
static float GetBlendInHalfCircle( float fAngle )
{
    return std::clamp( fAngle / Mireo_Maths::Deg180 + 0.5f, 0.0f, 1.0f );
}

Tovak_MountedGun_Client::Tovak_MountedGun_Client( bool bFullCircle ) : m_bFullCircle( bFullCircle )
{
    Reset();
}

void Tovak_MountedGun_Client::Reset()
{
    // The handles are dropped without a call to remove them, since they belong to an animation
    // that has been replaced. Angles, sample times and sounds stay as they are.
    m_xTurn.m_iAnimation = m_xElevation.m_iAnimation = MIREO_INVALID_HANDLE;
    // Angle 0 lies at the start of a full circle's animation, but in the middle of a half
    // circle's.
    m_xTurn.m_fBlend = m_bFullCircle ? 0.0f : 0.5f;
    m_xElevation.m_fBlend = 0.5f;
}

// ---- Angles ----

void Tovak_MountedGun_Client::SetAngles( float fRotation, float fElevation, float fTime )
{
    // The sum is finite only if both angles are, so one test keeps NaN and infinity out of the
    // stored state. A sample of the same time still passes: its angles are taken, with a gap of 0.
    if ( fTime < m_fSampleTime || !std::isfinite( fRotation + fElevation ) )
        return;

    // The exchange stores the new time and hands back the old one, so the gap must be taken here,
    // before anything else needs it. The first sample counts its gap from 0.
    m_fSampleGap = fTime - std::exchange( m_fSampleTime, fTime );
    m_fReceiveTime = Mireo_Timers::GetTotalGameTime();
    // The remainder picks the shorter way round: from 350 to 10 degrees the difference is -340,
    // which becomes +20. Elevation doesn't wrap, so a plain difference does there.
    m_xTurn.m_fChange = std::remainder( fRotation - std::exchange( m_xTurn.m_fAngle, fRotation ), Mireo_Maths::Deg360 );
    m_xElevation.m_fChange = fElevation - std::exchange( m_xElevation.m_fAngle, fElevation );
    if ( m_fSampleGap <= 0.0f )
        return;

    // Only reached with a positive gap, because the rate is the change divided by it.
    SoundTheRate( m_xTurn, m_xSounds.m_fHighestTurnRate );
    SoundTheRate( m_xElevation, m_xSounds.m_fHighestElevationRate );
}

float Tovak_MountedGun_Client::Extrapolate( const Axis& xAxis ) const
{
    // A receive time of 0 stands for no sample yet, and a gap of 0 has no rate to go on with. Both
    // give the last angle told.
    if ( m_fReceiveTime == 0.0f || m_fSampleGap <= 0.0f )
        return xAxis.m_fAngle;

    // Angles that rest are not sent again, so without a limit it would turn on for ever.
    constexpr float LONGEST_RUN_ON = 0.2f; // seconds
    const float fSeconds = std::min( Mireo_Timers::GetTotalGameTime() - m_fReceiveTime, LONGEST_RUN_ON );
    // With a gap of 0.1 seconds and a change of 0.05 radians, 0.04 seconds after the sample came
    // adds 0.02 radians.
    return xAxis.m_fAngle + fSeconds / m_fSampleGap * xAxis.m_fChange;
}

float Tovak_MountedGun_Client::GetRotation() const
{
    const float fAngle = Extrapolate( m_xTurn );
    if ( !m_bFullCircle )
        return ClampToHalfCircle( fAngle );

    // Rounding down makes this work for negative angles too: -10 degrees lies in turn -1, and so
    // becomes 350.
    const float fWrapped = fAngle - std::floor( fAngle / Mireo_Maths::Deg360 ) * Mireo_Maths::Deg360;
    return fWrapped >= 0.0f && fWrapped < Mireo_Maths::Deg360 ? fWrapped : 0.0f; // rounding can reach either end
}

float Tovak_MountedGun_Client::GetElevation() const
{
    return ClampToHalfCircle( Extrapolate( m_xElevation ) );
}

// ---- Animations ----

void Tovak_MountedGun_Client::UpdateAnimations( Mireo_Animation& xBody, uint32_t uTurnAnim, uint32_t uElevationAnim )
{
    m_xTurn.Scrub( xBody, uTurnAnim, ChooseTurnBlend() );
    m_xElevation.Scrub( xBody, uElevationAnim, GetBlendInHalfCircle( GetElevation() ) );
}

// The two ends of a full circle's animation are the same place: it runs to one, and goes on from the other.
float Tovak_MountedGun_Client::ChooseTurnBlend()
{
    if ( !m_bFullCircle )
        return GetBlendInHalfCircle( GetRotation() );

    const float fTo = GetRotation() / Mireo_Maths::Deg360;
    // A reference, so that the jump from one end to the other below is kept in the axis and Scrub
    // starts from there.
    float& fFrom = m_xTurn.m_fBlend;
    // Resting at 1 with 0.05 to reach, it starts again from 0. The jump can't be seen, as both
    // ends look the same.
    if ( ( fFrom == 0.0f && fTo > 0.5f ) || ( fFrom == 1.0f && fTo < 0.5f ) )
        fFrom = 1.0f - fFrom;
    // More than half a turn away, the shorter way leads over an end. From 0.9 to 0.1 it first runs
    // to 1; a later call swaps that for 0 and goes on to 0.1.
    return fFrom - fTo > 0.5f ? 1.0f : fFrom - fTo < -0.5f ? 0.0f : fTo;
}

void Tovak_MountedGun_Client::Axis::Scrub( Mireo_Animation& xBody, uint32_t uAnim, float fTo )
{
    if ( fTo == m_fBlend )
        return;

    if ( m_iAnimation != MIREO_INVALID_HANDLE )
    {
        const Mireo_AnimationStatus* const pxStatus = xBody.GetStatus( m_iAnimation );
        // A run that is still playing isn't disturbed. The new target is dropped, and the next
        // frame comes with a fresher one, so an axis has no more than one run at a time.
        if ( pxStatus && pxStatus->m_pxAnimation && !pxStatus->m_uFinished )
            return;
        xBody.RemoveAnimation( std::exchange( m_iAnimation, MIREO_INVALID_HANDLE ) );
    }

    if ( uAnim != MIREO_HASH_ID_UNSET )
        m_iAnimation = xBody.AddAnimation( uAnim, 1.0f, m_fBlend, fTo, 0 );
    // Set even without an animation, so that one given later starts from the right place. It is
    // the end of the run just begun, which the next run takes as its start.
    m_fBlend = fTo;
}

// ---- Sounds ----

template <class Use> void Tovak_MountedGun_Client::ForEachSound( Use&& fnUse ) const
{
    // The handles are copied, so a call made on them can't clear the members; StopSounds does that
    // itself.
    for ( const int iSound : { m_xTurn.m_iSound, m_xElevation.m_iSound } )
    {
        if ( iSound != MIREO_INVALID_HANDLE )
            fnUse( iSound );
    }
}

void Tovak_MountedGun_Client::StartSounds( const Mireo_Vector_3& xPosition, const Sounds& xSounds )
{
    // New settings are taken even when the loops are already there, and the next rate uses them.
    // The loops themselves aren't made twice.
    m_xSounds = xSounds;
    const auto StartSilently = [&]( int& iSound, int iSoundID ) {
        if ( iSound != MIREO_INVALID_HANDLE || iSoundID == MIREO_SID_NO_SOUND )
            return;
        iSound = Mireo_Sound_System::Create3DSound( iSoundID, xPosition, xSounds.m_fOuterRange, xSounds.m_fInnerRange, false );
        if ( iSound == MIREO_INVALID_HANDLE )
            return;
        // Silent until SetAngles has a rate to give it.
        Mireo_Sound_System::SetSoundVolume( iSound, 0.0f );
        if ( !Mireo_Sound_System::PlaySound( iSound, true ) )
            Mireo_Sound_System::DestroySound( iSound );
    };
    StartSilently( m_xElevation.m_iSound, xSounds.m_iElevationSoundID );
    StartSilently( m_xTurn.m_iSound, xSounds.m_iTurnSoundID );
}

void Tovak_MountedGun_Client::SoundTheRate( const Axis& xAxis, float fHighestRate ) const
{
    if ( xAxis.m_iSound == MIREO_INVALID_HANDLE )
        return;

    // A change of 0.01 radians in 0.1 seconds is 0.1 a second: half of a highest rate of 0.2, so
    // half the volume and the middle of the pitches. Direction doesn't matter, and faster turns
    // stay at 1.
    const float fShare = std::fmin( std::abs( xAxis.m_fChange ) / m_fSampleGap / fHighestRate, 1.0f );
    Mireo_Sound_System::SetSoundVolume( xAxis.m_iSound, fShare * m_xSounds.m_fVolume );
    Mireo_Sound_System::SetSoundPitch( xAxis.m_iSound,
                                       Mireo_Maths::Lerp( m_xSounds.m_fLowestPitch, m_xSounds.m_fHighestPitch, fShare ) );
}

void Tovak_MountedGun_Client::SetSoundPosition( const Mireo_Vector_3& xPosition ) const
{
    ForEachSound( [&]( int iSound ) { Mireo_Sound_System::SetSoundPosition( iSound, xPosition ); } );
}

void Tovak_MountedGun_Client::PauseSounds() const
{
    ForEachSound( Mireo_Sound_System::PauseSound );
}

void Tovak_MountedGun_Client::ResumeSounds() const
{
    ForEachSound( Mireo_Sound_System::ResumeSound );
}

void Tovak_MountedGun_Client::StopSounds()
{
    ForEachSound( []( int iSound ) { Mireo_Sound_System::DestroySound( iSound ); } );
    // Cleared so that the destructor doesn't destroy them a second time, and StartSounds can make
    // new ones.
    m_xTurn.m_iSound = m_xElevation.m_iSound = MIREO_INVALID_HANDLE;
}
