/*
 * Breaks text into lines, measures them and draws them character by character. A line from GetLine
 * can go straight to DrawLine, and its m_wszNext is where the next line starts. Measuring and
 * drawing both add the width and the gap and round after each character, so the two must change
 * together or the widths no longer agree. Each character is looked up as an icon first and as a
 * font glyph second, then goes to the icon hook or becomes a textured quad.
 */
#include "Rendering/Mireo_TextLayout.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Rendering/Mireo_Font_System.h"
#include "Rendering/Mireo_PlatformRender.h"

#include <cmath>
#include <optional>

namespace
{
constexpr unsigned int LANGUAGE_JAPANESE = 6;
constexpr float JAPANESE_GLYPH_LIFT = 3.0f; // pixels

// Pixel centres lie at whole coordinates. A glyph that starts half a pixel earlier covers the same pixels, and at its own size
// each of them shows one texel and not a blend of four.
constexpr float GLYPH_TEXEL_ALIGNMENT = 0.5f;

bool StartsWith( const Mireo_UnicodeChar* wszText, const Mireo_UnicodeChar* wszStart )
{
    while ( *wszStart )
        if ( *wszText++ != *wszStart++ )
            return false;
    return true;
}

// What belongs to the word before it, as in "Player 1".
bool IsBoundToPreviousWord( const Mireo_UnicodeChar* wszWord )
{
    // The digit has to stand alone: in "Player 1 wins" the 1 is bound, in "Player 12" it is not.
    if ( wszWord[0] == u'1' || wszWord[0] == u'2' )
        return wszWord[1] == u' ' || wszWord[1] == u'.';
    return StartsWith( wszWord, u"CARD " );
}
}

// The font is kept by reference and must outlive the layout. The language is read once, here.
Mireo_TextLayout::Mireo_TextLayout( const Mireo_Font& xFont, float fGlyphScale, float fIconScale, int iFlags )
    : m_xFont( xFont ), m_fGlyphScale( fGlyphScale ), m_fIconScale( fIconScale ),
      m_fGap( Mireo_Font_System::GetCharacterSpacing( fGlyphScale ) ), m_iFlags( iFlags ),
      m_bJapanese( Mireo_LocalisedText::GetLanguage() == LANGUAGE_JAPANESE )
{
}

Mireo_TextLayout::Symbol Mireo_TextLayout::FindSymbol( Mireo_UnicodeChar wcCharacter ) const
{
    if ( wcCharacter == 0 )
        return {};
    // Icons are looked up by the character as written, before the change to capitals, and hide a
    // font glyph of the same code.
    if ( const auto pfnGetGlyph = Mireo_Font_System::s_xHooks.m_pfnGetGlyph )
        if ( const Mireo_FontGlyph* pxIcon = pfnGetGlyph( wcCharacter ) )
            return { pxIcon, nullptr };

    if ( ( m_iFlags & MIREO_TEXTFORMAT_UPPERCASE ) && wcCharacter >= u'a' && wcCharacter <= u'z' )
        wcCharacter -= u'a' - u'A';
    for ( const Mireo_FontPage& xPage : m_xFont.m_axPages )
        if ( const Mireo_FontGlyph* pxGlyph = xPage.FindGlyph( wcCharacter ) )
            return { pxGlyph, &xPage };

    // A carriage return is passed over silently, anything else is reported; both give an empty
    // symbol. Line breaking and drawing handle a newline themselves and don't look it up.
    MIREO_ASSERT( wcCharacter == u'\r', "Undefined character (%i) (0x%x) encountered", int{ wcCharacter }, int{ wcCharacter } );
    return {};
}

float Mireo_TextLayout::GetCharacterWidth( Mireo_UnicodeChar wcCharacter ) const
{
    if ( const auto pfnGetWidth = Mireo_Font_System::s_xHooks.m_pfnGetWidth )
        if ( const float fIconWidth = pfnGetWidth( wcCharacter, m_fGlyphScale ); fIconWidth > 0.0f )
            return fIconWidth;

    const Mireo_FontGlyph* pxGlyph = FindSymbol( wcCharacter ).m_pxGlyph;
    return pxGlyph ? pxGlyph->m_fWidth * m_fGlyphScale : 0.0f;
}

