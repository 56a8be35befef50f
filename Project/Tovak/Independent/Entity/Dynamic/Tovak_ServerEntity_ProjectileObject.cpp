#include "Entity/Dynamic/Tovak_ServerEntity_ProjectileObject.h"

void Tovak_ServerEntity_ProjectileObject::DetonateStickGrenade( const Mireo_Vector_3&, uint32_t )
{
    MIREO_PENDING( "detonate an explosive" );
}

void Tovak_ServerEntity_ProjectileObject::DetonateSmokeGrenade( const Mireo_Vector_3&, uint32_t )
{
    MIREO_PENDING( "detonate an explosive" );
}

void Tovak_ServerEntity_ProjectileObject::DetonatePineapple( const Mireo_Vector_3&, uint32_t )
{
    MIREO_PENDING( "detonate an explosive" );
}

void Tovak_ServerEntity_ProjectileObject::DetonateTBomb( const Mireo_Vector_3&, uint32_t )
{
    MIREO_PENDING( "detonate an explosive" );
}

void Tovak_ServerEntity_ProjectileObject::DetonateTNT( const Mireo_Vector_3&, uint32_t )
{
    MIREO_PENDING( "detonate an explosive" );
}

void Tovak_ServerEntity_ProjectileObject::DetonateLauncherRocket( const Mireo_Vector_3&, uint32_t )
{
    MIREO_PENDING( "detonate an explosive" );
}

void Tovak_ServerEntity_ProjectileObject::DetonateLauncherRocketReloadable( const Mireo_Vector_3&, uint32_t )
{
    MIREO_PENDING( "detonate an explosive" );
}

Tovak_Item_Type Tovak_ServerEntity_ProjectileObject::GetPickupItemType() const
{
    return MIREO_PENDING( "tell which charge it is" );
}
