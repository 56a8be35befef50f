#include "Damage/Tovak_Damage_Cache.h"

#include "Core/Mireo_Assert.h"

void Tovak_Damage_Cache::Clear()
{
    MIREO_PENDING( "clear" );
}

void Tovak_Damage_Cache::AddImpact( uint32_t, const Tovak_ImpactData&, bool )
{
    MIREO_PENDING( "add impact" );
}

void Tovak_Damage_Cache::AddDecal( uint32_t, const Tovak_Message_Decal& )
{
    MIREO_PENDING( "add decal" );
}

void Tovak_Damage_Cache::AddGorePoint( uint32_t, int )
{
    MIREO_PENDING( "add gore point" );
}

void Tovak_Damage_Cache::Flush( uint32_t )
{
    MIREO_PENDING( "flush" );
}

const Tovak_ImpactData* Tovak_Damage_Cache::FindWaitingImpact( uint32_t )
{
    return MIREO_PENDING( "find waiting impact" );
}
