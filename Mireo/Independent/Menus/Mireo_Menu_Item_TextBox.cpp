#include "Menus/Mireo_Menu_Item_TextBox.h"

#include <algorithm>

namespace
{
constexpr int TEXT_BOX_FORMAT = MIREO_TEXTFORMAT_WORDWRAP | MIREO_TEXTFORMAT_RECTANGLE;
constexpr float LEAST_OVERFLOW = 0.001f; // of the screen's height; less is rounding
}

Mireo_Menu_Item_TextBox::Mireo_Menu_Item_TextBox()
{
    Mireo_Menu_Item_TextBox::SetTextFormat( GetTextFormat() );
}

void Mireo_Menu_Item_TextBox::SetTextFormat( int iFormat )
{
    Mireo_Menu_Item_Text::SetTextFormat( iFormat );
    Mireo_Menu_Item_Text::SetTextFormat( GetTextFormat() | TEXT_BOX_FORMAT );
}

void Mireo_Menu_Item_TextBox::SetScroll( float fLines )
{
    m_fScroll = std::clamp( fLines, 0.0f, GetMaxScroll() );
}

float Mireo_Menu_Item_TextBox::GetScroll() const
{
    return m_fScroll > 0.0f ? std::min( m_fScroll, GetMaxScroll() ) : 0.0f; // the text may have become shorter
}

float Mireo_Menu_Item_TextBox::GetMaxScroll() const
{
    const float fOverflow = GetTextHeight() - m_xBoxSize.y;
    return fOverflow > LEAST_OVERFLOW && m_fLineSpacing > 0.0f ? fOverflow / GetLineStep() : 0.0f;
}

uint32_t Mireo_Menu_Item_TextBox::GetColour() const
{
    return m_xFlash.IsFlashing() ? Mireo_Menu_Item_Text::GetColour() : m_xColours.m_uNormal;
}

void Mireo_Menu_Item_TextBox::DrawText( const Mireo_Vector_2& xOffset, uint32_t uColour ) const
{
    // Centred, a text that is too high would lose its first lines for good.
    const int iFormat = GetMaxScroll() > 0.0f ? GetTextFormat() & ~MIREO_TEXTFORMAT_VERTICALCENTRE : GetTextFormat();
    const Mireo_ScreenRectangle xBox = Mireo_Menu_Screen::Moved( GetBox(), xOffset );
    Mireo_Font_System::DrawTextInRectangle( GetShownText(), &xBox, 0.0f, -GetScroll() * GetLineStep(), m_fLineSpacing,
                                            GetFontScale(), uColour, iFormat );
}

float Mireo_Menu_Item_TextBox::GetLineStep() const
{
    const FontScope xFont( *this );
    return Mireo_Menu_Screen::GetLineHeight( GetTextSize() ) * m_fLineSpacing;
}

float Mireo_Menu_Item_TextBox::GetTextHeight() const
{
    const FontScope xFont( *this );
    const Mireo_ScreenRectangle xBox = GetBox();
    return Mireo_Font_System::GetTextHeightInRectangle( GetShownText(), &xBox, m_fLineSpacing, GetFontScale(), GetTextFormat() );
}
