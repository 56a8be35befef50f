/*
 * Computes the positions, texture coordinates and colours of a quad's four corners. Positions and
 * coordinates go through the same corner order, so that entry i of every array belongs to the same
 * corner. Clipping reads the stored texture coordinates and overwrites them with the part that is
 * left, so they must be set afresh before the quad is clipped again.
 */
#include "Rendering/Mireo_ScreenQuad.h"

#include <algorithm>
#include <cmath>

namespace
{
using Mireo_QuadCorners = float[Mireo_ScreenQuad::iCORNERS];

void SpanCorners( Mireo_QuadCorners& afAcross, Mireo_QuadCorners& afDown, float fLeft, float fTop, float fWidth, float fHeight )
{
    afAcross[0] = afAcross[3] = fLeft;
    afAcross[1] = afAcross[2] = fLeft + fWidth;
    afDown[0] = afDown[1] = fTop;
    afDown[2] = afDown[3] = fTop + fHeight;
}

// Never zero, so that a quad of one texel's colour still has a direction.
float GetTextureStep( float fTextureSize, float fPixels )
{
    const float fStep = fTextureSize / fPixels;
    return fStep == 0.0f ? 1e-9f : fStep;
}
}

void Mireo_ScreenQuad::SetRectangle( float fX, float fY, float fWidth, float fHeight )
{
    SpanCorners( m_afX, m_afY, fX, fY, fWidth, fHeight );
    m_bRectangle = true;
}

void Mireo_ScreenQuad::SetTextureCoordinates( float fU, float fV, float fWidth, float fHeight )
{
    SpanCorners( m_afU, m_afV, fU, fV, fWidth, fHeight );
}

void Mireo_ScreenQuad::SetClippedRectangle( float fX, float fY, float fWidth, float fHeight, const Mireo_ScreenRectangle& xClip )
{
    const float fLeft = std::max( fX, xClip.m_fLeft );
    const float fTop = std::max( fY, xClip.m_fTop );
    // The first term is what remains after cutting the left side, the second the room up to the
    // clip's right edge.
    const float fShownWidth = std::min( fWidth - ( fLeft - fX ), xClip.m_fRight - fLeft );
    const float fShownHeight = std::min( fHeight - ( fTop - fY ), xClip.m_fBottom - fTop );
    if ( fShownWidth <= 0.0f || fShownHeight <= 0.0f )
    {
        SetRectangle( 0.0f, 0.0f, 0.0f, 0.0f );
        SetTextureCoordinates( 0.0f, 0.0f, 0.0f, 0.0f );
        return;
    }

    // The division is by more than zero, since something can only be left to show when the full
    // size is positive.
    const float fStepU = GetTextureStep( m_afU[1] - m_afU[0], fWidth );
    const float fStepV = GetTextureStep( m_afV[3] - m_afV[0], fHeight );
    // For x = -10, width 100, a clip from 0 to 50 and U from 0 to 1, the step is 0.01: U starts at
    // 0.1 and spans 0.5.
    SetTextureCoordinates( m_afU[0] + fStepU * ( fLeft - fX ), m_afV[0] + fStepV * ( fTop - fY ), fStepU * fShownWidth,
                           fStepV * fShownHeight );
    SetRectangle( fLeft, fTop, fShownWidth, fShownHeight );
}

void Mireo_ScreenQuad::SetRotatedRectangle( float fCentreX, float fCentreY, float fWidth, float fHeight, float fAngle )
{
    constexpr Mireo_QuadCorners afSquareX = { -1.0f, 1.0f, 1.0f, -1.0f };
    constexpr Mireo_QuadCorners afSquareY = { -1.0f, -1.0f, 1.0f, 1.0f };
    const float fSin = std::sin( fAngle );
    const float fCos = std::cos( fAngle );
    for ( int i = 0; i < iCORNERS; ++i )
    {
        // At a quarter turn the first corner goes from top left to top right, yet a 40 by 20 quad
        // still covers 40 by 20, as the size is applied after the turn.
        m_afX[i] = fCentreX + 0.5f * fWidth * ( afSquareX[i] * fCos - afSquareY[i] * fSin );
        m_afY[i] = fCentreY + 0.5f * fHeight * ( afSquareX[i] * fSin + afSquareY[i] * fCos );
    }
    m_bRectangle = false;
}

void Mireo_ScreenQuad::SetColours( uint32_t uTopLeft, uint32_t uTopRight, uint32_t uBottomLeft, uint32_t uBottomRight )
{
    m_auColours[0] = uTopLeft;
    m_auColours[1] = uTopRight;
    // The arguments come row by row but the corners run round the quad, so the last two change
    // places.
    m_auColours[2] = uBottomRight;
    m_auColours[3] = uBottomLeft;
    m_bCornerColours = true;
}
