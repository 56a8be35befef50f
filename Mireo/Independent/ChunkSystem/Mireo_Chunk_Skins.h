#pragma once

// Writes the chunks of skins and animations, for tools and tests, through the same lists of fields that the loaders read them by
// (Mireo_Chunk_Loaders_Skins.cpp). A skin must stand in the file before all that names it.

#include <cstdint>
#include <span>

class Mireo_ChunkWriter;
class Mireo_Hierarchy;
class Mireo_HierarchyAnim;
class Mireo_NameTree;
struct Mireo_BodyPartSet;

inline constexpr int MIREO_CHUNK_HIERARCHY_SKIN_VERSION = 6;
inline constexpr int MIREO_CHUNK_HIERARCHY_SKIN_LOD_VERSION = 0;
inline constexpr int MIREO_CHUNK_HIERARCHY_COMPRESSEDANIM_VERSION = 4;
inline constexpr int MIREO_CHUNK_HIERARCHY_SECTIONBBS_VERSION = 1;
inline constexpr int MIREO_CHUNK_HIERARCHY_SOUNDS_VERSION = 0;
inline constexpr int MIREO_CHUNK_HIERARCHYBODYPART_VERSION = 0;
inline constexpr int MIREO_CHUNK_DEATHANIMFILENAMES_VERSION = 0;

class Mireo_Chunk_Skins
{
public:
    // A skin keeps only the hash of the name.
    struct NamedSound
    {
        int m_iKey;
        const char* m_szSoundName;
    };

    // The bones, and a chunk each for the section boxes, marker points and levels of detail that it has. Not its sounds.
    static void WriteSkin( Mireo_ChunkWriter& xFile, const Mireo_Hierarchy& xSkin );
    static void WriteSkinSounds( Mireo_ChunkWriter& xFile, const char* szSkinName, std::span<const NamedSound> axSounds );

    // Its compressed keys. For the same motion under another name, SetName and write it again.
    static void WriteAnimation( Mireo_ChunkWriter& xFile, const Mireo_HierarchyAnim& xAnimation );

    static void WriteBodyParts( Mireo_ChunkWriter& xFile, std::span<const Mireo_BodyPartSet> axSets );
    static void WriteDeathAnimFileNames( Mireo_ChunkWriter& xFile, Mireo_NameTree& xNames );
};
