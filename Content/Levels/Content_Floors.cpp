/*
 * Cuts solids into a grid of upright columns, merges what lies in each into a list of solid spans,
 * and finds the floors that a man can walk to from the origin. The constructor does this in a
 * fixed order. All spans must be there before the flood, as a floor's ceiling is the span above
 * it, and all neighbours before the clearances, which spread from the edges inwards. The queries
 * afterwards only read; spans, cells and columns refer to each other by index, with NONE as the
 * end.
 */
#include "Levels/Content_Floors.h"

#include "Core/Mireo_Assert.h"
#include "Dynamics/Mireo_Collision_Object.h"

#include <deque>

namespace
{
constexpr float FLOORS_LEAST_NORMAL_UP = 0.72f;               // 44 degrees
constexpr float FLOORS_STEP = 0.35f, FLOORS_TWO_STEPS = 0.5f; // stairs, but no woodpile
constexpr float FLOORS_HEADROOM = 1.82f;
constexpr float FLOORS_SAME_TOP = 0.03f; // a riser ends at its tread
constexpr float FLOORS_WIDEST_CLEARANCE = 6;

// What is left of a triangle between two upright planes.
struct Floors_Polygon
{
    // Eight are enough: a triangle has three corners, and each of the four cuts, two by row and
    // two by column, adds at most one.
    std::array<Mireo_Vector_3, 8> m_axCorners;
    int m_iCount = 0;

    // Keeps the part where the coordinate less fAt has the sign of fKeptSide. A corner on the
    // plane itself is kept by the first test, and gives no crossing by the second, so it isn't
    // doubled. For an edge from 3 to 6 cut at 4, the distances are -1 and 2, the share is 1/3 and
    // the new corner lies at 4.
    Floors_Polygon Cut( float Mireo_Vector_3::*pfAxis, float fAt, float fKeptSide ) const
    {
        Floors_Polygon xKept;
        for ( int i = 0; i < m_iCount; ++i )
        {
            const Mireo_Vector_3 &xFrom = m_axCorners[i], &xTo = m_axCorners[i + 1 < m_iCount ? i + 1 : 0];
            const float fFrom = ( xFrom.*pfAxis - fAt ) * fKeptSide, fTo = ( xTo.*pfAxis - fAt ) * fKeptSide;
            if ( fFrom >= 0 )
                xKept.m_axCorners[xKept.m_iCount++] = xFrom;
            if ( fFrom * fTo < 0 )
                xKept.m_axCorners[xKept.m_iCount++] = xFrom + ( xTo - xFrom ) * ( fFrom / ( fFrom - fTo ) );
        }
        return xKept;
    }

    Floors_Polygon GetSlice( float Mireo_Vector_3::*pfAxis, int iSlice ) const
    {
        return Cut( pfAxis, float( iSlice ), 1 ).Cut( pfAxis, float( iSlice + 1 ), -1 );
    }

    std::pair<float, float> GetRange( float Mireo_Vector_3::*pfAxis ) const
    {
        // Needs at least one corner, so callers leave out empty parts first.
        const auto [xLeast, xMost] = std::ranges::minmax( std::span( m_axCorners ).first( m_iCount ), {}, pfAxis );
        return { xLeast.*pfAxis, xMost.*pfAxis };
    }

    // Calls fnVisit( slice, part ) for each of the first so many slices that it meets.
    void ForEachSlice( float Mireo_Vector_3::*pfAxis, int iSlices, auto fnVisit ) const
    {
        const auto [fLeast, fMost] = GetRange( pfAxis );
        // A triangle from 4.2 to 5.0 meets slice 4 and, with a part of no width, slice 5 too.
        for ( int i = std::max( int( std::floor( fLeast ) ), 0 ); i < iSlices && float( i ) <= fMost; ++i )
        {
            if ( const Floors_Polygon xPart = GetSlice( pfAxis, i ); xPart.m_iCount > 0 )
                fnVisit( i, xPart );
        }
    }
};
}

