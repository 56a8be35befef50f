/*
 * Checks collision queries on small scenes whose answers can be worked out by hand. The fixture
 * lays a floor at height 0; a test that asks about the level adds its own polygons, calls Build,
 * then places blocks and asks. Heights grow downwards, so up is negative y. GetCollisionsAt and
 * the CanPlace queries answer true when the place is free. Several queries overwrite the position,
 * velocity or time they are given, so the loops hand them copies.
 */
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Support/Test_Support.h"
#include "Support/Test_World.h"

#include <random>

using Dynamics = Mireo_Dynamics_System;

namespace
{
// Both boxes reach upwards from their origin, to y -1 and -2.5, so a position is the middle of the
// underside.
const Mireo_Collision_Box BLOCK( -0.5f, 0.5f, -1, 0, -0.5f, 0.5f );
const Mireo_Collision_Box TRUCK( -1, 1, -2.5f, 0, -3, 3 );
constexpr float CLEAR = -0.002f; // of the floor

class Queries : public testing::Test, public Test_World
{
protected:
    Queries() { BeginModule( { 3, 2, 1 } ).AddFloor( -30, 30, -30, 30 ); }
};

// Another method altogether: the widest gap along any of the 13 axes that can separate the two; negative when they overlap.
float GetSeparation( const Mireo_CollisionTriangle& xTriangle, const Mireo_AABB& xBox )
{
    // The normal, three box axes and nine cross products of a box axis with an edge make 13.
    std::vector<Mireo_Vector_3> axAxes = { xTriangle.m_xNormal };
    for ( int i = 0; i < 3; ++i )
    {
        axAxes.push_back( MIREO_IDENTITY_3X3.GetRow( i ) );
        for ( int j = 0; j < 3; ++j )
        {
            const Mireo_Vector_3 xEdge = xTriangle.m_axVertex[j] - xTriangle.m_axVertex[( j + 1 ) % 3];
            axAxes.push_back( Mireo_Vector_3::CrossProduct( MIREO_IDENTITY_3X3.GetRow( i ), xEdge ).Normalised() );
        }
    }

    float fWidest = -Mireo_Maths::LargeFloat;
    for ( const Mireo_Vector_3& xAxis : axAxes )
    {
        const auto fnAlong = [&]( int i ) {
            return Mireo_Vector_3::DotProduct( xTriangle.m_axVertex[i] - xBox.GetCentre(), xAxis );
        };
        const auto [fLeast, fMost] = std::minmax( { fnAlong( 0 ), fnAlong( 1 ), fnAlong( 2 ) } );
        const float fReach =
            Mireo_Vector_3::DotProduct( xBox.GetSize() / 2, { std::abs( xAxis.x ), std::abs( xAxis.y ), std::abs( xAxis.z ) } );
        // The gap can lie on either side of the box. Along x BLOCK reaches 0.5, so a triangle from
        // 0.8 to 2 gives 0.3 through fLeast, and one from -2 to -0.8 gives the same through
        // -fMost. One positive axis parts the two, hence the maximum.
        fWidest = std::max( { fWidest, fLeast - fReach, -fMost - fReach } );
    }
    return fWidest;
}
}

TEST( TriangleAgainstBox, AgreesWithSeparatingAxes )
{
    std::mt19937 xRandom( 2 );
    std::uniform_real_distribution<float> xRange( -3, 3 );
    const auto fnPoint = [&] { return Mireo_Vector_3{ xRange( xRandom ), xRange( xRandom ), xRange( xRandom ) }; };
    int iMet = 0;
    for ( int i = 0; i < 3000; ++i )
    {
        const auto xTriangle = Mireo_CollisionTriangle::FromVertices( fnPoint(), fnPoint(), fnPoint() );
        const float fGap = GetSeparation( xTriangle, BLOCK.m_xAABB );
        const bool bMeets = Dynamics::TriangleMeetsBox( xTriangle, BLOCK.m_xAABB );
        // Where the shapes barely touch, rounding may decide either way, so gaps under 1e-4 are
        // let through.
        ASSERT_TRUE( std::abs( fGap ) < 1e-4f || bMeets == ( fGap < 0 ) ) << i;
        iMet += bMeets;
    }
    EXPECT_GT( iMet, 500 );
}

