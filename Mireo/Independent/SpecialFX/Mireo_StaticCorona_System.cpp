#include "SpecialFX/Mireo_StaticCorona_System.h"

#include "Core/Mireo_Assert.h"

void Mireo_StaticCorona_System::Shutdown()
{
    MIREO_PENDING( "free the coronas" );
}

void Mireo_StaticCorona_System::Reset()
{
    MIREO_PENDING( "drop the level's coronas" );
}
