/*
 * Turns the entity records of a level into entities and writes entities back as chunks. Load
 * checks the GUID, has Build make what this machine needs and then keeps the record. Build tries
 * the engine's classes before the project's hook; the engine's server entities go through Create,
 * which reads the record and leaves a failed one to RejectRecord. Both forms of Write share
 * WriteEntityChunk, which puts header and body into a save block or a chunk file.
 */
#include "ChunkSystem/Mireo_Chunk_Entity.h"

#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "Entity/Event/Mireo_ClientEntity_SoundController.h"
#include "Entity/Event/Mireo_ServerEntity_CountedTrigger.h"
#include "Entity/Event/Mireo_ServerEntity_CutsceneController.h"
#include "Entity/Event/Mireo_ServerEntity_FMVTrigger.h"
#include "Entity/Event/Mireo_ServerEntity_MetaMusicTrigger.h"
#include "Entity/Event/Mireo_ServerEntity_MusicTrigger.h"
#include "Entity/Event/Mireo_ServerEntity_SoundController.h"
#include "Entity/Event/Mireo_ServerEntity_SplitterBlock.h"
#include "Entity/Event/Mireo_ServerEntity_TimeTrigger.h"
#include "Entity/Event/Mireo_ServerEntity_VolumeTrigger.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Mireo_LevelRecords.h"
#include "Entity/Mireo_ServerEntity_Template.h"
#include "Entity/Object/Mireo_ServerEntity_Explosion.h"
#include "Entity/Object/Mireo_ServerEntity_Extended_Particle_Generator.h"
#include "Entity/Object/Mireo_ServerEntity_WindSource.h"
#include "LoadAndSave/Mireo_SaveBlock.h"
#include "Network/Mireo_Network.h"

namespace
{
// Counted in m_uSize along with the body: the fixed header and the two extra words, 8 bytes more.
constexpr uint32_t ENTITYCHUNK_HEADER_SIZE = Mireo_ChunkHeader::SIZE + Mireo_Chunk_Entity::EXTRA_WORDS * sizeof( uint32_t );

bool IsValidRecordGuid( uint32_t uGuid )
{
    return uGuid == MIREO_GUID_UNREGISTERED || ( uGuid >= MIREO_GUID_PLAYER_START && uGuid <= MIREO_GUID_LAST );
}

// False when the class is not the engine's.
bool CreateEngineEntity( uint32_t uGuid, uint16_t usClassification, const Mireo_RecordCursor& xRecord )
{
    using Chunk = Mireo_Chunk_Entity;
    switch ( usClassification )
    {
    case MireoEntityClass_TimeTrigger: Chunk::Create<Mireo_ServerEntity_TimeTrigger>( uGuid, xRecord ); break;
    case MireoEntityClass_VolumeTrigger: Chunk::Create<Mireo_ServerEntity_VolumeTrigger>( uGuid, xRecord ); break;
    case MireoEntityClass_SplitterBlock: Chunk::Create<Mireo_ServerEntity_SplitterBlock>( uGuid, xRecord ); break;
    case MireoEntityClass_CountedTrigger: Chunk::Create<Mireo_ServerEntity_CountedTrigger>( uGuid, xRecord ); break;
    case MireoEntityClass_MusicTrigger: Chunk::Create<Mireo_ServerEntity_MusicTrigger>( uGuid, xRecord ); break;
    case MireoEntityClass_FMVTrigger: Chunk::Create<Mireo_ServerEntity_FMVTrigger>( uGuid, xRecord ); break;
    case MireoEntityClass_MetaMusicTrigger: Chunk::Create<Mireo_ServerEntity_MetaMusicTrigger>( uGuid, xRecord ); break;
    case MireoEntityClass_CutsceneController: Chunk::Create<Mireo_ServerEntity_CutsceneController>( uGuid, xRecord ); break;
    case MireoEntityClass_SoundController: Chunk::Create<Mireo_ServerEntity_SoundController>( uGuid, xRecord ); break;
    case MireoEntityClass_DirectionalWindSource: Chunk::Create<Mireo_ServerEntity_DirectionalWindSource>( uGuid, xRecord ); break;
    case MireoEntityClass_DirectionalWindVolume: Chunk::Create<Mireo_ServerEntity_DirectionalWindVolume>( uGuid, xRecord ); break;
    case MireoEntityClass_ExtendedParticleGenerator:
        Chunk::Create<Mireo_ServerEntity_Extended_Particle_Generator>( uGuid, xRecord );
        break;
    case MireoEntityClass_Explosion: Chunk::Create<Mireo_ServerEntity_Explosion>( uGuid, xRecord ); break;
    case MireoEntityClass_Template: Chunk::Create<Mireo_ServerEntity_Template>( uGuid, xRecord ); break;
    // Reported here and then counted as an engine class, so that Build doesn't go on to ask the
    // project for it.
    case MireoEntityClass_OldParticleGenerator:
        MIREO_FAIL( "Old particle generators are deprecated. Serious error. Re-export after deleting in tools" );
        break;
    default: return false;
    }
    return true;
}

bool CreateProjectEntity( uint32_t uGuid, uint16_t usClassification, const Mireo_RecordCursor& xRecord )
{
    // Without a hook no project class is known, and the answer is false.
    const auto pfnCreate = Mireo_Entity_System::s_xProjectHooks.m_pfnCreateEntity;
    return pfnCreate && pfnCreate( uGuid, usClassification, xRecord );
}

bool IsBuiltOnEveryMachine( uint16_t usClassification )
{
    // A class counts as soon as any flag is set; with no hook none does.
    const auto pfnGetCreateFlags = Mireo_Entity_System::s_xProjectHooks.m_pfnGetCreateFlags;
    return pfnGetCreateFlags && pfnGetCreateFlags( usClassification );
}

void CreateEngineClientHalf( uint32_t uGuid, uint16_t usClassification, const Mireo_RecordCursor& xRecord )
{
    MIREO_ASSERT( usClassification != MireoEntityClass_OldParticleGenerator,
                  "Serious error. Particle generators are deprecated. Please delete in tools" );
    // Only sound controllers have a client half made here. The search keeps a second one from
    // being made for a GUID that already has one.
    if ( usClassification == MireoEntityClass_SoundController && !Mireo_Entity_System::FindClientEntity( uGuid ) )
        Mireo_ClientEntity_SoundController::CreateFromRecord( uGuid, xRecord );
}

bool WriteEntityChunk( Mireo_ServerEntity& xEntity, uint32_t uBodySize, Mireo_RecordCursor& xChunk )
{
    MIREO_ASSERT( uBodySize % 4 == 0, "Chunk size is not a multiple of 4 bytes.  This will crash on the PS2" );

    // The size goes out before the body, so GetChunkSize has to tell beforehand exactly what
    // WriteChunk will write.
    Mireo_ChunkHeader xHeader = { .m_uTag = Mireo_Chunk_Entity::TAG,
                                  .m_uSize = ENTITYCHUNK_HEADER_SIZE + uBodySize,
                                  .m_auExtra = { xEntity.GetGuid(), xEntity.GetClassification() } };
    // Taken before the header is written, as that moves the position. In a save block the chunk
    // starts at 0 and uEnd is the whole allocation; in a file it starts wherever the writer
    // stands.
    const uint32_t uEnd = xChunk.GetPosition() + xHeader.m_uSize;
    xHeader.Fields( xChunk, Mireo_Chunk_Entity::EXTRA_WORDS );
    xEntity.WriteChunk( xChunk );
    return MIREO_VERIFY( !xChunk.HasFailed() && xChunk.GetPosition() == uEnd, "GetChunkBufferSize returned incorrect value" );
}
}

