#pragma once

// What the tables of a network game share: a list that isn't selectable, of rows of one height, whose cells have a grey
// background each and a text as large as the row allows.

#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Cell.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Look.h"
#include "Menus/Mireo_Menu_ListBox.h"

class Mireo_Menu;
class Tovak_Menu_Item_Frame;

class Tovak_Menu_TableRow : public Mireo_Menu_ListRow
{
public:
    struct Cell
    {
        Tovak_Menu_Cell m_xText{};
        float m_fWidth = 0.0f; // its share of the row's
        uint32_t m_uBackground = 0;
        uint32_t m_uColour = TOVAK_MENU_COLOUR_WHITE;
        int m_iFormat = TOVAK_MENU_FORMAT_CENTRE;
        float m_fRoom = 0.95f;  // the share of its width and of its height that the text may take
        float m_fKept = 0.0f;   // the share of its width that is something else's
        float m_fInset = 0.0f;  // before the text, of the screen
        int m_iMostLetters = 0; // of a text that fills its room, it is cut after the width of so many "W"s
    };

    static constexpr uint32_t GetGrey( uint32_t uLevel, uint32_t uAlpha )
    {
        return uAlpha << 24 | std::min( uLevel, 255u ) * 0x010101;
    }

    void Draw( const Mireo_ScreenRectangle& xBox, bool bLayoutFlag, uint32_t uColour ) override;

    std::vector<Cell> m_axCells;
    float m_fHeight = 0.0f;

protected:
    virtual void BeforeDrawing() {} // the last moment to change a text
    virtual void DrawOver( size_t /*uCell*/, const Mireo_ScreenRectangle& /*xPlace*/ ) const {}

private:
    static void DrawText( const Cell& xCell, const Mireo_ScreenRectangle& xPlace );
    static void CutText( Tovak_Menu_Cell& xText, float fSize, float fWidth );
};

class Tovak_Menu_Table : public Mireo_Menu_ListBox
{
public:
    Tovak_Menu_Table( const Mireo_ScreenRectangle& xBox, int iRows );

    void AddFrame( Mireo_Menu& xMenu, uint32_t uBackground ); // a unit wider than the table at each side
    void Show( bool bShow );                                  // with its frame

    template <class Row, class... Args> Row& AddTableRow( Args&&... xArgs )
    {
        Row& xRow = *AddRow<Row>( std::forward<Args>( xArgs )... );
        xRow.m_fHeight = GetLineSpacing();
        return xRow;
    }

private:
    Tovak_Menu_Item_Frame* m_pxFrame = nullptr;
};
