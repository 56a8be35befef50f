#include "Ai/Tovak_AI_WeaponSelection.h"

#include "Core/Mireo_Assert.h"

void Tovak_AI_WeaponSelection::Update()
{
    MIREO_PENDING( "keep the best weapon in hand" );
}

void Tovak_AI_WeaponSelection::ChooseWeapon()
{
    MIREO_PENDING( "choose a weapon" );
}

bool Tovak_AI_WeaponSelection::HasVantarRifle() const
{
    return MIREO_PENDING( "look for a scoped rifle" );
}

bool Tovak_AI_WeaponSelection::IsFiringAllowed() const
{
    return MIREO_PENDING( "look for a usable weapon" );
}
