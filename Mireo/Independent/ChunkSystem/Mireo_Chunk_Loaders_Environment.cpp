// A level's modules, their links and its start positions.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

#include "Core/Mireo_Assert.h"

bool Mireo_Chunk_Loaders::LoadEnvironmentChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read the environment and its modules" );
}

bool Mireo_Chunk_Loaders::LoadModuleLinkingChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read the links between modules" );
}

bool Mireo_Chunk_Loaders::LoadStartPositionChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read a start position" );
}
