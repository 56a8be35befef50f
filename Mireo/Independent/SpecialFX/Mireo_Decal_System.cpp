#include "SpecialFX/Mireo_Decal_System.h"

#include "Core/Mireo_Assert.h"

void Mireo_Decal_System::RemoveAllDecals()
{
    MIREO_PENDING( "remove all decals" );
}

void Mireo_Decal_System::AddDecal( const Mireo_Vector_3&, const Mireo_Vector_3&, int, float, float )
{
    MIREO_PENDING( "cut a decal out of the level" );
}

void Mireo_Decal_System::Render()
{
    MIREO_PENDING( "draw the decals" );
}
