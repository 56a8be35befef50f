#pragma once

// The resources that only the PC knows: geometry for its renderers, and the places of sounds that are loaded on demand.

#include "ChunkSystem/Mireo_ChunkHeader.h"

// As files store them.
enum Mireo_PlatformResourceType : uint32_t
{
    MireoPlatformResource_Modules,
    MireoPlatformResource_Character,
    MireoPlatformResource_Object,
    MireoPlatformResource_ReplaceableSounds,
    MireoPlatformResource_Unused,
    MireoPlatformResource_Hierarchy,
};

inline constexpr int MIREO_CHUNK_RESOURCEFILE_PC_OBJECT_VERSION = 1; // brought the levels of detail
inline constexpr uint32_t MIREO_RESOURCEFILE_PC_REPLACEABLESOUNDSINFO_VERSION = 0;

class Mireo_Platform_Chunk_ResourceFile
{
public:
    // Answers as a chunk loader does. The cursor stands behind the resource's name.
    static bool Load( Mireo_PlatformResourceType eType, int iVersion, const char* szName, Mireo_RecordCursor& xBody );
};
