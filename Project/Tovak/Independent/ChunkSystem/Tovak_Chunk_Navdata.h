#pragma once

// The chunk that holds the game's flags for a level's waypoints: a size, so many bytes for Tovak_AI_Navigation, and a trailer.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

class Mireo_ChunkWriter;

class Tovak_Chunk_Navdata
{
public:
    static constexpr uint32_t TAG = Mireo_ChunkTag( "snav" );

    static Mireo_ChunkLoader ReadChunk;

    // Tovak_AI_WaypointFlags for each waypoint.
    static void WriteChunk( Mireo_ChunkWriter& xFile, std::span<const uint16_t> ausFlags );
};
