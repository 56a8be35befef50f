#include "SpecialFX/Mireo_Explosion.h"

#include "Core/Mireo_Assert.h"

void Mireo_Explosion::Initialise()
{
    MIREO_PENDING( "load the explosion templates" );
}

void Mireo_Explosion::Shutdown()
{
    MIREO_PENDING( "free the explosion templates" );
}
