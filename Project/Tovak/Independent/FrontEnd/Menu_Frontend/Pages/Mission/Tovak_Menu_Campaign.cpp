/*
 * Lays out the campaign page and the page for continuing a game from constant tables of buttons.
 * Accepting the campaign page also turns the menu's options into those of a single-player game.
 */
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_Campaign.h"

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Options.h"
#include "Menus/Mireo_Menu_Item_Button.h"

// clang-format off
static constexpr Tovak_Menu_Button s_axCampaignButtons[] =
{   // place          which                  caption              operation                                     callbacks
    { PLACE_ROW,      1,                     1,                   { TOVAK_MENU_OP_GOTO, TOVAK_MENU_CONTINUE } },
    { PLACE_ROW,      2,                     2,                   { TOVAK_MENU_OP_GOTO, TOVAK_MENU_LOAD_GAME } },
    TOVAK_MENU_BACK_BUTTON,
};

static constexpr Tovak_Menu_Button s_axContinueButtons[] =
{
    { PLACE_STANDARD, STANDARD_BUTTON_START, CAPTION_OF_ITS_TYPE, { TOVAK_MENU_OP_ACCEPT_ALL },                 AS_FORWARD | AS_ACTION_1 },
    TOVAK_MENU_BACK_BUTTON,
};
// clang-format on

void Tovak_Menu_Campaign::Build()
{
    Tovak_Menu_System::AddTitle( *this );
    LinkUpAndDown( AddButtons( s_axCampaignButtons ), RING );
}

void Tovak_Menu_Campaign::OnAccept()
{
    Tovak_Game_Options& xOptions = Tovak_Menu_System::GetOptionsForMenu();
    // Both fields are set because the same options serve network games too, and an earlier choice
    // there could otherwise still stand.
    xOptions.m_xServerOptions.m_eGameModeType = TOVAK_GAME_MODE_SINGLE_PLAYER;
    xOptions.m_bJoinRequested = false;
}

void Tovak_Menu_Continue::Build()
{
    Tovak_Menu_System::AddTitle( *this );
    const Tovak_Menu_Elements axButtons = AddButtons( s_axContinueButtons );
    // In a ring of two buttons each arrow key leads to the other one.
    LinkUpAndDown( axButtons, RING );
    LinkLeftAndRight( axButtons, RING );
}
