#pragma once

// The chunk of a level's meta-music tracks.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

class Mireo_ChunkWriter;
struct Mireo_MetaMusicTrack;

class Mireo_Chunk_MetaMusic
{
public:
    static Mireo_ChunkLoader Load;
    static void Write( Mireo_ChunkWriter& xFile, std::span<Mireo_MetaMusicTrack> axTracks );
};
