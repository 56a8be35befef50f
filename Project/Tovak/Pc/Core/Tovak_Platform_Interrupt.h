#pragma once

// The interrupts that depend on the machine. A PC has no checks of its own, so none of them ever arises.

#include "Core/Tovak_Interrupt.h"

class Tovak_Platform_Interrupt
{
public:
    static bool IsConditionMet( Tovak_Interrupt_Id eKind );
    static void Activate( Tovak_Interrupt_Id eKind ); // for a kind whose message the game doesn't know
};

// The codes that stand for icons in a text.
constexpr bool IsSpecialCharacter( Mireo_UnicodeChar wcCharacter )
{
    return wcCharacter > 0xE800 && wcCharacter < 0xF000;
}
