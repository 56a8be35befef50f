#pragma once

// Two deterministic generators, for the main thread. The main one is shared by everything and never reseeded; the secondary one
// is for callers that seed it. Ranges and directions: Mireo_Maths and Mireo_Platform_Maths.

#include <algorithm>
#include <cstdint>

class Mireo_Random
{
public:
    static void Initialise( uint32_t uSeed = 0 ); // both to one start state; the game's is 0

    static uint32_t GetValue();

    static void SeedSecondary( uint32_t uSeed );
    static uint32_t GetSecondaryValue();

    // A generator's value as a number from 0 to below 1. The largest values would round up to 1.
    static constexpr float ToUnit( uint32_t uValue )
    {
        constexpr float LARGEST_BELOW_ONE = 0x1.fffffep-1f;
        return std::min( static_cast<float>( uValue >> 1 ) * 0x1p-31f, LARGEST_BELOW_ONE );
    }
};
