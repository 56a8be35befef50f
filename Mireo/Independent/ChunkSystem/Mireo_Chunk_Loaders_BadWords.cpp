// The word list of the chat filter.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

#include "Core/Mireo_Assert.h"

bool Mireo_Chunk_Loaders::LoadBadWordsChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "hand the words to the chat filter" );
}
