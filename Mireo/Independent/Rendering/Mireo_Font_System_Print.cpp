// Places a text on the screen by its format flags, and draws it line by line.

#include "Rendering/Mireo_Font_System.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Assert.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_TextLayout.h"

namespace
{
constexpr int MAX_SIZE_PREFIX_DIGITS = 9;

// From the caller's units to pixels and back, along one axis of the screen.
class Mireo_TextAxis
{
public:
    // With neither flag the factors stay 1, 1 and 0, and pixels pass through unchanged. A viewport
    // from 0.5 with size 0.5 on a screen 1280 wide gives scale 640 and start 640, so 0.25 lands at
    // 0.25 * 640 + 640 = 800.
    Mireo_TextAxis( int iScreenSize, float fViewportStart, float fViewportSize, int iFlags )
    {
        const float fScreenSize = static_cast<float>( iScreenSize );
        if ( iFlags & MIREO_TEXTFORMAT_RELATIVEPOSITION )
            m_fScreenScale = fScreenSize;
        if ( iFlags & MIREO_TEXTFORMAT_VIEWPORT )
        {
            m_fViewportScale = fScreenSize * fViewportSize;
            m_fViewportStart = fScreenSize * fViewportStart;
        }
    }

    float OffsetToPixels( float fOffset ) const { return fOffset * m_fScreenScale; } // never by the viewport
    float ToPixels( float fPlace ) const { return OffsetToPixels( fPlace ) * m_fViewportScale + m_fViewportStart; }
    // Undoes both scales but not the start, since a length has no origin: with a viewport scale of
    // 640, 320 pixels are 0.5.
    float LengthFromPixels( float fPixels ) const { return fPixels / m_fViewportScale / m_fScreenScale; }
    float FromPixels( float fPixel ) const { return LengthFromPixels( fPixel - m_fViewportStart ); }

private:
    float m_fScreenScale = 1.0f;
    float m_fViewportScale = 1.0f;
    float m_fViewportStart = 0.0f;
};

// Where a text goes, in pixels.
struct Mireo_TextPlace
{
    Mireo_TextAxis m_xAcross;
    Mireo_TextAxis m_xDown;
    Mireo_ScreenRectangle m_xRectangle;
    float m_fX;
    float m_fY;
};

// Without a rectangle, x and y are a place and go through ToPixels, viewport start included. With
// one, its sides do that and x and y stay offsets, so under the viewport flag alone an x of 10
// means 10 pixels.
Mireo_TextPlace GetTextPlace( const Mireo_ScreenRectangle* pxRectangle, float fX, float fY, int iFlags )
{
    const int iWidth = Mireo_PlatformRender::GetScreenWidth();
    const int iHeight = Mireo_PlatformRender::GetScreenHeight();
    const Mireo_Viewport& xViewport = Mireo_Camera::GetCurrentCamera().m_xViewport;
    const Mireo_TextAxis xAcross( iWidth, xViewport.m_fX, xViewport.m_fWidth, iFlags );
    const Mireo_TextAxis xDown( iHeight, xViewport.m_fY, xViewport.m_fHeight, iFlags );

    if ( !pxRectangle )
    {
        const Mireo_ScreenRectangle xScreen = { 0.0f, 0.0f, static_cast<float>( iWidth ), static_cast<float>( iHeight ) };
        return { xAcross, xDown, xScreen, xAcross.ToPixels( fX ), xDown.ToPixels( fY ) };
    }
    const Mireo_ScreenRectangle xPixels = { xAcross.ToPixels( pxRectangle->m_fLeft ), xDown.ToPixels( pxRectangle->m_fTop ),
                                            xAcross.ToPixels( pxRectangle->m_fRight ), xDown.ToPixels( pxRectangle->m_fBottom ) };
    return { xAcross, xDown, xPixels, xAcross.OffsetToPixels( fX ), xDown.OffsetToPixels( fY ) };
}

// A rectangle turned inside out is reported and, like one without area, gets false, so that no
// text is laid out in a width of 0 or less.
bool HasRoomForText( const Mireo_ScreenRectangle& xRectangle )
{
    const float fRectWidthPixels = xRectangle.GetWidth();
    const float fRectHeightPixels = xRectangle.GetHeight();
    MIREO_ASSERT( fRectWidthPixels >= 0.f && fRectHeightPixels >= 0.f, "Invalid Rectangle" );
    return fRectWidthPixels > 0.0f && fRectHeightPixels > 0.0f;
}

// Gives the factor of the text's size prefix, 1 without one, and moves the text behind it.
float TakeSizePrefix( const Mireo_UnicodeChar*& wszText )
{
    if ( *wszText != MIREO_FONT_SIZE_SPECIAL_CHAR )
        return 1.0f;
    ++wszText;

    char szNumber[MAX_SIZE_PREFIX_DIGITS + 1] = {};
    // Stops at the terminator too, and after nine characters, so that szNumber keeps its closing
    // zero. The prefix character, '2', the prefix character and "Hi" give a factor of 2 and leave
    // the text at "Hi".
    for ( int i = 0; i < MAX_SIZE_PREFIX_DIGITS && *wszText && *wszText != MIREO_FONT_SIZE_SPECIAL_CHAR; ++i )
        szNumber[i] = static_cast<char>( *wszText++ );
    // Without the closing character the pointer stays put: it may be on the terminator, and a step
    // further would leave the text.
    if ( MIREO_VERIFY( *wszText == MIREO_FONT_SIZE_SPECIAL_CHAR, "Expected MIREO_FONT_SIZE_SPECIAL_CHAR" ) )
        ++wszText;

    float fFactor = 1.0f;
    Mireo_String::StringToFloat( szNumber, fFactor );
    return fFactor;
}

// Moves the caller's pointer past the size prefix, so this has to run before the text is measured
// or drawn. The scale goes in with and without the font's own: a scale of 1.5, a prefix of 2 and a
// font scale of 0.5 give 1.5 and 3.
Mireo_TextLayout BeginLayout( const Mireo_Font& xFont, const Mireo_UnicodeChar*& wszText, float fScale, int iFlags )
{
    fScale *= TakeSizePrefix( wszText );
    return { xFont, fScale * xFont.m_fScale, fScale, iFlags };
}

// How much of the spare room lies before the text.
float GetAlignment( int iFlags, Mireo_TextFormat eCentre, Mireo_TextFormat eEnd )
{
    return ( iFlags & eCentre ? 0.5f : 0.0f ) + ( iFlags & eEnd ? 1.0f : 0.0f );
}
}

