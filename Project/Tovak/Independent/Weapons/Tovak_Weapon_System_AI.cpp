#include "Weapons/Tovak_Weapon_System_AI.h"

#include "Core/Mireo_Assert.h"

float Tovak_Weapon_System_AI::ModifyAccuracy( float ) const
{
    return MIREO_PENDING( "modify accuracy" );
}

float Tovak_Weapon_System_AI::GetThrowSpeedFactor() const
{
    return MIREO_PENDING( "get throw speed factor" );
}

void Tovak_Weapon_System_AI::FireBullet( const Mireo_Vector_3&, const Mireo_Vector_3& )
{
    MIREO_PENDING( "fire bullet" );
}

void Tovak_Weapon_System_AI::DropPendingItem()
{
    MIREO_PENDING( "drop pending item" );
}

float Tovak_Weapon_System_AI::GetBulletDamageScale() const
{
    return MIREO_PENDING( "get bullet damage scale" );
}

void Tovak_Weapon_System_AI::TellTargetOfNearMiss( const Tovak_Weapon&, const Mireo_Vector_3&, const Mireo_Vector_3& ) const
{
    MIREO_PENDING( "tell target of near miss" );
}
