#include "Rendering/D3DX8.h"

#include <cmath>
#include <utility>

D3DMATRIX D3DXMatrixTranslation( float fX, float fY, float fZ )
{
    return { { { 1, 0, 0, 0 }, { 0, 1, 0, 0 }, { 0, 0, 1, 0 }, { fX, fY, fZ, 1 } } };
}

D3DMATRIX D3DXMatrixMultiply( const D3DMATRIX& xFirst, const D3DMATRIX& xThen )
{
    D3DMATRIX xProduct = {};
    for ( int iRow = 0; iRow < 4; ++iRow )
        for ( int i = 0; i < 4; ++i )
            for ( int iColumn = 0; iColumn < 4; ++iColumn )
                xProduct.m[iRow][iColumn] += xFirst.m[iRow][i] * xThen.m[i][iColumn];
    return xProduct;
}

D3DMATRIX D3DXMatrixTranspose( const D3DMATRIX& xMatrix )
{
    D3DMATRIX xTransposed;
    for ( int iRow = 0; iRow < 4; ++iRow )
        for ( int iColumn = 0; iColumn < 4; ++iColumn )
            xTransposed.m[iRow][iColumn] = xMatrix.m[iColumn][iRow];
    return xTransposed;
}

// Gauss-Jordan: the steps that turn the matrix into the identity turn the identity into its inverse.
D3DMATRIX D3DXMatrixInverse( const D3DMATRIX& xMatrix )
{
    D3DMATRIX xRest = xMatrix;
    D3DMATRIX xInverse = D3DMATRIX_IDENTITY;
    for ( int iStep = 0; iStep < 4; ++iStep )
    {
        int iLargest = iStep;
        for ( int iRow = iStep + 1; iRow < 4; ++iRow )
            if ( std::fabs( xRest.m[iRow][iStep] ) > std::fabs( xRest.m[iLargest][iStep] ) )
                iLargest = iRow;
        const float fPivot = xRest.m[iLargest][iStep];
        if ( fPivot == 0.0f )
            return D3DMATRIX_IDENTITY;
        std::swap( xRest.m[iStep], xRest.m[iLargest] );
        std::swap( xInverse.m[iStep], xInverse.m[iLargest] );

        for ( int iColumn = 0; iColumn < 4; ++iColumn )
        {
            xRest.m[iStep][iColumn] /= fPivot;
            xInverse.m[iStep][iColumn] /= fPivot;
        }
        for ( int iRow = 0; iRow < 4; ++iRow )
        {
            if ( iRow == iStep )
                continue;
            const float fFactor = xRest.m[iRow][iStep];
            for ( int iColumn = 0; iColumn < 4; ++iColumn )
            {
                xRest.m[iRow][iColumn] -= fFactor * xRest.m[iStep][iColumn];
                xInverse.m[iRow][iColumn] -= fFactor * xInverse.m[iStep][iColumn];
            }
        }
    }
    return xInverse;
}
