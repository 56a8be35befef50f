// Shapes, their further data and their sounds.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

#include "Core/Mireo_Assert.h"

bool Mireo_Chunk_Loaders::LoadShapeChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read a shape" );
}

bool Mireo_Chunk_Loaders::LoadShapeDataChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read a shape's flags and box" );
}

bool Mireo_Chunk_Loaders::LoadShapeSoundsChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read the table of shape sounds" );
}
