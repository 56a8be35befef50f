#include "Game/Tovak_LoadEnvironment.h"

#include "Core/Mireo_Assert.h"

bool Tovak_LoadEnvironment::LoadEnvironment( const char* )
{
    return MIREO_PENDING( "load a level file and set up what it holds" );
}
