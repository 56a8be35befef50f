#include "SpecialFX/Mireo_Extended_Particle_Generator.h"

#include "Core/Mireo_Assert.h"

Mireo_Extended_Particle_Generator* Mireo_Extended_Particle_Generator::Create( const Mireo_Extended_Particle_Generator_Template*,
                                                                              const Mireo_Vector_3&, const Mireo_Vector_3&, float,
                                                                              Callback, float )
{
    return MIREO_PENDING( "create a particle generator" );
}

void Mireo_Extended_Particle_Generator::Update()
{
    MIREO_PENDING( "emit particles" );
}
