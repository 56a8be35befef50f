/*
 * Writes the world into a save block and reads it back in two passes. SplitSave first cuts the
 * bytes into headers and bodies without loading anything; ReadSavedChunks then gives each body to
 * its loader. LoadEntities clears the world between the two passes, ReadChunks leaves that to its
 * caller, and IsWhole and FindChunk stop after the first. Loading from a file goes another way: it
 * clears the world and leaves the rest to the chunk loaders.
 */
#include "LoadAndSave/Mireo_LoadAndSave.h"

#include "ChunkSystem/Mireo_Chunk_Entity.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Mireo_Entity_System.h"
#include "LoadAndSave/Mireo_SaveBlock.h"
#include "SpecialFX/Mireo_Decal_System.h"
#include "SpecialFX/Mireo_Particle.h"

namespace
{
struct Mireo_SavedChunk
{
    Mireo_ChunkHeader m_xHeader;
    Mireo_RecordCursor m_xBody;

    bool IsEntity() const { return m_xHeader.m_uTag == Mireo_Chunk_Entity::TAG; }
};

using Mireo_SavedChunks = std::vector<Mireo_SavedChunk>;

// Nothing, with a report, unless chunk follows chunk from the signature to the end mark.
std::optional<Mireo_SavedChunks> SplitSave( std::span<const uint8_t> aucSave )
{
    if ( !MIREO_VERIFY( Mireo_HasFileSignature( aucSave ), "Not a valid Mireo file." ) )
        return std::nullopt;

    Mireo_SavedChunks axChunks;
    Mireo_RecordCursor xSave = Mireo_RecordCursor::Reader( aucSave );
    xSave.Skip( MIREO_FILE_SIGNATURE_SIZE );
    // The loop has no other exit, even after a failure, so it relies on Peek giving the end tag
    // once the cursor has failed.
    while ( xSave.Peek<uint32_t>() != MIREO_CHUNK_TAG_END )
    {
        const uint32_t uStart = xSave.GetPosition();
        Mireo_ChunkHeader xHeader;
        // An entity's header is longer than the others by its extra words, so the tag is peeked at
        // before the header is read.
        xHeader.Fields( xSave, xSave.Peek<uint32_t>() == Mireo_Chunk_Entity::TAG ? Mireo_Chunk_Entity::EXTRA_WORDS : 0 );

        const uint32_t uHeaderSize = xSave.GetPosition() - uStart;
        // The size counts the header too: with a header of 16 bytes, a size of 40 leaves a body of
        // 24. A size below the header's would make the unsigned difference wrap; failing the
        // cursor has the whole save refused below.
        if ( xHeader.m_uSize < uHeaderSize )
            xSave.Fail();
        axChunks.push_back( { xHeader, xSave.SubCursor( xHeader.m_uSize - uHeaderSize ) } );
    }

    // Skips the tag alone; what follows it is not looked at. The skip comes before the check, so
    // that a failure in it counts as well.
    xSave.Skip( sizeof( MIREO_CHUNK_TAG_END ) );
    if ( !MIREO_VERIFY( !xSave.HasFailed(), "The save is damaged or cut short" ) )
        return std::nullopt;
    return axChunks;
}

bool ReadSavedChunks( Mireo_SavedChunks& axChunks, Mireo_ChunkLoader* pfnReadProjectChunk )
{
    // First of all, for an entity may make others while it is read, which must not take the GUID of a later record.
    for ( const Mireo_SavedChunk& xChunk : axChunks )
    {
        if ( xChunk.IsEntity() )
            Mireo_Entity_System::RaiseGuidCounters( Mireo_Chunk_Entity::GetGuid( xChunk.m_xHeader ) );
    }

    // A level does without an entity whose record is refused; a saved game with half its people is none.
    const int iRejectedBefore = Mireo_Chunk_Entity::GetNumberOfRejected();
    // Stops at the first chunk that fails, and what was read before it stays in the world. Without
    // a project loader any chunk of the game's fails. The body is checked after its loader, so
    // reading beyond its end is a failure even when the loader returned true.
    const bool bRead = std::ranges::all_of( axChunks, [=]( Mireo_SavedChunk& xChunk ) {
        Mireo_ChunkLoader* const pfnRead = xChunk.IsEntity() ? Mireo_Chunk_Entity::Load : pfnReadProjectChunk;
        return pfnRead && pfnRead( xChunk.m_xHeader, xChunk.m_xBody ) && !xChunk.m_xBody.HasFailed();
    } );
    return bRead && Mireo_Chunk_Entity::GetNumberOfRejected() == iRejectedBefore;
}
}

