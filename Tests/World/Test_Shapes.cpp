// Rays against the primitives, and box shapes.

#include "Core/Mireo_LOS.h"
#include "Dynamics/Mireo_Collision_Object.h"
#include "Support/Test_Support.h"
#include "Support/Test_Vectors.h"

namespace
{
// Serves both as the limit a test starts with and as the answer for a miss.
constexpr float NO_HIT = MIREO_LOS_MAX_DISTANCE;
const Mireo_Matrix_3x3 QUARTER_TURN = Mireo_Euler_3{ 0, Mireo_Maths::Deg90, 0 }.ToMatrix(); // z becomes x
}

TEST( LOS, RayAgainstSphere )
{
    // The sphere has its centre at x = 10 and a radius of 5. At a height of 3 half the chord is 4,
    // so the ray enters at 10 - 4 = 6. From inside the entry is 0, and a sphere wholly behind the
    // origin is a miss.
    const auto fnEntry = []( const Mireo_Vector_3& xOrigin ) {
        float fEntry = NO_HIT;
        return Mireo_LOS::IntersectRaySphere( xOrigin, { 1, 0, 0 }, { 10, 0, 0 }, 5, &fEntry ) ? fEntry : NO_HIT;
    };
    EXPECT_FLOAT_EQ( fnEntry( { 0, 3, 0 } ), 6 );
    EXPECT_EQ( fnEntry( { 12, 0, 0 } ), 0 );
    EXPECT_EQ( fnEntry( { 16, 0, 0 } ), NO_HIT );
    EXPECT_EQ( fnEntry( { 0, 5.1f, 0 } ), NO_HIT );
}

TEST( LOS, RayAgainstTriangle )
{
    // The triangle lies in the plane z = 0 with its front towards +z, and its long edge is x + y =
    // 4. A triangle behind the origin gives a negative distance, not a miss, so callers have to
    // check the sign. A ray within the plane and one with NAN both miss.
    const struct
    {
        Mireo_Vector_3 m_xOrigin, m_xDirection;
        float m_fDistance;
        bool m_bFront;
    } axCases[] = {
        { { 1, 1, 5 }, { 0, 0, -1 }, 5, true },         { { 1, 1, -2 }, { 0, 0, 1 }, 2, false },
        { { 1, 1, 5 }, { 0, 0, 1 }, -5, false },        { { 2, 2, 5 }, { 0, 0, -1 }, 5, true }, // on the long edge
        { { 3, 2, 5 }, { 0, 0, -1 }, NO_HIT, false },   { { -1, 1, 5 }, { 0, 0, -1 }, NO_HIT, false },
        { { 1, -1, 5 }, { 0, 0, -1 }, NO_HIT, false },  { { -1, 1, 0 }, { 1, 0, 0 }, NO_HIT, false },
        { { NAN, 1, 5 }, { 0, 0, -1 }, NO_HIT, false },
    };
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( &xCase - axCases );
        bool bFront = false;
        EXPECT_EQ( Mireo_LOS::IntersectRayTriangle( xCase.m_xOrigin, xCase.m_xDirection, {}, { 4, 0, 0 }, { 0, 4, 0 }, &bFront ),
                   xCase.m_fDistance );
        EXPECT_EQ( bFront, xCase.m_bFront );
    }
}

TEST( LOS, RayAgainstBox )
{
    // The ray enters where it has passed the near side on all axes. In the second case it reaches
    // x = 0 after 1.67 and y = 2 after 5, so the answer is 5 and the normal is that of y. In the
    // last it leaves the height of the box after 1.25, before it reaches x = 0 after 5.
    const struct
    {
        Mireo_Vector_3 m_xOrigin, m_xDirection;
        float m_fDistance;
        Mireo_Vector_3 m_xNormal;
    } axCases[] = {
        { { -3, 1, 1 }, { 1, 0, 0 }, 3, { -1, 0, 0 } },
        { { -1, 6, 1 }, { 0.6f, -0.8f, 0 }, 5, { 0, 1, 0 } },
        { { -1, -1, 1 }, { 1, 1, 0 }, 1, { -1, 0, 0 } }, // at an edge the earlier axis
        { { 1, 1, 1 }, { 0, 1, 0 }, 0, {} },
        { { 3, 1, 1 }, { 0, 1, 0 }, NO_HIT, {} },
        { { -3, 1, 1 }, { 0.6f, 0.8f, 0 }, NO_HIT, {} },
    };
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( &xCase - axCases );
        // After a miss all four outputs must still have these first values.
        float fDistance = NO_HIT;
        Mireo_Vector_3 xPoint = {}, xNormal = {};
        bool bInside = false;
        const bool bHit = Mireo_LOS::IntersectSegmentBox( { 0, 2.5f, 0, 2, 0, 2 }, xCase.m_xOrigin, xCase.m_xDirection,
                                                          &fDistance, &xPoint, &bInside, &xNormal );
        EXPECT_EQ( bHit, xCase.m_fDistance != NO_HIT );
        EXPECT_FLOAT_EQ( fDistance, xCase.m_fDistance );
        EXPECT_EQ( xNormal, xCase.m_xNormal );
        EXPECT_EQ( bInside, xCase.m_fDistance == 0 );
        EXPECT_THAT( xPoint, Test_IsNear( bHit ? xCase.m_xOrigin + xCase.m_xDirection * fDistance : Mireo_Vector_3{} ) );
    }
}

