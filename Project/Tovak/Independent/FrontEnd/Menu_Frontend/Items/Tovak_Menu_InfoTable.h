#pragma once

// The running network game in a few facts: its name, mode and map, who plays, and its limits.

#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Table.h"

class Tovak_Menu_InfoTable : public Tovak_Menu_Table
{
public:
    explicit Tovak_Menu_InfoTable( const Mireo_ScreenRectangle& xBox );

    void Refresh();
};
