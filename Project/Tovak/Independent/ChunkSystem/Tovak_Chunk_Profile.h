#pragma once

// The chunk that a profile's file consists of: the size of the profile data, the data, a trailer.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

class Mireo_SaveBlock;

class Tovak_Chunk_Profile
{
public:
    static constexpr uint32_t TAG = Mireo_ChunkTag( "sprf" );

    // Adds the profile to the manager; one with damaged data as unreadable, so that the player sees it and can delete it.
    static Mireo_ChunkLoader ReadProfileChunk;

    [[nodiscard]] static bool WriteProfileChunk( Mireo_SaveBlock& xBlock, int iProfile ); // stamps it with the time
};
