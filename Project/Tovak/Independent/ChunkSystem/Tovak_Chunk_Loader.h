#pragma once

// The game's own chunks. The engine's reader hands over every chunk whose tag it doesn't know.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

class Tovak_Chunk_Loader
{
public:
    static void Register(); // once, at start-up
    static Mireo_ChunkLoader LoadChunk;
};