TEST( Collision_Object, KeepsAThicknessAndItsRadius )
{
    // A box without thickness is given 0.001.
    EXPECT_EQ( Mireo_Collision_Box( 0, 0, 1, 0, 0, 1 ).m_xAABB, ( Mireo_AABB{ 0, 0.001f, 1, 0, 0, 1 } ) );
    // The radius is half the diagonal: the half sizes 1, 2 and 2 give 3.
    EXPECT_FLOAT_EQ( Mireo_Collision_Box( 0, 2, 0, 4, 0, 4 ).m_fBoundingRadius, 3 );

    Mireo_Collision_Panel xPanel( 2, 3 );
    EXPECT_EQ( xPanel.m_xAABB, ( Mireo_AABB{ 0, 2, 0, 3, -0.025f, 0.025f } ) );
    // The result tells whether the size has changed.
    EXPECT_FALSE( xPanel.SetPanelSize( 2, 3 ) );
    EXPECT_TRUE( xPanel.SetPanelSize( 6, 3 ) );
    xPanel.SetHeight( 8 );
    // The half sizes 3 and 4 give 5; the panel's thickness adds a trace, hence the tolerance.
    EXPECT_NEAR( xPanel.m_fBoundingRadius, 5, 0.001f );
    xPanel.SetHeight( -1 );
    EXPECT_REPORT( "Negative height" );
}

TEST( Collision_Object, ItsTrianglesCoverThePlacedBoxAndFaceOutwards )
{
    const Mireo_Collision_Box xBox( 0, 1, 0, 2, 0, 3 );
    Mireo_CollisionTriangle axTriangles[20];
    ASSERT_EQ( xBox.GetPolygons( axTriangles, { 10, 0, 0 }, &QUARTER_TURN ), 12 );

    // Only a closed surface that faces outwards gives the volume, from wherever it is measured.
    float fVolume = 0;
    Mireo_AABB xBounds = MIREO_EMPTY_AABB;
    for ( const Mireo_CollisionTriangle& xTriangle : std::span( axTriangles, 12 ) )
    {
        const auto& [xA, xB, xC] = xTriangle.m_axVertex;
        // The cross product is twice the triangle's area, so a sixth of it times the height is the
        // volume of a pyramid with its tip at the point. Faces that have the point in front count
        // negative and cancel what lies outside the box.
        fVolume -= Mireo_Vector_3::CrossProduct( xB - xA, xC - xA ).Magnitude() * xTriangle.GetDistanceInFront( { 1, 7, 5 } ) / 6;
        // One vertex of each triangle is enough, as the twelve first ones together touch all six
        // sides.
        xBounds.AddPoint( xA );
    }
    EXPECT_NEAR( fVolume, 6, 0.001f );
    // The turn puts the length of 3 along x, from 10 to 13, and the width of 1 along negative z.
    EXPECT_THAT( xBounds.GetMin(), Test_IsNear( { 10, 0, -1 } ) );
    EXPECT_THAT( xBounds.GetMax(), Test_IsNear( { 13, 2, 0 } ) );

    // A short list is filled as far as it goes, and the result is the number written.
    EXPECT_EQ( xBox.GetPolygons( std::span( axTriangles, 5 ), {}, nullptr ), 5 );
    EXPECT_EQ( xBox.GetPolygons( {}, {}, nullptr ), 0 );
}

TEST( Collision_Object, ARayHitsItWhereItIsPlacedUnlessSomethingIsNearer )
{
    Mireo_Collision_Box xBox( -1, 1, -1, 1, -3, 3 );
    xBox.m_sMaterialID = 1005;
    const Mireo_LOS_InputData xRay = { {}, { 1, 0, 0 } };
    // The entity and the bone start with marks: the test must clear the bone and leave the entity
    // to its caller.
    Mireo_LOS_OutputData xHit = { .m_uHitEntity = 7, .m_iHitBoneID = 4 };
    ASSERT_TRUE( xBox.LOSTest( { 10, 0, 0 }, QUARTER_TURN, xRay, xHit ) );
    // Turned, the box reaches 3 along x, so the hit is at 10 - 3 = 7; unturned it would be at 9.
    EXPECT_FLOAT_EQ( xHit.m_fDistanceToIntersection, 7 );
    EXPECT_THAT( xHit.m_xHitNormal, Test_IsNear( { -1, 0, 0 } ) );
    EXPECT_EQ( xHit.m_sMaterialID, 1005 );
    EXPECT_EQ( xHit.m_iHitBoneID, -1 );
    EXPECT_EQ( xHit.m_uHitEntity, 7u );
    // The hit now holds 7, and an equal distance isn't nearer.
    EXPECT_FALSE( xBox.LOSTest( { 10, 0, 0 }, QUARTER_TURN, xRay, xHit ) );

    // At 5 the box would be hit after 2, well before the 7 already held, so it is the flag that
    // keeps the ray from hitting it.
    for ( const uint16_t usFlag : { MIREO_POLY_NO_LOS, MIREO_POLY_BARRIER } )
    {
        xBox.m_usPolyFlags = usFlag;
        EXPECT_FALSE( xBox.LOSTest( { 5, 0, 0 }, QUARTER_TURN, xRay, xHit ) );
    }
}
