#pragma once

// One picture of keyboard, mouse and controller per frame. Update takes it, after the window's messages were pumped; all
// questions are about that picture. Slots and axes that don't exist are never down and read 0. Main thread only. The game asks
// through Tovak_Platform_Core, which also knows when input is not meant for it.

#include "Core/Mireo_Keys.h"
#include "Core/Mireo_Types.h"

#include <array>
#include <span>

struct Mireo_InputFrame
{
    std::array<bool, MireoKey_Count> m_abKeys{};
    std::array<float, MireoAxis_Count> m_afAxes{};
    std::span<const Mireo_UnicodeChar> m_xTyped;
};

// For how long a key is kept from whoever comes next.
enum Mireo_KeyTime
{
    MIREO_KEY_TIME_RENEWED,   // by each press that comes before it is over
    MIREO_KEY_TIME_RUNS_OUT,  // whatever is pressed meanwhile; such a press is still kept until it is let go
    MIREO_KEY_TIME_FROM_PRESS // the key isn't kept for as long as it is held, but so long from the press on
};

class Mireo_Input_System
{
public:
    static constexpr uint8_t KEY_STATE_DOWN = 255;

    static void Initialise();
    static void Shutdown();
    static bool IsInitialised();
    static void Clear(); // forgets all that is down: its release may have gone to another window
    static void Update();

    static bool IsKeyDown( int iSlot );
    static bool IsKeyPressed( int iSlot );   // down now, up in the frame before
    static bool IsKeyReleased( int iSlot );  // up now, down in the frame before
    static uint8_t GetKeyState( int iSlot ); // 0 or KEY_STATE_DOWN
    static float GetAxis( int iAxis );

    // A press is meant for what stood there when it was made. Whoever comes next (a page, or play after a film) has the key kept
    // from him until it is let go, and for so long after that. So the second half of a double click isn't his either.
    static void KeepKey( int iSlot, float fSeconds, Mireo_KeyTime eTime = MIREO_KEY_TIME_RENEWED );
    static void GiveBackKey( int iSlot ); // to one who had it before, and goes on with what he was doing
    static bool IsKeyKept( int iSlot );

    static bool IsAnyKeyDown();
    static bool IsAnyKeyNewlyPressed();
    static bool IsAnyAxisActive();

    // What was typed for this frame, in order; Backspace, Tab, Enter and Escape are among it.
    static const Mireo_UnicodeChar* GetTypedCharacters();
    static int GetTypedCharacterCount();
    static void KeepTypedCharacters(); // nobody could take them in this frame: they come again, before those of the next

    // Answers true for a character or key slot that the editor is to leave alone.
    using EditFilter = bool ( * )( int iKey );

    static bool IsInsertable( int iCharacter ); // into such a line

    // Applies typed characters to a line of text. When they are this frame's own, the editing keys that were pressed (Home, End,
    // the arrows, Delete) are applied first. The capacity counts the terminator; the filter may be null.
    static void EditTextLine( Mireo_UnicodeChar* wszText, int iCapacity, int& iCursor, EditFilter pfnFilter,
                              const Mireo_UnicodeChar* pwcTyped, int iTypedCount );
};
