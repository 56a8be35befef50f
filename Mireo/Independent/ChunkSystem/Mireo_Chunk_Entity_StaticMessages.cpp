// The chunk of one set of static messages.

#include "ChunkSystem/Mireo_Chunk_Entity.h"

#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "Core/Mireo_Assert.h"

#include <utility>

namespace
{
// Version 0 messages carry no data, and files of versions 0 and 1 name no set, which puts their
// messages into set 0.
constexpr int STATICMESSAGES_VERSION_DATA = 1;
constexpr int STATICMESSAGES_VERSION_SETS = 2;

void StaticMessageFields( Mireo_StaticMessage& xMessage, int iVersion, Mireo_RecordCursor& xRecord )
{
    size_t uDataSize = xMessage.m_aucData.size();
    // Matters when writing: 70000 bytes would go out as a 16-bit 4464. A message being read is
    // still empty here.
    if ( !std::in_range<uint16_t>( uDataSize ) )
        xRecord.Fail();

    xRecord.Field( xMessage.m_usMsgID );
    xRecord.FieldAs<uint16_t>( uDataSize );
    xRecord.Field( xMessage.m_uTo );
    if ( iVersion < STATICMESSAGES_VERSION_DATA )
        return;

    xRecord.Array( xMessage.m_aucData, uDataSize );
    // 5 bytes of data are followed by 3 of filling, 8 by none.
    xRecord.Skip( ( 4 - uDataSize % 4 ) % 4 );
}

void StaticMessageBlocksFields( std::vector<Mireo_StaticMessageBlock>& aaxBlocks, int iVersion, Mireo_RecordCursor& xRecord )
{
    // 2 bytes of id, 2 of data size and 4 of target: what a message takes without data.
    constexpr size_t LEAST_MESSAGE_SIZE = 8;
    size_t uAllMessages = 0;
    for ( Mireo_StaticMessageBlock& axBlock : aaxBlocks )
    {
        size_t uMessages = axBlock.size();
        if ( uMessages > MIREO_STATICMESSAGE_MAX_MESSAGES )
            xRecord.Fail();
        xRecord.FieldAs<uint8_t>( uMessages );

        uAllMessages += uMessages;
        // All counts so far are checked together: after blocks of 3 and 2 there must be room for 5
        // messages, 40 bytes, before the second block grows.
        if ( xRecord.IsReading() && xRecord.CheckCount( uAllMessages, LEAST_MESSAGE_SIZE ) )
            axBlock.resize( uMessages );
    }

    for ( Mireo_StaticMessageBlock& axBlock : aaxBlocks )
    {
        for ( Mireo_StaticMessage& xMessage : axBlock )
            StaticMessageFields( xMessage, iVersion, xRecord );
    }
}
}

bool Mireo_Chunk_Entity::LoadStaticMessages( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    MIREO_ASSERT( xHeader.m_iVersion <= MIREO_CHUNK_STATICMESSAGES_VERSION, "Unknown chunk version" );
    const Mireo_StaticMessageSet eSet =
        xHeader.m_iVersion >= STATICMESSAGES_VERSION_SETS ? xBody.Read<Mireo_StaticMessageSet>() : MIREO_STATICMESSAGE_SET_0;
    if ( !MIREO_VERIFY( eSet < MIREO_STATICMESSAGE_NUMSETS, "Unknown message set index" ) )
        return false;
    MIREO_ASSERT( Mireo_StaticMessage_System::GetNumberOfBlocks( eSet ) == 0, "Static messages have already been allocated." );

    const uint16_t usBlocks = xHeader.m_auExtra[0] & 0xFFFF;
    // A block takes at least the byte of its count, so a wild number is refused before the vector
    // is made.
    if ( !xBody.CheckCount( usBlocks, sizeof( uint8_t ) ) )
        return false;

    std::vector<Mireo_StaticMessageBlock> aaxBlocks( usBlocks );
    StaticMessageBlocksFields( aaxBlocks, xHeader.m_iVersion, xBody );
    // The set is handed over whole or not at all. True is returned either way, since ReadChunk
    // looks at the failed cursor itself and ends the file.
    if ( !xBody.HasFailed() )
        Mireo_StaticMessage_System::SetBlocks( eSet, std::move( aaxBlocks ) );
    return true;
}

// The blocks come by value because the shared StaticMessageBlocksFields also fills them when
// reading, and so needs them changeable.
void Mireo_Chunk_Entity::WriteStaticMessages( Mireo_StaticMessageSet eSet, std::vector<Mireo_StaticMessageBlock> aaxBlocks,
                                              Mireo_ChunkWriter& xFile )
{
    xFile.Begin( "SMSG", MIREO_CHUNK_STATICMESSAGES_VERSION, 0, { aaxBlocks.size() } ).Field( eSet );
    if ( aaxBlocks.size() > MIREO_STATICMESSAGE_MAX_BLOCKS )
        xFile.GetCursor().Fail();
    StaticMessageBlocksFields( aaxBlocks, MIREO_CHUNK_STATICMESSAGES_VERSION, xFile.GetCursor() );
    xFile.End();
}