TEST_F( Queries, GathersBothSidesOfBothHalvesOfAQuadAndNoBarriersForDecals )
{
    AddPolygon( { { 0, -5, 0 }, { 1, -5, 0 }, { 1, -5, 1 }, { 0, -6, 1 } }, { MIREO_POLY_DOUBLE_SIDED | MIREO_POLY_BARRIER } )
        .Build();
    const Mireo_AABB xAround = { -1, 2, -7, -4, -1, 2 };
    // Two halves with two sides each: front and back of corners 0, 1, 2, then of 0, 2, 3. A back
    // is wound the other way round, which brings corner 3 to index 1.
    ASSERT_EQ( Dynamics::GetLevelTrianglesInBox( xAround ), 4 );
    const auto axTriangles = Dynamics::GetGatheredTriangles();
    const Mireo_Vector_3 xTilted = Mireo_Vector_3{ 1, -1, -1 }.Normalised();
    EXPECT_THAT( axTriangles[0].m_xNormal, Test_IsNear( { 0, -1, 0 } ) );
    EXPECT_THAT( axTriangles[1].m_xNormal, Test_IsNear( { 0, 1, 0 } ) );
    EXPECT_THAT( axTriangles[2].m_xNormal, Test_IsNear( xTilted ) );
    EXPECT_THAT( axTriangles[3].m_xNormal, Test_IsNear( -xTilted ) );
    EXPECT_THAT( axTriangles[3].m_axVertex[1], Test_IsNear( { 0, -6, 1 } ) );
    EXPECT_EQ( Dynamics::GetLevelTrianglesForDecal( xAround ), 0 );
}

TEST_F( Queries, WhatOnlyBulletsMeetTakesDecalsIfItIsMarked )
{
    const std::vector<Mireo_Vector_3> axCorners = { { 0, -5, 0 }, { 1, -5, 0 }, { 1, -5, 1 } };
    // Both triangles lie in the same place, so only the mark can account for the one that is
    // found.
    AddPolygon( axCorners, { MIREO_POLY_NO_DYNAMICS } )
        .AddPolygon( axCorners, { MIREO_POLY_NO_DYNAMICS | MIREO_POLY_MARKED } )
        .Build();
    const Mireo_AABB xAround = { -1, 2, -7, -4, -1, 2 };
    EXPECT_EQ( Dynamics::GetLevelTrianglesForDecal( xAround ), 1 );
    EXPECT_EQ( Dynamics::GetLevelTrianglesInBox( xAround ), 0 );
}

TEST_F( Queries, APlaceIsTakenByWhateverItTouches )
{
    Build();
    // Touching the floor at 0 already counts as a collision; 0.001 above it is free.
    EXPECT_FALSE( Dynamics::CanPlaceCollisionObjectAt( { 5, 0, 0 }, BLOCK ) );
    EXPECT_TRUE( Dynamics::CanPlaceCollisionObjectAt( { 5, -0.001f, 0 }, BLOCK ) );

    // Wholly inside the other's box, so that no triangles meet.
    Mireo_Dynamic_Object& xOther = AddBlock( MIREO_DYNAMIC_BLOCK_DYNAMIC, { 5, CLEAR, 0 }, &TRUCK );
    const Mireo_AABB xBefore = xOther.GetWorldBox();
    EXPECT_FALSE( Dynamics::CanPlaceCollisionObjectAt( { 5, -1, 0 }, BLOCK ) );
    EXPECT_TRUE( Dynamics::CanPlaceCollisionObjectAt( { 5, -1, 0 }, BLOCK, xOther.GetId() ) );
    // The block straddles the truck's side at x = 6 and is still free: a dynamic object is no
    // obstacle to this query.
    EXPECT_TRUE( Dynamics::GetCollisionsAt( { 6, -1, 0 }, BLOCK, false ) );
    EXPECT_TRUE( Dynamics::CanPlaceDynamicObjectAt( xOther, { 6, -1, 0 }, BLOCK ) );
    EXPECT_EQ( xOther.GetWorldBox(), xBefore );

    Mireo_Dynamic_Object& xLift = AddBlock( MIREO_DYNAMIC_BLOCK_MOVER, { 15, CLEAR, 0 }, &TRUCK );
    EXPECT_FALSE( Dynamics::CanPlaceDynamicObjectAt( xOther, { 15, -1, 0 }, BLOCK ) );
    // Nothing stands at x = 25, so the refusal comes from the kind of object and not from the
    // place.
    EXPECT_FALSE( Dynamics::CanPlaceDynamicObjectAt( xLift, { 25, -1, 0 }, BLOCK ) );
    EXPECT_REPORT( "CanPlaceDynamicObjectAt called with non-dynamic object" );
}