Content_Floors::Content_Floors( const Content_Region& xRegion, std::span<const Content_Solid> axSolids )
{
    // Off the round numbers, on which many walls stand: they would take two columns.
    const Content_Rectangle xArea = xRegion.GetPlayArea().Grown( 1.01f );
    m_xCorner = { xArea.m_fLeft, xArea.m_fBottom };
    // The casts drop what is left over at the far sides, less than a cell.
    m_iAcross = int( xArea.GetSize().x / CELL );
    m_iRows = int( xArea.GetSize().y / CELL );
    m_aiLowestSpans.assign( size_t( m_iAcross ) * m_iRows, NONE );

    // In columns, but for the height.
    const auto fnToGrid = [&]( const Mireo_Vector_3& xPoint ) {
        const auto [fX, fZ] = ( xRegion.GetPlace( xPoint ) - m_xCorner ) / CELL;
        // The world's y points down, so this turns it into a height above the origin, in metres.
        return Mireo_Vector_3{ fX, xRegion.m_xOrigin.y - xPoint.y, fZ };
    };
    for ( const Content_Solid& xSolid : axSolids )
    {
        if ( xSolid.m_usFlags & MIREO_POLY_NO_DYNAMICS || xSolid.m_bOnlyForPlayers )
            continue;
        const auto& [xA, xB, xC, xD] = xSolid.m_axCorners;
        // The diagonals give one normal for both triangles. With D equal to C they are two sides
        // of the only triangle, and still do.
        const bool bWalkable = -Mireo_Vector_3::CrossProduct( xC - xA, xD - xB ).Normalised().y > FLOORS_LEAST_NORMAL_UP;
        AddTriangle( { fnToGrid( xA ), fnToGrid( xB ), fnToGrid( xC ) }, bWalkable );
        if ( xD != xC )
            AddTriangle( { fnToGrid( xA ), fnToGrid( xC ), fnToGrid( xD ) }, bWalkable );
    }

    // Nothing limits the first step from above but the ceiling of the floor itself.
    const int iFirst = Reach( FindColumn( {} ), xRegion.m_pfnGetHeight( {} ), Mireo_Maths::LargeFloat );
    if ( MIREO_VERIFY( iFirst != NONE, "Nobody can stand at the origin of %s", xRegion.m_szFolder ) )
        FloodFrom( iFirst );
    MeasureClearances();
}

Mireo_Vector_2 Content_Floors::GetPlace( int iCell ) const
{
    const int iColumn = m_axCells[iCell].m_iColumn;
    // Undoes row * across + column: with 100 across, column 205 is the sixth of the third row, and
    // its middle lies 5.5 and 2.5 cells from the corner.
    return m_xCorner + Mireo_Vector_2{ float( iColumn % m_iAcross ) + 0.5f, float( iColumn / m_iAcross ) + 0.5f } * CELL;
}

int Content_Floors::Find( Mireo_Vector_2 xPlace, float fHeight ) const
{
    const int iColumn = FindColumn( xPlace );
    int iNearest = NONE;
    for ( int i = iColumn == NONE ? NONE : m_aiLowestSpans[iColumn]; i != NONE; i = m_axSpans[i].m_iAbove )
    {
        // Spans without a cell were never reached and don't count. Of two floors equally near, the
        // lower one stays.
        if ( m_axSpans[i].m_iCell != NONE && ( iNearest == NONE || std::abs( m_axSpans[i].m_fTop - fHeight ) <
                                                                       std::abs( m_axCells[iNearest].m_fHeight - fHeight ) ) )
            iNearest = m_axSpans[i].m_iCell;
    }
    return iNearest;
}

int Content_Floors::Walk( int iFrom, Mireo_Vector_2 xTo ) const
{
    const Mireo_Vector_2 xFrom = GetPlace( iFrom );
    // Half a cell at a time, the next sample lies in the same column or one of the eight around,
    // so none is jumped. One metre takes 8 steps; no distance takes none and gives iFrom back.
    const float fSteps = std::ceil( ( xTo - xFrom ).Magnitude() / ( CELL / 2 ) );
    int iCell = iFrom;
    for ( float fStep = 1; fStep <= fSteps; ++fStep )
    {
        const int iColumn = FindColumn( xFrom + ( xTo - xFrom ) * ( fStep / fSteps ) );
        if ( iColumn == m_axCells[iCell].m_iColumn )
            continue;
        // iCell is NONE unless a neighbour in the new column has room. Off the grid iColumn is
        // NONE, which no cell has, so the walk fails there too.
        ForEachAround( std::exchange( iCell, NONE ), [&]( int iNext, float ) {
            if ( m_axCells[iNext].m_iColumn == iColumn && m_axCells[iNext].HasRoomForBody() )
                iCell = iNext;
        } );
        if ( iCell == NONE )
            break;
    }
    return iCell;
}

