#pragma once

// The chunks of a level's entities and of the messages that wire them together. Saves hold the same entity chunks.
//
//     ENTI   extra words: GUID, classification (16 bits); body: the record of that class
//     SMSG   extra word: blocks (16 bits); body: the set, a byte a block that counts its messages, then all messages
//            a message: id (16 bits), size of its data (16 bits), target, data filled up to a multiple of 4

#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Core/Mireo_RecordCursor.h"
#include "Entity/Mireo_StaticMessage_System.h"

#include <memory>

class Mireo_ChunkWriter;
class Mireo_Entity;
class Mireo_SaveBlock;
class Mireo_ServerEntity;

inline constexpr int MIREO_CHUNK_STATICMESSAGES_VERSION = 2;

class Mireo_Chunk_Entity
{
public:
    static constexpr uint32_t TAG = Mireo_ChunkTag( "ENTI" );
    static constexpr int EXTRA_WORDS = 2;

    static uint32_t GetGuid( const Mireo_ChunkHeader& xHeader ) { return xHeader.m_auExtra[0]; }
    static uint16_t GetClassification( const Mireo_ChunkHeader& xHeader ) { return xHeader.m_auExtra[1] & 0xFFFF; }

    // The answer is always true.
    static Mireo_ChunkLoader Load;

    // What this machine needs of the record. A bad one is reported and makes nothing.
    static void Build( uint32_t uGuid, uint16_t usClassification, Mireo_RecordCursor xRecord );

    // How every class comes from its record, the game's too. Null, with a report, when the reading fails. The arguments follow
    // the GUID in the call of the constructor.
    template <class T, auto... axArguments> static T* Create( uint32_t uGuid, Mireo_RecordCursor xRecord );
    static int GetNumberOfRejected() { return s_iRejected; } // records whose reading has failed, since the program began

    // A whole chunk, or nothing for an entity that is not saved. After false, what was written is of no use.
    [[nodiscard]] static bool Write( Mireo_ServerEntity& xEntity, Mireo_SaveBlock& xBlock );
    static bool Write( Mireo_ServerEntity& xEntity, Mireo_ChunkWriter& xFile );

    static Mireo_ChunkLoader LoadStaticMessages;
    static void WriteStaticMessages( Mireo_StaticMessageSet eSet, std::vector<Mireo_StaticMessageBlock> aaxBlocks,
                                     Mireo_ChunkWriter& xFile );

private:
    static void RejectRecord( Mireo_Entity& xEntity );

    static inline int s_iRejected = 0;
};

template <class T, auto... axArguments> T* Mireo_Chunk_Entity::Create( uint32_t uGuid, Mireo_RecordCursor xRecord )
{
    auto pxEntity = std::make_unique<T>( uGuid, axArguments... );
    pxEntity->ReadChunk( xRecord );
    if ( !xRecord.HasFailed() )
        return pxEntity.release();

    RejectRecord( *pxEntity );
    return nullptr;
}
