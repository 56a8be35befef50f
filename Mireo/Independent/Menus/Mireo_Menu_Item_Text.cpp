#include "Menus/Mireo_Menu_Item_Text.h"

#include "Core/Mireo_Assert.h"

#include <algorithm>

namespace
{
constexpr int TEXT_FORMAT_BITS = 0xFFFF;
}

Mireo_Menu_Item_Text::FontScope::FontScope( const Mireo_Menu_Item_Text& xItem )
{
    Mireo_Font_System::SelectFontByName( xItem.m_xFont.empty() ? nullptr : xItem.m_xFont.c_str() );
    Mireo_Font_System::s_fExtraCharacterSpacing = xItem.m_fCharacterSpacing;
}

void Mireo_Menu_Item_Text::SetTextFormat( int iFormat )
{
    MIREO_ASSERT( ( iFormat & ~TEXT_FORMAT_BITS ) == 0, "Text format out of range for use in font (only 16 bits available)" );
    m_iTextFormat = iFormat & TEXT_FORMAT_BITS;
    if ( m_iTextFormat == 0 )
        m_iTextFormat = MIREO_TEXTFORMAT_RELATIVEPOSITION;
}

void Mireo_Menu_Item_Text::SetShadow( bool bShadow, uint32_t uColour, float fOffsetX, float fOffsetY )
{
    m_bShadow = bShadow;
    m_uShadowColour = uColour;
    m_xShadowOffset = bShadow ? Mireo_Vector_2{ fOffsetX, fOffsetY } : Mireo_Vector_2{};
}

void Mireo_Menu_Item_Text::SetExtents( const Mireo_ScreenRectangle& xExtents )
{
    m_xExplicitExtents = xExtents;
    m_pxExtentsItem = nullptr;
}

void Mireo_Menu_Item_Text::SetExtentsItem( const Mireo_Menu_Item* pxItem )
{
    m_pxExtentsItem = pxItem;
}

void Mireo_Menu_Item_Text::Render()
{
    const FontScope xFont( *this );
    if ( m_bShadow )
        DrawText( m_xShadowOffset, m_uShadowColour );
    DrawText( {}, GetColour() );
    m_xOverrideColour.reset();
}

void Mireo_Menu_Item_Text::DrawText( const Mireo_Vector_2& xOffset, uint32_t uColour ) const
{
    const Mireo_Vector_2 xPlace = m_xPosition + xOffset;
    Mireo_Font_System::DrawTextInRectangle( GetShownText(), nullptr, xPlace.x, xPlace.y, 1.0f, GetFontScale(), uColour,
                                            m_iTextFormat );
}

Mireo_Vector_2 Mireo_Menu_Item_Text::GetAlignment() const
{
    const auto fnShare = [this]( Mireo_TextFormat eCentre, Mireo_TextFormat eEnd ) {
        return m_iTextFormat & eCentre ? 0.5f : m_iTextFormat & eEnd ? 1.0f : 0.0f;
    };
    return { fnShare( MIREO_TEXTFORMAT_CENTRE, MIREO_TEXTFORMAT_RIGHT ),
             fnShare( MIREO_TEXTFORMAT_VERTICALCENTRE, MIREO_TEXTFORMAT_BOTTOM ) };
}

float Mireo_Menu_Item_Text::GetWidth() const
{
    const FontScope xFont( *this );
    return Mireo_Menu_Screen::GetTextWidth( GetShownText(), m_fTextSize ) + m_xShadowOffset.x;
}

float Mireo_Menu_Item_Text::GetHeight() const
{
    const FontScope xFont( *this );
    return Mireo_Menu_Screen::GetLineHeight( m_fTextSize ) + m_xShadowOffset.y;
}

Mireo_ScreenRectangle Mireo_Menu_Item_Text::GetExtents() const
{
    if ( m_pxExtentsItem )
        return m_pxExtentsItem->GetExtents();
    if ( m_xExplicitExtents )
        return *m_xExplicitExtents;

    const Mireo_Vector_2 xSize = { GetWidth(), GetHeight() };
    const Mireo_Vector_2 xAlignment = GetAlignment();
    return Mireo_Menu_Screen::Box( m_xPosition - Mireo_Vector_2{ xAlignment.x * xSize.x, xAlignment.y * xSize.y }, xSize );
}

uint32_t Mireo_Menu_Item_Text::GetColour() const
{
    return m_xOverrideColour ? *m_xOverrideColour : m_xColours.Get( m_bHighlighted, m_xFlash );
}

uint32_t Mireo_Menu_Item_Text::GetInverseColour() const
{
    const uint32_t uCurrent = GetColour();
    uint32_t uInverse = 0xFFFFFFFF;
    for ( const uint32_t uChannel : { 0xFFu, 0xFF00u, 0xFF0000u, 0xFF000000u } )
        uInverse -= ( uCurrent & uChannel ) - std::min( uCurrent & uChannel, m_xColours.m_uNormal & uChannel );
    return uInverse;
}
