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
