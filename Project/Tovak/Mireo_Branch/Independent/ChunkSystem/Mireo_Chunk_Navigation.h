#pragma once

// The chunk of the engine's navigation data.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

class Mireo_Chunk_Navigation
{
public:
    static Mireo_ChunkLoader Load;
};
