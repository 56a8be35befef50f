#include "ChunkSystem/Tovak_Chunk_Vehicle_Tracks.h"

#include "Core/Mireo_Assert.h"

bool Tovak_Chunk_Vehicle_Tracks::ReadChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read the vehicle tracks" );
}