// Only the lines after the first are scaled by the spacing. Three lines of 20 pixels at a spacing
// of 1.5 give 20 + 2 * 20 * 1.5 = 80, and an empty text still has the height of one line.
float Mireo_TextLayout::GetTextHeight( const Mireo_UnicodeChar* wszText, float fMaxWidth, float fLineSpacing ) const
{
    int iFurtherLines = 0;
    if ( m_iFlags & MIREO_TEXTFORMAT_WORDWRAP )
    {
        while ( *( wszText = WrapLine( wszText, fMaxWidth ).m_wszNext ) )
            ++iFurtherLines;
    }
    else
    {
        for ( ; *wszText; ++wszText )
            iFurtherLines += *wszText == u'\n';
    }
    return GetLineHeight() + static_cast<float>( iFurtherLines ) * GetLineHeight() * fLineSpacing;
}

// Remembers the latest place to break and returns to it when a character no longer fits. With
// advances of 10 and a limit of 60, "ONE TWO" notes a break after the space, at width 30; the last
// O would reach 70, so the line is "ONE " and the next starts at "TWO".
Mireo_TextLayout::Line Mireo_TextLayout::WrapLine( const Mireo_UnicodeChar* wszText, float fMaxWidth ) const
{
    const float fHyphenWidth = GetAdvance( u'-' );
    std::optional<Line> xLastBreak;
    float fWidth = 0.0f;

    const Mireo_UnicodeChar* pwc = wszText;
    for ( ; *pwc; ++pwc )
    {
        if ( *pwc == u'\n' )
            return { wszText, pwc + 1, fWidth };

        const float fWidthAfter = fWidth + GetAdvance( *pwc );
        if ( !m_bJapanese && *pwc == u' ' && !IsBoundToPreviousWord( pwc + 1 ) )
            xLastBreak = { wszText, pwc + 1, fWidth };
        else if ( !m_bJapanese && *pwc == u'-' )
            xLastBreak = { wszText, pwc + 1, fWidthAfter };

        // A word with no break before it is cut while a hyphen still has room. With a limit of
        // 100, a hyphen of 8 and 90 used, an advance of 10 gives 100 > 92, so the cut comes before
        // that character and the width is 98. Japanese records no breaks and is cut here too.
        if ( !xLastBreak && pwc != wszText && fWidthAfter > fMaxWidth - fHyphenWidth )
            return { wszText, pwc, fWidth + fHyphenWidth };
        if ( fWidthAfter > fMaxWidth ) // without a break this is the first character: it stands alone, so the text moves on
            return xLastBreak.value_or( Line{ wszText, pwc + 1, fWidth } );
        fWidth = std::rint( fWidthAfter );
    }
    return { wszText, pwc, fWidth };
}

Mireo_TextLayout::Line Mireo_TextLayout::GetWholeLine( const Mireo_UnicodeChar* wszText ) const
{
    float fWidth = 0.0f;
    const Mireo_UnicodeChar* pwc = wszText;
    for ( ; *pwc && *pwc != u'\n'; ++pwc )
        if ( const float fCharacterWidth = GetCharacterWidth( *pwc ); fCharacterWidth > 0.0f )
            fWidth = std::rint( fWidth + ( fCharacterWidth + m_fGap ) );
    return { wszText, *pwc ? pwc + 1 : pwc, fWidth };
}

Mireo_TextLayout::Line Mireo_TextLayout::GetLine( const Mireo_UnicodeChar* wszText, float fMaxWidth ) const
{
    return m_iFlags & MIREO_TEXTFORMAT_WORDWRAP ? WrapLine( wszText, fMaxWidth ) : GetWholeLine( wszText );
}

bool Mireo_TextLayout::EndsInsideWord( const Line& xLine ) const
{
    if ( m_bJapanese || !*xLine.m_wszNext )
        return false;
    // There is a character before m_wszNext, since a line that doesn't end at the terminator holds
    // at least one.
    const Mireo_UnicodeChar wcLast = xLine.m_wszNext[-1];
    return wcLast != u'\n' && wcLast != u' ' && wcLast != u'-';
}

