#pragma once

// Builds a player's HUD, a tree of items, and knows its pictures.

#include "Hud/Tovak_HUD_Item.h"

#include <memory>

class Tovak_PlayerEntity;

class Tovak_HUD
{
public:
    // The root, which the player owns; he updates and draws the whole tree through it.
    static std::unique_ptr<Tovak_HUD_Item> Create( Tovak_PlayerEntity& xPlayer );

    // For the scoped rifle of the item's player; MIREO_TEXTURE_NONE without either. The flag is set when the texture needs
    // loading.
    static int GetRifleTexture( Tovak_HUD_Item& xItem, bool* pbNewTexture );
    static int GetRifleMaskTexture( Tovak_HUD_Item& xItem, bool* pbNewTexture );
};
