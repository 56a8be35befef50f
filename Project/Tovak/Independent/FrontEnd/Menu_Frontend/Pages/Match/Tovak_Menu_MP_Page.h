#pragma once

// The base of the pages of a match. The game core opens most of them itself; a button then leaves the match after a question, or
// goes on playing.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

class Tovak_Menu_MP_Page : public Tovak_Menu
{
public:
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override;

protected:
    static constexpr int DIALOG_LEAVE = 0;

    bool IsOpenedByGame() const;
    static void AskToLeave();
    void LeaveOrGoBack() const;                             // what the button with the next caption does
    const Mireo_UnicodeChar* GetLeaveOrBackCaption() const; // on a page that the game has opened: to leave the match

    // Under the title.
    Mireo_Menu_Item_Text* AddStatusLine();
};
