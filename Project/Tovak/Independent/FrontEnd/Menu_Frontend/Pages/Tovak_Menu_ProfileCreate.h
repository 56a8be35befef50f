#pragma once

// The first step to a new profile. With room for one it accepts its layer at once; so it is only ever seen saying that there is
// none.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

class Tovak_Menu_ProfileCreate : public Tovak_Menu
{
public:
    void Build() override;
    void OnEnter( bool bBack ) override;
    void OnAccept() override;
};
