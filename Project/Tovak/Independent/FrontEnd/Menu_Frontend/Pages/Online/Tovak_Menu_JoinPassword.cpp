/*
 * Joins the chosen game, at once if it needs no password and otherwise after a text dialog.
 * OnEnter decides, and HandleDialogReturn either uses the answer and joins or goes back. The
 * dialog's shared text is emptied before asking and after use.
 */
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_JoinPassword.h"

#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_Lobby.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_DialogTextEntry.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Options.h"

namespace
{
constexpr int JOIN_TEXT_PASSWORD = 180, JOIN_TEXT_ENTER_PASSWORD = 181;
constexpr int JOIN_DIALOG_PASSWORD = 0;

// The host's own way, so that both ends cut and narrow a password alike.
void Join_SetTransportPassword( const Mireo_UnicodeChar* wszPassword, bool bNeeded )
{
    // SetPassword also wants mode data to work on. None is needed here, so it gets a local that is
    // dropped.
    Tovak_Game_Mode_Data xUnused;
    Tovak_Game_Options::SetPassword( xUnused, wszPassword, bNeeded );
}
}

void Tovak_Menu_JoinPassword::OnEnter( bool /*bBack*/ )
{
    if ( Tovak_Menu_System::GetOptionsForMenu().m_xServerOptions.m_bPasswordNeeded )
        return Ask( JOIN_DIALOG_PASSWORD );
    Join_SetTransportPassword( u"", false ); // no stranger is sent the last game's
    Join();
}

void Tovak_Menu_JoinPassword::HandleDialogReturn( int /*iDialog*/, Tovak_Menu_Answer eAnswer )
{
    if ( eAnswer != TOVAK_MENU_ANSWER_ACCEPTED )
        return Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_BACK );
    UseAnswer();
    Join();
}

void Tovak_Menu_JoinPassword::Join()
{
    // Closes the lobby before leaving the menus. Close returns at once if the peer isn't
    // initialised, so this also suits a game that was found without the lobby.
    Tovak_Menu_Lobby::Close();
    Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_ACCEPT_ALL );
}

void Tovak_Menu_JoinPassword::Ask( int iDialog )
{
    Tovak_Menu_DialogTextEntry::s_wszText = {};
    Tovak_Menu_System::StartDialogById( JOIN_TEXT_PASSWORD, JOIN_TEXT_ENTER_PASSWORD, iDialog, TOVAK_MENU_DIALOG_TEXT_ENTRY );
}

void Tovak_Menu_JoinPassword::UseAnswer()
{
    Join_SetTransportPassword( Tovak_Menu_DialogTextEntry::s_wszText.data(), true );
    Tovak_Menu_DialogTextEntry::s_wszText = {}; // the next dialog must not propose it
}
