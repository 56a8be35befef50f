#pragma once

// The first page: one button, which leads to the main menu. The stored profiles are read when it is first left.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

class Tovak_Menu_Title : public Tovak_Menu
{
public:
    void Build() override;
    void ExitItems( bool bBack ) override;
};
