#include "SpecialFX/Tovak_SFX_Env_Smoke.h"

#include "Core/Mireo_Assert.h"

void Tovak_SFX_Env_Smoke::SetDistances( const Distances& )
{
    MIREO_PENDING( "keep the distances of the smoke" );
}

void Tovak_SFX_Env_Smoke::SetEnabled( bool )
{
    MIREO_PENDING( "make or release the particles of the smoke" );
}

void Tovak_SFX_Env_Smoke::SetProperties( float, float, float, float )
{
    MIREO_PENDING( "set strength and colour of the smoke" );
}

void Tovak_SFX_Env_Smoke::LoadVolumes( Mireo_RecordCursor& )
{
    MIREO_PENDING( "read the smoke volumes" );
}

void Tovak_SFX_Env_Smoke::SetVolumeStrength( uint32_t, float )
{
    MIREO_PENDING( "set the strength of a smoke volume" );
}
