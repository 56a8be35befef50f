#include "Levels/Content_Land.h"

#include "Dynamics/Mireo_Collision_Object.h"
#include "Levels/Content_Relief.h"
#include "Levels/Content_Rock.h"

namespace
{
constexpr float LAND_BED_LEVEL = -1.0f;
constexpr float LAND_BARRIER_HEIGHT = 30;
constexpr float TOO_STEEP = 1; // metres of rise in one: nobody can walk up there

// Metres from the fine ground to the rows of the hills' vertices.
constexpr float LAND_HILL_ROWS[] = { 0, 10, 24, 44, 70, 102, 140, Content_Region::HILLS_WIDTH - 2 };

Content_Finish GetGroundFinish( const Content_Region& xRegion, int iMap )
{
    return { Content_Surface( CONTENT_SURFACE_GROUND + iMap ), Content_Grey( 1 / xRegion.GetExposure() ), CONTENT_SHADING_NONE };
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
    FindRock();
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

void Content_Land::FindRock()
{
    constexpr float LEAST_ROCK = 0.25f; // less never shows
    constexpr int LOOKS = 4;            // along each side of a cell
    constexpr float FRINGE = 0.6f;      // metres over which it fades
    if ( !m_xRegion.m_pfnGetRockShare )
        return;
    const int iAcross = LOOKS * ( m_iPointsAcross - 1 ), iRows = LOOKS * ( m_iRows - 1 );
    m_abRocky.resize( size_t( m_iPointsAcross - 1 ) * ( m_iRows - 1 ) * 2 );
    for ( int i = 0; i < iAcross * iRows; ++i )
    {
        const Mireo_Vector_2 xPlace =
            m_xRegion.GetSquareCorner( 0 ) +
            Mireo_Vector_2{ float( i % iAcross ) + 0.5f, float( i / iAcross ) + 0.5f } * ( m_fCell / LOOKS );
        if ( m_xRegion.GetRockShare( xPlace ) < LEAST_ROCK )
            continue;
        for ( const Mireo_Vector_2 xOut : { Mireo_Vector_2{ FRINGE, 0 }, { -FRINGE, 0 }, { 0, FRINGE }, { 0, -FRINGE } } )
        {
            if ( m_xRegion.m_xGround.GetDistance( xPlace + xOut ) < 0 )
                m_abRocky[GetTriangle( xPlace + xOut )] = true;
        }
    }
}

int Content_Land::GetTriangle( Mireo_Vector_2 xPlace ) const
{
    const auto [fX, fZ] = ( xPlace - m_xRegion.GetSquareCorner( 0 ) ) / m_fCell;
    const int iX = int( fX ), iZ = int( fZ );
    const float fEast = fX - float( iX ), fNorth = fZ - float( iZ );
    return 2 * ( iZ * ( m_iPointsAcross - 1 ) + iX ) + ( IsCutNorthEast( iX, iZ ) ? fNorth > fEast : fEast + fNorth > 1 );
}

// Along a cliff's edge and foot, not across them: else both would be saws.
bool Content_Land::IsCutNorthEast( int iX, int iZ ) const
{
    const float* const pfRow = &m_afHeights[size_t( iZ ) * m_iPointsAcross + iX];
    const float* const pfNext = pfRow + m_iPointsAcross;
    return m_xRegion.m_pfnGetRockShare && std::abs( pfRow[0] - pfNext[1] ) < std::abs( pfRow[1] - pfNext[0] );
}

bool Content_Land::IsRocky( Mireo_Vector_2 xPlace ) const
{
    return !m_abRocky.empty() && m_xRegion.m_xGround.GetDistance( xPlace ) < 0 && m_abRocky[GetTriangle( xPlace )];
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
    if ( IsCutNorthEast( int( fX ), int( fZ ) ) )
        return pfRow[0] * ( 1 - std::max( fEast, fNorth ) ) + pfRow[1] * std::max( fEast - fNorth, 0.0f ) +
               pfRow[m_iPointsAcross] * std::max( fNorth - fEast, 0.0f ) + pfRow[m_iPointsAcross + 1] * std::min( fEast, fNorth );
    const float fNearShare = std::max( 1 - fEast - fNorth, 0.0f ), fFarShare = std::max( fEast + fNorth - 1, 0.0f );
    return pfRow[0] * fNearShare + pfRow[1] * ( fEast - fFarShare ) + pfRow[m_iPointsAcross] * ( fNorth - fFarShare ) +
           pfRow[m_iPointsAcross + 1] * fFarShare;
}

// Each row is as long as the land is wide there, and has equally many vertices.
float Content_Land::GetHillsHeight( Mireo_Vector_2 xPlace ) const
{
    const Mireo_Vector_2 xHalf = m_xRegion.m_xGround.GetSize() / 2, xOut = xPlace - m_xRegion.m_xGround.GetCentre();
    const Mireo_Vector_2 xBeyond{ std::abs( xOut.x ) - xHalf.x, std::abs( xOut.y ) - xHalf.y };
    const bool bEastOrWest = xBeyond.x > xBeyond.y;
    const float fBeyond = std::max( xBeyond.x, xBeyond.y );
    if ( fBeyond <= 0 )
        return GetHeight( xPlace );

    const auto uRow = size_t( std::ranges::upper_bound( LAND_HILL_ROWS, fBeyond ) - LAND_HILL_ROWS );
    if ( uRow == std::size( LAND_HILL_ROWS ) )
        return Shape( xPlace );
    const float fCells = float( m_xRegion.m_iCellsOfHills );
    const float fAcross = bEastOrWest ? xOut.y / ( xHalf.y + fBeyond ) : xOut.x / ( xHalf.x + fBeyond );
    const float fColumn = ( fAcross + 1 ) / 2 * fCells, fLeft = std::min( std::floor( fColumn ), fCells - 1 );
    const auto fnGetRow = [&]( float fRow ) {
        const auto fnGetVertex = [&]( float fOfColumn ) {
            const float fAlong = 2 * fOfColumn / fCells - 1;
            const Mireo_Vector_2 xReach = xHalf + Mireo_Vector_2{ fRow, fRow };
            return Shape( m_xRegion.m_xGround.GetCentre() +
                          ( bEastOrWest ? Mireo_Vector_2{ std::copysign( xReach.x, xOut.x ), fAlong * xReach.y }
                                        : Mireo_Vector_2{ fAlong * xReach.x, std::copysign( xReach.y, xOut.y ) } ) );
        };
        return Content_Mix( fnGetVertex( fLeft ), fnGetVertex( fLeft + 1 ), fColumn - fLeft );
    };
    const float fFrom = LAND_HILL_ROWS[uRow - 1], fTo = LAND_HILL_ROWS[uRow];
    return Content_Mix( fnGetRow( fFrom ), fnGetRow( fTo ), ( fBeyond - fFrom ) / ( fTo - fFrom ) );
}

bool Content_Land::IsUnderWater( Mireo_Vector_2 xPlace ) const
{
    return GetHeight( xPlace ) < Content_Region::WATER_LEVEL && m_xRegion.GetDistanceToWater( xPlace ) < 1;
}

Mireo_Vector_3 Content_Land::GetNormal( Mireo_Vector_2 xPlace ) const
{
    const auto fnFall = [&]( Mireo_Vector_2 xStep ) { return GetHeight( xPlace - xStep ) - GetHeight( xPlace + xStep ); };
    return Mireo_Vector_3{ fnFall( { m_fCell / 2, 0 } ), -m_fCell, fnFall( { 0, m_fCell / 2 } ) }.Normalised();
}

void Content_Land::AddSquare( int iSquare )
{
    const Content_Mesh xWhole = MakeSquare( iSquare );
    std::vector<bool> abHidden( xWhole.m_axTriangles.size() ); // under rock
    if ( m_xRegion.m_pfnGetRockShare )
    {
        // Squares that meet must have the same normals there.
        Content_Mesh xSlope = xWhole;
        for ( Content_Vertex& xVertex : xSlope.m_axVertices )
            xVertex.m_xNormal = GetNormal( m_xRegion.GetPlace( xVertex.m_xPosition ) );
        abHidden = Content_AddRelief( *this, xSlope, { 0.2f, 4.5f, 1.8f, TOO_STEEP, true } );
    }

    Content_Scene& xScene = m_xMiddle.GetScene();
    const size_t uFirstSolid = xScene.m_axSolids.size();
    for ( const bool bRocky : { false, true } )
    {
        Content_Piece xPiece{ GetGroundFinish( m_xRegion, iSquare + ( bRocky ? m_xRegion.GetNumberOfMaps() : 0 ) ), xWhole };
        Content_Mesh xHidden;
        xPiece.m_xMesh.m_axTriangles.clear();
        for ( size_t u = 0; u < xWhole.m_axTriangles.size(); ++u )
        {
            Mireo_Vector_3 xSum = {};
            for ( const uint32_t uCorner : xWhole.m_axTriangles[u] )
                xSum += xWhole.m_axVertices[uCorner].m_xPosition;
            if ( IsRocky( m_xRegion.GetPlace( xSum / 3 ) ) == bRocky )
                ( abHidden[u] ? xHidden : xPiece.m_xMesh ).m_axTriangles.push_back( xWhole.m_axTriangles[u] );
        }
        if ( !xPiece.m_xMesh.m_axTriangles.empty() )
            xScene.Add( xPiece );
        if ( !xHidden.m_axTriangles.empty() )
        {
            xPiece.m_xMesh.m_axTriangles = xHidden.m_axTriangles;
            xScene.AddSolids( xPiece );
        }
    }
    for ( Content_Solid& xSolid : std::span( xScene.m_axSolids ).subspan( uFirstSolid ) )
        ChooseSurface( xSolid );
}

// With its sheet. Each cell is cut as the heights between its vertices are reckoned.
Content_Mesh Content_Land::MakeSquare( int iSquare )
{
    const int iPoints = m_xRegion.m_iCellsOfSquare + 1;
    std::vector<Content_Sheet::Point> axPoints;
    for ( int i = 0; i < iPoints * iPoints; ++i )
    {
        const Mireo_Vector_2 xPlace =
            m_xRegion.GetSquareCorner( iSquare ) + Mireo_Vector_2{ float( i % iPoints ), float( i / iPoints ) } * m_fCell;
        axPoints.push_back( { xPlace, GetHeight( xPlace ) } );
    }
    const Content_Sheet& xSheet = m_axSheets.emplace_back( axPoints, iPoints );
    std::vector<Content_Vertex> axVertices;
    for ( int i = 0; i < iPoints * iPoints; ++i )
        axVertices.push_back( { m_xRegion.GetWorldPoint( axPoints[i].m_xPlace, axPoints[i].m_fHeight ), xSheet.GetUV( i ) } );

    Content_Mesh xMesh;
    xMesh.AddGrid( axVertices, iPoints );
    for ( size_t u = 0; u < xMesh.m_axTriangles.size(); u += 2 )
    {
        Content_Mesh::Triangle &xFirst = xMesh.m_axTriangles[u], &xSecond = xMesh.m_axTriangles[u + 1];
        const auto [fX, fZ] = ( axPoints[xFirst[0]].m_xPlace - m_xRegion.GetSquareCorner( 0 ) ) / m_fCell;
        const uint32_t uHere = xFirst[0], uNorth = xFirst[2], uAcross = xSecond[2];
        if ( IsCutNorthEast( int( std::lround( fX ) ), int( std::lround( fZ ) ) ) )
        {
            xFirst[2] = uAcross;
            xSecond = { uHere, uAcross, uNorth };
        }
    }
    return xMesh;
}

// Paving and roads are only painted on, but they sound like stone and gravel. Snow covers roads.
void Content_Land::ChooseSurface( Content_Solid& xTriangle ) const
{
    const Mireo_Vector_2 xMiddle =
        m_xRegion.GetPlace( ( xTriangle.m_axCorners[0] + xTriangle.m_axCorners[1] + xTriangle.m_axCorners[2] ) / 3 );
    if ( IsUnderWater( xMiddle ) )
        xTriangle.m_eSurface = CONTENT_SURFACE_BED;
    else if ( IsRocky( xMiddle ) && m_xRegion.GetRockShare( xMiddle ) > 0.5f )
        xTriangle.m_eSurface = CONTENT_SURFACE_ROCK;
    else if ( m_xRegion.GetDistanceToPaving( xMiddle ) < 0 )
        xTriangle.m_eSurface = CONTENT_SURFACE_MASONRY;
    else if ( m_xRegion.m_xColours.m_bGrit && m_xRegion.GetDistanceToRoad( xMiddle ) < 0 )
        xTriangle.m_eSurface = CONTENT_SURFACE_GRAVEL;
}

// A quarter of the land around the fine ground.
void Content_Land::AddHills( float fTurn )
{
    const int iColumns = m_xRegion.m_iCellsOfHills + 1;
    const float fEdge = ( GetOutward( fTurn, 1, 0 ) - GetOutward( fTurn, -1, 0 ) ).Magnitude();
    std::vector<Content_Sheet::Point> axPoints;
    for ( const float fBeyond : LAND_HILL_ROWS )
    {
        for ( int i = 0; i < iColumns; ++i )
        {
            const Mireo_Vector_2 xPlace = GetOutward( fTurn, 2 * float( i ) / float( iColumns - 1 ) - 1, fBeyond );
            // The land's, there: as much coarser as the map gets across, it gets outwards.
            const float fWidth = fEdge + 2 * fBeyond;
            axPoints.push_back( { xPlace, GetHeight( xPlace ), 1 / fWidth } );
        }
    }
    const int iMap = int( m_axSheets.size() );
    const Content_Sheet& xSheet = m_axSheets.emplace_back( axPoints, iColumns );
    std::vector<Content_Vertex> axVertices;
    for ( int i = iColumns; i < std::ssize( axPoints ); ++i )
        axVertices.push_back( { m_xRegion.GetWorldPoint( axPoints[i].m_xPlace, axPoints[i].m_fHeight ), xSheet.GetUV( i ) } );
    Content_Piece xPiece{ GetGroundFinish( m_xRegion, iMap ), {} };
    xPiece.m_xMesh.AddGrid( axVertices, iColumns );
    AddSeam( xPiece.m_xMesh, fTurn, iColumns - 1 );
    if ( m_xRegion.m_pfnGetRockShare )
        Content_AddRelief( *this, xPiece.m_xMesh, { 0.4f, 8, 2.2f, 0.4f, false } );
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
        const int iHill = std::min( i * iHillCells / iCells, iHillCells - 1 );
        const float fShare = float( i * iHillCells ) / float( iCells ) - float( iHill );
        xHills.m_axVertices.push_back(
            { m_xRegion.GetWorldPoint( xPlace, GetHeight( xPlace ) ),
              Content_Mix( m_axSheets.back().GetUV( iHill ), m_axSheets.back().GetUV( iHill + 1 ), fShare ),
              GetNormal( xPlace ) } );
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
    const float fCell = Content_GetRepeatLength( CONTENT_SURFACE_WATER );
    const Content_Rectangle& xGround = m_xRegion.m_xGround;

    // The waves lift its corners, each by its place in the texture, but none a quarter of the way across: elsewhere all corners
    // would rise and fall together, and a ditch run dry.
    const float fRepeats = m_xRegion.GetWorldPoint( { xGround.m_fLeft, 0 }, 0 ).x / fCell;
    const float fFirst = xGround.m_fLeft + fCell * ( std::floor( fRepeats ) - 0.75f - fRepeats );
    for ( float fZ = xGround.m_fBottom; fZ < xGround.m_fTop; fZ += fCell )
    {
        for ( float fX = fFirst; fX < xGround.m_fRight; fX += fCell )
        {
            if ( m_xRegion.GetDistanceToWater( { fX + fCell / 2, fZ + fCell / 2 } ) > 0.9f * fCell )
                continue;
            const float fTop = Content_Region::WATER_LEVEL, fWest = std::max( fX, xGround.m_fLeft ),
                        fEast = std::min( fX + fCell, xGround.m_fRight ), fNorth = fZ + fCell;
            m_xMiddle.AddBox( WATER, { fWest, fEast, LAND_BED_LEVEL, fTop, fZ, fNorth }, CONTENT_TOP );
            m_xMiddle.AddSolid(
                CONTENT_SURFACE_BED,
                { { { fWest, fTop, fZ }, { fEast, fTop, fZ }, { fEast, fTop, fNorth }, { fWest, fTop, fNorth } } },
                MIREO_POLY_NO_DYNAMICS | MIREO_POLY_NO_LOS );
        }
    }
}
