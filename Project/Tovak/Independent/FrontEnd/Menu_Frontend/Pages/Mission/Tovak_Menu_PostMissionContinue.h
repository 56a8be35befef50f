#pragma once

// The choice between the next mission and the front end. After the campaign's last mission it is passed, and the closing film
// plays.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

class Tovak_Menu_PostMissionContinue : public Tovak_Menu
{
public:
    void Build() override;
};
