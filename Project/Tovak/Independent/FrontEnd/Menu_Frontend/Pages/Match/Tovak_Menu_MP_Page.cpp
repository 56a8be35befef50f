/*
 * Gives the pages of a match a common way out and a common status line. Whether the page is the
 * first menu decides both the caption of the leaving button and its effect, so the two agree.
 * Quitting goes through a question, whose answer comes back to HandleDialogReturn under
 * DIALOG_LEAVE.
 */
#include "FrontEnd/Menu_Frontend/Pages/Match/Tovak_Menu_MP_Page.h"

#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_InGame_Main.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"
#include "Menus/Mireo_Menu_Item_Text.h"

static constexpr Mireo_Vector_2 MP_STATUS_POSITION = { TOVAK_MENU_COLUMN_CENTRE, 0.172f };

void Tovak_Menu_MP_Page::HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer )
{
    // A page with dialogs of its own needs other ids than DIALOG_LEAVE, which is 0, and must pass
    // this one on to here, or the answer to the question has no effect.
    if ( iDialog != DIALOG_LEAVE )
        Tovak_Menu::HandleDialogReturn( iDialog, eAnswer );
    else if ( eAnswer != TOVAK_MENU_ANSWER_DECLINED )
        Tovak_Menu_InGame_Hub::QuitAndLeave();
}

bool Tovak_Menu_MP_Page::IsOpenedByGame() const
{
    return Tovak_Menu_System::GetFirstMenu() == m_eMenuId;
}

void Tovak_Menu_MP_Page::AskToLeave()
{
    Tovak_Menu_InGame_Hub::AskToQuit( DIALOG_LEAVE );
}

void Tovak_Menu_MP_Page::LeaveOrGoBack() const
{
    if ( IsOpenedByGame() )
        AskToLeave();
    else
        Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_BACK );
}

const Mireo_UnicodeChar* Tovak_Menu_MP_Page::GetLeaveOrBackCaption() const
{
    return Tovak_Menu_Text_System::GetStandardButtonText( IsOpenedByGame() ? STANDARD_BUTTON_QUIT : STANDARD_BUTTON_BACK );
}

Mireo_Menu_Item_Text* Tovak_Menu_MP_Page::AddStatusLine()
{
    Mireo_Menu_Item_Text* const pxLine =
        Tovak_Menu_System::AddText( *this, nullptr, MP_STATUS_POSITION, TOVAK_MENU_TEXT_SIZE_COMPACT, TOVAK_MENU_FORMAT_CENTRE );
    pxLine->SetColours( TOVAK_MENU_COLOUR_WHITE, TOVAK_MENU_COLOUR_WHITE, TOVAK_MENU_COLOUR_WHITE );
    return pxLine;
}
