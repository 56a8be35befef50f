/*
 * Turns either a quad's corners on the screen or its texture coordinates about the same pivot,
 * with one helper for both.
 */
#include "Hud/Tovak_HUD_RotatedItem.h"

#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_ScreenQuad.h"

namespace
{
// The pivot is a fraction of xRect, so xRect must be in the same units as the corners: pixels or
// sheet fractions. Both spans must be equally long.
void RotatedItem_TurnCorners( std::span<float> afX, std::span<float> afY, const Tovak_HUD_Rect& xRect, Mireo_Vector_2 xPivot,
                              float fAngle )
{
    const Mireo_Vector_2 xCentre = { xRect.x + xRect.w * xPivot.x, xRect.y + xRect.h * xPivot.y };
    for ( size_t u = 0; u < afX.size(); ++u )
    {
        const Mireo_Vector_2 xCorner =
            xCentre + Tovak_HUD_RotatedItem::Turn( Mireo_Vector_2{ afX[u], afY[u] } - xCentre, fAngle );
        afX[u] = xCorner.x;
        afY[u] = xCorner.y;
    }
}
}

Mireo_Vector_2 Tovak_HUD_RotatedItem::Turn( Mireo_Vector_2 xOffset, float fAngle )
{
    const float fSin = std::sin( fAngle ), fCos = std::cos( fAngle );
    // A quarter turn takes (1, 0) to (0, 1), from right to down.
    return { xOffset.x * fCos - xOffset.y * fSin, xOffset.x * fSin + xOffset.y * fCos };
}

void Tovak_HUD_RotatedItem::DrawQuad()
{
    Mireo_ScreenQuad xQuad = BuildRotatedQuad();
    Mireo_PlatformRender::DrawScreenQuad( xQuad );
}

Mireo_ScreenQuad Tovak_HUD_RotatedItem::BuildRotatedQuad() const
{
    Mireo_ScreenQuad xQuad = MakeQuad( m_xPixels, m_xRegion );
    RotatedItem_TurnCorners( xQuad.m_afX, xQuad.m_afY, m_xPixels, m_xPivot, m_fAngle );
    // The turned corners no longer form an upright rectangle.
    xQuad.m_bRectangle = false;
    return xQuad;
}

Mireo_ScreenQuad Tovak_HUD_RotatedItem::BuildRotatedTextureQuad() const
{
    Mireo_ScreenQuad xQuad = MakeQuad( m_xPixels, m_xRegion );
    // The corners on the screen stay put, so the quad remains a rectangle. Turned coordinates can
    // reach outside m_xRegion.
    RotatedItem_TurnCorners( xQuad.m_afU, xQuad.m_afV, m_xRegion, m_xPivot, m_fAngle );
    return xQuad;
}
