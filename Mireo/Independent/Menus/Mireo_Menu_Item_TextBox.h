#pragma once

// Text wrapped in a box, whose top left corner is the item's position; the format aligns it in the box. What doesn't fit is cut
// off, and can be scrolled into view. The text is measured whenever it is asked about, so it may change at any time.

#include "Menus/Mireo_Menu_Item_Text.h"

class Mireo_Menu_Item_TextBox : public Mireo_Menu_Item_Text
{
public:
    Mireo_Menu_Item_TextBox();

    void SetBoxSize( float fWidth, float fHeight ) { m_xBoxSize = { fWidth, fHeight }; }
    void SetLineSpacing( float fLineHeights ) { m_fLineSpacing = fLineHeights; }
    void SetTextFormat( int iFormat ) override; // adds what wraps it in the box

    // Scrolling is counted in lines.
    void SetScroll( float fLines ); // kept between 0 and the maximum
    float GetScroll() const;
    float GetMaxScroll() const; // by how much the text is higher than the box; 0 when it fits

    float GetTextHeight() const; // as it is wrapped
    float GetWidth() const override { return m_xBoxSize.x; }
    float GetHeight() const override { return m_xBoxSize.y; }
    Mireo_ScreenRectangle GetExtents() const override { return m_xExplicitExtents.value_or( GetBox() ); }
    uint32_t GetColour() const override; // only a flashing box shows that it is highlighted

protected:
    void DrawText( const Mireo_Vector_2& xOffset, uint32_t uColour ) const override;

    Mireo_ScreenRectangle GetBox() const { return Mireo_Menu_Screen::Box( m_xPosition, m_xBoxSize ); }
    float GetLineStep() const; // from one line to the next

private:
    Mireo_Vector_2 m_xBoxSize{};
    float m_fLineSpacing = 0.75f;
    float m_fScroll = 0.0f;
};
