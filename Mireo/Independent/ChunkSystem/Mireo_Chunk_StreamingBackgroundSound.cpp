#include "ChunkSystem/Mireo_Chunk_StreamingBackgroundSound.h"

#include "Core/Mireo_Assert.h"

bool Mireo_Chunk_StreamingBackgroundSound::Load( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read the background sounds" );
}
