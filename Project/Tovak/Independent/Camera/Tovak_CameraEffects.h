#pragma once

// Turns a player's camera a little after it has been placed: the shake of hits and blasts, and the sway of a scope. Both act on
// the current camera, and leave its position alone. The sway rests while the scope is down, and goes on from where it was.

#include "Core/Mireo_Maths.h"

class Mireo_RecordCursor;
enum TovakPosture : uint8_t;

// How steady the marksman is in this frame.
struct Tovak_SwayInput
{
    float m_fBeatsPerMinute;
    TovakPosture m_ePosture;
    bool m_bBreathHeld;
    float m_fBreathSeconds; // since he took it
    bool m_bFiredThisFrame;
};

class Tovak_CameraEffects
{
public:
    void Reset() { *this = {}; }
    void Fields( Mireo_RecordCursor& xRecord ); // a block of an unknown version is reported and skipped

    // Amplitudes (x and y, in radians) and times add up; the latest frequencies and damping count.
    void AddShake( const Mireo_Vector_3& xAmplitudes, float fFrequencyY, float fFrequencyX, float fDamping );

    void ApplyShake( float fSeconds );
    void UpdateScopeSway( const Tovak_SwayInput& xInput, float fSeconds ); // 0 seconds while the game is paused

    bool IsShaking() const { return m_fShakeTime > 0.0f; }
    const Mireo_Vector_2& GetSwayOffset() const { return m_xSwayOffset; }

    static float GetPostureSwayFactor( TovakPosture ePosture );
    static float GetBreathSwayScale( float fBreathSeconds );

private:
    Mireo_Vector_2 m_xSwayOffset = {}; // along the camera's own axes, per unit ahead
    Mireo_Vector_2 m_xSwayVelocity = {};
    float m_fShakeTime = 0.0f; // seconds left; also the phase
    Mireo_Vector_2 m_xShakeAmplitude = {};
    Mireo_Vector_2 m_xShakeFrequency = {};
    float m_fShakeDamping = 1.0f;
};
