#pragma once

// The chunk of the engine's navigation data. Its header holds the numbers of waypoints and of cover points.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

class Mireo_ChunkWriter;
struct Mireo_AI_Navigation_Data;

class Mireo_Chunk_Navigation
{
public:
    static constexpr int VERSION = 9;

    // In place of what was loaded. A chunk with any error is reported and refused as a whole: then there are no waypoints.
    static Mireo_ChunkLoader Load;

    static void Write( Mireo_ChunkWriter& xFile, Mireo_AI_Navigation_Data xData );
};
