/*
 * Shapes the village's terrain as a function of place and turns it into ground, hills, water and
 * boundary walls in a scene. The constructor first samples the height function onto a grid of 49
 * by 49 points, because the meshes and height queries that follow read that grid. Inside the grid
 * heights come from its triangles, outside it from the function itself. The distance functions
 * need no object, and the height function uses the one for water to cut the bed. Heights count
 * upwards here while the world's y points down, so they are negated on the way out.
 */
#include "Village/Content_Land.h"

#include "Dynamics/Mireo_Collision_Object.h"
#include "Toolkit/Content_Noise.h"

namespace
{
// One more point than cells, since both ends need one: 4 * 12 + 1 = 49 a side, 32 / 12 = 2.67 m
// apart.
constexpr int LAND_CELLS_OF_SQUARE = 12, LAND_POINTS = CONTENT_SQUARES_ACROSS * LAND_CELLS_OF_SQUARE + 1;
constexpr float LAND_CELL = CONTENT_SQUARE_SIZE / LAND_CELLS_OF_SQUARE;
constexpr float LAND_BED_LEVEL = -1.2f;
constexpr float LAND_BARRIER_HEIGHT = 30;

constexpr Content_Rectangle LAND_LEVEL_AREA = { -40, 40, -27, 38 };
constexpr Content_Rectangle s_axPavedAreas[] = { { -13, 14, -7.5f, 12 }, { -27, 24, -2.6f, 3.4f }, { 0.4f, 3.6f, 10, 15 } };

constexpr Mireo_Vector_2 s_axHighStreet[] = { { -120, 40 }, { -76, 12 }, { -56, 4 },  { -40, 2 },  { -26, 0.4f }, { 24, 0.4f },
                                              { 40, -1 },   { 56, -3 },  { 90, -12 }, { 150, -8 }, { 256, -50 } };
constexpr Mireo_Vector_2 s_axBridgeRoad[] = { { 0, 0 }, { 0, -43 }, { -3, -48 }, { -10, -54 }, { -22, -66 }, { -50, -110 } };
constexpr Mireo_Vector_2 s_axFarmLane[] = { { -11, 8 }, { -13, 16 }, { -14, 27 }, { -15, 38 }, { -21, 48 }, { -34, 70 } };
constexpr Mireo_Vector_2 s_axBarnYard[] = { { -14, 27 }, { -23, 27 } };
constexpr Mireo_Vector_2 s_axPondPath[] = { { 27, -1 },   { 27.5f, -16 }, { 24, -23 }, { 12, -26 }, { 0, -25 },
                                            { -20, -24 }, { -36, -19 },   { -41, -8 }, { -40, 2 } };
constexpr Mireo_Vector_2 s_axChurchPath[] = { { 11, 11 }, { 22, 12 }, { 22.5f, 24 }, { 14, 28 }, { 4, 26 }, { -13, 25 } };

struct Road
{
    std::span<const Mireo_Vector_2> m_axCourse;
    float m_fHalfWidth;
};
constexpr Road s_axRoads[] = { { s_axHighStreet, 2.3f }, { s_axBridgeRoad, 1.9f }, { s_axFarmLane, 1.5f },
                               { s_axBarnYard, 3.2f },   { s_axPondPath, 0.55f },  { s_axChurchPath, 0.5f } };

constexpr Mireo_Vector_2 s_axBrook[] = { { -50, -29 }, { -40, -34 }, { -30, -37 }, { -19, -34 },
                                         { -8, -36 },  { 8, -36 },   { 18, -39 },  { 28, -38 } };
constexpr Mireo_Vector_2 s_axPond[] = { { 31, -37.5f }, { 39, -36 } };

// Takes the nearest of the joined segments. The share is clamped to a segment's ends, so a place
// beyond an end is measured to the end point and the course is rounded off there. Neighbouring
// points must differ, or the division is by zero. A course of fewer than two points leaves the
// distance huge.
float GetDistanceToCourse( std::span<const Mireo_Vector_2> axCourse, Mireo_Vector_2 xPlace )
{
    float fSquared = Mireo_Maths::LargeFloat;
    for ( size_t u = 0; u + 1 < axCourse.size(); ++u )
    {
        const Mireo_Vector_2 xAlong = axCourse[u + 1] - axCourse[u], xOffset = xPlace - axCourse[u];
        const float fShare = Content_Saturate( Mireo_Vector_2::DotProduct( xOffset, xAlong ) / xAlong.MagnitudeSquared() );
        fSquared = std::min( fSquared, ( xOffset - xAlong * fShare ).MagnitudeSquared() );
    }
    return std::sqrt( fSquared );
}

float ShapeLand( Mireo_Vector_2 xPlace )
{
    const auto [fX, fZ] = xPlace;
    // The fourth powers give contours like a rounded square: (64, 0) is 64 out and (64, 64) is 76,
    // where a circle would make it 90.5.
    const float fOut = std::sqrt( std::sqrt( fX * fX * fX * fX + fZ * fZ * fZ * fZ ) );
    const float fRolling = 3.6f * Content_Noise{ 301 }.Fractal( 50 + fX / 30, 50 + fZ / 30, 3 ) - 0.9f;
    const float fHills =
        7 * Content_SmoothStep( 42, 76, fOut ) +
        44 * Content_SmoothStep( 70, 230, fOut ) * Content_Noise{ 302 }.Fractal( 50 + fX / 120, 50 + fZ / 120, 3 );

    // The valley opens to the south-east, and lets the low sun in.
    const float fOpening =
        Content_SmoothStep( 0.45f, 0.95f, Mireo_Vector_2::DotProduct( xPlace.Normalised(), { 0.92f, -0.39f } ) );
    const float fToWater = Content_GetDistanceToWater( xPlace );
    // Two factors press the land flat to 0: one within the level area, with full relief from 14 m
    // outside it, the other within 3 m of water, so that the bed is cut into even ground.
    const float fHeight = ( std::max( fRolling, -0.3f ) + fHills * ( 1 - 0.72f * fOpening ) ) *
                          Content_SmoothStep( 0, 14, LAND_LEVEL_AREA.GetDistance( xPlace ) ) *
                          Content_SmoothStep( 3, 15, fToWater );
    // The edges are given in falling order, so the share grows towards the water. With the usual
    // cubic step it is 0.66 at the water's edge, which puts the ground at -0.8, the same as
    // CONTENT_WATER_LEVEL. Changing either level or an edge moves the visible shore.
    return fHeight + LAND_BED_LEVEL * Content_SmoothStep( 2.2f, -1.4f, fToWater );
}

// Squares count eastwards, then northwards, from the south-west: 0 begins at (-64, -64), 5 at
// (-32, -32).
Mireo_Vector_2 GetSquareCorner( int iSquare )
{
    return Mireo_Vector_2{ float( iSquare % CONTENT_SQUARES_ACROSS ), float( iSquare / CONTENT_SQUARES_ACROSS ) } *
               CONTENT_SQUARE_SIZE -
           Mireo_Vector_2{ CONTENT_VILLAGE_REACH, CONTENT_VILLAGE_REACH };
}

Content_Finish GetGroundFinish( int iMap )
{
    return { Content_Surface( CONTENT_SURFACE_GROUND + iMap ), Content_Grey( 1 ), CONTENT_SHADING_NONE };
}
}

