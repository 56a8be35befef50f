#include "Weapons/Tovak_Weapon_System_Server.h"

#include "Core/Mireo_Assert.h"

void Tovak_Weapon_System_Server::RemoveItems( Type, uint32_t, Tovak_Item_Action )
{
    MIREO_PENDING( "remove items" );
}

bool Tovak_Weapon_System_Server::HasUnlimitedSupply( Type ) const
{
    return MIREO_PENDING( "has unlimited supply" );
}

void Tovak_Weapon_System_Server::LaunchProjectile( const Mireo_Vector_3&, const Mireo_Vector_3&, float, uint16_t )
{
    MIREO_PENDING( "launch projectile" );
}

void Tovak_Weapon_System_Server::OnBurstEnded()
{
    MIREO_PENDING( "on burst ended" );
}

void Tovak_Weapon_System_Server::DropItem( Type, int, const Mireo_Vector_3&, const Mireo_Matrix_3x3& )
{
    MIREO_PENDING( "drop item" );
}

void Tovak_Weapon_System_Server::PlayFireSound( const Tovak_Weapon&, const Mireo_Vector_3&, bool ) const
{
    MIREO_PENDING( "play fire sound" );
}

void Tovak_Weapon_System_Server::ToggleShotSide( const Tovak_Weapon& ) const
{
    MIREO_PENDING( "toggle shot side" );
}
