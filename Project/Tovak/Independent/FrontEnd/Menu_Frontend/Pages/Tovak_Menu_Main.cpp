#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_Main.h"

#include "Core/Tovak_Interrupt.h"
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_Lobby.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "FrontEnd/Tovak_Platform_Menu.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"

namespace
{
enum Main_Element
{
    ELEMENT_SINGLE_PLAYER,
    ELEMENT_COOP,
    ELEMENT_LAN_GAME,
    ELEMENT_INTERNET_GAME
};

// Places in the table, of the buttons that come and go.
enum Main_Button
{
    BUTTON_COOP = 1,
    BUTTON_RECORDS = 5,
    BUTTON_CHANGE_PROFILE = 6
};

// clang-format off
constexpr Tovak_Menu_Button s_axMainColumn[] =
{   // place    row text operation                                                                         callbacks goal
    { PLACE_ROW, 1, 1, { TOVAK_MENU_OP_DATA_GOTO, TOVAK_MENU_PROFILE_SELECT_SINGLE, ELEMENT_SINGLE_PLAYER } },
    { PLACE_ROW, 2, 2, { TOVAK_MENU_OP_DATA_GOTO, TOVAK_MENU_PROFILE_SELECT_COOP1,  ELEMENT_COOP } },
    { PLACE_ROW, 3, 3, { TOVAK_MENU_OP_DATA_GOTO, TOVAK_MENU_PC_NETWORK_ENTRY,      ELEMENT_LAN_GAME },      0,        TOVAK_MENU_MP_ENTRY },
    { PLACE_ROW, 4, 4, { TOVAK_MENU_OP_DATA_GOTO, TOVAK_MENU_PC_NETWORK_ENTRY,      ELEMENT_INTERNET_GAME }, 0,        TOVAK_MENU_GROUP_ROOM_SELECT },
    { PLACE_ROW, 5, 5, { TOVAK_MENU_OP_GOTO,      TOVAK_MENU_PROFILE_SELECT_MANAGE } },
    { PLACE_ROW, 6, 6, { TOVAK_MENU_OP_GOTO,      TOVAK_MENU_PROFILE_SELECT_ONLINE },                        0,        TOVAK_MENU_RECORDS_CHOICE },
    { PLACE_ROW, 7, 7, { TOVAK_MENU_OP_GOTO,      TOVAK_MENU_PROFILE_SELECT_RECORD } },
    { PLACE_ROW, 8, 8, { TOVAK_MENU_OP_GOTO,      TOVAK_MENU_CREDITS } },
};
// clang-format on

constexpr Tovak_Menu_Button s_xQuitButton = { PLACE_STANDARD, STANDARD_BUTTON_QUIT, CAPTION_OF_ITS_TYPE, TOVAK_MENU_OP_LEAVE_ALL,
                                              AS_BACK };

constexpr float MAIN_COLUMN_X = 0.3f;
constexpr int MAIN_TOP_ROW = 0; // the page has no title, so the column begins a row higher than others
}

void Tovak_Menu_Main::Build()
{
    Tovak_Menu_System::CreateMenuTitle( *this );
    m_pxProfileLabel = m_pxHelpText;

    m_apxColumn = AddButtons( s_axMainColumn );
    Tovak_Menu_Elements axRing = m_apxColumn;
    axRing.push_back( AddButton( s_xQuitButton ) );
    LinkUpAndDown( axRing, RING );
    SetFocusedGadget( m_apxColumn.front() );
    m_pxMenu->m_bCanLose = true; // "Quit" lies where "Back" does on the pages before, and ends the program at once
}

void Tovak_Menu_Main::OnEnter( bool /*bBack*/ )
{
    Tovak_Menu_Lobby::Close();                                       // who has lost it comes here by a short way
    Tovak_Menu_System::GetOptionsForMenu().m_bJoinRequested = false; // who had chosen a game thinks better of it
    ArrangeButtons();
    Tovak_Platform_Menu::MainMenuEntryHook();
}

void Tovak_Menu_Main::RefreshItems()
{
    Tovak_Menu_System::SetMenuFlag( m_eMenuId, true );
    Tovak_Platform_Menu::StartAvailabilityCheck();
}

void Tovak_Menu_Main::UpdateFlagged()
{
    Tovak_Platform_Menu::UpdateAvailabilityCheck();
}

void Tovak_Menu_Main::OnLeave( bool /*bBack*/ )
{
    Tovak_Platform_Menu::CancelAvailabilityCheck();
    Tovak_Menu_System::SetMenuFlag( m_eMenuId, false );
}

void Tovak_Menu_Main::ExitItems( bool bBack )
{
    Tovak_Interrupt::EnableMenuInterrupts();
    Tovak_Menu::ExitItems( bBack );
}

void Tovak_Menu_Main::HandleDialogReturn( int /*iDialog*/, Tovak_Menu_Answer /*eAnswer*/ )
{
    ArrangeButtons();
    Tovak_Platform_Menu::ReportUnhandledCase();
}

void Tovak_Menu_Main::HandleDataElement( int iData )
{
    Tovak_Game_Options& xOptions = Tovak_Menu_System::GetOptionsForMenu();
    xOptions.m_bViewingOnlineScores = false;
    Tovak_Menu_System::GetMenu( TOVAK_MENU_PC_ONLINE_CHECK )->m_eBackMenu = m_eMenuId; // another road leads there too
    if ( iData > ELEMENT_INTERNET_GAME )
    {
        Tovak_Platform_Menu::ReportUnhandledCase();
        return;
    }

    Tovak_Game_Mode_Data& xGame = xOptions.m_xServerOptions;
    xGame.m_bLANGame = iData == ELEMENT_LAN_GAME;
    xGame.m_bInternetGame = iData == ELEMENT_INTERNET_GAME;
    if ( iData == ELEMENT_SINGLE_PLAYER || iData == ELEMENT_COOP )
    {
        xGame.m_eGameModeType = iData == ELEMENT_COOP ? TOVAK_GAME_MODE_COOP_LOCAL : TOVAK_GAME_MODE_SINGLE_PLAYER;
        xOptions.m_bJoinRequested = false;
    }
    else if ( !Tovak_Game_Options::IsGameModeNetworked( xGame ) )
    {
        xGame.m_eGameModeType = TOVAK_GAME_MODE_DEATHMATCH;
    }
}

void Tovak_Menu_Main::ArrangeButtons()
{
    m_apxColumn[BUTTON_COOP]->SetAvailable( false ); // a PC has keys for one player
    m_apxColumn[BUTTON_RECORDS]->SetAvailable( Tovak_Game_Profile_Manager::GetNumberOfProfiles() > 0 );
    m_apxColumn[BUTTON_CHANGE_PROFILE]->SetAvailable( Tovak_Menu_System::GetOptionsForMenu().m_bProfileChosen );

    int iRow = MAIN_TOP_ROW;
    for ( Mireo_Menu_Item_Button* const pxButton : m_apxColumn )
    {
        pxButton->m_xPosition = { MAIN_COLUMN_X, Tovak_Menu_GetRowY( iRow ) };
        if ( !pxButton->m_bHidden )
            ++iRow;
    }
}