// The index CONTENT_SQUARES selects the map of all the land. For a square, a margin of 1.07 m on
// each side makes the map 34.13 m wide.
Content_Rectangle Content_GetMapArea( int iMap )
{
    if ( iMap == CONTENT_SQUARES )
        return { -CONTENT_LAND_REACH, CONTENT_LAND_REACH, -CONTENT_LAND_REACH, CONTENT_LAND_REACH };

    // A thirty-second of the map on each side: whole texels in every smaller copy that matters.
    constexpr float MARGIN = CONTENT_SQUARE_SIZE / 30;
    const auto [fX, fZ] = GetSquareCorner( iMap );
    return { fX - MARGIN, fX + CONTENT_SQUARE_SIZE + MARGIN, fZ - MARGIN, fZ + CONTENT_SQUARE_SIZE + MARGIN };
}

// The place (10, 5) at height 2 becomes (50, -2, -127).
Mireo_Vector_3 Content_GetWorldPoint( Mireo_Vector_2 xPlace, float fHeight )
{
    return CONTENT_VILLAGE_MIDDLE + Mireo_Vector_3{ xPlace.x, -fHeight, xPlace.y };
}

// The half width comes off before the minimum is taken, since the road with the nearest centre
// line need not have the nearest edge. At (0, -20), in the middle of the bridge road, the result
// is -1.9.
float Content_GetDistanceToRoad( Mireo_Vector_2 xPlace )
{
    float fNearest = Mireo_Maths::LargeFloat;
    for ( const Road& xRoad : s_axRoads )
        fNearest = std::min( fNearest, GetDistanceToCourse( xRoad.m_axCourse, xPlace ) - xRoad.m_fHalfWidth );
    return fNearest;
}

