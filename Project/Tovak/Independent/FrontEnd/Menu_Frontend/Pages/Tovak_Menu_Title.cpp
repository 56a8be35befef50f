/*
 * Adds one focused button that leads to the main menu, and has the stored profiles read the first
 * time the page's items are exited.
 */
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_Title.h"

#include "Game/Tovak_Game_Profile_Manager.h"
#include "Menus/Mireo_Menu_Item_Button.h"

static constexpr Tovak_Menu_Button s_xStartButton = {
    PLACE_POSITION, BUTTON_POSITION_RIGHT, 0, { TOVAK_MENU_OP_GOTO, TOVAK_MENU_MAIN }, AS_FORWARD | AS_ACTION_1
};

void Tovak_Menu_Title::Build()
{
    SetFocusedGadget( AddButton( s_xStartButton ) );
}

void Tovak_Menu_Title::ExitItems( bool bBack )
{
    static bool s_bProfilesRead = false;
    // The flag is static, so it outlives this page object: a title page built anew later doesn't
    // read the profiles again.
    if ( !std::exchange( s_bProfilesRead, true ) )
        Tovak_Game_Profile_Manager::EnumerateProfiles();
    Tovak_Menu::ExitItems( bBack );
}
