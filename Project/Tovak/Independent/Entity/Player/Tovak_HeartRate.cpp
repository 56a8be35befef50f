#include "Entity/Player/Tovak_HeartRate.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"
#include "Game/Tovak_Game_Mode.h"

namespace
{
constexpr uint32_t HEART_VERSION = 0;
constexpr float HEART_SECONDS_PER_MINUTE = 60.0f;
constexpr float HEART_NO_SECOND_BEAT = 1000000.0f; // seconds
constexpr float HEART_LEAST_RESPONSE_SECONDS = 1.0f;
constexpr float HEART_LEAST_SAVED_RATE = 1.0f;  // the rate divides
constexpr float HEART_MOST_SAVED_RATE = 250.0f; // more than any run gives; the scope's sway grows with its square
constexpr float HEART_DEFAULT_BREATH_SECONDS = 10.0f;
constexpr float s_afHeartFallFactors[TovakPosture_Count] = { 0.75f, 0.63f, 0.5f };

enum Heart_SavedFlag : uint32_t
{
    HEART_SAVED_BEAT = 0x1,
    HEART_SAVED_SECOND_BEAT = 0x2
};
}

Tovak_HeartRate::Tovak_HeartRate( float fRate, float fSecondBeatRatio, float fResponseSeconds )
    : m_fSecondBeatRatio( fSecondBeatRatio ), m_fTimeToBeat( HEART_SECONDS_PER_MINUTE / fRate ),
      m_fTimeToSecondBeat( m_fTimeToBeat * fSecondBeatRatio ), m_fRiseTime( fResponseSeconds ), m_fFallTime( fResponseSeconds ),
      m_fTargetRate( fRate ), m_fRate( fRate )
{
}

void Tovak_HeartRate::Fields( Mireo_RecordCursor& xRecord )
{
    if ( !MIREO_VERIFY( xRecord.Marker( HEART_VERSION ), "Invalid chunk version in player entity" ) )
        return xRecord.Fail();

    uint32_t uFlags = ( m_bBeat ? HEART_SAVED_BEAT : 0u ) | ( m_bSecondBeat ? HEART_SAVED_SECOND_BEAT : 0u );
    xRecord.Field( m_fSecondBeatRatio, m_fTimeToBeat, m_fTimeToSecondBeat, m_fRiseTime, m_fFallTime, m_fTargetRate, m_fRate,
                   uFlags );
    if ( !xRecord.IsReading() )
        return;

    m_bBeat = uFlags & HEART_SAVED_BEAT;
    m_bSecondBeat = uFlags & HEART_SAVED_SECOND_BEAT;
    m_fRate = std::clamp( m_fRate, HEART_LEAST_SAVED_RATE, HEART_MOST_SAVED_RATE );
    SetRiseTime( m_fRiseTime );
    SetFallTime( m_fFallTime );
}

void Tovak_HeartRate::SetRate( float fRate, float fSecondBeatRatio )
{
    m_fRate = fRate;
    m_fSecondBeatRatio = fSecondBeatRatio;
}

void Tovak_HeartRate::SetRiseTime( float fSeconds )
{
    m_fRiseTime = std::max( fSeconds, HEART_LEAST_RESPONSE_SECONDS );
}

void Tovak_HeartRate::SetFallTime( float fSeconds )
{
    m_fFallTime = std::max( fSeconds, HEART_LEAST_RESPONSE_SECONDS );
}

void Tovak_HeartRate::Update( TovakPosture ePosture, float fSeconds )
{
    const float fResponseSeconds = m_fRate < m_fTargetRate ? m_fRiseTime : m_fFallTime * s_afHeartFallFactors[ePosture];
    m_fRate += ( m_fTargetRate - m_fRate ) * fSeconds / fResponseSeconds;

    m_fTimeToBeat -= fSeconds;
    m_fTimeToSecondBeat -= fSeconds;
    m_bBeat = m_fTimeToBeat < 0.0f;
    if ( m_bBeat )
    {
        m_fTimeToBeat = HEART_SECONDS_PER_MINUTE / m_fRate;
        m_fTimeToSecondBeat = m_fTimeToBeat * m_fSecondBeatRatio;
    }
    m_bSecondBeat = m_fTimeToSecondBeat < 0.0f;
    if ( m_bSecondBeat )
        m_fTimeToSecondBeat = HEART_NO_SECOND_BEAT;
}

float Tovak_HeartRate::GetMaxBreathHoldTime()
{
    const Tovak_Difficulty_Options* const pxDifficulty = Tovak_Game_Mode::GetDifficultyOptions();
    return pxDifficulty ? static_cast<float>( pxDifficulty->m_iBreathSeconds ) : HEART_DEFAULT_BREATH_SECONDS;
}