TEST_F( Queries, AnObstacleCollidesByItsTurnedBoxOrByItsMesh )
{
    Build();
    // The fifth vertex belongs to no polygon. It stretches the mesh's box down to y 0 while the
    // only surface is at -3, so box and mesh give different answers under the roof.
    Mireo_CollisionMesh xAwning; // a roof alone
    xAwning.Create( { { { -1, -3, -3 }, { 1, -3, -3 }, { 1, -3, 3 }, { -1, -3, 3 }, { 0, 0, 0 } }, { { 0, 1, 2, 3 } }, {}, {} } );
    Mireo_Dynamic_Object& xBlock = AddBlock( MIREO_DYNAMIC_BLOCK_EXTERNAL, {}, &xAwning );
    xBlock.SetOrientationFromEuler( { 0, Mireo_Maths::Deg90 / 2, 0 } );
    // The turned box lies along the diagonal where x equals z. The block's nearest corner is 2.4
    // from the centre, within the half length of 3 here, but at z -2.2 it is beyond the half width
    // of 1.
    EXPECT_FALSE( Dynamics::GetCollisionsAt( { 2.2f, CLEAR, 2.2f }, BLOCK, false ) );
    EXPECT_TRUE( Dynamics::GetCollisionsAt( { 2.2f, CLEAR, -2.2f }, BLOCK, false ) );
    xBlock.SetOwnPolygons( true );
    EXPECT_TRUE( Dynamics::GetCollisionsAt( { 2.2f, CLEAR, 2.2f }, BLOCK, false ) );
    EXPECT_TRUE( Dynamics::ObjectIntersectsBox( { 1, 2, -4, -2, 1, 2 }, xBlock ) );
    EXPECT_FALSE( Dynamics::ObjectIntersectsBox( { 1, 2, -4, -2, -2, -1 }, xBlock ) );
}

TEST_F( Queries, CollectsTheWallsThatAShapeTouches )
{
    AddWall( 2, -10, 10, 1, { MIREO_POLY_BARRIER } ).AddStairs( { 10, 10.8f, -0.8f, 0, -0.2f, 0.2f }, 4 ).Build();
    // The steepness limit leaves the floor out; otherwise the block, which rests on it at y 0,
    // would never be free.
    Mireo_Dynamics_CollisionInfo xInfo = { .m_fSteepnessLimit = 0.5f };
    // With true the barrier is passed over and the place is free. Asking xInfo about a line is
    // then answered with no and reported.
    EXPECT_TRUE( Dynamics::GetCollisionsAt( { 1.7f, 0, 0 }, BLOCK, true, &xInfo ) );
    EXPECT_FALSE( xInfo.IsLineClear( {}, { 1, 0, 0 }, 0 ) );
    EXPECT_REPORT( "Invalid poly index" );

    ASSERT_FALSE( Dynamics::GetCollisionsAt( { 1.7f, 0, 0 }, BLOCK, false, &xInfo ) );
    EXPECT_EQ( xInfo.m_iNumPolygons, 2 );
    // The block reaches to x 2.2, so it must go back 0.2 to leave the wall at 2.
    EXPECT_NEAR( xInfo.GetPolygon( 0 ).FindExitDistance( { 1.7f, 0, 0 }, BLOCK, { -1, 0, 0 }, 0.5f ), 0.2f, 0.002f );
    EXPECT_FALSE( xInfo.IsLineClear( { 2.1f, -0.3f, 0 }, { 1.9f, -9, 0 }, 0.5f ) );
    EXPECT_TRUE( xInfo.IsLineClear( { 2.1f, -0.3f, 0 }, { 0, 0, 0 }, 0.5f ) );

    EXPECT_FALSE( Dynamics::GetCollisionsAt( { 10.4f, 0, 0 }, BLOCK, false, &xInfo ) );
    EXPECT_EQ( xInfo.m_iNumPolygons, Mireo_Dynamics_CollisionInfo::MAX_POLYGONS );
}

