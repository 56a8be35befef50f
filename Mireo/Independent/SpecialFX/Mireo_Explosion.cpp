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

Mireo_Explosion* Mireo_Explosion::HandleCreateMessage( const Mireo_Message* )
{
    return MIREO_PENDING( "create the explosion that a message describes" );
}

Mireo_Explosion_Template* Mireo_Explosion::GetTemplateByID( uint32_t )
{
    return MIREO_PENDING( "find an explosion template" );
}

Mireo_Explosion* Mireo_Explosion::Create( const Mireo_Explosion_Template*, const Mireo_Vector_3&, const Mireo_Vector_3&,
                                          Mireo_Extended_Particle::Callback )
{
    return MIREO_PENDING( "create an explosion" );
}

void Mireo_Explosion::StopAllExplosions()
{
    MIREO_PENDING( "stop every explosion" );
}

void Mireo_Explosion::Update()
{
    MIREO_PENDING( "start the phases that are due, and run the flash" );
}

void Mireo_Explosion::Stop()
{
    MIREO_PENDING( "kill the generators of an explosion" );
}

void Mireo_Explosion::SetPosition( const Mireo_Vector_3& )
{
    MIREO_PENDING( "move an explosion" );
}

void Mireo_Explosion::SetDirection( const Mireo_Vector_3& )
{
    MIREO_PENDING( "turn an explosion" );
}

void Mireo_Explosion::SetVelocity( const Mireo_Vector_3& )
{
    MIREO_PENDING( "give an explosion a velocity" );
}
