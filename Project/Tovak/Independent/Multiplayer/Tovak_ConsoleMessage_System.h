#pragma once

// A console: a list of short-lived lines on a player's screen. Also the numbered messages that the server shows on them.

#include "Core/Mireo_Types.h"

enum Tovak_Console_Style : uint32_t
{
    TOVAK_CONSOLE_STYLE_BLINK = 0x01,
    TOVAK_CONSOLE_STYLE_FADE_IN = 0x02,
    TOVAK_CONSOLE_STYLE_FADE_OUT = 0x04,
    TOVAK_CONSOLE_STYLE_SHADOW = 0x10
};

class Tovak_ConsoleMessage_System
{
public:
    static void SendToAllPlayers( int iType, int iValue = 0 );

    // Nothing for a null text. Both times are seconds; type 0 is a plain line.
    void AddLine( const Mireo_UnicodeChar* wszText, float fDuration, uint32_t uColour, uint32_t uStyle, float fDelay = 0.0f,
                  int iType = 0 );
};
