/*
 * Finds the glyph of a character in one page, by its offset in a dense page and by binary search
 * in one with gaps.
 */
#include "Rendering/Mireo_Font.h"

#include <algorithm>

const Mireo_FontGlyph* Mireo_FontPage::FindGlyph( Mireo_UnicodeChar wcCharacter ) const
{
    if ( wcCharacter < m_wcFirst || wcCharacter > m_wcLast )
        return nullptr;

    // In a page that starts at 32, 'A' (65) is glyph 33.
    if ( IsDense() )
        return &m_axGlyphs[wcCharacter - m_wcFirst];

    const auto xFound = std::ranges::lower_bound( m_axGlyphs, wcCharacter, {}, &Mireo_FontGlyph::m_wcCharacter );
    return xFound != m_axGlyphs.end() && xFound->m_wcCharacter == wcCharacter ? &*xFound : nullptr;
}
