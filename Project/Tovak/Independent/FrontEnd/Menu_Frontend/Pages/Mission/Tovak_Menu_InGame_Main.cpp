/*
 * Builds the menu over a running game and carries out what its rows ask for. The hub class
 * supplies rows, questions, and the ways to save, load, restart and quit; the page decides which
 * of them to offer. A row sends a data element to HandleDataElement, which opens a dialog under
 * the same number, and HandleDialogReturn acts on the answer. Saving and loading pass through a
 * shared gate page, which must be aimed by InGame_SetGate before it is entered.
 */
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_InGame_Main.h"

#include "Core/Mireo_Assert.h"
#include "Core/Tovak_Core.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Mission_State.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Multiplayer/Tovak_Game_Client_Network.h"
#include "Network/Mireo_Network.h"

namespace
{
// Data elements, and the dialogs that they open.
enum InGame_Question
{
    // These share one switch in HandleDataElement with the hub's ELEMENT_SAVE (3) and ELEMENT_LOAD
    // (4), so a question added here must not reach those numbers.
    INGAME_RESTART,
    INGAME_QUIT
};

enum InGame_PageText
{
    INGAME_TEXT_STATUS = 1,
    INGAME_TEXT_OPTIONS = 3,
    INGAME_TEXT_LOAD = 5,
    INGAME_TEXT_SAVE = 6,
    INGAME_TEXT_TEAM = 7,
    INGAME_TEXT_RESTART = 8,
    INGAME_TEXT_QUIT = 9,
    INGAME_TEXT_TOGGLES = 10,
    INGAME_TEXT_SCORES = 11,
    INGAME_TEXT_GAME_INFO = 166
};

constexpr int PAUSE_TEXT_VOTE = 727, PAUSE_TEXT_HOST_MISSIONS = 697, PAUSE_TEXT_LEAVE_GAME = 1517, PAUSE_TEXT_RESUME = 750;

// Titles; the body is the next text.
constexpr int PAUSE_TEXT_QUIT_QUESTION = 488, PAUSE_TEXT_RESTART_QUESTION = 490, PAUSE_TEXT_LEAVE_QUESTION = 492;

// Aims the gate page and the page behind it. When saving from a hub, the gate gets the hub as its
// back menu and the save page as its next, while the save page gets the hub for both, so either
// way out of it returns to the hub. A menu that doesn't exist is skipped.
void InGame_SetGate( Tovak_Menu_Id eBack, Tovak_Menu_Id eNext, Tovak_Save_Load_Purpose ePurpose )
{
    Tovak_Menu_System::GetOptionsForMenu().m_iSaveLoadPurpose = ePurpose;
    for ( const Tovak_Menu_Id eMenu : { TOVAK_MENU_PC_SAVE_LOAD_GATE, eNext } )
    {
        if ( Tovak_Menu* const pxMenu = Tovak_Menu_System::GetMenu( eMenu ) )
        {
            pxMenu->m_eBackMenu = eBack;
            pxMenu->m_eNextMenu = eMenu == eNext ? eBack : eNext;
        }
    }
}
}

// ---- Both hubs ----

void Tovak_Menu_InGame_Hub::AddRow( Tovak_Menu_Caption xCaption, Tovak_Menu_Operation xOperation )
{
    // The number is taken before the new row is added: with three rows present the next one
    // becomes row 4. A row that a page leaves out therefore leaves no gap.
    m_apxRows.push_back( AddButton( { PLACE_ROW, int( m_apxRows.size() ) + 1, xCaption, xOperation } ) );
}

void Tovak_Menu_InGame_Hub::AddLoadRow( Tovak_Menu_Caption xCaption )
{
    // This operation carries both the data element and the gate as its target, so the page answers
    // ELEMENT_LOAD just by calling PrepareLoad. The save row sends only its element, and GoToSave
    // does the going itself.
    AddRow( xCaption, { TOVAK_MENU_OP_DATA_GOTO, TOVAK_MENU_PC_SAVE_LOAD_GATE, ELEMENT_LOAD } );
}

void Tovak_Menu_InGame_Hub::LinkRows()
{
    // Call this after the last row has been added: later rows would miss the ring, and front()
    // needs at least one row.
    LinkUpAndDown( m_apxRows, RING );
    SetFocusedGadget( m_apxRows.front() );
}

void Tovak_Menu_InGame_Hub::GoToSave( Tovak_Menu_Id eSaveMenu ) const
{
    // The gate is aimed first, since the operation below already leads to it.
    InGame_SetGate( m_eMenuId, eSaveMenu, TOVAK_PURPOSE_SAVING );
    Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_GOTO, TOVAK_MENU_PC_SAVE_LOAD_GATE } );
}

void Tovak_Menu_InGame_Hub::PrepareLoad() const
{
    InGame_SetGate( m_eMenuId, TOVAK_MENU_INGAME_LOAD, TOVAK_PURPOSE_LOADING );
}

void Tovak_Menu_InGame_Hub::AskToRestart( int iDialog )
{
    Tovak_Menu_System::StartDialogById( PAUSE_TEXT_RESTART_QUESTION, PAUSE_TEXT_RESTART_QUESTION + 1, iDialog,
                                        TOVAK_MENU_DIALOG_YES_NO );
}

