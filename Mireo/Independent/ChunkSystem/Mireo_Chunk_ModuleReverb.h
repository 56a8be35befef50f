#pragma once

// The chunk of the reverb of a level's modules.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

class Mireo_Chunk_ModuleReverb
{
public:
    static Mireo_ChunkLoader Load;
};
