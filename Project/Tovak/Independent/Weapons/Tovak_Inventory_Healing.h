#pragma once

// A medical kit, which heals its owner wholly, or a bandage. Neither can be used by the dead or the unhurt.

#include "Weapons/Tovak_Inventory_Item.h"

class Tovak_Inventory_Healing final : public Tovak_Inventory_Item
{
public:
    using Tovak_Inventory_Item::Tovak_Inventory_Item;

    bool Use() override;
};
