/*
 * Passes the arrows' data words and the up and down keys to the bar, which does the scrolling
 * itself. Update refreshes before the base's update, so the gadget appears and disappears as the
 * bar's content grows or shrinks.
 */
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_ScrollBar.h"

#include "Core/Mireo_Assert.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_ScrollBar.h"
#include "Menus/Mireo_Menu_System.h"

Tovak_Menu_Gadget_ScrollBar::Tovak_Menu_Gadget_ScrollBar( Tovak_Menu_Item_ScrollBar& xBar )
    : Tovak_Menu_Gadget( &xBar ), m_xBar( xBar )
{
}

void Tovak_Menu_Gadget_ScrollBar::Refresh()
{
    const bool bNeeded = m_xBar.HasSomethingToScroll();
    SetHidden( !bNeeded );
    SetSelectable( bNeeded );
}

void Tovak_Menu_Gadget_ScrollBar::OnMenuEnter()
{
    m_xBar.ScrollToTop();
    Tovak_Menu_Gadget::OnMenuEnter();
}

void Tovak_Menu_Gadget_ScrollBar::Update()
{
    Refresh();
    Tovak_Menu_Gadget::Update();
}

bool Tovak_Menu_Gadget_ScrollBar::HandleData( int iData )
{
    if ( !MIREO_VERIFY( iData == DATA_PREVIOUS || iData == DATA_NEXT, "unhandled data passed to scrollbar" ) )
        return false;
    // The bar's answer goes back to the arrow, which lights up only for true.
    return iData == DATA_NEXT ? m_xBar.StepForward() : m_xBar.StepBack();
}

void Tovak_Menu_Gadget_ScrollBar::HandleInput( uint32_t uAction )
{
    // Tested bit by bit, so up wins when both are set.
    if ( uAction & MIREO_MENU_INPUT_UP )
        m_xBar.StepBack();
    else if ( uAction & MIREO_MENU_INPUT_DOWN )
        m_xBar.StepForward();
}
