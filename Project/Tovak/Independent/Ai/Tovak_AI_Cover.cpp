#include "Ai/Tovak_AI_Cover.h"

#include "Core/Mireo_Assert.h"

void Tovak_AI_Cover::Hold( const Tovak_AI_CoverSpot& )
{
    MIREO_PENDING( "hold cover" );
}

void Tovak_AI_Cover::Release()
{
    MIREO_PENDING( "give cover back" );
}

bool Tovak_AI_Cover::HidesCrouched() const
{
    return MIREO_PENDING( "check the cover" );
}

bool Tovak_AI_Cover::HidesStanding() const
{
    return MIREO_PENDING( "check the cover" );
}
