/*
 * Samples the input devices once per Update and answers questions from that sample. Update makes
 * the current keys the earlier ones, polls anew, then derives the flags for any key or axis and
 * moves the kept keys' times on. Presses and releases are differences between the two key arrays,
 * so a second Update in the same frame would lose them.
 */
#include "Core/Mireo_Input_System.h"

#include "Core/Mireo_Timers.h"
#include "Input/Mireo_PC_Input.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr float ACTIVE_AXIS_THRESHOLD = 0.01f;

struct Mireo_InputState
{
    Mireo_InputFrame m_xNow;
    std::array<bool, MireoKey_Count> m_abKeysBefore{};
    bool m_bAnyKeyDown = false, m_bAnyKeyPressed = false, m_bAnyAxisActive = false;
    std::vector<Mireo_UnicodeChar> m_awcTyped{}; // with what earlier frames have left
    bool m_bKeepsTyped = false;
};

Mireo_InputState s_xInput;

// Holds a key back until it is let go and its time is over. Advance can only end this, never start
// it again: a press after the end gets through until KeepKey is called anew.
struct Mireo_KeptKey
{
    void Advance( bool bDown, bool bPressed )
    {
        // With MIREO_KEY_TIME_FROM_PRESS a key never counts as held, so only the frame of the
        // press refills its time.
        const bool bHeld = bDown && m_eTime != MIREO_KEY_TIME_FROM_PRESS;
        m_fSecondsLeft -= Mireo_Timers::GetFrameTime();
        // With 0.3 seconds set and 0.1 left, a new press brings the time back to 0.3. Under
        // MIREO_KEY_TIME_RUNS_OUT the first frame with the key up sets m_fSeconds to 0, so later
        // presses refill nothing.
        if ( bHeld || bPressed )
            m_fSecondsLeft = std::max( m_fSecondsLeft, m_fSeconds );
        else if ( m_eTime == MIREO_KEY_TIME_RUNS_OUT )
            m_fSeconds = 0.0f;
        m_bKept &= bHeld || m_fSecondsLeft > 0.0f;
    }

    bool m_bKept = false;
    Mireo_KeyTime m_eTime = MIREO_KEY_TIME_RENEWED;
    float m_fSeconds = 0.0f;
    float m_fSecondsLeft = 0.0f;
};
std::array<Mireo_KeptKey, MireoKey_Count> s_axKeptKeys;

bool s_bInputInitialised = false;

bool IsKeySlot( int iSlot )
{
    return iSlot >= 0 && iSlot < MireoKey_Count;
}
}

void Mireo_Input_System::Initialise()
{
    s_xInput = {};
    s_axKeptKeys = {};
    Mireo_PC_Input::Initialise();
    s_bInputInitialised = true;
}

void Mireo_Input_System::Shutdown()
{
    Mireo_PC_Input::Shutdown();
    s_bInputInitialised = false;
}

bool Mireo_Input_System::IsInitialised()
{
    return s_bInputInitialised;
}

void Mireo_Input_System::Clear()
{
    // The kept keys are not touched, so their times run on.
    s_xInput = {};
    Mireo_PC_Input::Clear();
}

void Mireo_Input_System::Update()
{
    std::vector<Mireo_UnicodeChar> awcTyped;
    if ( s_xInput.m_bKeepsTyped )
        awcTyped = std::move( s_xInput.m_awcTyped );
    // The new state is built in full before it is assigned, so the last keys can still be read.
    // m_bKeepsTyped falls back to false: a request to keep characters holds for one Update.
    s_xInput = { .m_xNow = {}, .m_abKeysBefore = s_xInput.m_xNow.m_abKeys };
    Mireo_PC_Input::Poll( s_xInput.m_xNow );
    awcTyped.insert( awcTyped.end(), s_xInput.m_xNow.m_xTyped.begin(), s_xInput.m_xNow.m_xTyped.end() );
    s_xInput.m_awcTyped = std::move( awcTyped );

    for ( int iSlot = MireoKey_None + 1; iSlot < MireoKey_Count; ++iSlot )
    {
        s_xInput.m_bAnyKeyDown |= IsKeyDown( iSlot );
        s_xInput.m_bAnyKeyPressed |= IsKeyPressed( iSlot );
        s_axKeptKeys[iSlot].Advance( IsKeyDown( iSlot ), IsKeyPressed( iSlot ) );
    }
    for ( int iAxis = MireoAxis_None + 1; iAxis < MireoAxis_Count; ++iAxis )
        s_xInput.m_bAnyAxisActive |= std::abs( GetAxis( iAxis ) ) > ACTIVE_AXIS_THRESHOLD;
}

bool Mireo_Input_System::IsKeyDown( int iSlot )
{
    return IsKeySlot( iSlot ) && s_xInput.m_xNow.m_abKeys[iSlot];
}

bool Mireo_Input_System::IsKeyPressed( int iSlot )
{
    return IsKeyDown( iSlot ) && !s_xInput.m_abKeysBefore[iSlot];
}

bool Mireo_Input_System::IsKeyReleased( int iSlot )
{
    return IsKeySlot( iSlot ) && !IsKeyDown( iSlot ) && s_xInput.m_abKeysBefore[iSlot];
}

uint8_t Mireo_Input_System::GetKeyState( int iSlot )
{
    return IsKeyDown( iSlot ) ? KEY_STATE_DOWN : 0;
}

float Mireo_Input_System::GetAxis( int iAxis )
{
    return iAxis >= 0 && iAxis < MireoAxis_Count ? s_xInput.m_xNow.m_afAxes[iAxis] : 0.0f;
}

void Mireo_Input_System::KeepKey( int iSlot, float fSeconds, Mireo_KeyTime eTime )
{
    // A key that is up, with no time to wait for, isn't kept at all.
    if ( IsKeySlot( iSlot ) )
        s_axKeptKeys[iSlot] = { IsKeyDown( iSlot ) || fSeconds > 0.0f, eTime, fSeconds, fSeconds };
}

void Mireo_Input_System::GiveBackKey( int iSlot )
{
    if ( IsKeySlot( iSlot ) )
        s_axKeptKeys[iSlot] = {};
}

bool Mireo_Input_System::IsKeyKept( int iSlot )
{
    return IsKeySlot( iSlot ) && s_axKeptKeys[iSlot].m_bKept;
}

bool Mireo_Input_System::IsAnyKeyDown()
{
    return s_xInput.m_bAnyKeyDown;
}

bool Mireo_Input_System::IsAnyKeyNewlyPressed()
{
    return s_xInput.m_bAnyKeyPressed;
}

bool Mireo_Input_System::IsAnyAxisActive()
{
    return s_xInput.m_bAnyAxisActive;
}

const Mireo_UnicodeChar* Mireo_Input_System::GetTypedCharacters()
{
    // There is no terminator, so go by the count. The pointer holds until the next Update or
    // Clear, and EditTextLine knows this frame's typing by it.
    return s_xInput.m_awcTyped.data();
}

int Mireo_Input_System::GetTypedCharacterCount()
{
    return int( s_xInput.m_awcTyped.size() );
}

void Mireo_Input_System::KeepTypedCharacters()
{
    s_xInput.m_bKeepsTyped = true;
}
