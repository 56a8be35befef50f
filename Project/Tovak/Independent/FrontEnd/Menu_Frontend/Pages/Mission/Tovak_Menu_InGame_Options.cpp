/*
 * Lists the option pages for a game in progress and, for a host, commands that act on the server.
 * Build picks the rows from one table according to who is looking. Page rows push a layer, while
 * command rows send an index into s_axHostCommands. That index also serves as the dialog number,
 * so HandleDialogReturn finds the function to run without anything being remembered in between.
 */
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_InGame_Options.h"

#include "Core/Mireo_Assert.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Mode.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Multiplayer/Tovak_Game_Server_Network.h"
#include "Network/Mireo_Network.h"

namespace
{
// By data element, and by the dialog that it opens.
constexpr struct
{
    int m_iQuestion; // the title; the body is the next text
    bool ( *m_pfnRun )();
} s_axHostCommands[] = { { 494, Tovak_Game_Server_Network::RestartGame },
                         { 496, Tovak_Game_Server_Network::RestartMap },
                         { 498, Tovak_Game_Server_Network::RotateMap } };

// Who gets to see a row. The others are everyone but the host of a networked game, so a local
// player is one of them.
enum InGameOptions_Shown
{
    SHOWN_ALWAYS,
    SHOWN_TO_HOST,
    SHOWN_TO_OTHERS,
    SHOWN_NEVER
};

// clang-format off
constexpr struct
{
    // The rows appear in table order. The number in a Data operation is an index into
    // s_axHostCommands, so the two tables must be changed together: Data( 1 ) stands for
    // RestartMap with question 496.
    InGameOptions_Shown m_eShown;
    Tovak_Menu_Caption m_xCaption;
    Tovak_Menu_Operation m_xOperation;
} s_axInGameOptions[] =
{
    { SHOWN_ALWAYS,    4,                                     { TOVAK_MENU_OP_PUSH_LAYER, TOVAK_MENU_CONTROL_SETTINGS_INGAME } },
    { SHOWN_ALWAYS,    3,                                     { TOVAK_MENU_OP_PUSH_LAYER, TOVAK_MENU_CONTROLS_INGAME } },
    { SHOWN_TO_OTHERS, 5,                                     { TOVAK_MENU_OP_PUSH_LAYER, TOVAK_MENU_GAME_SETTINGS_INGAME } },
    { SHOWN_ALWAYS,    2,                                     { TOVAK_MENU_OP_PUSH_LAYER, TOVAK_MENU_PC_INGAME_DISPLAY } },
    { SHOWN_ALWAYS,    1,                                     { TOVAK_MENU_OP_PUSH_LAYER, TOVAK_MENU_AUDIO_INGAME } },
    { SHOWN_NEVER,     Tovak_Menu_Caption::Localised( 1502 ), { TOVAK_MENU_OP_PUSH_LAYER, TOVAK_MENU_DISPLAY_INGAME } },
    { SHOWN_TO_HOST,   6,                                     { TOVAK_MENU_OP_PUSH_LAYER, TOVAK_MENU_INGAME_HOST_SETTINGS } },
    { SHOWN_NEVER,     7,                                     Tovak_Menu_Operation::Data( 0 ) },
    { SHOWN_TO_HOST,   8,                                     Tovak_Menu_Operation::Data( 1 ) },
    { SHOWN_TO_HOST,   9,                                     Tovak_Menu_Operation::Data( 2 ) },
};
// clang-format on

bool IsHostCommand( int iNumber )
{
    // Guards each use of the number as an index; with three commands, 0 to 2 pass. std::ssize is
    // signed, which keeps the comparison with an int free of conversions.
    return iNumber >= 0 && iNumber < std::ssize( s_axHostCommands );
}
}

void Tovak_Menu_InGame_Options::Build()
{
    Tovak_Menu_System::AddTitle( *this );
    // Both conditions are needed: being the server counts only in a networked game.
    const bool bHost = Tovak_Game_Mode::IsGameNetworked() && Mireo_Network::IsServer();
    std::vector<Mireo_Menu_Item_Button*> apxButtons;
    for ( const auto& [eShown, xCaption, xOperation] : s_axInGameOptions )
    {
        // Rows are numbered as they are added, so hidden entries leave no gaps. A host gets seven
        // rows, the others five.
        if ( eShown == SHOWN_ALWAYS || eShown == ( bHost ? SHOWN_TO_HOST : SHOWN_TO_OTHERS ) )
            apxButtons.push_back( AddButton( { PLACE_ROW, int( apxButtons.size() ) + 1, xCaption, xOperation } ) );
    }
    // Added after the rows so that the ring ends with it.
    apxButtons.push_back( AddButton( TOVAK_MENU_BACK_BUTTON ) );
    LinkUpAndDown( apxButtons, RING );
}

void Tovak_Menu_InGame_Options::HandleDataElement( int iData )
{
    if ( !MIREO_VERIFY( IsHostCommand( iData ), "Unhandled data element" ) )
        return;
    const int iQuestion = s_axHostCommands[iData].m_iQuestion;
    // Element 1, for example, opens title 496 with body 497 as dialog 1.
    Tovak_Menu_System::StartDialogById( iQuestion, iQuestion + 1, iData, TOVAK_MENU_DIALOG_YES_NO );
}

void Tovak_Menu_InGame_Options::HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer )
{
    // A number outside the command table is not a dialog of this page, so it goes to the base
    // class before it could be used as an index.
    if ( !IsHostCommand( iDialog ) )
        return Tovak_Menu::HandleDialogReturn( iDialog, eAnswer );
    if ( eAnswer == TOVAK_MENU_ANSWER_DECLINED )
        return;
    // The command runs first, then all menu layers close. A declined question has already returned
    // above and leaves the page open.
    s_axHostCommands[iDialog].m_pfnRun();
    Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_LEAVE_ALL );
}