TEST_F( Queries, RaisesAShapeOutOfTheGroundAndOffStaticBlocks )
{
    Build();
    AddBlock( MIREO_DYNAMIC_BLOCK_STATIC, { 10, 0, 0 }, &BLOCK );
    // Start, greatest lift, expected y. A lift of 0.69 would bring 0.65 to -0.04, above the floor,
    // yet it fails where 0.7 succeeds, because heights are tried in steps. The static block's top
    // is at -1, so the third start ends just above it.
    const std::tuple<Mireo_Vector_3, float, float> axCases[] = { { { 0, 0.65f, 0 }, 0.7f, -0.05f },
                                                                 { { 0, 0.65f, 0 }, 0.69f, 0.65f },
                                                                 { { 10, 0.05f, 0 }, 2, -1.05f },
                                                                 { { 0, -5, 0 }, -1, -5 } };
    for ( auto [xPosition, fHeight, fEndY] : axCases )
    {
        const bool bMoves = fEndY != xPosition.y;
        EXPECT_EQ( Dynamics::RaiseToFreePlace( xPosition, fHeight, BLOCK ), bMoves );
        EXPECT_NEAR( xPosition.y, fEndY, 1e-4f );
    }
}

TEST_F( Queries, AVehiclePushesAManAsideUnlessHeIsTooFarInOrAgainstAWall )
{
    AddWall( 1.6f, 1, 5, 3 ).Build();
    const Mireo_Dynamic_Object& xTruck = AddBlock( MIREO_DYNAMIC_BLOCK_EXTERNAL, { 0, 0.1f, 0 }, &TRUCK );
    // Start, whether he ends up clear, and the push. He leaves by the side at x 1 or the end at z
    // -3, whichever is nearer, and rises by 0.01. At x 0.8 he is too deep. The last start has the
    // x of the first, but the wall at 1.6 leaves no room.
    const std::tuple<Mireo_Vector_3, bool, Mireo_Vector_3> axCases[] = { { { 1.2f, CLEAR, -1 }, true, { 0.12f, -0.01f, 0 } },
                                                                         { { 0, CLEAR, -3.1f }, true, { 0, -0.01f, -0.24f } },
                                                                         { { 5, CLEAR, 0 }, true, {} },
                                                                         { { 0.8f, CLEAR, -1 }, false, {} },
                                                                         { { 1.2f, CLEAR, 2 }, false, {} } };
    Mireo_Dynamic_Object& xMan = AddSoldier( {} );
    for ( const auto& [xStart, bClear, xExpected] : axCases )
    {
        xMan.SetPosition( xStart );
        Mireo_Vector_3 xPush = { 9, 9, 9 };
        EXPECT_EQ( Dynamics::PushObjectOutOf( xMan, xTruck, xPush ), bClear );
        EXPECT_THAT( xPush, Test_IsNear( xExpected ) );
        EXPECT_THAT( xMan.GetPosition(), Test_IsNear( xStart + xExpected ) );
    }
}

TEST_F( Queries, APointReboundsFromWhatFacesIt )
{
    AddFloor( 10, 10.05f, 0, 0.05f, -5 ).AddWall( 20, -5, 5, 3 ).AddWall( 25, -5, 5, 3, { MIREO_POLY_DOUBLE_SIDED } ).Build();
    // A hit reverses and halves the speed into the surface and keeps the speed along it. In the
    // second case the point gets to x 0.49, 0.01 short of the floor, and the expected 1.49 adds a
    // whole 0.1 s of sideways movement.
    const struct
    {
        Mireo_Vector_3 m_xPoint, m_xVelocity;
        float m_fSeconds;
        Mireo_Vector_3 m_xEnd, m_xEndVelocity;
    } axCases[] = {
        { { 0, -0.95f, 0 }, { 0, 10, 0 }, 0.1f, { 0, -0.01f, 0 }, { 0, -5, 0 } },
        { { 0, -0.5f, 0 }, { 10, 10, 0 }, 0.1f, { 1.49f, -0.02f, 0 }, { 10, -5, 0 } },                 // and slides on
        { { 10.02f, -5.00095f, 0.03f }, { 0, 1, 0 }, 0.001f, { 10.02f, -5, 0.03f }, { 0, -0.5f, 0 } }, // in slow motion
        { { 20.5f, -1, 0 }, { -10, 0, 0 }, 0.1f, { 19.5f, -1, 0 }, { -10, 0, 0 } },                    // from behind
        { { 25.95f, -1, 0 }, { -10, 0, 0 }, 0.1f, { 25.01f, -1, 0 }, { 5, 0, 0 } },
    };
    for ( auto [xPoint, xVelocity, fSeconds, xEnd, xEndVelocity] : axCases )
    {
        const bool bHits = xVelocity != xEndVelocity;
        EXPECT_EQ( Dynamics::MovePoint( xPoint, xVelocity, fSeconds, 0.5f ), bHits );
        EXPECT_THAT( xPoint, Test_IsNear( xEnd ) );
        EXPECT_THAT( xVelocity, Test_IsNear( xEndVelocity ) );
    }

    Step();
    // At speed 5 the first frame must end short of the floor 0.1 below, and the second must reach
    // it. Even a bounce of 0 gives back a hundredth of the speed.
    Mireo_Vector_3 xSpark = { 0, -0.1f, 0 }, xVelocity = { 0, 5, 0 };
    EXPECT_FALSE( Dynamics::MovePointThisFrame( xSpark, xVelocity, 0 ) );
    EXPECT_TRUE( Dynamics::MovePointWithBounce( xSpark, xVelocity, Dynamics::USE_FRAME_TIME, 0 ) );
    EXPECT_THAT( xVelocity, Test_IsNear( { 0, -0.05f, 0 } ) );
}

