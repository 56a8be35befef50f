#pragma once

// The chunk of a level's placed sounds.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

class Mireo_ChunkWriter;
struct Mireo_PhononSettings;

class Mireo_Chunk_Phonons
{
public:
    static Mireo_ChunkLoader Load;
    static void Write( Mireo_ChunkWriter& xFile, std::span<Mireo_PhononSettings> axPhonons );
};
