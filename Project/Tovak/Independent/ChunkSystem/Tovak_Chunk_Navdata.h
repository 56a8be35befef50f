#pragma once

// The chunk that holds the ways by which a level's soldiers move.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

class Tovak_Chunk_Navdata
{
public:
    static constexpr uint32_t TAG = Mireo_ChunkTag( "snav" );

    static Mireo_ChunkLoader ReadChunk;
};
