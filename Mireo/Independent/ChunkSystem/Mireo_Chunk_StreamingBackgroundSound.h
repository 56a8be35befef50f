#pragma once

// The chunk of a level's streamed background sounds.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

class Mireo_ChunkWriter;
struct Mireo_StreamingBackgroundSet;

class Mireo_Chunk_StreamingBackgroundSound
{
public:
    static Mireo_ChunkLoader Load;
    static void Write( Mireo_ChunkWriter& xFile, Mireo_StreamingBackgroundSet xSet );
};
