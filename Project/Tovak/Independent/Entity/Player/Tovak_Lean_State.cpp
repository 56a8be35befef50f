#include "Entity/Player/Tovak_Lean_State.h"

#include "Game/Tovak_Game_Core.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr float LEAN_OUT_SECONDS = 0.5f;
constexpr float LEAN_BACK_SECONDS = 0.3f;

// Towards 1. From the other side he first comes upright, and leans out for what is left of the time.
float Lean_Rightwards( float fValue, float fSeconds )
{
    const float fSecondsToUpright = std::max( -fValue, 0.0f ) * LEAN_BACK_SECONDS;
    if ( fSeconds <= fSecondsToUpright )
        return fValue + fSeconds / LEAN_BACK_SECONDS;
    return std::min( std::max( fValue, 0.0f ) + ( fSeconds - fSecondsToUpright ) / LEAN_OUT_SECONDS, 1.0f );
}
}

void Tovak_Lean_State::SetFromFlags( bool bLeaning, bool bLeft, bool bRight )
{
    Clear();
    if ( bLeaning )
        m_fValue = bLeft ? -1.0f : bRight ? 1.0f : 0.0f;
}

void Tovak_Lean_State::Update( bool bLeft, bool bRight, float fSeconds )
{
    if ( Tovak_Game_Core::s_bInputHeld )
        return;

    m_bLeftHeld = bLeft;
    m_bRightHeld = bRight;
    if ( bLeft )
        m_fValue = -Lean_Rightwards( -m_fValue, fSeconds );
    else if ( bRight )
        m_fValue = Lean_Rightwards( m_fValue, fSeconds );
    else
        m_fValue -= std::copysign( std::min( fSeconds / LEAN_BACK_SECONDS, std::abs( m_fValue ) ), m_fValue );
}
