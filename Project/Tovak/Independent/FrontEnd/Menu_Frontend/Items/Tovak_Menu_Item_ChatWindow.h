#pragma once

// The lobby's chat in a window: the newest line at the bottom, older ones above it, as many as fit. The highest may be cut.

#include "Menus/Mireo_Menu_Item_Text.h"

class Tovak_Menu_Item_ChatWindow : public Mireo_Menu_Item_Text
{
public:
    explicit Tovak_Menu_Item_ChatWindow( const Mireo_ScreenRectangle& xWindow );

    void Render() override;

    float GetWidth() const override { return m_xWindow.GetWidth(); }
    float GetHeight() const override { return m_xWindow.GetHeight(); }

private:
    void DrawLine( const Mireo_UnicodeChar* wszLine, const Mireo_Vector_2& xOffset, uint32_t uColour ) const;

    Mireo_ScreenRectangle m_xWindow;
};