float Content_GetDistanceToPaving( Mireo_Vector_2 xPlace )
{
    float fNearest = Mireo_Maths::LargeFloat;
    for ( const Content_Rectangle& xArea : s_axPavedAreas )
        fNearest = std::min( fNearest, xArea.GetDistance( xPlace ) );
    return fNearest;
}

float Content_GetDistanceToWater( Mireo_Vector_2 xPlace )
{
    return std::min( GetDistanceToCourse( s_axBrook, xPlace ) - 2.2f, GetDistanceToCourse( s_axPond, xPlace ) - 5.5f );
}

Content_Land::Content_Land( Content_Scene& xScene ) : m_xMiddle( xScene, CONTENT_VILLAGE_MIDDLE )
{
    // Rows run from west to east, the southernmost first, as GetHeight expects. The list must be
    // complete before AddSquare and AddHills, whose vertices take their heights from it.
    for ( int i = 0; i < LAND_POINTS * LAND_POINTS; ++i )
        m_afHeights.push_back( ShapeLand( GetSquareCorner( 0 ) +
                                          Mireo_Vector_2{ float( i % LAND_POINTS ), float( i / LAND_POINTS ) } * LAND_CELL ) );
    for ( int i = 0; i < CONTENT_SQUARES; ++i )
        AddSquare( i );
    AddWater();

    for ( const float fTurn : { 0.0f, 90.0f, 180.0f, 270.0f } )
    {
        AddHills( fTurn );
        for ( float fFrom = -CONTENT_VILLAGE_REACH; fFrom < CONTENT_VILLAGE_REACH; fFrom += CONTENT_SQUARE_SIZE )
        {
            // Each side gets four walls of 32 m. They stand 56 m out but are 128 m long together,
            // so the sides cross at the corners and leave no gap.
            const Content_Rectangle xWall = { fFrom, fFrom + CONTENT_SQUARE_SIZE, LAND_BED_LEVEL, LAND_BARRIER_HEIGHT };
            m_xMiddle.Turned( fTurn ).AddSolid( CONTENT_SURFACE_LEAVES, Content_Site::GetCorners( xWall, CONTENT_PLAY_REACH ),
                                                MIREO_POLY_BARRIER );
        }
    }
}

// Within the fine ground it is the height of the very triangles.
float Content_Land::GetHeight( Mireo_Vector_2 xPlace ) const
{
    const auto [fX, fZ] = ( xPlace - GetSquareCorner( 0 ) ) / LAND_CELL;
    // The last row and column count as outside, because the sum below reads one point further east
    // and north.
    if ( std::min( fX, fZ ) < 0 || std::max( fX, fZ ) >= LAND_POINTS - 1 )
        return ShapeLand( xPlace );
    const float* const pfRow = &m_afHeights[size_t( fZ ) * LAND_POINTS + size_t( fX )];
    const float fEast = fX - float( int( fX ) ), fNorth = fZ - float( int( fZ ) );
    // A cell is split along the diagonal from its south-east to its north-west point, which must
    // be the one the mesh is cut along. At fEast 0.75 and fNorth 0.5 the weights are 0, 0.5, 0.25
    // and 0.25, in the order of the sum. In either half they add up to 1.
    const float fNearShare = std::max( 1 - fEast - fNorth, 0.0f ), fFarShare = std::max( fEast + fNorth - 1, 0.0f );
    return pfRow[0] * fNearShare + pfRow[1] * ( fEast - fFarShare ) + pfRow[LAND_POINTS] * ( fNorth - fFarShare ) +
           pfRow[LAND_POINTS + 1] * fFarShare;
}

Mireo_Vector_3 Content_Land::GetNormal( Mireo_Vector_2 xPlace ) const
{
    // The falls are measured over one cell, half of it to each side. Ground that drops 2.67 m
    // eastwards over that span gives (0.71, -0.71, 0), which leans downhill and, as y points down,
    // upwards.
    const auto fnFall = [&]( Mireo_Vector_2 xStep ) { return GetHeight( xPlace - xStep ) - GetHeight( xPlace + xStep ); };
    return Mireo_Vector_3{ fnFall( { LAND_CELL / 2, 0 } ), -LAND_CELL, fnFall( { 0, LAND_CELL / 2 } ) }.Normalised();
}

// One divisor serves both axes because every map area is square. A square's south-west corner
// lands at 1/32 of its map and the north-east one at 31/32.
Content_Vertex Content_Land::MakeVertex( Mireo_Vector_2 xPlace, int iMap ) const
{
    const Content_Rectangle xArea = Content_GetMapArea( iMap );
    return { Content_GetWorldPoint( xPlace, GetHeight( xPlace ) ),
             ( xPlace - Mireo_Vector_2{ xArea.m_fLeft, xArea.m_fBottom } ) / ( xArea.m_fRight - xArea.m_fLeft ) };
}

