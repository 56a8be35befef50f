/*
 * Lays out plain pages of a title and buttons, the page's id choosing the button table, and
 * readies the game options on the way. Entering such a page withdraws an earlier wish to join a
 * game. Accepting on the start page writes the split-screen settings straight into the options
 * that the menus share.
 */
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_NetworkPages.h"

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Options.h"
#include "Menus/Mireo_Menu_Item_Button.h"

namespace
{
constexpr Tovak_Menu_Button s_axEntryButtons[] = {
    { PLACE_ROW, 1, 1, { TOVAK_MENU_OP_GOTO, TOVAK_MENU_HOST_SETTINGS } },
    { PLACE_ROW, 2, 2, { TOVAK_MENU_OP_GOTO, TOVAK_MENU_JOIN_GAME } },
    TOVAK_MENU_BACK_BUTTON,
};

constexpr Tovak_Menu_Button s_axStartButtons[] = {
    TOVAK_MENU_BACK_BUTTON,
    { PLACE_STANDARD, STANDARD_BUTTON_START, CAPTION_OF_ITS_TYPE, TOVAK_MENU_OP_ACCEPT_ALL, AS_FORWARD },
};

// A span owns nothing, so what is returned has to outlive the call: the tables are constants of
// the file, and the default is a span of one over the shared back button.
std::span<const Tovak_Menu_Button> NetworkPages_GetButtons( Tovak_Menu_Id eMenu )
{
    switch ( eMenu )
    {
    case TOVAK_MENU_MP_ENTRY: return s_axEntryButtons;
    case TOVAK_MENU_NETWORK_START: return s_axStartButtons;
    default: return { &TOVAK_MENU_BACK_BUTTON, 1 };
    }
}
}

void Tovak_Menu_NetworkPage::Build()
{
    Tovak_Menu_System::AddTitle( *this );
    const Tovak_Menu_Elements axButtons = AddButtons( NetworkPages_GetButtons( m_eMenuId ) );
    LinkUpAndDown( axButtons, RING );
    // This page's two buttons can be reached sideways as well as up and down.
    if ( m_eMenuId == TOVAK_MENU_NETWORK_START )
        LinkLeftAndRight( axButtons, RING );
}

void Tovak_Menu_NetworkPage::OnEnter( bool bBack )
{
    Tovak_Menu_System::GetOptionsForMenu().m_bJoinRequested = false; // who had chosen a game thinks better of it
    Tovak_Menu::OnEnter( bBack );
}

void Tovak_Menu_NetworkStart::OnAccept()
{
    Tovak_Game_Options& xOptions = Tovak_Menu_System::GetOptionsForMenu();
    xOptions.m_xServerOptions.m_eGameModeType = TOVAK_GAME_MODE_COOP_LOCAL;
    Tovak_Game_Options::GetModeOptions( xOptions.m_xServerOptions ).m_iDifficulty = Tovak_Difficulty_Options::MAX_LEVEL;
    xOptions.m_bJoinRequested = false;
}
