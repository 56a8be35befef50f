#include "Weapons/Tovak_Weapon_System_MountedGun.h"

#include "Core/Mireo_Assert.h"

void Tovak_Weapon_System_MountedGun::Fields( Mireo_RecordCursor& )
{
    MIREO_PENDING( "fields" );
}

void Tovak_Weapon_System_MountedGun::SetRotationLimits( float, float )
{
    MIREO_PENDING( "set rotation limits" );
}

void Tovak_Weapon_System_MountedGun::SetElevationLimits( float, float )
{
    MIREO_PENDING( "set elevation limits" );
}

void Tovak_Weapon_System_MountedGun::Update()
{
    MIREO_PENDING( "update" );
}

void Tovak_Weapon_System_MountedGun::MarkMuzzleUpdated()
{
    MIREO_PENDING( "mark muzzle updated" );
}

bool Tovak_Weapon_System_MountedGun::IsMuzzleStale() const
{
    return MIREO_PENDING( "is muzzle stale" );
}

bool Tovak_Weapon_System_MountedGun::GetAimPoint( Mireo_Vector_3&, bool& ) const
{
    return MIREO_PENDING( "get aim point" );
}

bool Tovak_Weapon_System_MountedGun::IsAimedAtTarget() const
{
    return MIREO_PENDING( "is aimed at target" );
}

bool Tovak_Weapon_System_MountedGun::IsFriendInLineOfFire( const Tovak_AI_System* ) const
{
    return MIREO_PENDING( "is friend in line of fire" );
}

void Tovak_Weapon_System_MountedGun::LaunchProjectile( const Mireo_Vector_3&, const Mireo_Vector_3&, float, uint16_t )
{
    MIREO_PENDING( "launch projectile" );
}

void Tovak_Weapon_System_MountedGun::TurnTowards( const Mireo_Vector_3& )
{
    MIREO_PENDING( "turn towards" );
}
