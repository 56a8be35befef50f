#pragma once

// Tells a tap of a key from a hold. Either is reported once: a tap when the key comes up, a hold while it is still down.
class Tovak_TapOrHold
{
public:
    enum Event
    {
        NONE,
        TAP,
        HOLD
    };

    static constexpr float HOLD_SECONDS = 0.5f;

    Event Update( bool bPressed, bool bDown, float fSeconds, float fHoldSeconds = HOLD_SECONDS )
    {
        if ( m_fTimer == 0.0f )
        {
            m_fTimer = bPressed ? JUST_STARTED : 0.0f;
            return NONE;
        }

        m_fTimer += fSeconds;
        const Event eEvent = m_fTimer > fHoldSeconds ? HOLD : bDown ? NONE : TAP;
        if ( eEvent != NONE )
            m_fTimer = 0.0f;
        return eEvent;
    }

private:
    static constexpr float JUST_STARTED = 0.001f;

    float m_fTimer = 0.0f;
};
