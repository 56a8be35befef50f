/*
 * Checks the box tree against a plain loop over the same boxes, then pins down its visiting order,
 * its treatment of touching boxes and its limits. Queries hand object indices to a callback: a box
 * query goes on while the callback returns true, and a ray query takes account of the distance
 * that the callback lowers. Create has to come before a query that is to find something, and a
 * further Create replaces the earlier objects.
 */
#include "Core/Mireo_AABB_Tree.h"
#include "Core/Mireo_LOS.h"
#include "Support/Test_Support.h"

#include <random>

using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
// Keeps the indices in the order of the visit, which some tests compare directly. Returning true
// lets the query run to its end.
std::vector<int> Find( const Mireo_AABB_Tree& xTree, const Mireo_AABB& xBox )
{
    std::vector<int> aiFound;
    xTree.TestBox( xBox, [&]( uint16_t usObject ) {
        aiFound.push_back( usObject );
        return true;
    } );
    return aiFound;
}

Mireo_AABB CubeAt( float fX )
{
    return { fX, fX + 1, 0, 1, 0, 1 };
}

constexpr Mireo_AABB EVERYTHING = { -1e38f, 1e38f, -1e38f, 1e38f, -1e38f, 1e38f };
}

TEST( AABB_Tree, FindsWhatAPlainLoopFinds )
{
    std::mt19937 xRandom( 1 );
    const auto fnVector = [&]( float fLeast, float fMost ) {
        std::uniform_real_distribution<float> xRange( fLeast, fMost );
        return Mireo_Vector_3{ xRange( xRandom ), xRange( xRandom ), xRange( xRandom ) };
    };
    std::vector<Mireo_AABB> axBoxes;
    // Every fifth box repeats box 0, which makes 101 equal boxes that no split can part.
    for ( int i = 0; i < 500; ++i )
        axBoxes.push_back( i % 5 == 4 ? axBoxes[0] : Mireo_AABB::FromCentre( fnVector( -20, 20 ), fnVector( 0, 3 ) ) );
    Mireo_AABB_Tree xTree;
    ASSERT_TRUE( xTree.Create( axBoxes ) );

    for ( int iQuery = 0; iQuery < 100; ++iQuery )
    {
        const Mireo_AABB xBox = Mireo_AABB::FromCentre( fnVector( -20, 20 ), fnVector( 0, 8 ) );
        Mireo_LOS_InputData xRay = { fnVector( -30, 30 ), fnVector( -1, 1 ) };
        xRay.m_xDirection[iQuery % 3] *= iQuery % 2; // every other one is parallel to two faces
        xRay.m_xDirection.Normalise();
        // The plain loop and the tree both lower their distance through this function, so the
        // results are minima of the same floats and can be compared exactly.
        const auto fnLower = [&]( float& fNearest, int iObject ) {
            if ( float fDistance;
                 Mireo_LOS::IntersectSegmentBox( axBoxes[iObject], xRay.m_xStart, xRay.m_xDirection, &fDistance ) )
                fNearest = std::min( fNearest, fDistance );
        };

        std::vector<int> aiExpected;
        float fExpected = MIREO_LOS_MAX_DISTANCE;
        for ( int iObject = 0; iObject < std::ssize( axBoxes ); ++iObject )
        {
            if ( xBox.Overlaps( axBoxes[iObject] ) )
                aiExpected.push_back( iObject );
            fnLower( fExpected, iObject );
        }

        std::vector<int> aiFound = Find( xTree, xBox );
        // The expected list ascends by index, while the tree visits in an order of its own.
        std::ranges::sort( aiFound );
        EXPECT_EQ( aiFound, aiExpected );
        float fNearest = MIREO_LOS_MAX_DISTANCE;
        xTree.TestRay( xRay, fNearest, [&]( uint16_t usObject ) { fnLower( fNearest, usObject ); } );
        EXPECT_EQ( fNearest, fExpected );
    }
}

