#include "Hud/Tovak_WeaponPickupCache.h"

#include "Core/Mireo_Assert.h"

void Tovak_WeaponPickupCache::Clear()
{
    MIREO_PENDING( "clear" );
}

void Tovak_WeaponPickupCache::Update()
{
    MIREO_PENDING( "update" );
}

void Tovak_WeaponPickupCache::Add( Tovak_Item_Type, int, int )
{
    MIREO_PENDING( "add" );
}
