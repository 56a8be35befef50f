/*
 * Each page starts a dialog on entry, and the answer comes back through HandleDialogReturn, which
 * hands it to Reentry_Leave. The dialog's number tells a password entry from a plain notice.
 */
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_Reentry.h"

#include "Core/Mireo_LocalisedText.h"
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_JoinPassword.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Network/Mireo_Network.h"

namespace
{
constexpr int REENTRY_TEXT_DISCONNECTED = 508;
constexpr int REENTRY_TEXT_GIVE_UP = 509;
constexpr int REENTRY_TEXT_GIVE_UP_QUESTION = 510;

enum Reentry_Dialog : int
{
    REENTRY_PASSWORD,
    REENTRY_NOTICE
};

void Reentry_Leave( Tovak_Menu_Answer eAnswer )
{
    Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_LEAVE_ALL, TOVAK_MENU_NONE, eAnswer } );
}
}

void Tovak_Menu_ReentryNotice::OnEnter( bool /*bBack*/ )
{
    Tovak_Menu_System::StartDialogById( REENTRY_TEXT_GIVE_UP, REENTRY_TEXT_GIVE_UP_QUESTION, REENTRY_NOTICE,
                                        TOVAK_MENU_DIALOG_YES_NO );
}

void Tovak_Menu_ReentryNotice::HandleDialogReturn( int /*iDialog*/, Tovak_Menu_Answer eAnswer )
{
    Reentry_Leave( eAnswer );
}

void Tovak_Menu_ReentryTerminated::OnEnter( bool /*bBack*/ )
{
    const uint32_t uReason = Tovak_Game_Client::GetTerminationReason();
    // A wrong password is answered with a new request for one, and no reason is shown.
    if ( uReason == MIREO_TERMINATION_WRONG_PASSWORD )
        return Tovak_Menu_JoinPassword::Ask( REENTRY_PASSWORD );
    // Only a wrong mission leaves something to decide, so only then is it a yes-or-no question;
    // other reasons can just be acknowledged.
    Tovak_Menu_System::StartDialog( Mireo_LocalisedText::GetText( REENTRY_TEXT_DISCONNECTED ),
                                    Tovak_Game_Client::GetTerminationReasonText( uReason ), REENTRY_NOTICE,
                                    uReason == TOVAK_TERMINATED_WRONG_MISSION ? TOVAK_MENU_DIALOG_YES_NO : TOVAK_MENU_DIALOG_OK );
}

void Tovak_Menu_ReentryTerminated::HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer )
{
    // The password must be taken over before the menus are left. A cancelled entry skips this, but
    // its answer is still passed on.
    if ( iDialog == REENTRY_PASSWORD && eAnswer == TOVAK_MENU_ANSWER_ACCEPTED )
        Tovak_Menu_JoinPassword::UseAnswer();
    Reentry_Leave( eAnswer );
}
