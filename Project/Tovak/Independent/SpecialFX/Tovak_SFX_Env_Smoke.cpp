#include "SpecialFX/Tovak_SFX_Env_Smoke.h"

#include "Core/Mireo_Assert.h"

void Tovak_SFX_Env_Smoke::SetVolumeStrength( uint32_t, float )
{
    MIREO_PENDING( "set the strength of a smoke volume" );
}
