#include "Levels/Content_Land.h"

#include "Dynamics/Mireo_Collision_Object.h"
#include "Levels/Content_Ground.h"
#include "Levels/Content_Rock.h"

namespace
{
constexpr float LAND_BED_LEVEL = -1.2f;
constexpr float LAND_BARRIER_HEIGHT = 30;
constexpr float LAND_LEVEL = 0.76f; // the least levelness of what its maps show well

Content_Finish GetGroundFinish( int iMap )
{
    return { Content_Surface( CONTENT_SURFACE_GROUND + iMap ), Content_Grey( 1 ), CONTENT_SHADING_NONE };
}

float GetLevelnessOf( const std::array<Content_Vertex, 3>& axCorners )
{
    const Mireo_Vector_3& xFoot = axCorners[0].m_xPosition;
    return -Mireo_Vector_3::CrossProduct( axCorners[1].m_xPosition - xFoot, axCorners[2].m_xPosition - xFoot ).Normalised().y;
}

// The same for both triangles of a cell of the ground.
Mireo_Vector_3 GetMiddleOfCell( const std::array<Content_Vertex, 3>& axCorners )
{
    Mireo_AABB xBox = Mireo_AABB::FromMinMax( axCorners[0].m_xPosition, axCorners[0].m_xPosition );
    xBox.AddPoint( axCorners[1].m_xPosition );
    xBox.AddPoint( axCorners[2].m_xPosition );
    return xBox.GetCentre();
}
}

Content_Land::Content_Land( const Content_Region& xRegion, Content_Scene& xScene )
    : m_xRegion( xRegion ), m_fCell( xRegion.m_fSquareSize / float( xRegion.m_iCellsOfSquare ) ),
      m_iPointsAcross( xRegion.GetSquaresAcross() * xRegion.m_iCellsOfSquare + 1 ),
      m_iRows( xRegion.GetNumberOfSquares() / xRegion.GetSquaresAcross() * xRegion.m_iCellsOfSquare + 1 ),
      m_xMiddle( xScene, xRegion.m_xOrigin )
{
    for ( int i = 0; i < m_iPointsAcross * m_iRows; ++i )
        m_afHeights.push_back( Shape( xRegion.GetSquareCorner( 0 ) +
                                      Mireo_Vector_2{ float( i % m_iPointsAcross ), float( i / m_iPointsAcross ) } * m_fCell ) );
    for ( int i = 0; i < xRegion.GetNumberOfSquares(); ++i )
        AddSquare( i );
    AddWater();

    for ( const float fTurn : { 0.0f, 90.0f, 180.0f, 270.0f } )
    {
        AddHills( fTurn );
        AddBarrier( fTurn );
    }
}

float Content_Land::Shape( Mireo_Vector_2 xPlace ) const
{
    // An even slope on both sides of the waterline: only so do the ground's large cells meet the water in a smooth line.
    constexpr float BANK = 3, SHALLOWS = BANK * ( LAND_BED_LEVEL / Content_Region::WATER_LEVEL - 1 );
    const float fToWater = m_xRegion.GetDistanceToWater( xPlace );
    return m_xRegion.m_pfnGetHeight( xPlace ) * Content_SmoothStep( BANK, 15, fToWater ) +
           LAND_BED_LEVEL * Content_Saturate( ( BANK - fToWater ) / ( BANK + SHALLOWS ) );
}

// On the side that somebody with that turn looks at, from -1 at its left to 1 at its right.
Mireo_Vector_2 Content_Land::GetOutward( float fTurn, float fAcross, float fBeyondGround ) const
{
    const Mireo_Vector_3 xOut = m_xMiddle.Turned( fTurn ).DirectionToWorld( { fAcross, 0, 1 } );
    const Mireo_Vector_2 xReach = m_xRegion.m_xGround.Grown( fBeyondGround ).GetSize() / 2;
    return m_xRegion.m_xGround.GetCentre() + Mireo_Vector_2{ xOut.x * xReach.x, xOut.z * xReach.y };
}

