#pragma once

// The chunks of a level's entities and of the messages that wire them together.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

class Mireo_Chunk_Entity
{
public:
    static Mireo_ChunkLoader Load;
    static Mireo_ChunkLoader LoadStaticMessages;
};
