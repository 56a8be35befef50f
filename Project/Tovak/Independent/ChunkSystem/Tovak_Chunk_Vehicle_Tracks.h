#pragma once

// The chunk that holds the tracks that a level's vehicles follow.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

class Tovak_Chunk_Vehicle_Tracks
{
public:
    static constexpr uint32_t TAG = Mireo_ChunkTag( "svt1" );

    static Mireo_ChunkLoader ReadChunk;
};
