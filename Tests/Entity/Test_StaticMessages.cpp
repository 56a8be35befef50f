/*
 * Loads, sends, copies and edits blocks of stored messages and checks the blocks and what the
 * receivers get. The blocks live in two sets of up to 30000, and the ID tells the set: 0 is the
 * first block of one, 30000 the first of the other. Chunk bodies are fed in as bytes, and most
 * sends go to probes, whose log shows what arrived and in which order. IDs that are freed are
 * given out again, so the order of the calls in a test decides the numbers it expects.
 */
#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "ChunkSystem/Mireo_Chunk_Entity.h"
#include "Entity/Test_Wiring.h"

namespace
{
using Messages = Mireo_StaticMessage_System;
using StaticMessages = Test_Wiring;

constexpr uint16_t NO_BLOCK = MIREO_STATICMESSAGE_EMPTYBLOCK;

Mireo_StaticMessageBlock GetBlock( uint16_t usBlockID )
{
    Mireo_StaticMessageBlock axBlock;
    for ( int iMessage = 0; iMessage < Messages::GetNumberOfMessages( usBlockID ); ++iMessage )
        axBlock.push_back( *Messages::GetMessage( usBlockID, iMessage ) );
    return axBlock;
}

// Succeeds only if the body was accepted and read to its last byte, so a loader that stops early
// fails here as well.
bool LoadSet( int iVersion, uint32_t uBlocks, std::span<const uint8_t> aucBody )
{
    Mireo_RecordCursor xBody = Mireo_RecordCursor::Reader( aucBody );
    return Mireo_Chunk_Entity::LoadStaticMessages( { .m_iVersion = iVersion, .m_auExtra = { uBlocks } }, xBody ) &&
           !xBody.HasFailed() && xBody.GetBytesLeft() == 0;
}

// clang-format off
const std::vector<uint8_t> s_aucSecondSet = {
    1, 0, 0, 0,                                             // the set
    0, 2, 0,                                                // the messages of three blocks
    6, 0,  5, 0,  0xE1, 0x22, 2, 0,  1, 2, 3, 4, 5, 0, 0, 0,
    3, 0,  0, 0,  0xE2, 0x22, 2, 0 };
// clang-format on
}

TEST_F( StaticMessages, AChunkIsReadSentAndWrittenByteForByte )
{
    // Only the lower half of the word counts, so this means 3 blocks. The middle one, 30001, has
    // two messages. The first has 5 bytes of data, filled up to 8 in the chunk, and the receiver
    // must get just the 5.
    ASSERT_TRUE( LoadSet( 2, 0xABCD0003, s_aucSecondSet ) );
    Messages::SendBlock( 30001, 100000 );
    ASSERT_EQ( s_axLog.size(), 2u );
    EXPECT_THAT( s_axLog[0], testing::FieldsAre( 6, PROBE + 1, 100000, testing::ElementsAre( 1, 2, 3, 4, 5 ), testing::_ ) );
    EXPECT_THAT( s_axLog[1], testing::FieldsAre( 3, PROBE + 2, 100000, testing::IsEmpty(), testing::_ ) );

    Mireo_ChunkWriter xFile, xExpected;
    Mireo_Chunk_Entity::WriteStaticMessages( MIREO_STATICMESSAGE_SET_1, { {}, GetBlock( 30001 ), {} }, xFile );
    EXPECT_EQ( xFile.Finish(), xExpected.Begin( "SMSG", 2, 0, { 3 } ).Bytes( s_aucSecondSet ).End().Finish() );
}

TEST_F( StaticMessages, OldChunksFillTheFirstSetAndBadOnesNone )
{
    EXPECT_TRUE( LoadSet( 0, 1, std::vector<uint8_t>{ 1, 3, 0, 9, 9, 8, 0, 0, 0 } ) ); // its size is no size yet
    EXPECT_EQ( GetBlock( 0 ), Mireo_StaticMessageBlock( { { 3, 8 } } ) );
    // Chunks before version 2 do not name a set, so the first word is cut off. The load replaces
    // the block from above and reports it.
    EXPECT_TRUE( LoadSet( 1, 3, std::span( s_aucSecondSet ).subspan( 4 ) ) );
    EXPECT_REPORT( "Static messages have already been allocated." );
    EXPECT_FALSE( Messages::HasMessages( 0 ) );
    EXPECT_TRUE( Messages::HasMessages( 1 ) );

    EXPECT_FALSE( LoadSet( 2, 0, std::vector<uint8_t>{ 2, 0, 0, 0 } ) );
    EXPECT_REPORT( "Unknown message set index" );
    // The cut falls inside the receiver of the last message. The blocks before it were complete,
    // but none of them may be kept.
    EXPECT_FALSE( LoadSet( 2, 3, std::span( s_aucSecondSet ).first( 28 ) ) );
    EXPECT_EQ( Messages::GetNumberOfBlocks( MIREO_STATICMESSAGE_SET_1 ), 0 );

    Messages::Reset();
    // One more than a set can hold. Each zero byte is the count of an empty block, so the body
    // itself is in order.
    LoadSet( 1, 30001, std::vector<uint8_t>( 30001 ) );
    EXPECT_REPORT( "Too many static message blocks" );
}

