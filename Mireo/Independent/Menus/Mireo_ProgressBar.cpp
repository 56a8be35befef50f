/*
 * Draws a loading bar as four stacked screen quads: outer border, black inner border, a fill of
 * full length, and a black remainder that hides the undone part from the right. Position, size and
 * border go through LayOut, which turns screen fractions into pixels and puts the remainder back
 * over the whole fill. SetPercentage then moves only the remainder's left edge, so it belongs
 * after the layout setters. Render draws the quads as they stand and prints the caption on top.
 */
#include "Menus/Mireo_ProgressBar.h"

#include "Core/Mireo_Assert.h"
#include "Rendering/Mireo_Font_System.h"
#include "Rendering/Mireo_PlatformRender.h"

#include <cmath>

namespace
{
constexpr uint32_t BAR_BACKGROUND_COLOUR = 0xFF000000;
constexpr uint32_t CAPTION_COLOUR = 0xFFFFFFFF;
constexpr float CAPTION_SCALE_PER_PIXEL = 0.001f; // of the screen's width
constexpr int CAPTION_FORMAT =
    MIREO_TEXTFORMAT_RELATIVEPOSITION | MIREO_TEXTFORMAT_CENTRE | MIREO_TEXTFORMAT_VERTICALCENTRE | MIREO_TEXTFORMAT_WORDWRAP;

// NaN fails both comparisons, so it is refused as well.
bool IsFraction( float fValue )
{
    return fValue >= 0.0f && fValue <= 1.0f;
}
}

void Mireo_ProgressBar::SetPosition( float fX, float fY )
{
    MIREO_ASSERT( IsFraction( fX ) && IsFraction( fY ), "progress bar needs normalised coordinates" );
    m_fX = fX;
    m_fY = fY;
    LayOut();
}

void Mireo_ProgressBar::SetSize( float fLength, float fHeight )
{
    MIREO_ASSERT( IsFraction( fLength ) && IsFraction( fHeight ), "progress bar needs normalised coordinates" );
    m_fLength = fLength;
    m_fHeight = fHeight;
    LayOut();
}

void Mireo_ProgressBar::SetBorder( float fWidth, float fHeight )
{
    m_fBorderWidth = fWidth;
    m_fBorderHeight = fHeight;
    LayOut();
}

void Mireo_ProgressBar::SetCaption( const Mireo_UnicodeChar* wszCaption, int iFont, float fSize )
{
    // Only the pointer is kept, so the text must outlive its use in Render; null turns the caption
    // off.
    m_wszCaption = wszCaption;
    m_iCaptionFont = iFont;
    m_fCaptionSize = fSize;
}

bool Mireo_ProgressBar::SetPercentage( float fPercentageComplete )
{
    MIREO_ASSERT( IsFraction( fPercentageComplete ), "invalid progress bar level" );
    // Stored before the test below, so GetPercentage is exact even when the quad stays where it
    // is.
    m_fPercentageComplete = fPercentageComplete;

    const Mireo_ScreenRectangle xFill = GetFillRectangle();
    const float fEdge = xFill.m_fLeft + fPercentageComplete * xFill.GetWidth();
    // Compared with the edge last placed, so small steps add up. With a fill from 100 to 500
    // pixels and a minimum of 1, 0.25 puts the edge at 200; 0.252 gives 200.8 and changes nothing,
    // 0.253 gives 201.2 and moves it.
    if ( std::abs( m_xRemainder.m_afX[0] - fEdge ) < m_fMinimumChange )
        return false;
    m_xRemainder.SetRectangle( fEdge, xFill.m_fTop, xFill.m_fRight - fEdge, xFill.GetHeight() );
    return true;
}

void Mireo_ProgressBar::Render()
{
    Mireo_PlatformRender::FlushScreenQuads();
    // The order is the stacking: the remainder must come last, because the fill below it is always
    // full length.
    for ( Mireo_ScreenQuad* pxQuad : { &m_xOuterBorder, &m_xInnerBorder, &m_xFill, &m_xRemainder } )
        Mireo_PlatformRender::DrawScreenQuad( *pxQuad, false );
    if ( !m_wszCaption )
        return;

    Mireo_PlatformRender::FlushScreenQuads(); // or the bar might cover its caption
    if ( m_iCaptionFont != MIREO_INVALID_HANDLE )
        Mireo_Font_System::SelectFont( m_iCaptionFont );
    // The caption keeps its share of the screen: at a width of 1280 and size 1 the scale is 1.28.
    const float fScale = static_cast<float>( Mireo_PlatformRender::GetScreenWidth() ) * m_fCaptionSize * CAPTION_SCALE_PER_PIXEL;
    Mireo_Font_System::PrintWide( m_fX + m_fLength / 2, m_fY + m_fHeight / 2, fScale, CAPTION_COLOUR, CAPTION_FORMAT,
                                  m_wszCaption );
}

void Mireo_ProgressBar::LayOut()
{
    const Mireo_ScreenRectangle xFill = GetFillRectangle();
    // fBorders counts border widths around the fill. With a fill from 100 to 500 and a border of
    // 2, the outer quad starts at 96 and is 408 wide, the inner one at 98 and 404.
    const auto fnPlace = [&]( Mireo_ScreenQuad& xQuad, float fBorders ) {
        const float fMarginX = fBorders * m_fBorderWidth;
        const float fMarginY = fBorders * m_fBorderHeight;
        xQuad.SetRectangle( xFill.m_fLeft - fMarginX, xFill.m_fTop - fMarginY, xFill.GetWidth() + 2 * fMarginX,
                            xFill.GetHeight() + 2 * fMarginY );
    };
    fnPlace( m_xOuterBorder, 2 );
    fnPlace( m_xInnerBorder, 1 );
    fnPlace( m_xFill, 0 );
    fnPlace( m_xRemainder, 0 );
    m_xInnerBorder.SetColour( BAR_BACKGROUND_COLOUR );
    m_xRemainder.SetColour( BAR_BACKGROUND_COLOUR );
}

Mireo_ScreenRectangle Mireo_ProgressBar::GetFillRectangle() const
{
    const float fScreenWidth = static_cast<float>( Mireo_PlatformRender::GetScreenWidth() );
    const float fScreenHeight = static_cast<float>( Mireo_PlatformRender::GetScreenHeight() );
    return { fScreenWidth * m_fX, fScreenHeight * m_fY, fScreenWidth * ( m_fX + m_fLength ),
             fScreenHeight * ( m_fY + m_fHeight ) };
}
