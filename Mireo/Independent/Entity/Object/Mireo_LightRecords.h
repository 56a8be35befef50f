#pragma once

// How an advanced light flickers, cycles and follows, and the messages that carry that. Times are seconds.

#include "Entity/Object/Mireo_PhysicalObjectRecords.h"

inline constexpr float MIREO_LIGHT_NEVER = -1.0f;

// The bits of Mireo_LampSettings::m_ucFlags.
enum Mireo_LightFlags : uint8_t
{
    MIREO_LIGHT_HAS_GLOW = 0x1,
    MIREO_LIGHT_USES_BOX = 0x2,
    MIREO_LIGHT_GLOW_WITHOUT_LIMIT = 0x4 // it is seen at any distance
};

// A cycle holds its start, fades down, holds its end and fades up again. Without any of the four holds there is no cycle.
struct Mireo_LightCycleTimes
{
    void Fields( Mireo_RecordCursor& xRecord )
    {
        xRecord.Field( m_fMaxFadeDown, m_fMinFadeDown, m_fMaxFadeUp, m_fMinFadeUp, m_fMinStart, m_fMaxStart, m_fMinEnd,
                       m_fMaxEnd );
    }

    void SetFadeTimes( float fMinDown, float fMaxDown, float fMinUp, float fMaxUp );
    void SetHoldTimes( float fMinStart, float fMaxStart, float fMinEnd, float fMaxEnd );
    bool IsIdle() const;

    float m_fMaxFadeDown = 1.0f, m_fMinFadeDown = 1.0f;
    float m_fMaxFadeUp = 1.0f, m_fMinFadeUp = 1.0f;
    float m_fMinStart = MIREO_LIGHT_NEVER, m_fMaxStart = MIREO_LIGHT_NEVER;
    float m_fMinEnd = MIREO_LIGHT_NEVER, m_fMaxEnd = MIREO_LIGHT_NEVER;
};

struct Mireo_AdvancedLightSettings
{
    // Stored in records; all but the last are sent.
    enum Flags : uint32_t
    {
        REPEAT_COLOUR = 0x1,
        REPEAT_RANGE = 0x2,
        OFFSET_TURNS = 0x4, // with the object that it follows
        ON = 0x8,
        ALL_FLAGS = 0xF
    };

    void AnimationFields( Mireo_RecordCursor& xRecord );
    void FollowingFields( Mireo_RecordCursor& xRecord ) { xRecord.Field( m_uFollowedGuid, m_xOffset, m_uMarkerHash ); }

    void SetFlickerTimes( float fMinOn, float fMaxOn, float fMinOff, float fMaxOff );
    void SetFlag( Flags eFlag, bool bOn ) { m_uFlags = bOn ? m_uFlags | eFlag : m_uFlags & ~eFlag; }
    bool HasFlag( Flags eFlag ) const { return m_uFlags & eFlag; }

    float m_fMinTimeOff = MIREO_LIGHT_NEVER, m_fMaxTimeOff = MIREO_LIGHT_NEVER;
    float m_fMinTimeOn = MIREO_LIGHT_NEVER, m_fMaxTimeOn = MIREO_LIGHT_NEVER;
    Mireo_Vector_3 m_xFirstColour = {}; // 0 to 255; the cycle starts at the second
    Mireo_Vector_3 m_xSecondColour = { 255.0f, 255.0f, 255.0f };
    Mireo_LightCycleTimes m_xColourTimes;
    float m_fFirstRange = 10.0f; // this cycle starts at the first
    float m_fSecondRange = 10.0f;
    Mireo_LightCycleTimes m_xRangeTimes;
    uint32_t m_uFlags = ALL_FLAGS;
    uint32_t m_uFollowedGuid = MIREO_GUID_UNREGISTERED;
    Mireo_Vector_3 m_xOffset = {};
    uint32_t m_uMarkerHash = MIREO_HASH_ID_UNSET; // on that object's skin, in place of the offset
};

// MIREO_MSG_CLIENTUPDATE
struct Mireo_Message_AdvancedLight_Update
{
    Mireo_Message_DestructibleLight_Update m_xState;
    uint8_t m_ucOn = 0;
    uint8_t m_aucUnused[3] = {};
};
static_assert( sizeof( Mireo_Message_AdvancedLight_Update ) == 112 );

// MIREO_MSG_ADVANCEDLIGHT_CLIENTCREATE: 244 bytes.
struct Mireo_Message_AdvancedLight_Create
{
    void Fields( Mireo_RecordCursor& xRecord );

    Mireo_Message_DestructibleLight_Update m_xState;
    Mireo_AdvancedLightSettings m_xSettings;
};
