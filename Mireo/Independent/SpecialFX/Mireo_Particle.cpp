#include "SpecialFX/Mireo_Particle.h"

#include "Core/Mireo_Assert.h"

void Mireo_Particle::DestroyAllEffects()
{
    MIREO_PENDING( "destroy all particle effects" );
}

Mireo_ParticleEffect* Mireo_Particle::FindEffect( uint32_t )
{
    return MIREO_PENDING( "find a running effect" );
}
