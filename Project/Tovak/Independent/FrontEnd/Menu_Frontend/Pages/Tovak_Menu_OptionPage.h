#pragma once

// What the option pages share. Each is on a layer of its own, edits a copy of its values, and writes them into the profile when
// it is accepted. In the front end that is the layer's profile, which the summary stores; over a paused game it is the first
// player's, which is then saved at once.

#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_Options.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

struct Tovak_ProfileData;

class Tovak_Menu_EditedProfile
{
public:
    explicit Tovak_Menu_EditedProfile( bool bInGame ) : m_bInGame( bInGame ) {}

    Tovak_ProfileData& Get() const; // the layer's also in a game that has no profile
    void Save() const;              // in a game; the player is told of a failure
    bool IsInGame() const { return m_bInGame; }

private:
    bool m_bInGame;
};

// Lays a page out, in its Build: the rows from the top, then Finish.
class Tovak_Menu_OptionRows
{
public:
    static constexpr Tovak_Menu_Gadget_Toggle::TextIDs OFF_ON = { 376, 375 };
    static constexpr Tovak_Menu_Button ACCEPT = { PLACE_STANDARD, STANDARD_BUTTON_ACCEPT, CAPTION_OF_ITS_TYPE,
                                                  TOVAK_MENU_OP_ACCEPT_LAYER, AS_FORWARD | AS_ACTION_1 };
    static constexpr Tovak_Menu_Button CANCEL = { PLACE_STANDARD, STANDARD_BUTTON_CANCEL, CAPTION_OF_ITS_TYPE,
                                                  TOVAK_MENU_OP_CANCEL_LAYER, AS_BACK };
    static constexpr Tovak_Menu_Button ACCEPT_AND_CANCEL[] = { ACCEPT, CANCEL };
    static constexpr float WIDE_MARGIN = 0.075f;

    // The columns stand apart by the margin on either side. The arrows leave the width free; without one there are none.
    Tovak_Menu_OptionRows( Tovak_Menu& xPage, float fMargin, float fValueWidth );

    // A gadget in a row of the compact grid, labelled with one of the page's texts.
    template <class Gadget, class... Args> Gadget* Add( int iRow, int iText, Args&&... xArgs )
    {
        Gadget* const pxGadget = m_xPage.AddGadget<Gadget>( AddValueText(), std::forward<Args>( xArgs )... );
        Place( *pxGadget, iRow, iText );
        return pxGadget;
    }
    static void SetLabel( Tovak_Menu_Gadget& xGadget, int iTextID ); // any text, in place of the page's
    void AddButton( const Tovak_Menu_Button& xButton );              // as a further row

    // The buttons of the bottom line from right to left, the links, and the panel behind it all.
    void Finish( std::span<const Tovak_Menu_Button> axButtons, float fPanelTop, float fPanelHeight, float fPanelWidth = 0.95f );

private:
    Mireo_Menu_Item_Text& AddValueText();
    void Place( Tovak_Menu_Gadget& xGadget, int iRow, int iText );

    Tovak_Menu& m_xPage;
    float m_fMargin, m_fValueWidth;
    Tovak_Menu_Elements m_axRing;
};