void Tovak_Menu_InGame_Hub::AskToQuit( int iDialog )
{
    // The caller chooses the dialog number and gets the answer in its own HandleDialogReturn. A
    // networked game has its own question and its own kind of dialog.
    if ( Tovak_Game_Mode::IsGameNetworked() )
        Tovak_Menu_System::StartDialogById( PAUSE_TEXT_LEAVE_QUESTION, PAUSE_TEXT_LEAVE_QUESTION + 1, iDialog,
                                            TOVAK_MENU_DIALOG_YES_NO_CUSTOM );
    else
        Tovak_Menu_System::StartDialogById( PAUSE_TEXT_QUIT_QUESTION, PAUSE_TEXT_QUIT_QUESTION + 1, iDialog,
                                            TOVAK_MENU_DIALOG_YES_NO );
}

void Tovak_Menu_InGame_Hub::RestartAndLeave()
{
    Tovak_Core::RestartMission();
    Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_LEAVE_ALL );
}

void Tovak_Menu_InGame_Hub::QuitAndLeave()
{
    // This only requests the end of the mission; closing the menus is a separate step.
    Tovak_Mission_State::RequestQuitMission();
    Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_LEAVE_ALL );
}

// ---- Over a paused game ----

void Tovak_Menu_InGame_Main::Build()
{
    Tovak_Menu_System::AddTitle( *this );
    // Decides most of the page. A plain local game gets Save, Load, Status, Options, Restart and
    // Quit as rows 1 to 6; a networked one gets the rows of AddNetworkRows instead of the first
    // three, and no restart.
    const bool bNetworked = Tovak_Game_Mode::IsGameNetworked();
    if ( bNetworked )
    {
        AddNetworkRows();
    }
    else
    {
        AddSaveRow( INGAME_TEXT_SAVE );
        AddLoadRow( INGAME_TEXT_LOAD );
        AddRow( INGAME_TEXT_STATUS, { TOVAK_MENU_OP_GOTO, TOVAK_MENU_INGAME_SUMMARY } );
    }
    AddRow( INGAME_TEXT_OPTIONS, { TOVAK_MENU_OP_GOTO, TOVAK_MENU_INGAME_OPTIONS } );

    if ( Tovak_Game_Mode::IsTeamDeathmatch() )
        AddRow( INGAME_TEXT_TEAM, { TOVAK_MENU_OP_GOTO, TOVAK_MENU_MP_TEAM_SELECT } );
    if ( !bNetworked )
        AddRow( INGAME_TEXT_RESTART, Tovak_Menu_Operation::Data( INGAME_RESTART ) );
    if ( !bNetworked && Tovak_Game_Mode::IsCheatFlag8Active() )
        AddRow( INGAME_TEXT_TOGGLES, { TOVAK_MENU_OP_GOTO, TOVAK_MENU_INGAME_TOGGLES } );
    // Both captions send the same element, because AskToQuit looks at the network state again and
    // picks the fitting question.
    AddRow( bNetworked ? Tovak_Menu_Caption::Localised( PAUSE_TEXT_LEAVE_GAME ) : INGAME_TEXT_QUIT,
            Tovak_Menu_Operation::Data( INGAME_QUIT ) );

    // This button has a standard place and no row number, so it doesn't go through AddRow. It is
    // still added to m_apxRows, before LinkRows, to be the last stop of the ring.
    m_apxRows.push_back( AddButton( { PLACE_STANDARD, STANDARD_BUTTON_QUIT, Tovak_Menu_Caption::Localised( PAUSE_TEXT_RESUME ),
                                      TOVAK_MENU_OP_LEAVE_ALL, AS_BACK } ) );
    LinkRows();
}

void Tovak_Menu_InGame_Main::AddNetworkRows()
{
    AddRow( INGAME_TEXT_SCORES, { TOVAK_MENU_OP_GOTO, Tovak_Game_Mode::GetScoreboardMenuId() } );
    AddRow( INGAME_TEXT_GAME_INFO, { TOVAK_MENU_OP_GOTO, TOVAK_MENU_MP_GAME_INFO } );
    // Voting and the host's mission list are offered only with the client network up; until then
    // the page has just the two rows above.
    if ( !Tovak_Game_Client_Network::IsInitialised() )
        return;
    AddRow( Tovak_Menu_Caption::Localised( PAUSE_TEXT_VOTE ), { TOVAK_MENU_OP_GOTO, TOVAK_MENU_MP_VOTE } );
    if ( Mireo_Network::IsServer() )
        AddRow( Tovak_Menu_Caption::Localised( PAUSE_TEXT_HOST_MISSIONS ), { TOVAK_MENU_OP_GOTO, TOVAK_MENU_MP_HOST_MISSIONS } );
}

void Tovak_Menu_InGame_Main::HandleDataElement( int iData )
{
    // Each case returns, so only an unknown element reaches the failure below.
    switch ( iData )
    {
    case INGAME_RESTART: return AskToRestart( INGAME_RESTART );
    case INGAME_QUIT: return AskToQuit( INGAME_QUIT );
    case ELEMENT_SAVE: return GoToSave( TOVAK_MENU_INGAME_SAVE );
    case ELEMENT_LOAD: return PrepareLoad();
    }
    MIREO_FAIL( "Unhandled data element" );
}

void Tovak_Menu_InGame_Main::HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer )
{
    // For the two questions of this page, every answer except a decline counts as a yes.
    if ( iDialog != INGAME_RESTART && iDialog != INGAME_QUIT )
        Tovak_Menu::HandleDialogReturn( iDialog, eAnswer );
    else if ( eAnswer != TOVAK_MENU_ANSWER_DECLINED )
        iDialog == INGAME_RESTART ? RestartAndLeave() : QuitAndLeave();
}