bool Mireo_TextLayout::DrawLine( const Line& xLine, float& fPenX, float fTop, const Mireo_ScreenRectangle& xClip,
                                 uint32_t uColour ) const
{
    const float fLeft = std::rint( fPenX );
    float fWidth = 0.0f;
    bool bDrawn = false;
    const auto Put = [&]( Mireo_UnicodeChar wcCharacter ) {
        // Beyond the right edge nothing is drawn and the pen stands still. Left of the clip the
        // pen still moves, so that later characters land in their places.
        if ( wcCharacter == u'\n' || !( fLeft + fWidth < xClip.m_fRight ) )
            return;
        const Symbol xSymbol = FindSymbol( wcCharacter );
        if ( !xSymbol.m_pxGlyph )
            return;
        bDrawn |= DrawSymbol( wcCharacter, xSymbol, fLeft + fWidth, fTop, xClip, uColour );
        fWidth = std::rint( fWidth + GetAdvance( wcCharacter ) );
    };

    for ( const Mireo_UnicodeChar* pwc = xLine.m_wszStart; pwc != xLine.m_wszNext; ++pwc )
        Put( *pwc );
    if ( EndsInsideWord( xLine ) )
        Put( u'-' );

    fPenX = fLeft + fWidth;
    return bDrawn;
}

bool Mireo_TextLayout::DrawSymbol( Mireo_UnicodeChar wcCharacter, const Symbol& xSymbol, float fX, float fTop,
                                   const Mireo_ScreenRectangle& xClip, uint32_t uColour ) const
{
    // The caller moves the pen whatever is returned, so a layout-only pass ends at the same place
    // as a drawn one.
    if ( ( m_iFlags & MIREO_TEXTFORMAT_LAYOUTONLY ) || ( wcCharacter == u' ' && m_xFont.m_bSinglePage ) )
        return false;
    if ( xSymbol.m_pxPage )
        return DrawGlyph( xSymbol, fX, std::rint( m_bJapanese ? fTop - JAPANESE_GLYPH_LIFT : fTop ), xClip, uColour );

    const auto pfnDraw = Mireo_Font_System::s_xHooks.m_pfnDraw;
    return pfnDraw && pfnDraw( &xClip, fX, fTop, m_fIconScale, uColour, wcCharacter );
}

bool Mireo_TextLayout::DrawGlyph( const Symbol& xSymbol, float fLeft, float fTop, const Mireo_ScreenRectangle& xClip,
                                  uint32_t uColour ) const
{
    const Mireo_FontGlyph& xGlyph = *xSymbol.m_pxGlyph;
    const Mireo_FontPage& xPage = *xSymbol.m_pxPage;
    const float fWidth = std::rint( xGlyph.m_fWidth * m_fGlyphScale );
    const float fHeight = std::rint( GetLineHeight() );
    if ( !( fLeft < xClip.m_fRight && fTop < xClip.m_fBottom && xClip.m_fLeft < fLeft + fWidth &&
            xClip.m_fTop < fTop + fHeight ) )
        return false;

    Mireo_ScreenQuad xQuad;
    xQuad.m_iTextureID = xPage.m_iTextureID;
    xQuad.SetColour( uColour );
    // The extent is a fraction of the page: a glyph 16 texels wide on a page of 256 covers 0.0625.
    // Rounding the size on the screen doesn't change which texels are taken.
    xQuad.SetTextureCoordinates( xGlyph.m_fU, xGlyph.m_fV, xGlyph.m_fWidth / static_cast<float>( xPage.m_uTextureWidth ),
                                 m_xFont.m_fHeight / static_cast<float>( xPage.m_uTextureHeight ) );
    xQuad.SetClippedRectangle( fLeft - GLYPH_TEXEL_ALIGNMENT, fTop - GLYPH_TEXEL_ALIGNMENT, fWidth, fHeight, xClip );
    Mireo_PlatformRender::DrawScreenQuad( xQuad );
    return true;
}