bool Mireo_Chunk_Entity::Load( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    // A cursor of its own, so that a bad record costs one entity and not the rest of the file.
    const Mireo_RecordCursor xRecord = xBody.SubCursor( xBody.GetBytesLeft() );
    const uint32_t uGuid = GetGuid( xHeader );
    const uint16_t usClassification = GetClassification( xHeader );
    // Checked before the counters are raised, so a GUID outside the range can't disturb them.
    if ( !MIREO_VERIFY( IsValidRecordGuid( uGuid ), "No entity can have the GUID %u", uGuid ) )
        return true;

    Mireo_Entity_System::RaiseGuidCounters( uGuid );
    // Build takes a copy of the cursor, so Keep gets the record from its start. The record is kept
    // even if no entity came of it.
    Build( uGuid, usClassification, xRecord );
    Mireo_LevelRecords::Keep( uGuid, usClassification, xRecord );
    return true;
}

// A server with a local player takes the first branch and also makes the client half; a server
// without players takes only the first. A machine with no server builds just the classes flagged
// by the project, and the client half if it has local players.
void Mireo_Chunk_Entity::Build( uint32_t uGuid, uint16_t usClassification, Mireo_RecordCursor xRecord )
{
    if ( Mireo_Network::GetServerMessageHandler() )
    {
        // Each attempt starts at the beginning of the record, since Create moves only its own
        // copy.
        if ( !CreateEngineEntity( uGuid, usClassification, xRecord ) && !CreateProjectEntity( uGuid, usClassification, xRecord ) )
            MIREO_FAIL( "Unknown entity type" );
    }
    else if ( IsBuiltOnEveryMachine( usClassification ) )
    {
        CreateProjectEntity( uGuid, usClassification, xRecord );
    }

    if ( Mireo_Network::HasLocalPlayers() )
        CreateEngineClientHalf( uGuid, usClassification, xRecord );
}

// Create calls this while its unique_ptr still owns the entity, which is deleted once this
// returns.
void Mireo_Chunk_Entity::RejectRecord( Mireo_Entity& xEntity )
{
    MIREO_FAIL( "The record of entity %u (class %d) is cut short, too new or out of range", xEntity.GetGuid(),
                xEntity.GetClassification() );
    xEntity.Destroy(); // reading may have made a client half
    ++s_iRejected;
}

bool Mireo_Chunk_Entity::Write( Mireo_ServerEntity& xEntity, Mireo_SaveBlock& xBlock )
{
    const uint32_t uBodySize = xEntity.GetChunkSize();
    if ( uBodySize == 0 )
        return true;

    const uint32_t uSize = ENTITYCHUNK_HEADER_SIZE + uBodySize;
    // The chunk gets a block of exactly its own size. A null from Allocate ends in false before
    // anything is written.
    uint8_t* const pucChunk = xBlock.Allocate( static_cast<int>( uSize ) );
    Mireo_RecordCursor xChunk = Mireo_RecordCursor::Writer( pucChunk, uSize );
    return pucChunk && WriteEntityChunk( xEntity, uBodySize, xChunk );
}

bool Mireo_Chunk_Entity::Write( Mireo_ServerEntity& xEntity, Mireo_ChunkWriter& xFile )
{
    const uint32_t uBodySize = xEntity.GetChunkSize();
    // No Begin or End here, as WriteEntityChunk writes the header itself, the same as for a save.
    return uBodySize == 0 || WriteEntityChunk( xEntity, uBodySize, xFile.GetCursor() );
}