// Within the fine ground it is the height of the very triangles.
float Content_Land::GetHeight( Mireo_Vector_2 xPlace ) const
{
    const auto [fX, fZ] = ( xPlace - m_xRegion.GetSquareCorner( 0 ) ) / m_fCell;
    if ( std::min( fX, fZ ) < 0 || fX >= float( m_iPointsAcross - 1 ) || fZ >= float( m_iRows - 1 ) )
        return Shape( xPlace );
    const float* const pfRow = &m_afHeights[size_t( fZ ) * m_iPointsAcross + size_t( fX )];
    const float fEast = fX - float( int( fX ) ), fNorth = fZ - float( int( fZ ) );
    const float fNearShare = std::max( 1 - fEast - fNorth, 0.0f ), fFarShare = std::max( fEast + fNorth - 1, 0.0f );
    return pfRow[0] * fNearShare + pfRow[1] * ( fEast - fFarShare ) + pfRow[m_iPointsAcross] * ( fNorth - fFarShare ) +
           pfRow[m_iPointsAcross + 1] * fFarShare;
}

Mireo_Vector_3 Content_Land::GetNormal( Mireo_Vector_2 xPlace ) const
{
    const auto fnFall = [&]( Mireo_Vector_2 xStep ) { return GetHeight( xPlace - xStep ) - GetHeight( xPlace + xStep ); };
    return Mireo_Vector_3{ fnFall( { m_fCell / 2, 0 } ), -m_fCell, fnFall( { 0, m_fCell / 2 } ) }.Normalised();
}

Content_Vertex Content_Land::MakeVertex( Mireo_Vector_2 xPlace, int iMap ) const
{
    const Content_Rectangle xArea = m_xRegion.GetMapArea( iMap );
    return { m_xRegion.GetWorldPoint( xPlace, GetHeight( xPlace ) ),
             ( xPlace - Mireo_Vector_2{ xArea.m_fLeft, xArea.m_fBottom } ) / ( xArea.m_fRight - xArea.m_fLeft ) };
}

void Content_Land::AddSquare( int iSquare ) const
{
    const int iPoints = m_xRegion.m_iCellsOfSquare + 1;
    std::vector<Content_Vertex> axVertices;
    for ( int i = 0; i < iPoints * iPoints; ++i )
        axVertices.push_back( MakeVertex( m_xRegion.GetSquareCorner( iSquare ) +
                                              Mireo_Vector_2{ float( i % iPoints ), float( i / iPoints ) } * m_fCell,
                                          iSquare ) );
    Content_Piece xPiece{ GetGroundFinish( iSquare ), {} };
    xPiece.m_xMesh.AddGrid( axVertices, iPoints );
    if ( m_xRegion.m_xCliffs )
        m_xMiddle.GetScene().Add( TakeCliffs( xPiece.m_xMesh ) );

    // Paving and roads are only painted on, but they sound like stone and gravel. Snow covers roads.
    Content_Scene& xScene = m_xMiddle.GetScene();
    const size_t uFirstSolid = xScene.m_axSolids.size();
    xScene.Add( std::move( xPiece ) );
    for ( Content_Solid& xSolid : std::span( xScene.m_axSolids ).subspan( uFirstSolid ) )
    {
        const Mireo_Vector_3 xMiddle =
            ( xSolid.m_axCorners[0] + xSolid.m_axCorners[1] + xSolid.m_axCorners[2] ) / 3 - m_xRegion.m_xOrigin;
        if ( m_xRegion.GetDistanceToPaving( { xMiddle.x, xMiddle.z } ) < 0 )
            xSolid.m_eSurface = CONTENT_SURFACE_MASONRY;
        else if ( m_xRegion.m_xColours.m_bGrit && m_xRegion.GetDistanceToRoad( { xMiddle.x, xMiddle.z } ) < 0 )
            xSolid.m_eSurface = CONTENT_SURFACE_GRAVEL;
    }
}

// How far up the ground looks in one of its triangles.
float Content_Land::GetLevelness( Mireo_Vector_2 xPlace ) const
{
    const float fStep = m_fCell / 50;
    const float fHeight = GetHeight( xPlace );
    return 1 / std::hypot( 1, ( GetHeight( xPlace + Mireo_Vector_2{ fStep, 0 } ) - fHeight ) / fStep,
                           ( GetHeight( xPlace + Mireo_Vector_2{ 0, fStep } ) - fHeight ) / fStep );
}

// As the far map shows it, and the cliffs.
float Content_Land::GetRockShare( Mireo_Vector_2 xPlace ) const
{
    return m_xRegion.m_pfnGetRock ? m_xRegion.m_pfnGetRock( xPlace ).a : 0;
}