void Content_Land::AddSquare( int iSquare ) const
{
    constexpr int POINTS = LAND_CELLS_OF_SQUARE + 1;
    std::vector<Content_Vertex> axVertices;
    // Neighbouring squares repeat the points of their common edge at the same heights, so the
    // meshes meet.
    for ( int i = 0; i < POINTS * POINTS; ++i )
        axVertices.push_back( MakeVertex(
            GetSquareCorner( iSquare ) + Mireo_Vector_2{ float( i % POINTS ), float( i / POINTS ) } * LAND_CELL, iSquare ) );
    Content_Piece xPiece{ GetGroundFinish( iSquare ), {} };
    xPiece.m_xMesh.AddGrid( axVertices, POINTS );

    // Paving is only painted on, but it sounds like stone.
    Content_Scene& xScene = m_xMiddle.GetScene();
    // Taken before the piece is added, so that only the solids it brings can change their surface.
    const size_t uFirstSolid = xScene.m_axSolids.size();
    xScene.Add( std::move( xPiece ) );
    for ( Content_Solid& xSolid : std::span( xScene.m_axSolids ).subspan( uFirstSolid ) )
    {
        const Mireo_Vector_3 xMiddle =
            ( xSolid.m_axCorners[0] + xSolid.m_axCorners[1] + xSolid.m_axCorners[2] ) / 3 - CONTENT_VILLAGE_MIDDLE;
        if ( Content_GetDistanceToPaving( { xMiddle.x, xMiddle.z } ) < 0 )
            xSolid.m_eSurface = CONTENT_SURFACE_MASONRY;
    }
}

// A quarter of the land around the fine ground. It begins underneath that, so that no crack opens between the two.
void Content_Land::AddHills( float fTurn ) const
{
    constexpr int COLUMNS = 17;
    constexpr float REACHES[] = { CONTENT_VILLAGE_REACH - 4, CONTENT_VILLAGE_REACH, 74, 88, 108, 134, 166, 204,
                                  CONTENT_LAND_REACH - 2 };
    constexpr float TUCKED_UNDER = 1.5f;
    std::vector<Content_Vertex> axVertices;
    for ( const float fReach : REACHES )
    {
        for ( int i = 0; i < COLUMNS; ++i )
        {
            // The first component runs from -1 to 1, so each row is one side of a square and ends
            // on the corners it shares with the next quarters. At 64 m out the points are 8 m
            // apart, on every third point of the fine ground.
            const Mireo_Vector_3 xOut =
                m_xMiddle.Turned( fTurn ).DirectionToWorld( { 2 * float( i ) / ( COLUMNS - 1 ) - 1, 0, 1 } ) * fReach;
            axVertices.push_back( MakeVertex( { xOut.x, xOut.z }, CONTENT_SQUARES ) );
            axVertices.back().m_xPosition.y += fReach < CONTENT_VILLAGE_REACH ? TUCKED_UNDER : 0;
        }
    }
    Content_Piece xPiece{ GetGroundFinish( CONTENT_SQUARES ), {} };
    xPiece.m_xMesh.AddGrid( axVertices, COLUMNS );
    m_xMiddle.GetScene().Add( std::move( xPiece ) );
}

void Content_Land::AddWater() const
{
    constexpr Content_Finish WATER = { CONTENT_SURFACE_WATER, Content_Grey( 1 ), CONTENT_SHADING_NONE, false };
    // It has to be above zero, or the loops would not end.
    const float fCell = Content_GetRepeatLength( CONTENT_SURFACE_WATER ); // whole repeats: then the waves meet
    for ( float fZ = -CONTENT_VILLAGE_REACH; fZ < CONTENT_VILLAGE_REACH; fZ += fCell )
    {
        for ( float fX = -CONTENT_VILLAGE_REACH; fX < CONTENT_VILLAGE_REACH; fX += fCell )
        {
            // No point of a tile is further from its centre than 0.71 of its side, so 0.9 takes in
            // every tile that touches the water, with some to spare.
            if ( Content_GetDistanceToWater( { fX + fCell / 2, fZ + fCell / 2 } ) < 0.9f * fCell )
                m_xMiddle.AddBox( WATER, { fX, fX + fCell, LAND_BED_LEVEL, CONTENT_WATER_LEVEL, fZ, fZ + fCell }, CONTENT_TOP );
        }
    }
}
