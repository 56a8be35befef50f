#pragma once

// The bar of the loading screens: a white border, a black one inside it, and a fill that grows from the left. It is laid out
// for the size that the screen has when its position, size or border is set.

#include "Core/Mireo_Types.h"
#include "Rendering/Mireo_ScreenQuad.h"

class Mireo_ProgressBar
{
public:
    void SetPosition( float fX, float fY ); // of the top left corner; these and the size are fractions of the screen
    void SetSize( float fLength, float fHeight );
    void SetBorder( float fWidth, float fHeight ); // pixels, of each of the two
    void SetFillColour( uint32_t uColour ) { m_xFill.SetColour( uColour ); }
    void SetMinimumChange( float fPixels ) { m_fMinimumChange = fPixels; }
    void SetCaption( const Mireo_UnicodeChar* wszCaption, int iFont = MIREO_INVALID_HANDLE, float fSize = 1.0f ); // not copied

    void Clear() { m_fPercentageComplete = 0.0f; }
    bool SetPercentage( float fPercentageComplete ); // 0 .. 1; true when the bar has moved enough to be drawn again
    float GetPercentage() const { return m_fPercentageComplete; }

    void Render();

private:
    void LayOut();
    Mireo_ScreenRectangle GetFillRectangle() const;

    float m_fX = 0.0f;
    float m_fY = 0.0f;
    float m_fLength = 0.0f;
    float m_fHeight = 0.0f;
    float m_fBorderWidth = 0.0f;
    float m_fBorderHeight = 0.0f;
    float m_fPercentageComplete = 0.0f;
    float m_fMinimumChange = 1.0f; // pixels

    Mireo_ScreenQuad m_xOuterBorder;
    Mireo_ScreenQuad m_xInnerBorder;
    Mireo_ScreenQuad m_xFill;      // always the whole length
    Mireo_ScreenQuad m_xRemainder; // covers what is not done yet

    const Mireo_UnicodeChar* m_wszCaption = nullptr;
    int m_iCaptionFont = MIREO_INVALID_HANDLE;
    float m_fCaptionSize = 1.0f;
};
