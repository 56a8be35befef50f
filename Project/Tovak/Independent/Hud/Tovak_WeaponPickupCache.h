#pragma once

// What a player has just picked up, for the HUD to show for a while. He owns it, and updates it once a frame.

#include "Weapons/Tovak_Item_Type.h"

class Tovak_WeaponPickupCache
{
public:
    void Clear();
    void Update();

    // With the rounds that are loaded in each; -1 for a full magazine.
    void Add( Tovak_Item_Type eType, int iCount, int iRounds );
};
