#include "Hud/Tovak_HUD_Item.h"

#include "Core/Mireo_Assert.h"

void Tovak_HUD_Item::Update()
{
    MIREO_PENDING( "update" );
}

void Tovak_HUD_Item::Render()
{
    MIREO_PENDING( "render" );
}