bool Content_Floors::IsSolid( Mireo_Vector_2 xPlace, float fHeight ) const
{
    const int iColumn = FindColumn( xPlace );
    for ( int i = iColumn == NONE ? NONE : m_aiLowestSpans[iColumn]; i != NONE; i = m_axSpans[i].m_iAbove )
    {
        // Spans are sorted and apart, so the first that isn't wholly below decides: the height is
        // either in it or in the gap under it.
        if ( fHeight <= m_axSpans[i].m_fTop )
            return fHeight >= m_axSpans[i].m_fBottom;
    }
    return false;
}

int Content_Floors::FindColumn( Mireo_Vector_2 xPlace ) const
{
    const auto [fX, fZ] = ( xPlace - m_xCorner ) / CELL;
    // Tested before the cast, which would turn -0.3 into 0 and so into the first column.
    return fX >= 0 && fZ >= 0 && fX < float( m_iAcross ) && fZ < float( m_iRows ) ? int( fZ ) * m_iAcross + int( fX ) : NONE;
}

void Content_Floors::AddTriangle( const std::array<Mireo_Vector_3, 3>& axCorners, bool bWalkable )
{
    const Floors_Polygon xTriangle = { { axCorners[0], axCorners[1], axCorners[2] }, 3 };
    xTriangle.ForEachSlice( &Mireo_Vector_3::z, m_iRows, [&]( int iRow, const Floors_Polygon& xRow ) {
        xRow.ForEachSlice( &Mireo_Vector_3::x, m_iAcross, [&]( int iAcross, const Floors_Polygon& xPart ) {
            // The part lies within one column, so its range of heights is the span; on a slope the
            // top is the highest point there.
            const auto [fBottom, fTop] = xPart.GetRange( &Mireo_Vector_3::y );
            AddSpan( iRow * m_iAcross + iAcross, { fBottom, fTop, bWalkable } );
        } );
    } );
}

// It swallows those that it meets.
void Content_Floors::AddSpan( int iColumn, Span xSpan )
{
    constexpr float GAP = 0.02f;
    // The new span's own m_iAbove runs along the list, so after the loop it already names the next
    // span above. iBelow is the last one wholly below, iFree the place of one swallowed. Spans of
    // a column thus stay sorted and more than GAP apart.
    int iBelow = NONE, iFree = NONE;
    xSpan.m_iAbove = m_aiLowestSpans[iColumn];
    for ( ; xSpan.m_iAbove != NONE && m_axSpans[xSpan.m_iAbove].m_fBottom <= xSpan.m_fTop + GAP;
          xSpan.m_iAbove = m_axSpans[xSpan.m_iAbove].m_iAbove )
    {
        const Span& xOther = m_axSpans[xSpan.m_iAbove];
        if ( xOther.m_fTop + GAP < xSpan.m_fBottom )
        {
            iBelow = xSpan.m_iAbove;
            continue;
        }
        const float fTop = std::max( xSpan.m_fTop, xOther.m_fTop );
        // Must come before the new top is set. A walkable tread at 0.17 stays so with a riser up
        // to 0.18, but not with a wall up to 1.
        xSpan.m_bWalkable = ( xSpan.m_bWalkable && xSpan.m_fTop > fTop - FLOORS_SAME_TOP ) ||
                            ( xOther.m_bWalkable && xOther.m_fTop > fTop - FLOORS_SAME_TOP );
        xSpan.m_fTop = fTop;
        xSpan.m_fBottom = std::min( xSpan.m_fBottom, xOther.m_fBottom );
        iFree = xSpan.m_iAbove;
    }

    if ( iFree == NONE )
    {
        iFree = int( m_axSpans.size() );
        m_axSpans.emplace_back();
    }
    m_axSpans[iFree] = xSpan;
    ( iBelow == NONE ? m_aiLowestSpans[iColumn] : m_axSpans[iBelow].m_iAbove ) = iFree;
}

