#pragma once

// The game's list boxes, for the rows of Tovak_Menu_ListRows.h.

#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_DoubleClick.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Look.h"
#include "Menus/Mireo_Menu_ListBox.h"

#include <span>

// It starts in the menus' colours. Unless it is given a line spacing, its lines are as high as the menu font's at its text size,
// on any screen. How a page works with it: Tovak_Menu::AddList.
class Tovak_Menu_ListBox : public Mireo_Menu_ListBox
{
public:
    explicit Tovak_Menu_ListBox( const Mireo_Vector_2& xPosition = {}, const Mireo_Vector_2& xSize = {},
                                 float fTextSize = TOVAK_MENU_TEXT_SIZE_LIST );

    float GetLineSpacing() const override;

    float m_fTextSize;                 // that of its rows
    bool m_bActivated = false;         // by Return, or a double click on a row; until the page clears it
    bool m_bActivatedByClicks = false; // only, and never by a key

protected:
    void ActivateRow( Mireo_Menu_ListRow& xRow ) override;

    // Centred on shares of the list's width, and as wide as a share of it.
    void DrawDividers( std::span<const float> afStops, float fWidth, float fOffset = 0.0f ) const;

private:
    Tovak_Menu_DoubleClick m_xClicks;
};

// Of servers: lines between the columns.
class Tovak_Menu_ListBox_Divided : public Tovak_Menu_ListBox
{
public:
    using Tovak_Menu_ListBox::Tovak_Menu_ListBox;

    void Render() override;

    bool m_bFiveColumns = false; // the rows' layout flag
};

// Of save slots: two rules, at fixed places of the screen, part the headings and the columns.
class Tovak_Menu_ListBox_Ruled : public Tovak_Menu_ListBox
{
public:
    using Tovak_Menu_ListBox::Tovak_Menu_ListBox;

    void Render() override;
};

// Of summary rows: a dark background, and lines around the columns.
class Tovak_Menu_ListBox_Shaded : public Tovak_Menu_ListBox
{
public:
    using Tovak_Menu_ListBox::Tovak_Menu_ListBox;

    void Render() override;
};
