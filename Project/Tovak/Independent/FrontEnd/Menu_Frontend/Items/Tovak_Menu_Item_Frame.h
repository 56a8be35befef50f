#pragma once

// A dark panel with a tiled border. Its position is its top left corner, and its size a multiple of UNIT; about one unit at each
// side is border. Add it after what it carries. It is never selectable.

#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Look.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Tiles.h"
#include "Menus/Mireo_Menu_Item.h"

class Tovak_Menu_Item_Frame : public Mireo_Menu_Item
{
public:
    static constexpr float UNIT = 0.05f;

    Tovak_Menu_Item_Frame() { m_bSelectable = false; }
    Tovak_Menu_Item_Frame( const Mireo_Vector_2& xPosition, const Mireo_Vector_2& xSize );

    void SetSize( float fWidth, float fHeight ); // rounded to units, and reported if that changes them; 0 is ignored
    void BuildEdges();                           // a new pattern
    void SetBackground( uint32_t uColour ) { SetBackground( uColour, uColour ); }
    void SetBackground( uint32_t uLeftColour, uint32_t uRightColour ); // of each half

    void Render() override;

    float GetWidth() const override { return m_fWidth; }
    float GetHeight() const override { return m_fHeight; }

private:
    void DrawBackground() const;
    void DrawCorners() const;
    void DrawEdges() const;

    float m_fWidth = 0.0f;
    float m_fHeight = 0.0f;
    Tovak_Menu_Edge m_xTop, m_xBottom, m_xRight, m_xLeft;
    uint32_t m_uLeftColour = TOVAK_MENU_COLOUR_PANEL;
    uint32_t m_uRightColour = TOVAK_MENU_COLOUR_PANEL;
};
