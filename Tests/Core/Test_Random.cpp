/*
 * Checks the random number sources against a known sequence and against statistics. The fixture
 * calls Mireo_Random::Initialise before and after a test, because the generator's state is shared
 * by the whole program and a test must neither inherit nor leave a position in the sequence. The
 * tests of distribution draw RANDOM_DRAWS samples and compare their mean with the one that an even
 * spread would give.
 */
#include "Core/Mireo_Platform_Maths.h"
#include "Core/Mireo_Random.h"
#include "Support/Test_Support.h"

#include <set>

namespace
{
constexpr int RANDOM_DRAWS = 20000;

class Random : public testing::Test
{
    void SetUp() override { Mireo_Random::Initialise(); }
    void TearDown() override { Mireo_Random::Initialise(); }
};
}

TEST_F( Random, TheMainSequenceIsFixedWhateverTheSecondaryDoes )
{
    std::set<uint32_t> auSeeded;
    for ( const uint32_t uExpected : { 0xFFFEFFFFu, 0xFFFDFFFDu, 0xFFF9FFF9u, 0xFFEFFFEEu } )
    {
        Mireo_Random::SeedSecondary( 0x12345678 );
        // A single element in the set at the end means that the same seed gave the same secondary
        // value in all four rounds, while the main sequence moved on.
        auSeeded.insert( Mireo_Random::GetSecondaryValue() );
        EXPECT_EQ( Mireo_Random::GetValue(), uExpected );
    }
    EXPECT_THAT( auSeeded, testing::ElementsAre( 0xBBBB4443 ) );
}

TEST_F( Random, RangesAreFilledButALimitIsNeverReached )
{
    // The largest draw is the critical one: as a float 0xFFFFFFFF rounds up to 2^32, so a plain
    // division by 2^32 would give exactly 1.
    EXPECT_LT( Mireo_Random::ToUnit( 0xFFFFFFFF ), 1.0f );
    EXPECT_EQ( Mireo_Maths::RandomFloatInRange( 3.0f, 3.0f ), 3.0f );
    EXPECT_EQ( Mireo_Maths::RandomIntInRange( 5, 4 ), 5 );

    // Floats this large are whole numbers, so that one draw in four would round to the limit.
    std::set<float> afSeen;
    std::set<int> aiSeen;
    for ( int iDraw = 0; iDraw < 200; ++iDraw )
    {
        afSeen.insert( Mireo_Maths::RandomFloatInRange( 10000000.0f, 10000002.0f ) );
        aiSeen.insert( Mireo_Maths::RandomIntInRange( -1, 1 ) );
    }
    EXPECT_THAT( afSeen, testing::ElementsAre( 10000000.0f, 10000001.0f ) );
    EXPECT_THAT( aiSeen, testing::ElementsAre( -1, 0, 1 ) );
}

TEST_F( Random, GaussianValuesAreStandardAndComeInPairs )
{
    double dSum = 0, dSquares = 0;
    int iCallsWithoutDraw = 0;
    for ( int iDraw = 0; iDraw < RANDOM_DRAWS; ++iDraw )
    {
        const float fValue = Mireo_Platform_Maths::RandomGaussian();
        dSum += fValue;
        dSquares += fValue * fValue;
    }
    // Right after Initialise the first value is 0xFFFEFFFF, so meeting it here means that
    // RandomGaussian drew nothing and returned the stored half of a pair. That half outlives
    // Initialise, hence two calls of four, whichever half comes first.
    for ( int iCall = 0; iCall < 4; ++iCall )
    {
        Mireo_Random::Initialise();
        Mireo_Platform_Maths::RandomGaussian();
        iCallsWithoutDraw += Mireo_Random::GetValue() == 0xFFFEFFFF;
    }
    EXPECT_NEAR( dSum / RANDOM_DRAWS, 0.0, 0.03 );
    EXPECT_NEAR( dSquares / RANDOM_DRAWS, 1.0, 0.05 );
    EXPECT_EQ( iCallsWithoutDraw, 2 );
}

TEST_F( Random, UnitVectorsFavourNoSide )
{
    Mireo_Vector_3 xSum = {};
    for ( int iDraw = 0; iDraw < RANDOM_DRAWS; ++iDraw )
    {
        const Mireo_Vector_3 xVector = Mireo_Maths::RandomUnitVector3();
        ASSERT_NEAR( xVector.Magnitude(), 1.0f, 1e-5f );
        xSum += xVector;
    }
    EXPECT_LT( xSum.Magnitude() / RANDOM_DRAWS, 0.02f );
}

TEST_F( Random, AConeIsCoveredEvenlyBetweenItsAngles )
{
    constexpr float fMax = 1.2f, fMin = 0.3f;
    for ( const Mireo_Vector_3& xDirection : { Mireo_Vector_3{ 0, 0, 2 }, { 1, 0, 0 }, { 3, -2, 1 } } )
    {
        const Mireo_Vector_3 xAxis = xDirection.Normalised();
        Mireo_Vector_3 xSum = {};
        for ( int iDraw = 0; iDraw < RANDOM_DRAWS; ++iDraw )
        {
            Mireo_Vector_3 xChosen = ChooseRandomVectorInCone( xDirection, fMax, fMin, 3.0f, 2.0f );
            ASSERT_NEAR( xChosen.Normalise(), 2.5f, 0.501f );
            ASSERT_NEAR( std::acos( Mireo_Vector_3::DotProduct( xChosen, xAxis ) ), ( fMax + fMin ) / 2, 0.451f );
            xSum += xChosen;
        }
        // Even cover of the sphere makes the cosine uniform between cos 1.2 = 0.362 and cos 0.3 =
        // 0.955, so the mean vector has length 0.659 along the axis.
        const Mireo_Vector_3 xCentreOfBand = xAxis * ( std::cos( fMax ) + std::cos( fMin ) ) / 2;
        EXPECT_LT( ( xSum / RANDOM_DRAWS - xCentreOfBand ).Magnitude(), 0.02f );
        EXPECT_EQ( ChooseRandomDirectionInCone( xDirection, 0, 0 ), xAxis );
        EXPECT_EQ( ChooseRandomDirectionInCone( xDirection, fMin, fMax ), xAxis );
    }
}

TEST_F( Random, ASegmentLiesToBothSides )
{
    int iToTheLeft = 0;
    for ( int iDraw = 0; iDraw < 1000; ++iDraw )
    {
        Mireo_Vector_2 xChosen = Mireo_Platform_Maths::RandomVectorInSegment( { 0, 5 }, 0.6f, 0.4f, 3.0f, 2.0f );
        ASSERT_NEAR( xChosen.Normalise(), 2.5f, 0.501f );
        // The start { 0, 5 } points along y, so y of the unit vector is the cosine of the angle
        // turned, and the sign of x tells the side.
        ASSERT_NEAR( std::acos( xChosen.y ), 0.5f, 0.101f );
        iToTheLeft += xChosen.x < 0;
    }
    EXPECT_NEAR( iToTheLeft, 500, 80 );

    EXPECT_EQ( ChooseRandomDirectionInSegment( {}, 1, 0 ), Mireo_Vector_2{} );
    EXPECT_REPORT( "zero starting vector" );
}
