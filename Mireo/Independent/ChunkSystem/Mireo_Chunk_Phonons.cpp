#include "ChunkSystem/Mireo_Chunk_Phonons.h"

#include "Core/Mireo_Assert.h"

bool Mireo_Chunk_Phonons::Load( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read the phonons" );
}