TEST_F( Queries, AThrowAtTheLaunchElevationPassesItsTarget )
{
    for ( const float fDrop : { -3.0f, 0.0f, 5.0f } )
    {
        float fElevation;
        ASSERT_TRUE( Dynamics::GetLaunchElevation( fElevation, 10, fDrop, 20 ) );
        const float fSeconds = 10 / ( 20 * std::cos( fElevation ) );
        EXPECT_NEAR( GRAVITY / 2 * fSeconds * fSeconds - 20 * std::sin( fElevation ) * fSeconds, fDrop, 0.001f );
        // Where a steep and a flat throw both reach the target, the flat one is wanted.
        EXPECT_LT( fElevation, Mireo_Maths::Deg90 / 2 );
    }
    for ( const auto& [fDistance, fSpeed] : { std::pair{ 10.0f, 5.0f }, { 10.0f, 0.0f }, { 0.0f, 5.0f }, { 0.0f, 0.0f } } )
    {
        float fElevation;
        EXPECT_FALSE( Dynamics::GetLaunchElevation( fElevation, fDistance, 0, fSpeed ) );
    }
}

TEST_F( Queries, ASweptBoxMeetsAnotherInTimeOrNotAtAll )
{
    // Offset, velocity, time of impact or -1. An offset of 5 leaves a gap of 4, closed in 2 at
    // speed 2; speed 1 needs 4, over the limit of 3. With velocity (2, 0, 1) the boxes part in z
    // at 1, before they meet in x at 2. Boxes that overlap at the start give 0 when closing and -1
    // when parting.
    const std::tuple<Mireo_Vector_3, Mireo_Vector_3, float> axCases[] = {
        { { 5, 0, 0 }, { 2, 0, 0 }, 2 },    { { -5, 0, 3 }, { -2, 0, 1 }, 2 },   { { 5, 0, 0 }, { 1, 0, 0 }, -1 },
        { { 5, 0, 0 }, { -2, 0, 0 }, -1 },  { { 5, 2, 0 }, { 2, 0, 0 }, -1 },    { { 5, 0, 0 }, { 2, 0, 1 }, -1 },
        { { 0.5f, 0, 0 }, { 1, 0, 0 }, 0 }, { { 0.5f, 0, 0 }, { -1, 0, 0 }, -1 }
    };
    for ( const auto& [xOffset, xVelocity, fTime] : axCases )
    {
        Mireo_AABB xOther = BLOCK.m_xAABB;
        xOther.Translate( xOffset );
        EXPECT_EQ( Dynamics::SweptBoxTimeOfImpact( BLOCK.m_xAABB, xOther, xVelocity, 3 ), fTime );
    }

    Mireo_Dynamic_Object& xMoving = AddBlock( MIREO_DYNAMIC_BLOCK_DYNAMIC, {}, &BLOCK );
    for ( const float fZ : { -8.0f, -5.0f, -9.0f } )
        AddBlock( MIREO_DYNAMIC_BLOCK_DYNAMIC, { 0.5f, 0, fZ }, &BLOCK );
    xMoving.SetDisplacement( { 0, 0, -10 } );
    float fTime = 1;
    Mireo_Vector_3 xNormal = {};
    EXPECT_TRUE( Dynamics::FindFirstDynamicHit( xMoving, fTime, xNormal ) );
    // The gap to the nearest block is 4, or 0.4 of the displacement, and the hit is set 0.01
    // earlier.
    EXPECT_FLOAT_EQ( fTime, 0.39f );
    EXPECT_EQ( xNormal, ( Mireo_Vector_3{ 0, 0, 1 } ) );
    // fTime is also the limit on the way in, so the hit at 0.39 is not found a second time.
    EXPECT_FALSE( Dynamics::FindFirstDynamicHit( xMoving, fTime, xNormal ) );
}
