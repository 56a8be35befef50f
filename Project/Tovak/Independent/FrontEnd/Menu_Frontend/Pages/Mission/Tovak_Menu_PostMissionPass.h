#pragma once

// Passed on the way out of the pages after a mission: saves the player's profile, and shows nothing.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

class Tovak_Menu_PostMissionPass : public Tovak_Menu
{
public:
    void OnEnter( bool bBack ) override;

    bool m_bLeaveToFrontEnd = false; // else it goes on to its next menu
};