float Mireo_Font_System::GetTextHeightInRectangle( const Mireo_UnicodeChar* wszText, const Mireo_ScreenRectangle* pxRectangle,
                                                   float fLineSpacing, float fScale, int iFlags )
{
    const Mireo_Font* pxFont = GetFont( s_iCurrentFont );
    const Mireo_TextPlace xPlace = GetTextPlace( pxRectangle, 0.0f, 0.0f, iFlags );
    if ( !pxFont || !wszText || !HasRoomForText( xPlace.m_xRectangle ) )
        return 0.0f;

    const Mireo_TextLayout xLayout = BeginLayout( *pxFont, wszText, fScale, iFlags );
    return xPlace.m_xDown.LengthFromPixels( xLayout.GetTextHeight( wszText, xPlace.m_xRectangle.GetWidth(), fLineSpacing ) );
}

bool Mireo_Font_System::DrawTextInRectangle( const Mireo_UnicodeChar* wszText, const Mireo_ScreenRectangle* pxRectangle, float fX,
                                             float fY, float fLineSpacing, float fScale, uint32_t uColour, int iFlags )
{
    const Mireo_Font* pxFont = GetFont( s_iCurrentFont );
    const Mireo_TextPlace xPlace = GetTextPlace( pxRectangle, fX, fY, iFlags );
    const Mireo_ScreenRectangle& xClip = xPlace.m_xRectangle;
    // Leaving here keeps s_fTextEndX and s_fTextEndY as an earlier text set them.
    if ( !pxFont || !wszText || !HasRoomForText( xClip ) )
        return false;
    const Mireo_TextLayout xLayout = BeginLayout( *pxFont, wszText, fScale, iFlags );

    // Aligning on a point is aligning in a box of no size.
    const bool bInRectangle = iFlags & MIREO_TEXTFORMAT_RECTANGLE;
    const Mireo_ScreenRectangle xBox = bInRectangle ? xClip : Mireo_ScreenRectangle{};
    // A wrapped line may fill the whole width, so an x offset would push its end out of the
    // rectangle.
    const float fLeft = xBox.m_fLeft + ( bInRectangle && ( iFlags & MIREO_TEXTFORMAT_WORDWRAP ) ? 0.0f : xPlace.m_fX );
    const float fAlignAcross = GetAlignment( iFlags, MIREO_TEXTFORMAT_CENTRE, MIREO_TEXTFORMAT_RIGHT );
    const float fAlignDown = GetAlignment( iFlags, MIREO_TEXTFORMAT_VERTICALCENTRE, MIREO_TEXTFORMAT_BOTTOM );

    float fBlockTop = xBox.m_fTop + xPlace.m_fY;
    // Text at the top needs no measuring. In a box 200 high, a block 60 high moves down by 70 when
    // centred and by 140 at the bottom.
    if ( fAlignDown != 0.0f )
        fBlockTop += fAlignDown * ( xBox.GetHeight() - xLayout.GetTextHeight( wszText, xClip.GetWidth(), fLineSpacing ) );

    bool bDrawn = false;
    float fPenX = fLeft;
    float fTop = fBlockTop;
    // Runs once even for an empty text, which thus still moves the text end down by a line. It can
    // end only if each line's m_wszNext lies further on.
    do
    {
        const Mireo_TextLayout::Line xLine = xLayout.GetLine( wszText, xClip.GetWidth() );
        // A line outside the clip rectangle is still measured, to find the next one, and still
        // counts for fTop, but it leaves fPenX alone.
        if ( fTop <= xClip.m_fBottom && xClip.m_fTop <= fTop + xLayout.GetLineHeight() )
        {
            fPenX = fLeft + fAlignAcross * ( xBox.GetWidth() - xLine.m_fWidth );
            // The |= draws the line even when an earlier one has set bDrawn; a || would skip it.
            bDrawn |= xLayout.DrawLine( xLine, fPenX, fTop, xClip, uColour );
        }
        fTop += xLayout.GetLineHeight() * fLineSpacing;
        wszText = xLine.m_wszNext;
    } while ( *wszText );

    s_fTextEndX = xPlace.m_xAcross.FromPixels( fPenX );
    s_fTextEndY = xPlace.m_xDown.FromPixels( iFlags & MIREO_TEXTFORMAT_BOTTOM ? fBlockTop : fTop );
    return bDrawn;
}

