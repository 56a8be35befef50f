#pragma once

// A page's options in a list that scrolls, so that there may be more of them than fit: captions at the left, values at the right
// between their arrows. Each row is a gadget of the page, whose items the list keeps in place.
//
// The page makes the list, adds the rows, and only then takes it in with Mireo_Menu::AddItem, so that it lies behind them. The
// arrow keys lead from row to row as between all items: link GetRows with what stands above and below. The view follows.

#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_Numbers.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_Options.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"
#include "Menus/Mireo_Menu_ScrollList.h"

class Tovak_Menu_Gadget_TextEntry;

class Tovak_Menu_OptionsRow : public Mireo_Menu_ListRow
{
public:
    Tovak_Menu_OptionsRow( Tovak_Menu_Gadget& xGadget, int iKey ) : m_xGadget( xGadget ), m_iKey( iKey ) {}

    void SetSelectable( bool bSelectable ) override;
    void SetShown( bool bShown );
    void Place( const Mireo_ScreenRectangle& xBox, float fLabelShare ); // its items, which draw themselves

    void Draw( const Mireo_ScreenRectangle&, bool, uint32_t ) override {}
    bool IsHidden() const override { return !m_bShown; }

    Tovak_Menu_Gadget& m_xGadget;
    const int m_iKey;

private:
    bool m_bShown = true;
};

class Tovak_Menu_OptionsList : public Mireo_Menu_ScrollList
{
public:
    // The label's share is that of a row's width.
    Tovak_Menu_OptionsList( Tovak_Menu& xPage, const Mireo_ScreenRectangle& xBox, float fLabelShare );

    // The key is the number of the page's text that is the row's caption.
    Tovak_Menu_Gadget_Numerical* AddNumerical( int iKey, int& iValue, const Tovak_Menu_Gadget_Numerical::Range& xRange );
    Tovak_Menu_Gadget_Toggle* AddToggle( int iKey, bool& bFlag, const Tovak_Menu_Gadget_Toggle::TextIDs& aiTextIDs );
    Tovak_Menu_Gadget_OptionSelector* AddOptionSelector( int iKey, int& iIndex, std::span<const int> aiTextIDs );
    Tovak_Menu_Gadget_TextEntry* AddTextEntry( int iKey, std::span<Mireo_UnicodeChar> awcBuffer );

    void ShowRow( int iKey, bool bShown ); // takes effect with the next Update
    void RefreshRows();                    // after the values have changed

    void Update() override;
    void Render() override;
    int SetFocus( int iIndex, bool bEnsureVisible ) override; // selects the row

    Tovak_Menu_OptionsRow* FindRow( int iKey ) const; // null when there is none
    Tovak_Menu_Elements GetRows() const;
    float GetLineSpacing() const override;
    float GetHeight() const override; // where the last row may begin: what lies past that would be cut

private:
    Mireo_Menu_Item_Text& AddValueText();
    template <class Gadget> Gadget* AddRow( int iKey, Gadget* pxGadget );
    void SetUpRow( int iKey, Tovak_Menu_Gadget& xGadget );
    Tovak_Menu_OptionsRow& GetRow( int iIndex ) const;
    void FollowSelection();
    void PlaceRows();

    Tovak_Menu& m_xPage;
    Mireo_ScreenRectangle m_xBox;
    float m_fLabelShare;
};
