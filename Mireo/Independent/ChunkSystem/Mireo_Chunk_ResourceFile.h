#pragma once

// The chunk of one ready-made resource: render data, a texture, a sound, or the name of another file to load.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

class Mireo_Chunk_ResourceFile
{
public:
    static Mireo_ChunkLoader Load;
};
