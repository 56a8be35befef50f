#include "ChunkSystem/Mireo_Chunk_Navigation.h"

#include "Core/Mireo_Assert.h"

bool Mireo_Chunk_Navigation::Load( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read the navigation data" );
}
