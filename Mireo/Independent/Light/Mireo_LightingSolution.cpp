#include "Light/Mireo_LightingSolution.h"

#include "Core/Mireo_Assert.h"

void Mireo_LightingSolution::Init( bool, bool )
{
    MIREO_PENDING( "start a cached lighting solution" );
}

void Mireo_LightingSolution::Invalidate()
{
    MIREO_PENDING( "forget the cached photons" );
}

void Mireo_LightingSolution::Apply() const
{
    MIREO_PENDING( "make the cached photons the current solution" );
}

void Mireo_LightingSolution::Update( const Mireo_AABB&, const Mireo_Vector_3&, bool, bool, uint32_t )
{
    MIREO_PENDING( "gather the photons that light a box" );
}

bool Mireo_LightingSolution::IsComplete() const
{
    return MIREO_PENDING( "tell whether both kinds of photon are cached" );
}
