/*
 * Builds a text entry row for a menu, with a label beside it or alone in the middle, and gives it
 * the focus.
 */
#include "FrontEnd/Tovak_Platform_Menu.h"

#include "Core/Mireo_Assert.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_TextEntry.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_TextEntry.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"

static constexpr float LABEL_SHIFT = 0.05f;
static constexpr float ENTRY_LEFT = 0.3f;
static constexpr float ENTRY_RIGHT = 0.85f;
static constexpr float ENTRY_HALF_HEIGHT = 0.022f;

// The caller supplies the text item, the item to go on to and the buffer for the text. Returns
// null if one of them is missing.
Tovak_Menu_Gadget_TextEntry* Tovak_Platform_Menu::CreateTextEntryGadget( Tovak_Menu& xMenu, Tovak_Menu_Item_TextEntry* pxTextItem,
                                                                         int iRow, Mireo_Menu_Item* pxFwdItem,
                                                                         std::span<Mireo_UnicodeChar> awcBuffer, bool bLabel )
{
    // Tested before a gadget is added, so a failed call leaves the menu as it was.
    if ( !MIREO_VERIFY( pxTextItem, "Text item is null" ) || !MIREO_VERIFY( pxFwdItem, "Fwd item is null" ) ||
         !MIREO_VERIFY( !awcBuffer.empty(), "Input buffer is null" ) )
        return nullptr;

    auto* const pxGadget = xMenu.AddGadget<Tovak_Menu_Gadget_TextEntry>( pxTextItem );
    pxGadget->m_pxForwardItem = pxFwdItem;
    pxGadget->SetBuffer( awcBuffer );
    Tovak_Menu_System::SetUpButtonGadget( *pxGadget, xMenu, iRow, bLabel ? STYLE_TWO_COLUMNS | STYLE_FRAME : STYLE_PLAIN );
    xMenu.SetFocusedGadget( pxGadget );

    // Beside a label the text ends at the right; alone it stands in the middle, in a box of the same width.
    float fLeft = ENTRY_LEFT;
    if ( bLabel )
    {
        Tovak_Menu_System::MoveGadgetApart( *pxGadget, LABEL_SHIFT );
    }
    else
    {
        pxTextItem->SetTextFormat( TOVAK_MENU_FORMAT_CENTRE );
        // The width is 0.85 - 0.3 = 0.55, so the box starts 0.275 to the left of the column's
        // centre.
        fLeft = TOVAK_MENU_COLUMN_CENTRE - ( ENTRY_RIGHT - ENTRY_LEFT ) / 2;
    }
    pxTextItem->m_bShowBox = true;
    // Read after the gadget has been set up for its row, since the box is laid around the item's
    // final height.
    const float fY = pxTextItem->m_xPosition.y;
    pxTextItem->SetExtents( { fLeft, fY - ENTRY_HALF_HEIGHT, fLeft + ENTRY_RIGHT - ENTRY_LEFT, fY + ENTRY_HALF_HEIGHT } );
    return pxGadget;
}
