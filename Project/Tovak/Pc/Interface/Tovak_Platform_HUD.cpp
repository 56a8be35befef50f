/*
 * Picks the textures for the rifle scope by asking the common HUD code, and cuts the icon to the
 * part that shows the view.
 */
#include "Interface/Tovak_Platform_HUD.h"

#include "Hud/Tovak_HUD.h"

void Tovak_Platform_HUD::GetRifleIcon( Tovak_HUD_Item& xItem, Tovak_HUD_Icon& xIcon, bool* pbNewTexture )
{
    // The view through the scope is the lower three quarters of the picture.
    const int iTextureID = GetRifleIconTexture( xItem, pbNewTexture );
    // Replaces the whole icon, so an earlier alpha or horizontal cut returns to its default.
    if ( iTextureID != MIREO_TEXTURE_NONE )
        xIcon = { .m_iTextureID = iTextureID, .m_fV = 0.25f, .m_fHeight = 0.75f };
}

int Tovak_Platform_HUD::GetRifleIconTexture( Tovak_HUD_Item& xItem, bool* pbNewTexture )
{
    return Tovak_HUD::GetRifleTexture( xItem, pbNewTexture );
}

int Tovak_Platform_HUD::GetScopeMaskTexture( Tovak_HUD_Item& xItem, bool* pbNewTexture )
{
    return Tovak_HUD::GetRifleMaskTexture( xItem, pbNewTexture );
}
