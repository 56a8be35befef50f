/*
 * Owns the pool of shard effects. Update steps each one and frees it as soon as it is empty, so
 * that Render, coming after it, meets only effects that still have shards.
 */
#include "SpecialFX/Mireo_Shard_System.h"

void Mireo_Shard_System::Reset()
{
    s_xEffects.Clear();
    s_xEffects.Free( s_xEffects.Allocate() ); // the first block now, and not in play
}

Mireo_Shard_Effect* Mireo_Shard_System::CreateEffect()
{
    return s_xEffects.Get( s_xEffects.Allocate() );
}

void Mireo_Shard_System::Update()
{
    // An effect may be freed by its handle in the middle of the walk; Next is asked only
    // afterwards.
    for ( auto xAt = s_xEffects.Begin(); !xAt.IsDone(); s_xEffects.Next( xAt ) )
    {
        xAt.m_pxElement->Update();
        if ( xAt.m_pxElement->IsReadyToBeDestroyed() )
            s_xEffects.Free( xAt.m_iHandle );
    }
}

void Mireo_Shard_System::Render()
{
    s_xEffects.ForEach( []( const Mireo_Shard_Effect& xEffect ) { xEffect.Render(); } );
}

int Mireo_Shard_System::GetNumActiveShards()
{
    size_t uShards = 0;
    s_xEffects.ForEach( [&]( const Mireo_Shard_Effect& xEffect ) { uShards += xEffect.GetShards().size(); } );
    return static_cast<int>( uShards );
}
