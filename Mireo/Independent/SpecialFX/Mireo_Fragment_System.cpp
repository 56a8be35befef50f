#include "SpecialFX/Mireo_Fragment_System.h"

#include "Core/Mireo_Assert.h"

void Mireo_Fragment_System::Initialise()
{
    MIREO_PENDING( "set up the fragment types" );
}

void Mireo_Fragment_System::Shutdown()
{
    MIREO_PENDING( "free the fragment types" );
}

void Mireo_Fragment_System::Reset()
{
    MIREO_PENDING( "drop the level's fragment types" );
}
