#include "ChunkSystem/Mireo_Chunk_MetaMusic.h"

#include "Core/Mireo_Assert.h"

bool Mireo_Chunk_MetaMusic::Load( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read the meta-music tracks" );
}
