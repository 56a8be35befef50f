#pragma once

// A player's records: those of his missions on this machine, or his scores among all players online.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

class Tovak_Menu_RecordsChoice : public Tovak_Menu
{
public:
    void Build() override;
    void HandleDataElement( int iData ) override;
};
