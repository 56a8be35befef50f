#include "Core/Tovak_Random.h"


TEST( GameRandom, RepeatsItsSequenceAndStaysBelowItsLimit )
{
    Tovak_Random::Seed( 0, 0 );
    EXPECT_EQ( Tovak_Random::GetValue(), 0x3D92530Cu );

    // From these two states the next value is the largest there is, which a float would round up.
    constexpr uint32_t uBEFORE_LARGEST = 0x820D4881;
    Tovak_Random::Seed( uBEFORE_LARGEST, 0 );
    EXPECT_EQ( Tovak_Random::GetInt( 0, 4 ), 3 );
    Tovak_Random::Seed( uBEFORE_LARGEST, 0 );
    EXPECT_LT( Tovak_Random::GetFloat(), 1.0f );
}
