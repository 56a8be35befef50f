#pragma once

// Measures, breaks and draws text in one font at one size, all in pixels. The font system makes one for each call.
//
// Within a line the pen moves by whole pixels, in measuring as in drawing: glyphs stay sharp, and a line that was measured to fit
// does fit.

#include "Rendering/Mireo_Font.h"
#include "Rendering/Mireo_ScreenQuad.h"

class Mireo_TextLayout
{
public:
    struct Line
    {
        const Mireo_UnicodeChar* m_wszStart;
        const Mireo_UnicodeChar* m_wszNext; // the start of the next line, or the terminator
        float m_fWidth;                     // with the room for a hyphen, when a word was cut
    };

    // The glyphs' scale includes the font's own; the icons' does not. The flags are those of Mireo_TextFormat.
    Mireo_TextLayout( const Mireo_Font& xFont, float fGlyphScale, float fIconScale, int iFlags );

    float GetCharacterWidth( Mireo_UnicodeChar wcCharacter ) const;
    float GetAdvance( Mireo_UnicodeChar wcCharacter ) const { return GetCharacterWidth( wcCharacter ) + m_fGap; }
    float GetLineHeight() const { return m_xFont.m_fHeight * m_fGlyphScale; }
    float GetTextHeight( const Mireo_UnicodeChar* wszText, float fMaxWidth, float fLineSpacing ) const;

    Line WrapLine( const Mireo_UnicodeChar* wszText, float fMaxWidth ) const;
    Line GetLine( const Mireo_UnicodeChar* wszText, float fMaxWidth ) const; // wrapped only if the flags say so

    // Moves the pen to the end of what lies left of the clip's right edge. True when something was drawn.
    bool DrawLine( const Line& xLine, float& fPenX, float fTop, const Mireo_ScreenRectangle& xClip, uint32_t uColour ) const;

private:
    struct Symbol
    {
        const Mireo_FontGlyph* m_pxGlyph = nullptr; // null: the font lacks the character
        const Mireo_FontPage* m_pxPage = nullptr;   // null for an icon
    };

    Symbol FindSymbol( Mireo_UnicodeChar wcCharacter ) const;
    Line GetWholeLine( const Mireo_UnicodeChar* wszText ) const;
    bool EndsInsideWord( const Line& xLine ) const;
    bool DrawSymbol( Mireo_UnicodeChar wcCharacter, const Symbol& xSymbol, float fX, float fTop,
                     const Mireo_ScreenRectangle& xClip, uint32_t uColour ) const;
    bool DrawGlyph( const Symbol& xSymbol, float fLeft, float fTop, const Mireo_ScreenRectangle& xClip, uint32_t uColour ) const;

    const Mireo_Font& m_xFont;
    float m_fGlyphScale;
    float m_fIconScale;
    float m_fGap;
    int m_iFlags;
    bool m_bJapanese; // no spaces to break at, and no hyphens
};
