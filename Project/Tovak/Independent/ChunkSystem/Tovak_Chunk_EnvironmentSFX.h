#pragma once

// The chunk that holds a level's drifting smoke.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

class Tovak_Chunk_EnvironmentSFX
{
public:
    static constexpr uint32_t TAG = Mireo_ChunkTag( "sesk" );

    static Mireo_ChunkLoader ReadChunk;
};
