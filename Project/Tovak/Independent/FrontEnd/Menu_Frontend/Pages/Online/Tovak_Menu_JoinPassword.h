#pragma once

// The last step before a game is joined: asks for its password if it has one, and then leaves the menus for the game. Whoever
// sends there sets its back menu.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

class Tovak_Menu_JoinPassword : public Tovak_Menu
{
public:
    void OnEnter( bool bBack ) override;
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override;

    // Also for a page that asks again after a wrong one.
    static void Ask( int iDialog );
    static void UseAnswer();

private:
    static void Join();
};