// How far rock has come through at a vertex of the ground.
float Content_Land::GetBareness( Mireo_Vector_2 xPlace ) const
{
    constexpr float STEEP = 0.62f; // levelness of what is all rock

    // One place in each triangle round a vertex of the fine ground.
    constexpr Mireo_Vector_2 AROUND[] = { { 0.2f, 0.2f },  { -0.2f, -0.2f }, { -0.2f, 0.6f },
                                          { -0.6f, 0.2f }, { 0.2f, -0.6f },  { 0.6f, -0.2f } };
    float fLevelness = 0;
    for ( const Mireo_Vector_2 xOffset : AROUND )
        fLevelness = std::max( fLevelness, GetLevelness( xPlace + xOffset * m_fCell ) );
    return Content_SmoothStep( LAND_LEVEL, STEEP, fLevelness );
}

// The steep triangles, and those where rock comes through. Where there is less of either, their colour goes over into that of the
// ground.
Content_Piece Content_Land::TakeCliffs( Content_Mesh& xGround ) const
{
    constexpr float SHEER = 0.6f;      // levelness of a cell that is rock, even where level ground is all round it
    constexpr float ALL_ROCK = 0.5f;   // and of a triangle that no ground covers
    constexpr float LEAST_ROCK = 0.4f; // at a corner: less than this stays under the ground

    std::vector<float> afBareness, afRock;
    for ( const Content_Vertex& xVertex : xGround.m_axVertices )
    {
        const Mireo_Vector_2 xPlace = m_xRegion.GetPlace( xVertex.m_xPosition );
        afBareness.push_back( GetBareness( xPlace ) );
        afRock.push_back( GetRockShare( xPlace ) );
    }

    Content_Piece xCliffs{ *m_xRegion.m_xCliffs, {} };
    std::erase_if( xGround.m_axTriangles, [&]( const Content_Mesh::Triangle& xTriangle ) {
        const auto [uA, uB, uC] = xTriangle;
        std::array axCorners = { xGround.m_axVertices[uA], xGround.m_axVertices[uB], xGround.m_axVertices[uC] };
        const float fLevelness = GetLevelnessOf( axCorners );
        const bool bSheer = -GetNormal( m_xRegion.GetPlace( GetMiddleOfCell( axCorners ) ) ).y < SHEER;
        const bool bSteep = fLevelness <= LAND_LEVEL && std::max( { afBareness[uA], afBareness[uB], afBareness[uC] } ) > 0;
        if ( !bSheer && !bSteep && std::max( { afRock[uA], afRock[uB], afRock[uC] } ) < LEAST_ROCK )
            return false;

        Content_WrapInRock( axCorners );
        const auto uFirst = uint32_t( xCliffs.m_xMesh.m_axVertices.size() );
        xCliffs.m_xMesh.m_axVertices.insert( xCliffs.m_xMesh.m_axVertices.end(), axCorners.begin(), axCorners.end() );
        xCliffs.m_xMesh.m_axTriangles.push_back( { uFirst, uFirst + 1, uFirst + 2 } );
        for ( const uint32_t uCorner : xTriangle )
        {
            const Mireo_Vector_3& xPoint = xGround.m_axVertices[uCorner].m_xPosition;
            const Mireo_Vector_2 xPlace = m_xRegion.GetPlace( xPoint );
            const float fBare =
                std::max( { afBareness[uCorner], afRock[uCorner], Content_SmoothStep( LAND_LEVEL, ALL_ROCK, fLevelness ) } );
            xCliffs.m_axTints.push_back( Content_Mix( Content_CoverRock( Content_GetGroundColour( m_xRegion, xPlace ) ),
                                                      Content_GetRockTint( xPoint ), fBare ) );
        }
        return true;
    } );
    return xCliffs;
}

