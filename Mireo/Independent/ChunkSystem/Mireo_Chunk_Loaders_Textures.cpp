// Fonts, materials, textures and tiles.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

#include "Core/Mireo_Assert.h"

bool Mireo_Chunk_Loaders::LoadFontChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read a font" );
}

bool Mireo_Chunk_Loaders::LoadMaterialChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read the materials" );
}

bool Mireo_Chunk_Loaders::LoadTextureNamesChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read the texture names" );
}

bool Mireo_Chunk_Loaders::LoadTextureFlagsChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read the texture flags" );
}

bool Mireo_Chunk_Loaders::LoadTiledTextureChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read the tiles of a texture" );
}