TEST( AABB_Tree, ARayVisitsNearBoxesFirstAndLeavesOutWhatIsBehindAHit )
{
    Mireo_AABB_Tree xTree;
    xTree.Create( std::array{ CubeAt( 0 ), CubeAt( 2 ), CubeAt( 4 ), CubeAt( 6 ), CubeAt( 8 ) } );
    std::vector<int> aiVisited;
    float fNearest = MIREO_LOS_MAX_DISTANCE;
    xTree.TestRay( { { 20, 1, 1 }, { -1, 0, 0 } }, fNearest, [&]( uint16_t usObject ) { // along an edge of them all
        aiVisited.push_back( usObject );
        // The ray meets cube 4 at distance 11, cube 3 at 13 and cube 2 at 15. With the distance
        // lowered to 15, cubes 1 and 0 at 17 and 19 are out of reach.
        fNearest = usObject == 2 ? 15.0f : fNearest;
    } );
    EXPECT_THAT( aiVisited, ElementsAre( 4, 3, 2 ) );
}

TEST( AABB_Tree, TouchingCountsOnlyForASingleObjectOrWhenAskedFor )
{
    Mireo_AABB_Tree xTree;
    EXPECT_THAT( Find( xTree, EVERYTHING ), IsEmpty() );
    xTree.Create( std::array{ CubeAt( 0 ) } );
    EXPECT_THAT( Find( xTree, CubeAt( 1 ) ), ElementsAre( 0 ) );
    xTree.Create( std::array{ CubeAt( 0 ), CubeAt( 2 ) } );
    // The query box runs from x = 1 to 2, so it touches both cubes and overlaps neither.
    EXPECT_THAT( Find( xTree, CubeAt( 1 ) ), IsEmpty() );
    EXPECT_FALSE( xTree.TestTouchingBox( CubeAt( 1 ), []( uint16_t ) { return false; } ) );
}

TEST( AABB_Tree, KeepsItsOrderThroughNestedQueriesAndStopsWhenTold )
{
    Mireo_AABB_Tree xTree;
    xTree.Create( std::array{ CubeAt( 0 ), CubeAt( 2 ), CubeAt( 10 ), CubeAt( 16 ), CubeAt( 18 ) } );
    EXPECT_THAT( Find( xTree, EVERYTHING ), ElementsAre( 1, 0, 4, 3, 2 ) );

    std::vector<int> aiOuter;
    EXPECT_FALSE( xTree.TestBox( EVERYTHING, [&]( uint16_t usObject ) {
        // A whole query on the same tree runs inside the callback and must not disturb the place
        // of the outer one.
        EXPECT_THAT( Find( xTree, CubeAt( 10 ) ), ElementsAre( 2 ) );
        aiOuter.push_back( usObject );
        // Stopping at 4 leaves out 3 and 2, which come next in the full order above.
        return usObject != 4;
    } ) );
    EXPECT_THAT( aiOuter, ElementsAre( 1, 0, 4 ) );
}

TEST( AABB_Tree, StaysShallowWhateverTheBoxes )
{
    Mireo_AABB_Tree xTree;
    std::vector<Mireo_AABB> axBoxes( 10000, CubeAt( 0 ) );
    ASSERT_TRUE( xTree.Create( axBoxes ) );
    EXPECT_EQ( Find( xTree, EVERYTHING ).size(), axBoxes.size() );

    // Pairs at ever greater distances: each split in the middle takes off only the furthest.
    axBoxes.clear();
    // This gives 126 distances and 252 boxes, the furthest still well inside EVERYTHING.
    for ( float fX = 1e-30f; fX < 1e30f; fX *= 3 )
        axBoxes.insert( axBoxes.end(), 2, { fX, fX, 0, 1, 0, 1 } );
    ASSERT_TRUE( xTree.Create( axBoxes ) );
    EXPECT_EQ( Find( xTree, EVERYTHING ).size(), axBoxes.size() );

    // The tree still holds boxes here, so finding nothing afterwards shows that a refused Create
    // also drops the former objects.
    for ( const size_t uCount : { size_t{ 0 }, Mireo_AABB_Tree::MAX_OBJECTS + 1 } )
    {
        EXPECT_FALSE( xTree.Create( std::vector( uCount, CubeAt( 0 ) ) ) );
        EXPECT_REPORT( "invalid number of objects" );
        EXPECT_THAT( Find( xTree, EVERYTHING ), IsEmpty() );
    }
}
