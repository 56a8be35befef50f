#pragma once

// What the first local player has earned points with in an assassination game: how often, and how much. The deeds of his own side
// stand first.

#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Table.h"

class Tovak_Menu_StatsTable : public Tovak_Menu_Table
{
public:
    explicit Tovak_Menu_StatsTable( const Mireo_ScreenRectangle& xBox );

    void Refresh();
};
