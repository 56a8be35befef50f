#include "ChunkSystem/Tovak_Chunk_EnvironmentSFX.h"

#include "Core/Mireo_Assert.h"

bool Tovak_Chunk_EnvironmentSFX::ReadChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read the environmental smoke" );
}
