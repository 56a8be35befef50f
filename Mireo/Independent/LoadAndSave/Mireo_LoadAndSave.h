#pragma once

// Saves the world as the records of its server entities, and builds it from them again; the client halves follow by themselves.
//
//     signature, an ENTI chunk for each entity, the game's chunks, the end mark
//
// Call it between frames. Each load turns the order round in which the entities of one bucket are met.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

#include <optional>

class Mireo_SaveBlock;

// Any of them may be null. False from one makes the save or the load fail.
struct Mireo_ProjectSaveHooks
{
    bool ( *m_pfnPreSave )() = nullptr;
    bool ( *m_pfnWriteChunks )( Mireo_SaveBlock& xBlock ) = nullptr;
    Mireo_ChunkLoader* m_pfnReadChunk = nullptr; // the game's chunks have no extra words
};

class Mireo_LoadAndSave
{
public:
    // Adds to the block. After false it has no end mark, and must not be written to a file.
    [[nodiscard]] static bool SaveEntities( Mireo_SaveBlock& xBlock );

    static void PrepareForLoad(); // removes the entities, and what they have left in the level

    // A save without its signature, with an impossible chunk size or without its end is refused before anything is removed.
    [[nodiscard]] static bool LoadEntities( std::span<const uint8_t> aucSave );
    [[nodiscard]] static bool LoadEntitiesFromFile( const char* szPath );

    // Whether chunk follows chunk from the signature to the end mark, each an entity or one of the game's tags. It reads none.
    [[nodiscard]] static bool IsWhole( std::span<const uint8_t> aucSave, std::span<const uint32_t> auProjectTags );

    // The first of the game's chunks with that tag, behind its header. Nothing when there is none.
    static std::optional<Mireo_RecordCursor> FindChunk( std::span<const uint8_t> aucSave, uint32_t uTag );

    // For a game that clears the world itself: checks the save as a whole, then reads its chunks into the world as it is.
    [[nodiscard]] static bool ReadChunks( std::span<const uint8_t> aucSave, Mireo_ChunkLoader* pfnReadProjectChunk );

    static inline Mireo_ProjectSaveHooks s_xProjectHooks;
};
