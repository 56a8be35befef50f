#pragma once

// Leads to the option pages over a paused game, each on a layer of its own. A host also restarts or changes the map here.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

class Tovak_Menu_InGame_Options : public Tovak_Menu
{
public:
    void Build() override;
    void HandleDataElement( int iData ) override;
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override;
};
