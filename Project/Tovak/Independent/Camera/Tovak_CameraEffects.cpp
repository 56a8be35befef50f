/*
 * Turns the current camera for shakes and scope sway, and saves and restores the state of both. A
 * shake is a fading sine wave: AddShake() feeds it and ApplyShake() plays it frame by frame until
 * its time or amplitude runs out. The sway is a damped spring pushed by random jerks and by shots,
 * whose rules are worked out afresh in each frame from heart rate, posture, breath and game
 * settings. Both multiply onto the orientation they find, so the camera has to be placed before
 * they run.
 */
#include "Camera/Tovak_CameraEffects.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Core/Mireo_RecordCursor.h"
#include "Entity/Player/Tovak_HeartRate.h"
#include "Game/Tovak_Game_Mode.h"

#include <utility>

namespace
{
constexpr uint32_t EFFECTS_VERSION = 0;
// Has to match the ten values listed in Fields(), or skipping a block would leave the record at
// the wrong place.
constexpr size_t EFFECTS_SAVED_BYTES = 10 * sizeof( float );
constexpr float EFFECTS_LARGEST_SAVED_VALUE = 1e6f; // far beyond any play, and its squares are still numbers

constexpr float SHAKE_DECAYS = 5.0f; // it lasts for so many times 1 / damping
constexpr float SHAKE_LEAST_DAMPING = 0.1f;
constexpr float SHAKE_MOST_LOST_IN_A_FRAME = 0.5f;
constexpr float SHAKE_UNSEEN_AMPLITUDE = 0.00001f; // times add up, and a shake that only drags on takes the camera's roll away

constexpr int SWAY_STEPS = 10; // in a frame
constexpr float SWAY_STIFFNESS = 36.0f;
constexpr float SWAY_DAMPING = 3.84f;
constexpr float SWAY_KICK = -0.075f;            // of a shot, upwards
constexpr float SWAY_RESTING_PERIOD = 0.75f;    // seconds between two jerks, on average
constexpr float SWAY_FIXED_SHARE = 0.26720643f; // of that period, which no heart rate shortens
constexpr float SWAY_JERK_PER_BEAT = 0.0003f;   // of the heart rate, at rest
constexpr float SWAY_BEATS_TO_DOUBLE = 130.0f;  // above that rest, each beat counts twice
constexpr float SWAY_HELD_BREATH_PERIOD = 1.0f / 3.0f;
constexpr float SWAY_STEADY_SHARE_OF_BREATH = 0.45f;
constexpr float SWAY_NETWORK_FACTOR = 0.75f;
constexpr float s_afSwayByPosture[TovakPosture_Count] = { 2.0f, 1.0f, 0.7f };

struct SwayRules
{
    float m_fPeriod; // seconds
    float m_fJerk;   // the largest
    float m_fKick;
};

// In a network game the difficulty options are not asked, so heart rate and posture count in full.
// Elsewhere they can hold the heart at its resting rate, or hold the sway at the prone factor,
// which lessens it but does not end it.
SwayRules GetSwayRules( const Tovak_SwayInput& xInput )
{
    constexpr float REST = Tovak_HeartRate::RESTING_RATE;
    // At least one beat, because the period below divides by it.
    float fBeats = std::max( xInput.m_fBeatsPerMinute, 1.0f );
    float fFactor = Tovak_CameraEffects::GetPostureSwayFactor( xInput.m_ePosture );
    if ( Tovak_Game_Mode::IsGameNetworked() )
    {
        fFactor *= SWAY_NETWORK_FACTOR;
    }
    else if ( const Tovak_Difficulty_Options* const pxDifficulty = Tovak_Game_Mode::GetDifficultyOptions() )
    {
        fBeats = pxDifficulty->m_bHeartRate ? fBeats : REST;
        fFactor = pxDifficulty->m_bScopeSway ? fFactor : s_afSwayByPosture[TovakPosture_Prone];
    }

    // At twice the resting rate the period factor is 0.5 + 0.5 * 0.267 = 0.634, so jerks come
    // about every 0.48 seconds instead of 0.75.
    SwayRules xRules = { .m_fPeriod = SWAY_RESTING_PERIOD * Mireo_Maths::Lerp( REST / fBeats, 1.0f, SWAY_FIXED_SHARE ),
                         .m_fJerk = SWAY_JERK_PER_BEAT * fFactor * fBeats * ( 1.0f + ( fBeats - REST ) / SWAY_BEATS_TO_DOUBLE ),
                         .m_fKick = SWAY_KICK * fFactor };
    if ( xInput.m_bBreathHeld )
    {
        // Under held breath jerks come three times as often, but their size starts from zero.
        xRules.m_fPeriod *= SWAY_HELD_BREATH_PERIOD;
        xRules.m_fJerk *= Tovak_CameraEffects::GetBreathSwayScale( xInput.m_fBreathSeconds );
    }
    return xRules;
}
}

void Tovak_CameraEffects::Fields( Mireo_RecordCursor& xRecord )
{
    if ( !MIREO_VERIFY( xRecord.Version( EFFECTS_VERSION ) <= EFFECTS_VERSION, "Invalid chunk version in camera effects" ) )
        return xRecord.Skip( EFFECTS_SAVED_BYTES );

    // The order of this list is the order in the record, with y before x for the shake.
    for ( float* const pfValue :
          { &m_xSwayOffset.x, &m_xSwayOffset.y, &m_xSwayVelocity.x, &m_xSwayVelocity.y, &m_fShakeTime, &m_xShakeAmplitude.y,
            &m_xShakeAmplitude.x, &m_xShakeFrequency.y, &m_xShakeFrequency.x, &m_fShakeDamping } )
    {
        xRecord.Field( *pfValue );
        if ( std::abs( *pfValue ) > EFFECTS_LARGEST_SAVED_VALUE )
            *pfValue = 0.0f;
    }
    // With a damping of zero or less the amplitudes in ApplyShake() would never shrink.
    if ( m_fShakeDamping <= 0.0f )
        m_fShakeDamping = Tovak_CameraEffects{}.m_fShakeDamping;
}

