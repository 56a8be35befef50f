#include "Hud/Tovak_HUD.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Types.h"

int Tovak_HUD::GetRifleTexture( Tovak_HUD_Item&, bool* )
{
    MIREO_PENDING( "find the picture of the player's scoped rifle" );
    return MIREO_TEXTURE_NONE;
}

int Tovak_HUD::GetRifleMaskTexture( Tovak_HUD_Item&, bool* )
{
    MIREO_PENDING( "find the blur mask of the player's scoped rifle" );
    return MIREO_TEXTURE_NONE;
}

std::unique_ptr<Tovak_HUD_Item> Tovak_HUD::Create( Tovak_PlayerEntity& )
{
    MIREO_PENDING( "build the tree of a player's HUD" );
    return nullptr;
}
