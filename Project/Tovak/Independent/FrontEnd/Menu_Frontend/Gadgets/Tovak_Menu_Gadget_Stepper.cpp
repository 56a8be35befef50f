/*
 * Runs the cycle that the derived gadgets fill in: a data word becomes a way, Step changes the
 * value, and Refresh shows it through Show.
 */
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_Stepper.h"

#include "Core/Mireo_Assert.h"
#include "Menus/Mireo_Menu_Item_Text.h"

Tovak_Menu_Gadget_Stepper::Tovak_Menu_Gadget_Stepper( Mireo_Menu_Item_Text& xText, const char* szComplaint )
    : Tovak_Menu_Gadget( &xText ), m_xText( xText ), m_szComplaint( szComplaint )
{
}

bool Tovak_Menu_Gadget_Stepper::HandleData( int iData )
{
    if ( iData != DATA_PREVIOUS && iData != DATA_NEXT )
    {
        MIREO_ASSERT( !m_szComplaint, "%s", m_szComplaint );
        return false;
    }
    const bool bChanged = Step( iData == DATA_NEXT ? 1 : -1 );
    // Gathers changes, so a later step that fails doesn't wipe out an earlier one.
    m_bChanged |= bChanged;
    // Refreshes after a false too, since a step may have changed the value silently.
    Refresh();
    return bChanged;
}

void Tovak_Menu_Gadget_Stepper::HandleInput( uint32_t uAction )
{
    HandleLeftAndRight( uAction );
}

bool Tovak_Menu_Gadget_Stepper::IsArrowLive( Tovak_Menu_Direction eDirection ) const
{
    return CanStep( eDirection == TOVAK_MENU_DIRECTION_RIGHT ? 1 : -1 );
}

void Tovak_Menu_Gadget_Stepper::Show( const Mireo_UnicodeChar* wszText )
{
    // The item is given the gadget's own copy, because the caller's text may be a local buffer, as
    // in the formatting Show.
    Mireo_String::Copy( m_wszText, wszText ? wszText : u"" );
    m_xText.SetText( m_wszText.data() );
}
