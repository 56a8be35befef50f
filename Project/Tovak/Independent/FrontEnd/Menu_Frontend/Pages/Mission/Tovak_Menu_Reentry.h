#pragma once

// The two pages of the front end that a network game comes back to. Each is only a dialog; whatever the answer, the menus are
// left, and its value is the data of their last operation.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

// While a connection is made: does he want to give up?
class Tovak_Menu_ReentryNotice : public Tovak_Menu
{
public:
    void OnEnter( bool bBack ) override;
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override;
};

// Why the game has ended. With the right password, or the server's map, he may try again.
class Tovak_Menu_ReentryTerminated : public Tovak_Menu
{
public:
    void OnEnter( bool bBack ) override;
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override;
};
