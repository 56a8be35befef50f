#include "SpecialFX/Mireo_Particle.h"

#include "Core/Mireo_Assert.h"

void Mireo_Particle::DestroyAllEffects()
{
    MIREO_PENDING( "destroy all particle effects" );
}
