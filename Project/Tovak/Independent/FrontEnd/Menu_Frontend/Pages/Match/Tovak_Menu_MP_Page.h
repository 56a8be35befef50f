#pragma once

// The base of the pages of a match. The game core opens most of them itself; a button then leaves the match after a question, or
// goes on playing. From the first page over the game they lead back to it.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

class Tovak_Menu_MP_Page : public Tovak_Menu
{
public:
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override;

protected:
    static constexpr int DIALOG_LEAVE = 0;

    bool IsOpenedByGame() const;
    static void AskToLeave();
    void Close() const; // back to where he came from

    // Under the title.
    Mireo_Menu_Item_Text* AddStatusLine();
};
