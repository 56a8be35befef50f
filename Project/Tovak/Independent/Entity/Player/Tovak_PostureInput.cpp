#include "Entity/Player/Tovak_PostureInput.h"

namespace
{
constexpr float POSTURE_DEAF_SECONDS = 0.1f; // after a change
constexpr float POSTURE_SYNC_SECONDS = 0.5f; // time enough for the body's answer to come back
constexpr float POSTURE_LONG_HOLD_SECONDS = 0.3f;

TovakPosture Posture_After( TovakPosture ePosture, bool bLongHold )
{
    if ( ePosture == TovakPosture_Prone )
        return TovakPosture_Crouched;
    if ( bLongHold )
        return TovakPosture_Prone;
    return ePosture == TovakPosture_Standing ? TovakPosture_Crouched : TovakPosture_Standing;
}
}

void Tovak_PostureInput::Set( TovakPosture ePosture )
{
    *this = {};
    m_ePosture = ePosture;
}

void Tovak_PostureInput::Update( bool bPressed, bool bHeld, TovakPosture eBodyPosture, float fSeconds )
{
    m_fStateSeconds += fSeconds;
    if ( m_bKeyDown )
    {
        // By the key being up, not by its release: that may have happened behind a menu.
        const bool bLongHold = m_fStateSeconds > POSTURE_LONG_HOLD_SECONDS;
        if ( bLongHold || !bHeld )
            Set( Posture_After( m_ePosture, bLongHold ) );
        return;
    }
    if ( m_fStateSeconds < POSTURE_DEAF_SECONDS )
        return;

    m_fSecondsSinceSync += fSeconds;
    if ( m_fSecondsSinceSync > POSTURE_SYNC_SECONDS )
    {
        m_fSecondsSinceSync = 0.0f;
        m_ePosture = eBodyPosture;
    }
    if ( bPressed )
    {
        m_bKeyDown = true;
        m_fStateSeconds = 0.0f;
    }
}
