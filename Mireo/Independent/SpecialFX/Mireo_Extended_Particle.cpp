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

Mireo_Extended_Particle_Generator_Template* Mireo_Extended_Particle::GetGeneratorTemplateByID( uint32_t )
{
    return MIREO_PENDING( "find a generator template" );
}

Mireo_OwnerMotionRecord* Mireo_Extended_Particle::TakeOwnerMotionRecord()
{
    return MIREO_PENDING( "hand out a motion record" );
}

void Mireo_Extended_Particle::ReturnOwnerMotionRecord( Mireo_OwnerMotionRecord* )
{
    MIREO_PENDING( "take a motion record back" );
}