bool Mireo_LoadAndSave::SaveEntities( Mireo_SaveBlock& xBlock )
{
    // Runs before any entity is written, so whatever the hook changes in them is still saved.
    if ( s_xProjectHooks.m_pfnPreSave && !s_xProjectHooks.m_pfnPreSave() )
        return false;

    for ( Mireo_Entity_System::Iterator xAt; !xAt.IsDone(); xAt.Next() )
    {
        Mireo_ServerEntity& xEntity = *xAt.GetCurrent();
        // Entities that are waiting to be deleted are left out, so a load doesn't bring them back.
        if ( !xEntity.IsMarkedForDeletion() && !Mireo_Chunk_Entity::Write( xEntity, xBlock ) )
            return false;
        MIREO_ASSERT( xBlock.GetSize() % 2 == 0, "odd address" );
    }

    if ( s_xProjectHooks.m_pfnWriteChunks && !s_xProjectHooks.m_pfnWriteChunks( xBlock ) )
        return false;
    return xBlock.AddEndMark();
}

void Mireo_LoadAndSave::PrepareForLoad()
{
    // Entities go first, since the check below expects them to have given back their dynamics
    // blocks. It has to come before the dynamics reset.
    Mireo_Entity_System::Reset();
    Mireo_Decal_System::RemoveAllDecals();
    Mireo_Particle::DestroyAllEffects();

    for ( int iType = 0; iType < MIREO_NUMBER_OF_DYNAMIC_BLOCK_TYPES; ++iType )
    {
        MIREO_ASSERT( !Mireo_Dynamics_System::GetNumberOfUsedBlocks( MIREO_DYNAMIC_BLOCK_TYPE{ iType } ),
                      "A dynamics block of type %d has outlived its entity", iType );
    }
    Mireo_Dynamics_System::Reset();
}

bool Mireo_LoadAndSave::LoadEntities( std::span<const uint8_t> aucSave )
{
    std::optional<Mireo_SavedChunks> axChunks = SplitSave( aucSave );
    if ( !axChunks )
        return false;

    // From here on the old world is gone: if a chunk fails now, the caller gets false and a world
    // that is partly loaded.
    PrepareForLoad();
    return ReadSavedChunks( *axChunks, s_xProjectHooks.m_pfnReadChunk );
}

bool Mireo_LoadAndSave::LoadEntitiesFromFile( const char* szPath )
{
    // The world is cleared before the file is opened, so after false the old one is gone too,
    // unlike with a save that LoadEntities refuses at the split.
    PrepareForLoad();
    return Mireo_Chunk_Loaders::LoadFile( szPath );
}

bool Mireo_LoadAndSave::IsWhole( std::span<const uint8_t> aucSave, std::span<const uint32_t> auProjectTags )
{
    const std::optional<Mireo_SavedChunks> axChunks = SplitSave( aucSave );
    return axChunks && std::ranges::all_of( *axChunks, [=]( const Mireo_SavedChunk& xChunk ) {
               // The first unknown tag is reported and ends the search.
               return MIREO_VERIFY( xChunk.IsEntity() || std::ranges::count( auProjectTags, xChunk.m_xHeader.m_uTag ) > 0,
                                    "Error: Unknown chunk type." );
           } );
}

std::optional<Mireo_RecordCursor> Mireo_LoadAndSave::FindChunk( std::span<const uint8_t> aucSave, uint32_t uTag )
{
    // A damaged save becomes an empty list, so the caller can't tell it from a save without that
    // chunk.
    const Mireo_SavedChunks axChunks = SplitSave( aucSave ).value_or( Mireo_SavedChunks() );
    const auto itFound =
        std::ranges::find( axChunks, uTag, []( const Mireo_SavedChunk& xChunk ) { return xChunk.m_xHeader.m_uTag; } );
    return itFound == axChunks.end() ? std::nullopt : std::optional( itFound->m_xBody );
}

bool Mireo_LoadAndSave::ReadChunks( std::span<const uint8_t> aucSave, Mireo_ChunkLoader* pfnReadProjectChunk )
{
    std::optional<Mireo_SavedChunks> axChunks = SplitSave( aucSave );
    return axChunks && ReadSavedChunks( *axChunks, pfnReadProjectChunk );
}