bool Mireo_Font_System::DrawTextInRectangle( const char* szText, const Mireo_ScreenRectangle* pxRectangle, float fX, float fY,
                                             float fLineSpacing, float fScale, uint32_t uColour, int iFlags )
{
    // With the format flag off, a percent sign stays text and the empty argument list is not
    // needed.
    return PrintBuffered( pxRectangle, fX, fY, fLineSpacing, fScale, uColour, iFlags & ~MIREO_TEXTFORMAT_FORMATSTRING,
                          uPRINT_BUFFER_SIZE, szText, {} );
}

bool Mireo_Font_System::PrintBuffered( const Mireo_ScreenRectangle* pxRectangle, float fX, float fY, float fLineSpacing,
                                       float fScale, uint32_t uColour, int iFlags, size_t uBufferSize,
                                       const Mireo_UnicodeChar* wszFormat, Mireo_FormatArguments axArguments )
{
    if ( !wszFormat )
        return false;

    // The array has a fixed length, so uBufferSize must not exceed uPRINT_BUFFER_SIZE; a smaller
    // one cuts the text sooner.
    Mireo_UnicodeChar wszText[uPRINT_BUFFER_SIZE];
    if ( iFlags & MIREO_TEXTFORMAT_FORMATSTRING )
        VWPrintfToBfr( wszText, wszFormat, uBufferSize, true, axArguments );
    else
        WCopyToBfr( wszText, wszFormat, uBufferSize );
    return DrawTextInRectangle( wszText, pxRectangle, fX, fY, fLineSpacing, fScale, uColour, iFlags );
}

bool Mireo_Font_System::PrintBuffered( const Mireo_ScreenRectangle* pxRectangle, float fX, float fY, float fLineSpacing,
                                       float fScale, uint32_t uColour, int iFlags, size_t uBufferSize, const char* szFormat,
                                       Mireo_FormatArguments axArguments )
{
    if ( !szFormat )
        return false;

    char szFormatted[uPRINT_BUFFER_SIZE];
    const char* szText = szFormat;
    if ( iFlags & MIREO_TEXTFORMAT_FORMATSTRING )
    {
        VPrintfToBfr( szFormatted, szFormat, uBufferSize, true, axArguments );
        szText = szFormatted;
    }
    // The 16-bit form does the widening: the text goes in as the argument of %S, which needs the
    // format flag even if the caller left it off. Percent signs in the text are thus not taken for
    // formats a second time.
    return PrintBuffered( pxRectangle, fX, fY, fLineSpacing, fScale, uColour, iFlags | MIREO_TEXTFORMAT_FORMATSTRING, uBufferSize,
                          u"%S", { szText } );
}
