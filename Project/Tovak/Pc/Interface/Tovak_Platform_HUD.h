#pragma once

// What the HUD asks of the PC.

#include "Core/Mireo_Types.h"

class Tovak_HUD_Item;

// The part of a texture that a HUD item shows, in fractions of it.
struct Tovak_HUD_Icon
{
    int m_iTextureID = MIREO_TEXTURE_NONE;
    float m_fU = 0.0f, m_fV = 0.0f, m_fWidth = 1.0f, m_fHeight = 1.0f;
    uint8_t m_ucAlpha = 255;
};

class Tovak_Platform_HUD
{
public:
    // For the scoped rifle of the item's player. Without either the icon stays as it is, and the texture is MIREO_TEXTURE_NONE.
    // The flag, which may be null, is set when the texture needs loading.
    static void GetRifleIcon( Tovak_HUD_Item& xItem, Tovak_HUD_Icon& xIcon, bool* pbNewTexture );
    static int GetRifleIconTexture( Tovak_HUD_Item& xItem, bool* pbNewTexture );
    static int GetScopeMaskTexture( Tovak_HUD_Item& xItem, bool* pbNewTexture );

    static constexpr bool IsHUDOptionForced() { return false; }
};
