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

void Mireo_GlowSprite_System::SetColour( int, float, float, float )
{
    MIREO_PENDING( "colour a glow sprite" );
}

void Mireo_GlowSprite_System::SetDirectional( int, bool )
{
    MIREO_PENDING( "make a glow sprite directional" );
}

void Mireo_GlowSprite_System::SetNoDistanceLimit( int, bool )
{
    MIREO_PENDING( "lift the distance limit of a glow sprite" );
}

int Mireo_GlowSprite_System::Create()
{
    MIREO_PENDING( "take a glow sprite from the pool" );
    return MIREO_INVALID_HANDLE;
}
