#include "Entity/Player/Tovak_PlayerEntity.h"

#include "Core/Mireo_Assert.h"

void Tovak_PlayerEntity::UpdateAim()
{
    MIREO_PENDING( "handle the fire keys, and place the muzzle" );
}

void Tovak_PlayerEntity::UpdateAimBlocked()
{
    MIREO_PENDING( "look whether the line of fire is clear" );
}

void Tovak_PlayerEntity::ScanAimTargets()
{
    MIREO_PENDING( "look for an enemy near the aim" );
}

bool Tovak_PlayerEntity::CanPlant() const
{
    return MIREO_PENDING( "whether the equipped item can be planted here" );
}

bool Tovak_PlayerEntity::IsReadyToPlant() const
{
    return MIREO_PENDING( "whether he has an armed item in his hands, and nothing else to do" );
}
