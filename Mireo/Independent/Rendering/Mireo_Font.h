#pragma once

// A bitmap font as its chunk delivers it: pages, each a texture with the glyphs of a range of characters.

#include "Core/Mireo_Types.h"

#include <string>
#include <vector>

// As high as its font.
struct Mireo_FontGlyph
{
    float m_fU = 0.0f; // left and top in the page's texture, 0 to 1
    float m_fV = 0.0f;
    float m_fWidth = 0.0f; // texels; also the advance at scale 1
    Mireo_UnicodeChar m_wcCharacter = 0;
};

struct Mireo_FontPage
{
    const Mireo_FontGlyph* FindGlyph( Mireo_UnicodeChar wcCharacter ) const;
    bool IsDense() const { return m_axGlyphs.size() == m_wcLast - m_wcFirst + 1u; } // it has every character of its range

    std::string m_xTextureName;
    int m_iTextureID = MIREO_TEXTURE_NONE;
    std::vector<Mireo_FontGlyph> m_axGlyphs; // in ascending order of their characters
    Mireo_UnicodeChar m_wcFirst = 0;
    Mireo_UnicodeChar m_wcLast = 0;
    uint32_t m_uTextureWidth = 0; // texels
    uint32_t m_uTextureHeight = 0;
};

struct Mireo_Font
{
    uint32_t m_uUseCount = 0; // how often it was delivered again
    float m_fHeight = 0.0f;   // texels; the line height at scale 1
    std::vector<Mireo_FontPage> m_axPages;
    std::string m_xName; // "\fonts\" and the file's name without its extension
    float m_fScale = 1.0f;
    bool m_bSinglePage = false; // the oldest kind of font: its space is wider than its picture, and is not drawn
};
