/*
 * Sets the times of a light's flicker and cycles, and lays out the settings as they are stored and
 * sent. AnimationFields serves both the server entity's record and the create message, so a change
 * of its order changes both formats.
 */
#include "Entity/Object/Mireo_LightRecords.h"

#include "Core/Mireo_Assert.h"

// Takes the minimum of each pair first, whereas the record and the members have the maximum first.
// The asserts check the order of each pair but don't correct it.
void Mireo_LightCycleTimes::SetFadeTimes( float fMinDown, float fMaxDown, float fMinUp, float fMaxUp )
{
    MIREO_ASSERT( fMaxDown >= fMinDown, "Max fade down time must be greater than min fade down time!" );
    MIREO_ASSERT( fMaxUp >= fMinUp, "Max fade up time must be greater than min fade up time!" );
    m_fMinFadeDown = fMinDown;
    m_fMaxFadeDown = fMaxDown;
    m_fMinFadeUp = fMinUp;
    m_fMaxFadeUp = fMaxUp;
}

void Mireo_LightCycleTimes::SetHoldTimes( float fMinStart, float fMaxStart, float fMinEnd, float fMaxEnd )
{
    MIREO_ASSERT( fMaxStart >= fMinStart, "Max start colour time must be greater than min start colour time!" );
    MIREO_ASSERT( fMaxEnd >= fMinEnd, "Max end colour time must be greater than min end colour time!" );
    m_fMinStart = fMinStart;
    m_fMaxStart = fMaxStart;
    m_fMinEnd = fMinEnd;
    m_fMaxEnd = fMaxEnd;
}

bool Mireo_LightCycleTimes::IsIdle() const
{
    // One hold time other than MIREO_LIGHT_NEVER is enough to make a cycle.
    return m_fMinStart == MIREO_LIGHT_NEVER && m_fMaxStart == MIREO_LIGHT_NEVER && m_fMinEnd == MIREO_LIGHT_NEVER &&
           m_fMaxEnd == MIREO_LIGHT_NEVER;
}

void Mireo_AdvancedLightSettings::AnimationFields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_fMinTimeOff, m_fMaxTimeOff, m_fMinTimeOn, m_fMaxTimeOn, m_xFirstColour, m_xSecondColour, m_xColourTimes,
                   m_fFirstRange, m_fSecondRange, m_xRangeTimes );
}

// The pair for on comes first here, but second in AnimationFields.
void Mireo_AdvancedLightSettings::SetFlickerTimes( float fMinOn, float fMaxOn, float fMinOff, float fMaxOff )
{
    MIREO_ASSERT( fMaxOn >= fMinOn, "Max time on must be greater than min time on!" );
    MIREO_ASSERT( fMaxOff >= fMinOff, "Max time off must be greater than min time off!" );
    m_fMinTimeOn = fMinOn;
    m_fMaxTimeOn = fMaxOn;
    m_fMinTimeOff = fMinOff;
    m_fMaxTimeOff = fMaxOff;
}

void Mireo_Message_AdvancedLight_Create::Fields( Mireo_RecordCursor& xRecord )
{
    // 0xF without 0x8 leaves 0x7. Whether the light is on travels in m_ucOn of the update instead.
    constexpr uint32_t SENT_FLAGS = Mireo_AdvancedLightSettings::ALL_FLAGS & ~Mireo_AdvancedLightSettings::ON;

    // Sent as raw memory, so the struct's layout is the format. With 112 bytes of animation, 20 of
    // following and 4 of flags, its 108 make up the 244.
    xRecord.Bytes( &m_xState, sizeof( m_xState ) );
    m_xSettings.AnimationFields( xRecord );
    m_xSettings.FollowingFields( xRecord );

    uint32_t uFlags = m_xSettings.m_uFlags & SENT_FLAGS;
    xRecord.Field( uFlags );
    // Masked again, because the word read may carry any bits.
    if ( xRecord.IsReading() )
        m_xSettings.m_uFlags = uFlags & SENT_FLAGS;
}
