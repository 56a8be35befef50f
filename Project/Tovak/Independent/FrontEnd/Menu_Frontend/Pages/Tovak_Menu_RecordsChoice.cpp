#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_RecordsChoice.h"

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Options.h"
#include "Menus/Mireo_Menu_Item_Button.h"

namespace
{
enum RecordsChoice_Element
{
    RECORDS_ONLINE,
    RECORDS_OF_WAR
};

// clang-format off
constexpr Tovak_Menu_Button s_axRecordsButtons[] =
{   // place    row text operation                                                                callbacks goal
    { PLACE_ROW, 4, 1, { TOVAK_MENU_OP_DATA_GOTO, TOVAK_MENU_ONLINE_ACCOUNT, RECORDS_ONLINE }, 0,        TOVAK_MENU_ONLINE_MISSION_SCORES },
    { PLACE_ROW, 5, 2, { TOVAK_MENU_OP_DATA_GOTO, TOVAK_MENU_WAR_RECORD,     RECORDS_OF_WAR } },
    TOVAK_MENU_BACK_BUTTON,
};
// clang-format on
}

void Tovak_Menu_RecordsChoice::Build()
{
    Tovak_Menu_System::AddTitle( *this );
    const Tovak_Menu_Elements axButtons = AddButtons( s_axRecordsButtons );
    LinkUpAndDown( axButtons, RING );
    SetFocusedGadget( axButtons[RECORDS_OF_WAR] );
}

void Tovak_Menu_RecordsChoice::HandleDataElement( int iData )
{
    Tovak_Menu_System::GetOptionsForMenu().m_bViewingOnlineScores = iData == RECORDS_ONLINE;
}
