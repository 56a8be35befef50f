#pragma once

// The chunk of one ready-made resource: render data, a texture, a sound, or the name of another file to load. Its extra words are
// the type, a subtype or parameter, and the size of the data; its body is the resource's name, then the data.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

// As files store them.
enum Mireo_ResourceType : uint32_t
{
    MireoResource_Platform,
    MireoResource_Unused,
    MireoResource_Texture,
    MireoResource_Sound,
    MireoResource_SoundParameters,
    MireoResource_SoundMappings,
    MireoResource_File,
};

class Mireo_Chunk_ResourceFile
{
public:
    static Mireo_ChunkLoader Load;
};
