#pragma once

// The chunks of a cutscene.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

class Mireo_Chunk_Cutscene
{
public:
    static Mireo_ChunkLoader LoadCutscene;
    static Mireo_ChunkLoader LoadActor;
    static Mireo_ChunkLoader LoadAttachment;
    static Mireo_ChunkLoader LoadEvent;
    static Mireo_ChunkLoader LoadTrack;
};
