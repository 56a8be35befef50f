#include "ChunkSystem/Tovak_Chunk_Navdata.h"

#include "Core/Mireo_Assert.h"

bool Tovak_Chunk_Navdata::ReadChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "create the AI navigation and read its data" );
}
