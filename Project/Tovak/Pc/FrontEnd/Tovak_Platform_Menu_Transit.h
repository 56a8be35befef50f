#pragma once

// A page without items that passes straight on to its next menu.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"

class Tovak_Platform_Menu_Transit : public Tovak_Menu
{
public:
    void OnEnter( bool /*bBack*/ ) override { Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_NEXT ); }
    bool IsTransit() const override { return true; }
};
