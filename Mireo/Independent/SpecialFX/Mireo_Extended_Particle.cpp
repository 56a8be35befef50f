#include "SpecialFX/Mireo_Extended_Particle.h"

#include "Core/Mireo_Assert.h"

void Mireo_Extended_Particle::Initialise()
{
    MIREO_PENDING( "load the particle generator templates" );
}

void Mireo_Extended_Particle::Shutdown()
{
    MIREO_PENDING( "free the particle generator templates" );
}
