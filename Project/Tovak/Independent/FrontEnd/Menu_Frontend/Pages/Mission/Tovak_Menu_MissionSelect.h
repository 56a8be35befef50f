#pragma once

// Offers the missions that the first player's profile has opened, and leads on to the difficulty or to his saved games.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

class Tovak_Menu_Gadget_MissionSelector;

class Tovak_Menu_MissionSelect : public Tovak_Menu
{
public:
    void Build() override;
    void OnEnter( bool bBack ) override;
    void OnAccept() override;
    void HandleDataElement( int iData ) override;

private:
    void BuildSelector();

    Tovak_Menu_Gadget_MissionSelector* m_pxMissionSelector = nullptr;
};