TEST_F( StaticMessages, BadIdsSendNothing )
{
    ProbeBlock( 1 );
    // An ID past both sets is ignored in silence, whereas the empty ID and 30000, which lies in a
    // set without blocks, are reported.
    Messages::SendBlock( 60000, 100000 );
    EXPECT_NO_REPORTS();
    Messages::SendBlock( NO_BLOCK, 100000 );
    EXPECT_REPORT( "MIREO_STATICMESSAGE_EMPTYBLOCK!=iBlockID" );
    Messages::SendBlock( 30000, 100000 );
    EXPECT_REPORT( "Invalid message block number" );
    EXPECT_EQ( TakeProbes(), "" );
    EXPECT_FALSE( Messages::GetMessage( 0, 1 ) || Messages::GetMessage( 0, -1 ) );
    EXPECT_REPORT( "Invalid message index" );
}

TEST_F( StaticMessages, BlocksAreCopiedMovedEmptiedAndUsedAgain )
{
    const Mireo_StaticMessageBlock axSource = { { 3, 100000, { 7 } }, { 4, 100001 } };
    uint16_t usFirst = MakeBlock( axSource );
    // The copy has 200000 wherever the source has 100001 as its receiver. With an unregistered
    // GUID as the replacement nothing is exchanged.
    const uint16_t usCopy = Messages::CopyBlock( usFirst, 100001, 200000 );
    EXPECT_EQ( GetBlock( usCopy ), Mireo_StaticMessageBlock( { { 3, 100000, { 7 } }, { 4, 200000 } } ) );
    EXPECT_EQ( GetBlock( Messages::CopyBlock( usFirst, 100001, MIREO_GUID_UNREGISTERED ) ), axSource );

    // A move within the same set changes nothing and returns the same ID. The move to the other
    // set frees ID 1, so copying it gives no block and the next new block gets it. ID 2 is held by
    // the second copy, so 3 follows.
    EXPECT_EQ( Messages::MoveBlock( usCopy, MIREO_STATICMESSAGE_SET_0 ), 1 );
    EXPECT_EQ( Messages::MoveBlock( usCopy, MIREO_STATICMESSAGE_SET_1 ), 30000 );
    EXPECT_EQ( Messages::GetNumberOfMessages( 30000 ), 2 );
    EXPECT_EQ( Messages::CopyBlock( usCopy, 0, 0 ), NO_BLOCK );
    EXPECT_EQ( ProbeBlock( 1 ), usCopy );
    EXPECT_EQ( ProbeBlock( 1 ), 3 );

    Messages::RemoveMessage( usFirst, 0 );
    EXPECT_THAT( GetBlock( usFirst ), testing::ElementsAre( axSource[1] ) );
    // Removing the last message frees the block and also resets the caller's ID.
    Messages::RemoveMessage( usFirst, 0 );
    EXPECT_EQ( usFirst, NO_BLOCK );
}

TEST_F( StaticMessages, AFullBlockOrSetTakesNoMore )
{
    // A block holds 255 messages, the most that its one-byte count in a chunk can express, so the
    // last of the 256 is refused.
    uint16_t usFull = MakeBlock( Mireo_StaticMessageBlock( 256, Probe( 1 ) ), MIREO_STATICMESSAGE_SET_1 );
    EXPECT_REPORT( "Too many messages in one block" );
    Messages::AddMessage( MIREO_STATICMESSAGE_SET_0, Probe( 1 ), usFull );
    EXPECT_REPORT( "another set" );

    Messages::SetBlocks( MIREO_STATICMESSAGE_SET_0, std::vector<Mireo_StaticMessageBlock>( 30000, { Probe( 1 ) } ) );
    // There is no room in the target, so the move fails and the block must stay whole where it
    // was.
    EXPECT_EQ( Messages::MoveBlock( usFull, MIREO_STATICMESSAGE_SET_0 ), NO_BLOCK );
    EXPECT_REPORT( "Too many static message blocks" );
    EXPECT_EQ( Messages::GetNumberOfMessages( usFull ), 255 );
}

TEST_F( StaticMessages, AReceiverMayEditTheBlockThatIsBeingSent )
{
    struct Editor : Test_ServerCrate
    {
        Editor() : Mireo_ServerEntity( 100000 ) {}
        bool HandleMessage( const Mireo_Message* pxMessage ) override
        {
            // This replaces the very block whose first message is being delivered. The data of
            // that message must remain readable all the same.
            Messages::SetBlocks( MIREO_STATICMESSAGE_SET_0, { { Probe( 4 ), Probe( 5 ) } } );
            EXPECT_THAT( pxMessage->GetBytes(), testing::ElementsAre( 7 ) );
            return true;
        }
    } xEditor;
    Messages::SendBlock( MakeBlock( { { MIREO_MSG_TRIGGERED, 100000, { 7 } }, Probe( 2 ), Probe( 3 ) } ), 100001 );
    // The send goes on with the second message of whatever the block holds by then, so 5 arrives,
    // and 2, 3 and 4 do not.
    EXPECT_EQ( TakeProbes(), "5" );
}
