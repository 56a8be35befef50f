/*
 * Works out smooth, layered and cellular patterns over a grid of whole numbers. All chance comes
 * from Content_CellValue, asked with a wrapped cell and a seed, so nothing is stored between
 * calls. Fractal adds up finer and finer layers of Smooth, while Cells measures distances to one
 * point in each square.
 */
#include "Toolkit/Content_Noise.h"

#include "Toolkit/Content_Colour.h"

#include <cmath>

static int Content_Noise_Floor( float f )
{
    // The cast cuts towards zero: -0.3 gives 0 and is lowered to -1, while -2 stays.
    const int i = int( f );
    return i - ( f < float( i ) );
}

static int Content_Noise_Wrap( int iCell, int iPeriod )
{
    if ( iPeriod == 0 || ( iCell >= 0 && iCell < iPeriod ) )
    {
        return iCell;
    }
    // The remainder of a negative number is negative: with a period of 8, cell -1 becomes -1 + 8 =
    // 7.
    return ( iCell % iPeriod + iPeriod ) % iPeriod;
}

float Content_Noise::Smooth( float fX, float fY ) const
{
    const int iX = Content_Noise_Floor( fX ), iY = Content_Noise_Floor( fY );
    const int iLeft = Content_Noise_Wrap( iX, m_iPeriodX ), iRight = Content_Noise_Wrap( iX + 1, m_iPeriodX );
    // The eased share is flat at both ends, so no creases show along the grid lines.
    const float fAcross = Content_SmoothStep( 0, 1, fX - float( iX ) );
    const auto fnRow = [&]( int iRow ) {
        iRow = Content_Noise_Wrap( iRow, m_iPeriodY );
        return Content_Mix( Content_CellValue( iLeft, iRow, m_uSeed ), Content_CellValue( iRight, iRow, m_uSeed ), fAcross );
    };
    return Content_Mix( fnRow( iY ), fnRow( iY + 1 ), Content_SmoothStep( 0, 1, fY - float( iY ) ) );
}

float Content_Noise::Fractal( float fX, float fY, int iOctaves ) const
{
    float fSum = 0, fWeights = 0;
    for ( int i = 0; i < iOctaves; ++i )
    {
        // The periods grow with the coordinates, so all octaves repeat over the same distance. 0
        // stays 0.
        const Content_Noise xOctave{ m_uSeed + uint32_t( i ) * 101, m_iPeriodX << i, m_iPeriodY << i };
        const float fFineness = float( 1 << i ), fWeight = 1 / fFineness;
        const float fShift = 0.37f * float( i ); // or the grids of all octaves would line up and show
        fSum += fWeight * xOctave.Smooth( fX * fFineness + fShift, fY * fFineness + fShift );
        fWeights += fWeight;
    }
    // Three octaves weigh 1.75 together; dividing keeps the result within 0 to 1. iOctaves must be
    // at least 1.
    return fSum / fWeights;
}

Content_Noise::Cell Content_Noise::Cells( float fX, float fY ) const
{
    const int iHomeX = Content_Noise_Floor( fX ), iHomeY = Content_Noise_Floor( fY );
    float fNearest = 9, fSecond = 9, fValue = 0; // squared distances
    for ( int iY = iHomeY - 1; iY <= iHomeY + 1; ++iY )
    {
        for ( int iX = iHomeX - 1; iX <= iHomeX + 1; ++iX )
        {
            // The wrapped cell chooses the point, but the unwrapped one places it, so distances
            // hold across the seam.
            const int iCellX = Content_Noise_Wrap( iX, m_iPeriodX ), iCellY = Content_Noise_Wrap( iY, m_iPeriodY );
            const float fAcross = float( iX ) + Content_CellValue( iCellX, iCellY, m_uSeed ) - fX;
            const float fDown = float( iY ) + Content_CellValue( iCellX, iCellY, m_uSeed + 1 ) - fY;
            const float fSquare = fAcross * fAcross + fDown * fDown;
            // Must come before fNearest changes: if 0.2 beats a nearest of 0.5, the 0.5 becomes
            // the second.
            fSecond = std::min( fSecond, std::max( fSquare, fNearest ) );
            if ( fSquare < fNearest )
            {
                fNearest = fSquare;
                fValue = Content_CellValue( iCellX, iCellY, m_uSeed + 2 );
            }
        }
    }
    return { std::sqrt( fNearest ), std::sqrt( fSecond ) - std::sqrt( fNearest ), fValue };
}
