/*
 * Two linear congruential sequences step together and are combined by exclusive or; the float and
 * integer draws scale that one value, so each draw advances the shared state once.
 */
#include "Core/Tovak_Random.h"

#include <algorithm>

static uint32_t s_uRandomA = 0;
static uint32_t s_uRandomB = 0;

void Tovak_Random::Seed( uint32_t uA, uint32_t uB )
{
    s_uRandomA = uA;
    s_uRandomB = uB;
}

uint32_t Tovak_Random::GetValue()
{
    s_uRandomA = 0x3C6EF35Fu - s_uRandomA * 0x57A52233u;
    s_uRandomB = 0x01FCA053u - s_uRandomB * 0x15769A0Bu;
    return s_uRandomA ^ s_uRandomB;
}

float Tovak_Random::GetFloat()
{
    constexpr float LARGEST_BELOW_ONE = 0x1.fffffep-1f; // the largest values would round up to 1
    return std::min( static_cast<float>( GetValue() ) * 0x1p-32f, LARGEST_BELOW_ONE );
}

int Tovak_Random::GetInt( int iLow, int iHigh )
{
    // In double all 32 bits are exact, so the fraction stays below 1 without a clamp.
    return static_cast<int>( GetValue() * 0x1p-32 * iHigh - iLow );
}
