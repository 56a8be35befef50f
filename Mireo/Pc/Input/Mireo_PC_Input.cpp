/*
 * Collects what the window reports between two polls and turns it into one input frame. Held keys
 * live in s_abHeldKeys and outlast a poll, while s_xGathered holds key latches, mouse counts, a
 * pointed place and the typing note, and is emptied at the end of each poll. The controller is
 * polled last, into the same frame.
 */
#include "Input/Mireo_PC_Input.h"

#include "Core/Mireo_Input_System.h"
#include "Core/Mireo_Timers.h"
#include "Core/Mireo_Windows.h"
#include "Input/Mireo_PC_Controller.h"
#include "Interface/Mireo_Cursor.h"

namespace
{
constexpr float MOUSE_COUNTS_PER_SECOND_AT_ONE = 512.0f;

// What has happened since the last poll.
struct Mireo_GatheredInput
{
    std::array<bool, MireoKey_Count> m_abLatched{};
    float m_fMouseX = 0.0f, m_fMouseY = 0.0f; // counts
    std::optional<Mireo_Vector_2> m_oxPointedAt;
    bool m_bTyped = false;
};

std::array<bool, MireoKey_Count> s_abHeldKeys;
Mireo_GatheredInput s_xGathered;

bool IsSettableSlot( int iSlot )
{
    // MireoKey_None is refused so that it never reads as down, and the upper bound keeps the array
    // index in range.
    return iSlot > MireoKey_None && iSlot < MireoKey_Count;
}

void PollKeys( Mireo_InputFrame& xFrame )
{
    for ( int iSlot = 0; iSlot < MireoKey_Count; ++iSlot )
        xFrame.m_abKeys[iSlot] = s_abHeldKeys[iSlot] || s_xGathered.m_abLatched[iSlot];
}

void PollMouse( Mireo_InputFrame& xFrame )
{
    // Counts per poll times frames per second gives counts per second, so the axis doesn't depend
    // on the frame rate: 8 counts at 64 frames per second make 512 a second, which is 1.0. Faster
    // movement goes beyond 1.
    const float fScale = Mireo_Timers::GetFrameRate() / MOUSE_COUNTS_PER_SECOND_AT_ONE;
    xFrame.m_afAxes[MireoAxis_MouseX] = s_xGathered.m_fMouseX * fScale;
    xFrame.m_afAxes[MireoAxis_MouseY] = s_xGathered.m_fMouseY * fScale;
    // A reported place wins over the counts; otherwise the cursor moves by the raw counts, not the
    // scaled ones.
    if ( s_xGathered.m_oxPointedAt )
        Mireo_Cursor::MoveTo( *s_xGathered.m_oxPointedAt );
    else
        Mireo_Cursor::MoveBy( s_xGathered.m_fMouseX, s_xGathered.m_fMouseY );
}
}

void Mireo_PC_Input::Initialise()
{
    Clear();
    Mireo_PC_Controller::Initialise();
}

void Mireo_PC_Input::Shutdown()
{
    Mireo_PC_Controller::Shutdown();
}

void Mireo_PC_Input::Clear()
{
    s_abHeldKeys = {};
    s_xGathered = {};
}

void Mireo_PC_Input::KeyDown( int iSlot )
{
    if ( IsSettableSlot( iSlot ) )
        s_abHeldKeys[iSlot] = s_xGathered.m_abLatched[iSlot] = true;
}

void Mireo_PC_Input::KeyUp( int iSlot )
{
    // The latch stays set, so a short press still reaches the next poll.
    if ( IsSettableSlot( iSlot ) )
        s_abHeldKeys[iSlot] = false;
}

void Mireo_PC_Input::MoveMouse( int iCountsX, int iCountsY )
{
    s_xGathered.m_fMouseX += float( iCountsX );
    s_xGathered.m_fMouseY += float( iCountsY );
}

void Mireo_PC_Input::PointAt( const Mireo_Vector_2& xPlace )
{
    s_xGathered.m_oxPointedAt = xPlace;
}

void Mireo_PC_Input::TurnWheel( int iNotches )
{
    // The wheel has no release, so it sets only the latch and reads as up again one poll later.
    // Zero must be left out, or it would count as backward.
    if ( iNotches != 0 )
        s_xGathered.m_abLatched[iNotches > 0 ? MireoKey_WheelForward : MireoKey_WheelBackward] = true;
}

void Mireo_PC_Input::NoteTyping()
{
    s_xGathered.m_bTyped = true;
}

void Mireo_PC_Input::Poll( Mireo_InputFrame& xFrame )
{
    PollKeys( xFrame );
    PollMouse( xFrame );

    // A second poll in a frame swallows a key press (the one that opens the chat line), and so must not type it again.
    const size_t uTyped = s_xGathered.m_bTyped ? Mireo_Windows::GetTypedCharacterCount() : 0;
    xFrame.m_xTyped = { Mireo_Windows::GetTypedCharacters(), uTyped };

    Mireo_PC_Controller::Poll( xFrame );
    s_xGathered = {};
}
