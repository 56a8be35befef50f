#include "Entity/Player/Tovak_PlayerEntity.h"

#include "Core/Mireo_Timers.h"
#include "Core/Tovak_Platform_Core.h"
#include "Multiplayer/Tovak_ConsoleMessage_System.h"
#include "Sound/Tovak_Sound.h"

namespace
{
// Beats a minute.
constexpr float BREATH_CALM_RATE = 75.0f; // from here on he can't hold his breath
constexpr float BREATH_LOUDEST_RATE = 150.0f;
constexpr float BREATH_RATE_PER_SPEED = 17.0f;
constexpr float BREATH_RATE_PER_SECOND_HELD = 6.0f;
constexpr float BREATH_JUMP_SPEED = 10.0f; // faster than that he has been put somewhere

// Seconds.
constexpr float BREATH_LEAST_PAUSE = 1.0f;
constexpr float BREATH_POUNDING_FROM = 5.0f; // held so long, the heart grows louder
constexpr float BREATH_POUNDING_RAMP = 5.0f;
constexpr float BREATH_REFUSAL_SHOWN = 2.5f;
constexpr float BREATH_REFUSAL_PAUSE = 2.6f;

constexpr int BREATH_SOUND_BEAT = 3002;
constexpr int BREATH_SOUND_SECOND_BEAT = 3003;
constexpr float BREATH_SECOND_BEAT_VOLUME = 0.95f;
}

void Tovak_PlayerEntity::SetHoldBreath( bool bHold )
{
    if ( bHold == IsHoldingBreath() || ( bHold && GetBreathTimer() < BREATH_LEAST_PAUSE ) )
        return;

    m_xState.m_bHoldingBreath = bHold;
    m_xState.m_fBreathSeconds = 0.0f;
}

void Tovak_PlayerEntity::PlayHeartbeat() const
{
    if ( !IsAlive() || !IsInScopeMode() )
        return;

    float fVolume = std::min( m_xHeartRate->GetRate() / BREATH_LOUDEST_RATE, 1.0f );
    if ( IsHoldingBreath() )
        fVolume = Mireo_Maths::Lerp(
            fVolume, 1.0f, std::clamp( ( GetBreathTimer() - BREATH_POUNDING_FROM ) / BREATH_POUNDING_RAMP, 0.0f, 1.0f ) );

    if ( m_xHeartRate->HasBeaten() )
        Tovak_Sound::PlaySound( BREATH_SOUND_BEAT, fVolume );
    if ( m_xHeartRate->HasBeatenAgain() )
        Tovak_Sound::PlaySound( BREATH_SOUND_SECOND_BEAT, fVolume * BREATH_SECOND_BEAT_VOLUME );
}

void Tovak_PlayerEntity::UpdateBreathTimer()
{
    m_xState.m_fBreathSeconds += Mireo_Timers::GetGameFrameTime();
    if ( GetBreathTimer() >= Tovak_HeartRate::GetMaxBreathHoldTime() )
        SetHoldBreath( false );
}

// He need not keep the key down: any other ends the breath, the trigger too.
void Tovak_PlayerEntity::UpdateBreathKey()
{
    if ( !IsInScopeMode() || !IsHeld( TOVAK_ACTION_HOLD_BREATH ) )
    {
        if ( !IsInScopeMode() || Tovak_Platform_Core::IsAnyKeyDown() )
            SetHoldBreath( false );
    }
    else if ( m_xHeartRate->GetRate() < BREATH_CALM_RATE )
    {
        SetHoldBreath( true );
    }
    else if ( !IsHoldingBreath() && IsPressed( TOVAK_ACTION_HOLD_BREATH ) && GetBreathTimer() > BREATH_REFUSAL_PAUSE )
    {
        GetMessageConsole()->AddConsoleMessage( TOVAK_CONSOLE_OUT_OF_BREATH, BREATH_REFUSAL_SHOWN, 0xFFFFFF,
                                                TOVAK_CONSOLE_STYLE_FADE_OUT );
        m_xState.m_fBreathSeconds = 0.0f;
    }
}

void Tovak_PlayerEntity::UpdateHeartRate()
{
    const float fSeconds = Mireo_Timers::GetGameFrameTime();
    const float fDistance =
        ( GetPosition() - std::exchange( m_xState.m_xPreviousPosition, GetPosition() ) ).Horizontal().Magnitude();
    if ( !IsAlive() )
        return;

    const float fSpeed = fSeconds > 0.0f ? fDistance / fSeconds : 0.0f;
    float fTarget = Tovak_HeartRate::RESTING_RATE;
    if ( m_xState.m_fHealthLastFrame <= 0.0f )
        m_xHeartRate->SetRate( fTarget, Tovak_HeartRate::SECOND_BEAT_RATIO );
    else if ( IsHoldingBreath() )
        fTarget += BREATH_RATE_PER_SECOND_HELD * GetBreathTimer();
    else
        fTarget = fSpeed > BREATH_JUMP_SPEED ? 0.0f : fTarget + BREATH_RATE_PER_SPEED * fSpeed;

    m_xHeartRate->SetTarget( fTarget );
    m_xHeartRate->Update( GetPosture(), fSeconds );
}
