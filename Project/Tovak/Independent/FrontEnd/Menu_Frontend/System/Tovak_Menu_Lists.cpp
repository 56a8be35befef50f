// How every page works with its lists.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListBox.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Menus/Mireo_Menu_System.h"

void Tovak_Menu::AddList( Tovak_Menu_ListBox& xList, Mireo_Menu_Item* pxButton )
{
    m_axLists.push_back( { &xList, pxButton, xList.m_pxUp, xList.m_pxDown } );
}

void Tovak_Menu::UpdateLists()
{
    const Mireo_Menu_Item* const pxSelected = m_pxMenu->GetSelectedItem();
    m_bSelectionMoved = std::exchange( m_pxLastSelected, pxSelected ) != pxSelected;
    for ( const List& xList : m_axLists )
    {
        LinkEnds( xList );
        if ( std::exchange( xList.m_pxList->m_bActivated, false ) && xList.m_pxButton && !xList.m_pxButton->m_bHidden )
            xList.m_pxButton->Activate();
    }
}

bool Tovak_Menu::MoveInList( uint32_t uAction )
{
    const bool bUp = uAction == MIREO_MENU_INPUT_UP || uAction == MIREO_MENU_INPUT_SCROLL_UP;
    const bool bDown = uAction == MIREO_MENU_INPUT_DOWN || uAction == MIREO_MENU_INPUT_SCROLL_DOWN;
    const List* const pxList =
        bUp || bDown ? FindListToMove( uAction == MIREO_MENU_INPUT_UP || uAction == MIREO_MENU_INPUT_DOWN ) : nullptr;
    if ( !pxList )
        return false;

    if ( bUp )
        pxList->m_pxList->SelectPrevious();
    else
        pxList->m_pxList->SelectNext();
    LinkEnds( *pxList );
    return true;
}

// The selected one, else the page's first. A key that has just led to another item does nothing more, and one that would lead to
// another is not for the lists.
const Tovak_Menu::List* Tovak_Menu::FindListToMove( bool bByKey ) const
{
    const List* pxFound = nullptr;
    for ( const List& xList : m_axLists )
    {
        const bool bShown = !xList.m_pxList->m_bHidden && xList.m_pxList->m_bSelectable;
        if ( bShown && ( !pxFound || xList.m_pxList == m_pxLastSelected ) )
            pxFound = &xList;
    }
    const bool bLeadsOn = m_pxLastSelected && m_pxLastSelected != ( pxFound ? pxFound->m_pxList : nullptr ) &&
                          ( m_pxLastSelected->m_pxUp || m_pxLastSelected->m_pxDown );
    return bByKey && ( m_bSelectionMoved || bLeadsOn ) ? nullptr : pxFound;
}

// Only from its ends do the keys lead out of a list.
void Tovak_Menu::LinkEnds( const List& xList )
{
    const int iRow = xList.m_pxList->GetSelectedIndex();
    xList.m_pxList->m_pxUp = iRow <= 0 ? xList.m_pxAbove : nullptr;
    xList.m_pxList->m_pxDown = iRow >= xList.m_pxList->GetNumberOfItems() - 1 ? xList.m_pxBelow : nullptr;
}
