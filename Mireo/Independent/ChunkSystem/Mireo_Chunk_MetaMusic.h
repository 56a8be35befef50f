#pragma once

// The chunk of a level's meta-music tracks.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

class Mireo_Chunk_MetaMusic
{
public:
    static Mireo_ChunkLoader Load;
};
