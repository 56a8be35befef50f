/*
 * Turns a menu operation into the base button's callback and reads it back from there, and can put
 * the button out of use and revive it.
 */
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Button.h"

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"

Tovak_Menu_Item_Button::Tovak_Menu_Item_Button( Tovak_Menu_Operation xOperation )
    : Mireo_Menu_Item_Button( Tovak_Menu_System::MakeOperation( xOperation ) )
{
}

// Pages set these flags too, so a button that never was a dead end keeps them.
void Tovak_Menu_Item_Button::SetDeadEnd( bool bDeadEnd )
{
    // From true to false both flags come back on; from false to false neither is touched.
    if ( std::exchange( m_bDeadEnd, bDeadEnd ) || bDeadEnd )
        m_bEnabled = m_bSelectable = !bDeadEnd;
}

void Tovak_Menu_Item_Button::Activate()
{
    if ( !m_bDeadEnd )
        Mireo_Menu_Item_Button::Activate();
}

std::optional<Tovak_Menu_Operation> Tovak_Menu_Item_Button::GetOperation() const
{
    const Tovak_Menu_Operation xOperation( uint32_t( m_xCallback.m_iArgument ) );
    // The argument counts as an operation only if the function beside it is the one that
    // MakeOperation gives.
    if ( m_xCallback.m_pfnFunction != Tovak_Menu_System::MakeOperation( xOperation ).m_pfnFunction )
        return std::nullopt;
    return xOperation;
}

uint32_t Tovak_Menu_Item_Button::GetColour() const
{
    return m_bDeadEnd ? TOVAK_MENU_COLOUR_DEAD_END : Mireo_Menu_Item_Button::GetColour();
}
