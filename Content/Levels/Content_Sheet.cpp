/*
 * Shares out a map over a grid of points by the lengths between them on the surface. The
 * constructor first fixes the grid's rim on the rim of the map, then lets the inner points settle
 * between their neighbours. FindPlaces goes the other way: it widens the finished grid by a ring
 * of corners, lays it over the texels and finds the place on the land for each.
 */
#include "Levels/Content_Sheet.h"

#include <algorithm>
#include <array>

namespace
{
// Of the map on each side, for the filter to read: whole texels in every smaller copy that matters.
constexpr float SHEET_MARGIN = 1.0f / 32;

struct Sheet_Corner
{
    // In texels, whole numbers are the middles, counted from 0.
    Mireo_Vector_2 m_xTexel, m_xPlace;

    // Goes on in a line from another corner through this one, for so many texels of an axis.
    Sheet_Corner GoOn( const Sheet_Corner& xBefore, float Mireo_Vector_2::*pfAxis, float fTexels ) const
    {
        // The corners must differ on that axis. With 10 texels between them and 5 to go, the share
        // is 0.5, and the place moves on by half their step as well.
        const float fShare = fTexels / std::abs( m_xTexel.*pfAxis - xBefore.m_xTexel.*pfAxis );
        return { m_xTexel + ( m_xTexel - xBefore.m_xTexel ) * fShare, m_xPlace + ( m_xPlace - xBefore.m_xPlace ) * fShare };
    }
};
}

// The points must fill whole rows, and FindPlaces needs at least two rows and two columns to go on
// from. The rows are counted from the member, which is set first, as the parameter has been moved
// from by then.
Content_Sheet::Content_Sheet( std::vector<Point> axPoints, int iColumns )
    : m_axPoints( std::move( axPoints ) ), m_iColumns( iColumns ), m_iRows( int( m_axPoints.size() ) / iColumns ),
      m_axUVs( m_axPoints.size() )
{
    // The first row's y and the first column's x stay at the 0 that they start with.
    const int iLastRow = ( m_iRows - 1 ) * m_iColumns, iLastColumn = m_iColumns - 1;
    for ( int i = 0; i < m_iColumns; ++i )
        m_axUVs[iLastRow + i].y = 1;
    for ( int i = iLastColumn; i < std::ssize( m_axUVs ); i += m_iColumns )
        m_axUVs[i].x = 1;
    // The edges come before Unfold, which holds them fixed and hangs the rest between them.
    Frame( 0, 1, iLastColumn, &Mireo_Vector_2::x );
    Frame( iLastRow, 1, iLastRow + iLastColumn, &Mireo_Vector_2::x );
    Frame( 0, m_iColumns, iLastRow, &Mireo_Vector_2::y );
    Frame( iLastColumn, m_iColumns, iLastRow + iLastColumn, &Mireo_Vector_2::y );
    Unfold();
}

Mireo_Vector_2 Content_Sheet::GetUV( int iPoint ) const
{
    // Squeezes 0 to 1 into 1/32 to 31/32: on a map 256 texels wide, 8 are left on either side.
    return m_axUVs[iPoint] * ( 1 - 2 * SHEET_MARGIN ) + Mireo_Vector_2{ SHEET_MARGIN, SHEET_MARGIN };
}

float Content_Sheet::GetLength( int iFrom, int iTo ) const
{
    const Point &xFrom = m_axPoints[iFrom], &xTo = m_axPoints[iTo];
    // The sum of the worths is twice their mean. That factor drops out, as Frame and Unfold only
    // compare lengths with one another.
    return std::hypot( xTo.m_xPlace.x - xFrom.m_xPlace.x, xTo.m_xPlace.y - xFrom.m_xPlace.y, xTo.m_fHeight - xFrom.m_fHeight ) *
           ( xFrom.m_fWorth + xTo.m_fWorth );
}

// Along an edge of the map. The neighbour on that side has the same points there, and so its map goes on where this one ends.
void Content_Sheet::Frame( int iFirst, int iStep, int iLast, float Mireo_Vector_2::*pfAxis )
{
    float fLength = 0;
    // First the length so far, then its share of the whole: stretches of 1 and 3 put their ends at
    // 0.25 and 1.
    for ( int i = iFirst; i != iLast; i += iStep )
        m_axUVs[i + iStep].*pfAxis = fLength += GetLength( i, i + iStep );
    for ( int i = iFirst; i != iLast; i += iStep )
        m_axUVs[i + iStep].*pfAxis /= fLength;
}

// Like a net in a frame, whose knots rest where the pulls of their four threads are even. The longer a thread should be, the less
// it pulls. Such a net never folds over.
void Content_Sheet::Unfold()
{
    // The number of rounds is fixed, with no test for rest. The far edges reach a point only
    // through the points between, so larger grids settle more slowly.
    constexpr int PULLS = 600;
    for ( int iPull = 0; iPull < PULLS; ++iPull )
    {
        for ( int i = m_iColumns + 1; i < std::ssize( m_axUVs ) - m_iColumns - 1; ++i )
        {
            if ( i % m_iColumns == 0 || i % m_iColumns == m_iColumns - 1 )
                continue;
            Mireo_Vector_2 xSum = {};
            float fPulls = 0;
            for ( const int iOther : { i - 1, i + 1, i - m_iColumns, i + m_iColumns } )
            {
                // Neighbours must not coincide, as their length divides. With only two threads, of
                // lengths 2 and 4, to knots at 0 and 0.9, the pulls 0.5 and 0.25 bring this one to
                // 0.3, and the map is shared 1 to 2.
                const float fPull = 1 / GetLength( i, iOther );
                xSum += m_axUVs[iOther] * fPull;
                fPulls += fPull;
            }
            // Written back at once, so the points that follow already reckon with it.
            m_axUVs[i] = xSum / fPulls;
        }
    }
}

