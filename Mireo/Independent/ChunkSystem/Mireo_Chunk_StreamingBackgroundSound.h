#pragma once

// The chunk of a level's streamed background sounds.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

class Mireo_Chunk_StreamingBackgroundSound
{
public:
    static Mireo_ChunkLoader Load;
};