// A quarter of the land around the fine ground.
void Content_Land::AddHills( float fTurn ) const
{
    constexpr float BEYOND[] = { 10, 24, 44, 70, 102, 140, Content_Region::HILLS_WIDTH - 2 };
    const int iColumns = m_xRegion.m_iCellsOfHills + 1;
    std::vector<Content_Vertex> axVertices;
    for ( const float fBeyond : BEYOND )
    {
        for ( int i = 0; i < iColumns; ++i )
            axVertices.push_back( MakeVertex( GetOutward( fTurn, 2 * float( i ) / float( iColumns - 1 ) - 1, fBeyond ),
                                              m_xRegion.GetNumberOfSquares() ) );
    }
    Content_Piece xPiece{ GetGroundFinish( m_xRegion.GetNumberOfSquares() ), {} };
    xPiece.m_xMesh.AddGrid( axVertices, iColumns );
    AddSeam( xPiece.m_xMesh, fTurn, iColumns - 1 );
    if ( m_xRegion.m_xCliffs )
        m_xMiddle.GetScene().Add( TakeCliffs( xPiece.m_xMesh ) );
    m_xMiddle.GetScene().Add( std::move( xPiece ) );
}

// From the vertices at the fine ground's edge to the first row of the hills, which has fewer.
void Content_Land::AddSeam( Content_Mesh& xHills, float fTurn, int iHillCells ) const
{
    const int iCells = ( std::fmod( fTurn, 180.0f ) == 0 ? m_iPointsAcross : m_iRows ) - 1;
    const auto uEdge = uint32_t( xHills.m_axVertices.size() );
    for ( int i = 0; i <= iCells; ++i )
    {
        const Mireo_Vector_2 xPlace = GetOutward( fTurn, 2 * float( i ) / float( iCells ) - 1, 0 );
        xHills.m_axVertices.push_back( MakeVertex( xPlace, m_xRegion.GetNumberOfSquares() ) );
        xHills.m_axVertices.back().m_xNormal = GetNormal( xPlace );
    }
    for ( int i = 0, iHill = 0; i < iCells || iHill < iHillCells; )
    {
        const uint32_t uHere = uEdge + uint32_t( i ), uOut = uint32_t( iHill );
        const bool bAlongEdge = i < iCells && ( 2 * i + 1 ) * iHillCells <= ( 2 * iHill + 1 ) * iCells;
        xHills.m_axTriangles.push_back( { uHere, bAlongEdge ? uHere + 1 : uOut + 1, uOut } );
        ++( bAlongEdge ? i : iHill );
    }
}

// A wall for each square, so that each goes to its own module.
void Content_Land::AddBarrier( float fTurn ) const
{
    const Mireo_Vector_2 xSize = m_xRegion.m_xGround.GetSize(), xCentre = m_xRegion.m_xGround.GetCentre();
    const bool bAcross = std::fmod( fTurn, 180.0f ) == 0;
    const float fHalfLength = ( bAcross ? xSize.x : xSize.y ) / 2;
    const float fReach = ( bAcross ? xSize.y : xSize.x ) / 2 - Content_Region::EDGE_WIDTH;
    const Content_Site xSite = m_xMiddle.At( { xCentre.x, 0, xCentre.y }, fTurn );
    for ( float fFrom = -fHalfLength; fFrom < fHalfLength; fFrom += m_xRegion.m_fSquareSize )
    {
        const Content_Rectangle xWall = { fFrom, fFrom + m_xRegion.m_fSquareSize, LAND_BED_LEVEL,
                                          m_xRegion.m_fHighestPlace + LAND_BARRIER_HEIGHT };
        xSite.AddSolid( CONTENT_SURFACE_LEAVES, Content_Site::GetCorners( xWall, fReach ), MIREO_POLY_BARRIER );
    }
}

void Content_Land::AddWater() const
{
    constexpr Content_Finish WATER = { CONTENT_SURFACE_WATER, Content_Grey( 1 ), CONTENT_SHADING_NONE, false };
    const float fCell = Content_GetRepeatLength( CONTENT_SURFACE_WATER ); // whole repeats: then the waves meet
    const Content_Rectangle& xGround = m_xRegion.m_xGround;
    for ( float fZ = xGround.m_fBottom; fZ < xGround.m_fTop; fZ += fCell )
    {
        for ( float fX = xGround.m_fLeft; fX < xGround.m_fRight; fX += fCell )
        {
            if ( m_xRegion.GetDistanceToWater( { fX + fCell / 2, fZ + fCell / 2 } ) < 0.9f * fCell )
                m_xMiddle.AddBox( WATER, { fX, fX + fCell, LAND_BED_LEVEL, Content_Region::WATER_LEVEL, fZ, fZ + fCell },
                                  CONTENT_TOP );
        }
    }
}
