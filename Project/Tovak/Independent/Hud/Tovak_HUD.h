#pragma once

// Builds a player's HUD, a tree of items, and knows its pictures.

class Tovak_HUD_Item;

class Tovak_HUD
{
public:
    // For the scoped rifle of the item's player; MIREO_TEXTURE_NONE without either. The flag is set when the texture needs
    // loading.
    static int GetRifleTexture( Tovak_HUD_Item& xItem, bool* pbNewTexture );
    static int GetRifleMaskTexture( Tovak_HUD_Item& xItem, bool* pbNewTexture );
};