std::vector<Mireo_Vector_2> Content_Sheet::FindPlaces( int iWidth, int iHeight ) const
{
    // With a further row of corners on each side, beyond the margin.
    const int iColumns = m_iColumns + 2, iRows = m_iRows + 2;
    std::vector<Sheet_Corner> axCorners( size_t( iColumns ) * iRows );
    for ( int i = 0; i < std::ssize( m_axPoints ); ++i )
    {
        const Mireo_Vector_2 xUV = GetUV( i );
        axCorners[( i / m_iColumns + 1 ) * iColumns + i % m_iColumns + 1] = {
            { xUV.x * float( iWidth ) - 0.5f, xUV.y * float( iHeight ) - 0.5f }, m_axPoints[i].m_xPlace
        };
    }
    // Enough to pass the middles of the outermost texels: at a width of 256 the piece begins at
    // 7.5, and 9 further out is -1.5.
    const float fAcross = SHEET_MARGIN * float( iWidth ) + 1, fUp = SHEET_MARGIN * float( iHeight ) + 1;
    for ( int i = iColumns; i < ( iRows - 1 ) * iColumns; i += iColumns )
    {
        axCorners[i] = axCorners[i + 1].GoOn( axCorners[i + 2], &Mireo_Vector_2::x, fAcross );
        const int iLast = i + iColumns - 1;
        axCorners[iLast] = axCorners[iLast - 1].GoOn( axCorners[iLast - 2], &Mireo_Vector_2::x, fAcross );
    }
    // After the sides, since the outermost columns go on from corners that were only just made
    // there.
    for ( int i = 0; i < iColumns; ++i )
    {
        axCorners[i] = axCorners[i + iColumns].GoOn( axCorners[i + 2 * iColumns], &Mireo_Vector_2::y, fUp );
        const int iLast = i + ( iRows - 1 ) * iColumns;
        axCorners[iLast] = axCorners[iLast - iColumns].GoOn( axCorners[iLast - 2 * iColumns], &Mireo_Vector_2::y, fUp );
    }

    std::vector<Mireo_Vector_2> axPlaces( size_t( iWidth ) * iHeight );
    const auto fnFill = [&]( const Sheet_Corner& xFoot, const Sheet_Corner& xB, const Sheet_Corner& xC ) {
        // Some slack, lest rounding leave a texel on a shared edge to neither triangle. Where both
        // take it, their places are all but the same.
        constexpr float ON_AN_EDGE = -1e-3f;
        const Mireo_Vector_2 xToB = xB.m_xTexel - xFoot.m_xTexel, xToC = xC.m_xTexel - xFoot.m_xTexel;
        // Twice the area. Its sign cancels in the shares below, so the corners may run either way
        // round.
        const float fArea = xToB.x * xToC.y - xToB.y * xToC.x;
        const auto [fLeft, fRight] = std::minmax( { 0.0f, xToB.x, xToC.x } );
        const auto [fBottom, fTop] = std::minmax( { 0.0f, xToB.y, xToC.y } );
        for ( int iY = std::max( int( xFoot.m_xTexel.y + fBottom ), 0 );
              iY < iHeight && float( iY ) <= xFoot.m_xTexel.y + fTop + 1; ++iY )
        {
            for ( int iX = std::max( int( xFoot.m_xTexel.x + fLeft ), 0 );
                  iX < iWidth && float( iX ) <= xFoot.m_xTexel.x + fRight + 1; ++iX )
            {
                const Mireo_Vector_2 xAt = Mireo_Vector_2{ float( iX ), float( iY ) } - xFoot.m_xTexel;
                // The shares of the second and third corner in this texel; the foot has the rest.
                // Inside the triangle none of the three is negative.
                const float fB = ( xAt.x * xToC.y - xAt.y * xToC.x ) / fArea, fC = ( xToB.x * xAt.y - xToB.y * xAt.x ) / fArea;
                if ( std::min( { fB, fC, 1 - fB - fC } ) >= ON_AN_EDGE )
                    axPlaces[size_t( iY ) * iWidth + iX] =
                        xFoot.m_xPlace + ( xB.m_xPlace - xFoot.m_xPlace ) * fB + ( xC.m_xPlace - xFoot.m_xPlace ) * fC;
            }
        }
    };
    for ( int i = 0; i + iColumns + 1 < std::ssize( axCorners ); ++i )
    {
        // The last corner of a row has no cell to its right.
        if ( i % iColumns == iColumns - 1 )
            continue;
        fnFill( axCorners[i], axCorners[i + 1], axCorners[i + iColumns] );
        fnFill( axCorners[i + iColumns], axCorners[i + 1], axCorners[i + iColumns + 1] );
    }
    return axPlaces;
}