// A damping of 2 adds 5 / 2 = 2.5 seconds. The floor of 0.1 limits one call to 50 seconds. The z
// amplitude is not used.
void Tovak_CameraEffects::AddShake( const Mireo_Vector_3& xAmplitudes, float fFrequencyY, float fFrequencyX, float fDamping )
{
    m_xShakeAmplitude += { xAmplitudes.x, xAmplitudes.y };
    m_xShakeFrequency = { fFrequencyX, fFrequencyY };
    m_fShakeDamping = fDamping;
    m_fShakeTime += SHAKE_DECAYS / std::max( fDamping, SHAKE_LEAST_DAMPING );
}

void Tovak_CameraEffects::ApplyShake( float fSeconds )
{
    if ( !IsShaking() )
        return;

    const Mireo_Vector_3 xShaken = { m_xShakeAmplitude.x * std::sin( m_xShakeFrequency.x * m_fShakeTime ),
                                     -m_xShakeAmplitude.y * std::sin( m_xShakeFrequency.y * m_fShakeTime ), 1.0f };
    Mireo_Camera::SetOrientation(
        Mireo_Platform_Maths::MatrixFromDirection( Mireo_Camera::GetCurrentCamera().m_xOrientation * xShaken ) );

    // At a damping of 5, a frame of 0.02 seconds takes a tenth away. The cap keeps a long frame
    // from turning the amplitude negative.
    m_xShakeAmplitude *= 1.0f - std::min( fSeconds * m_fShakeDamping, SHAKE_MOST_LOST_IN_A_FRAME );
    m_fShakeTime -= fSeconds;
    if ( m_fShakeTime < 0.0f ||
         std::max( std::abs( m_xShakeAmplitude.x ), std::abs( m_xShakeAmplitude.y ) ) < SHAKE_UNSEEN_AMPLITUDE )
    {
        // Clearing both ends the shake for IsShaking() and leaves no remnant for the next
        // AddShake() to build on.
        m_fShakeTime = 0.0f;
        m_xShakeAmplitude = {};
    }
}

void Tovak_CameraEffects::UpdateScopeSway( const Tovak_SwayInput& xInput, float fSeconds )
{
    const SwayRules xRules = GetSwayRules( xInput );
    const float fStep = fSeconds / SWAY_STEPS;
    // Stays below 1 however long the step is, and is 0 when no time passes, so a paused game gets
    // no jerks.
    const float fChanceOfJerk = fStep / ( fStep + xRules.m_fPeriod );

    Mireo_Vector_2 xImpulse = { 0.0f, xInput.m_bFiredThisFrame ? xRules.m_fKick : 0.0f };
    for ( int iStep = 0; iStep < SWAY_STEPS; ++iStep )
    {
        if ( Mireo_Platform_Maths::RandomUnit() < fChanceOfJerk )
            xImpulse = Mireo_Maths::RandomPointInUnitDisc() * xRules.m_fJerk;
        // Taking the impulse out applies it in one step only; otherwise a kick would be added ten
        // times.
        m_xSwayVelocity += std::exchange( xImpulse, {} );
        // Velocity is updated before the offset that uses it, which keeps the spring stable. The
        // stiffness means 6 radians a second, and the damping is about a third of critical, so a
        // push swings out over a few turns.
        m_xSwayVelocity -= ( m_xSwayOffset * SWAY_STIFFNESS + m_xSwayVelocity * SWAY_DAMPING ) * fStep;
        m_xSwayOffset += m_xSwayVelocity * fStep;
    }

    // Applied even when no time has passed, so a paused view keeps its offset. Each of the first
    // two columns is at right angles to the third.
    const Mireo_Matrix_3x3 xTurn = Mireo_Matrix_3x3::FromColumns(
        Mireo_Vector_3{ 1.0f, 0.0f, -m_xSwayOffset.x }.Normalised(), Mireo_Vector_3{ 0.0f, 1.0f, -m_xSwayOffset.y }.Normalised(),
        Mireo_Vector_3{ m_xSwayOffset.x, m_xSwayOffset.y, 1.0f }.Normalised() );
    Mireo_Camera::SetOrientation( Mireo_Camera::GetCurrentCamera().m_xOrientation * xTurn );
}

float Tovak_CameraEffects::GetPostureSwayFactor( TovakPosture ePosture )
{
    return MIREO_VERIFY( ePosture < TovakPosture_Count, "Unrecognised Posture" ) ? s_afSwayByPosture[ePosture] : 0.0f;
}

// If the longest hold were 10 seconds, the scale would be 0 up to 4.5, 0.5 at 7.25 and 1 from 10
// on.
float Tovak_CameraEffects::GetBreathSwayScale( float fBreathSeconds )
{
    const float fLongest = Tovak_HeartRate::GetMaxBreathHoldTime();
    const float fSteady = fLongest * SWAY_STEADY_SHARE_OF_BREATH;
    return fBreathSeconds >= fLongest ? 1.0f : std::max( fBreathSeconds - fSteady, 0.0f ) / ( fLongest - fSteady );
}
