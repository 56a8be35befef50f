#include "ChunkSystem/Mireo_Chunk_ResourceFile.h"

#include "Core/Mireo_Assert.h"

bool Mireo_Chunk_ResourceFile::Load( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "hand a resource to its owner" );
}
