/*
 * Turns the arrows' data words into steps of the list box's own selection.
 */
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_List.h"

#include "Menus/Mireo_Menu_ListBox.h"

Tovak_Menu_Gadget_List::Tovak_Menu_Gadget_List( Mireo_Menu_ListBox& xList ) : Tovak_Menu_Gadget( &xList ), m_xList( xList ) {}

bool Tovak_Menu_Gadget_List::HandleData( int iData )
{
    const int iBefore = m_xList.GetSelectedIndex();
    if ( iData == DATA_PREVIOUS )
        m_xList.SelectPrevious();
    else if ( iData == DATA_NEXT )
        m_xList.SelectNext();
    // Judged by the index, so a step that moves nothing counts as no change.
    return m_xList.GetSelectedIndex() != iBefore;
}
