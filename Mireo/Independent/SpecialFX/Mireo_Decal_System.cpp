#include "SpecialFX/Mireo_Decal_System.h"

#include "Core/Mireo_Assert.h"

void Mireo_Decal_System::RemoveAllDecals()
{
    MIREO_PENDING( "remove all decals" );
}
