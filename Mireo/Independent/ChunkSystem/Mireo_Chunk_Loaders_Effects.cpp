// Sky, weather, coronas, fragments and the templates of effects.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

#include "Core/Mireo_Assert.h"

bool Mireo_Chunk_Loaders::LoadSkyboxChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read the sky box" );
}

bool Mireo_Chunk_Loaders::LoadWeatherChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read the weather" );
}

bool Mireo_Chunk_Loaders::LoadRainChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read the rain" );
}

bool Mireo_Chunk_Loaders::LoadCoronaChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read the static coronas" );
}

bool Mireo_Chunk_Loaders::LoadFragmentChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read a fragment type" );
}

bool Mireo_Chunk_Loaders::LoadExplosionTemplatesChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read the explosion templates" );
}

bool Mireo_Chunk_Loaders::LoadParticleTemplatesChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read the particle generator templates" );
}
