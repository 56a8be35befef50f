#include "SpecialFX/Mireo_GlowSprite_System.h"

#include "Core/Mireo_Assert.h"

Mireo_GlowSprite* Mireo_GlowSprite_System::GetGlowSprite( int )
{
    return MIREO_PENDING( "find a glow sprite" );
}

void Mireo_GlowSprite_System::Release( int& )
{
    MIREO_PENDING( "give a glow sprite back" );
}
