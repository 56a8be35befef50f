#include "Entity/Player/Tovak_PlayerEntity.h"

#include "Core/Mireo_Assert.h"

void Tovak_PlayerEntity::UpdateCamera()
{
    MIREO_PENDING( "move the player's camera" );
}

void Tovak_PlayerEntity::ChooseSpectateTarget()
{
    MIREO_PENDING( "choose whom to watch" );
}

void Tovak_PlayerEntity::ShakeFromHit( const Tovak_ImpactData& )
{
    MIREO_PENDING( "shake the camera for a hit" );
}

void Tovak_PlayerEntity::ApplyExplosionShake( const Mireo_Vector_3&, float, int )
{
    MIREO_PENDING( "shake the camera for an explosion" );
}

bool Tovak_PlayerEntity::IsViewedBodyOpaque() const
{
    return MIREO_PENDING( "whether the viewed body is drawn unfaded" );
}
