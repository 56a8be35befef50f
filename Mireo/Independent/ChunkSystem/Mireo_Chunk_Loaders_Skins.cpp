// Skins, their animations and what belongs to them.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

#include "Core/Mireo_Assert.h"

bool Mireo_Chunk_Loaders::LoadSkinChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read a skin" );
}

bool Mireo_Chunk_Loaders::LoadSkinLODChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read a skin's lower level of detail" );
}

bool Mireo_Chunk_Loaders::LoadCompressedAnimChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read an animation" );
}

bool Mireo_Chunk_Loaders::LoadUncompressedAnimChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "refuse an uncompressed animation" );
}

bool Mireo_Chunk_Loaders::LoadSectionBBsChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read a skin's section boxes" );
}

bool Mireo_Chunk_Loaders::LoadSkinSoundsChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read a skin's sounds" );
}

bool Mireo_Chunk_Loaders::LoadMarkerPointsChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read a skin's marker points" );
}

bool Mireo_Chunk_Loaders::LoadBodyPartChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read the body-part tables" );
}

bool Mireo_Chunk_Loaders::LoadDeathAnimFileNamesChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read the file names of the death animations" );
}
