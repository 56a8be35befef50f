#pragma once

// What all 2D drawing is made of. A caller fills a quad and hands it to Mireo_PlatformRender::DrawScreenQuad, which copies it.
// Positions are pixels of the back buffer from its top left; a pixel's centre lies at whole coordinates.

#include "Core/Mireo_Types.h"
#include "Rendering/Mireo_BlendMode.h"

struct Mireo_ScreenRectangle
{
    float m_fLeft = 0.0f;
    float m_fTop = 0.0f;
    float m_fRight = 0.0f;
    float m_fBottom = 0.0f;

    float GetWidth() const { return m_fRight - m_fLeft; }
    float GetHeight() const { return m_fBottom - m_fTop; }
};

struct Mireo_ScreenQuad
{
    static constexpr int iCORNERS = 4; // of a rectangle: top left, top right, bottom right, bottom left

    void SetRectangle( float fX, float fY, float fWidth, float fHeight );
    void SetTextureCoordinates( float fU, float fV, float fWidth, float fHeight ); // a negative size mirrors

    // Cuts the texture coordinates in proportion, so set them first. With nothing left, positions and coordinates are all zero.
    void SetClippedRectangle( float fX, float fY, float fWidth, float fHeight, const Mireo_ScreenRectangle& xClip );

    // Turns a square clockwise by the angle in radians, and then stretches it to the size.
    void SetRotatedRectangle( float fCentreX, float fCentreY, float fWidth, float fHeight, float fAngle );

    void SetColour( uint32_t uColour ) { m_auColours[0] = uColour; }
    void SetColours( uint32_t uTopLeft, uint32_t uTopRight, uint32_t uBottomLeft, uint32_t uBottomRight );

    float m_afX[iCORNERS] = {};
    float m_afY[iCORNERS] = {};
    float m_afU[iCORNERS] = {};
    float m_afV[iCORNERS] = {};
    // ARGB. Until SetColours is called the first is drawn at all corners.
    uint32_t m_auColours[iCORNERS] = { 0xFFFFFFFF, 0xFFFFFFFF, 0xFFFFFFFF, 0xFFFFFFFF };
    int m_iTextureID = MIREO_TEXTURE_NONE;
    Mireo_BlendMode m_eBlendMode = MireoBlend_Alpha;
    bool m_bCornerColours = false; // SetColours was called
    bool m_bRectangle = false;     // the corners were last set as an upright rectangle
};
