#pragma once

// The game's own generator, for the spread of shots, the wind and the menus. Nothing seeds it: every run draws the same numbers.
// Its two lowest bits are poor, so take a range from GetInt and never by a remainder. Main thread only.

#include <cstdint>

class Tovak_Random
{
public:
    static void Seed( uint32_t uA, uint32_t uB );

    static uint32_t GetValue();
    static uint32_t GetHighBits() { return GetValue() >> 16; }
    static float GetFloat();                  // from 0 to below 1
    static int GetInt( int iLow, int iHigh ); // with iLow 0: from 0 to below iHigh
};