// The column's cell onto which a man steps from such a floor. It is made when it is first reached.
int Content_Floors::Reach( int iColumn, float fFromHeight, float fFromCeiling )
{
    for ( int i = m_aiLowestSpans[iColumn]; i != NONE; i = m_axSpans[i].m_iAbove )
    {
        Span& xSpan = m_axSpans[i];
        const float fCeiling = xSpan.m_iAbove == NONE ? Mireo_Maths::LargeFloat : m_axSpans[xSpan.m_iAbove].m_fBottom;
        // Headroom counts from the higher floor to the lower ceiling, as he must fit through
        // between the two. From 0 under a ceiling at 2 onto a step at 0.3 leaves 1.7, too little.
        if ( !xSpan.m_bWalkable || std::abs( xSpan.m_fTop - fFromHeight ) > FLOORS_STEP ||
             std::min( fCeiling, fFromCeiling ) - std::max( xSpan.m_fTop, fFromHeight ) < FLOORS_HEADROOM )
            continue;
        if ( xSpan.m_iCell == NONE )
        {
            xSpan.m_iCell = int( m_axCells.size() );
            m_axCells.push_back( { iColumn, xSpan.m_fTop, fCeiling } );
        }
        // No other span could do: two tops within a step of the old height are at most 0.7 apart,
        // less than the headroom.
        return xSpan.m_iCell;
    }
    return NONE;
}

// The unseen walls around the play area keep it off the grid's rim.
void Content_Floors::FloodFrom( int iFirst )
{
    // In the order of the sides, so that side + 2 is the opposite one and side + 1 the next
    // around.
    const int aiOffsets[SIDES] = { 1, m_iAcross, -1, -m_iAcross };
    // The cells are their own queue: Reach appends new ones, and the size is read again each time.
    for ( int iCell = iFirst; iCell < std::ssize( m_axCells ); ++iCell )
    {
        // A copy, since Reach may grow the vector and move its cells.
        const Cell xCell = m_axCells[iCell];
        for ( int iSide = 0; iSide < SIDES; ++iSide )
        {
            const int iColumn = xCell.m_iColumn + aiOffsets[iSide];
            if ( !MIREO_VERIFY( iColumn >= 0 && iColumn < std::ssize( m_aiLowestSpans ), "One can walk out of the level" ) )
                return;
            const int iNext = Reach( iColumn, xCell.m_fHeight, xCell.m_fCeiling );
            m_axCells[iCell].m_aiNeighbours[iSide] = iNext;
        }
    }
}

void Content_Floors::MeasureClearances()
{
    std::deque<int> aiOpen;
    for ( int iCell = 0; iCell < std::ssize( m_axCells ); ++iCell )
    {
        int iAround = 0;
        ForEachAround( iCell, [&]( int, float ) { ++iAround; } );
        // Asked only when all eight cells around exist, so neither index is NONE. Stairs with 0.2
        // to a cell rise 0.4 over two and pass; 0.3 to a cell makes an edge.
        const auto fnIsSteep = [&]( int iSide ) {
            const auto& aiNext = m_axCells[iCell].m_aiNeighbours;
            return std::abs( m_axCells[aiNext[iSide]].m_fHeight - m_axCells[aiNext[iSide + 2]].m_fHeight ) > FLOORS_TWO_STEPS;
        };
        const bool bEdge = iAround < 2 * SIDES || fnIsSteep( 0 ) || fnIsSteep( 1 );
        // An edge has 0.125, too little for a body; a cell straight beside it gets 0.375, which is
        // enough.
        m_axCells[iCell].m_fClearance = bEdge ? CELL / 2 : FLOORS_WIDEST_CLEARANCE;
        if ( bEdge )
            aiOpen.push_back( iCell );
    }
    // Straight and diagonal steps differ in length, so a cell may be lowered again and queued
    // anew. Values only fall, so it ends.
    for ( ; !aiOpen.empty(); aiOpen.pop_front() )
    {
        const float fClearance = m_axCells[aiOpen.front()].m_fClearance;
        ForEachAround( aiOpen.front(), [&]( int iNext, float fStep ) {
            if ( fClearance + fStep < m_axCells[iNext].m_fClearance )
            {
                m_axCells[iNext].m_fClearance = fClearance + fStep;
                aiOpen.push_back( iNext );
            }
        } );
    }
}
