/*
 * Checks the growing buffer that a saved game is built in, and its way to disk and back. A block
 * begins with an 8 byte signature; Allocate and AddChunk append to it, and a failed call must
 * leave its size alone. SaveFile writes it plain or compressed, and the chunk loaders read either
 * form.
 */
#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Core/Mireo_RecordCursor.h"
#include "FileAccess/Mireo_Huffman.h"
#include "LoadAndSave/Mireo_SaveBlock.h"
#include "Support/Test_GameFolders.h"

using testing::Each;
using testing::ElementsAreArray;

TEST( SaveBlock, GrowsInStepsAndKeepsWhatItHolds )
{
    Mireo_SaveBlock xBlock;
    // Together with the 8 bytes of the signature this fills the first 100000 exactly, so that a
    // single byte more forces the next step.
    std::fill_n( xBlock.Allocate( 99992 ), 99992, 'x' );
    EXPECT_EQ( xBlock.GetCapacity(), 100000 );
    ASSERT_TRUE( xBlock.Allocate( 1 ) );
    EXPECT_EQ( xBlock.GetCapacity(), 200000 );
    // The literal's closing zero counts as an element: two old bytes, then the new one, which must
    // be zero.
    EXPECT_THAT( xBlock.GetBytes().last( 3 ), ElementsAreArray( "xx" ) );

    xBlock.Reset();
    EXPECT_THAT( xBlock.GetBytes(), ElementsAreArray( MIREO_FILE_SIGNATURE ) );
    EXPECT_EQ( xBlock.GetCapacity(), 200000 );
    // The memory still held 'x' before the reset, so Allocate has to clear what it hands out
    // again.
    EXPECT_THAT( std::span( xBlock.Allocate( 100 ), 100 ), Each( 0 ) );
}

TEST( SaveBlock, StaysAsItWasAfterAFailure )
{
    Mireo_SaveBlock xBlock;
    EXPECT_EQ( xBlock.Allocate( INT32_MAX ), nullptr );
    EXPECT_EQ( xBlock.Allocate( -1 ), nullptr );
    EXPECT_REPORT( "Invalid data size." );
    EXPECT_EQ( xBlock.Allocate( 0 ), xBlock.GetBytes().data() + 8 );
    EXPECT_REPORT( "Invalid data size." );

    for ( const int iChange : { -1, 1 } )
    {
        int iBytes = 4;
        // The count changes each time the function is called: 3 and then 2, or 5 and then 6.
        // Measuring and writing therefore disagree, and the chunk must be taken back.
        EXPECT_FALSE( xBlock.AddChunk( 1, 0, [&]( Mireo_RecordCursor& xRecord ) { xRecord.Skip( iBytes += iChange ); } ) );
        EXPECT_REPORT( "Written size did not match" );
    }
    EXPECT_EQ( xBlock.GetSize(), 8 );
}

TEST( SaveBlock, IsSavedAsAChunkedFile )
{
    const Test_GameFolders xFolders;
    Mireo_SaveBlock xBlock;
    ASSERT_TRUE( xBlock.AddChunk( Mireo_ChunkTag( "save" ), 8, []( Mireo_RecordCursor& xRecord ) { xRecord.Write( 1234 ); } ) );
    ASSERT_TRUE( xBlock.AddEndMark() );
    EXPECT_FALSE( xBlock.SaveFile( "no folder\\save", false ) );

    // Static, so that the callback can use it without a capture.
    static std::pair<int, int> s_xLoaded;
    Mireo_Chunk_Loaders::SetUnknownChunkCallback( []( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody ) {
        s_xLoaded = { xHeader.m_iVersion, xBody.Read<int32_t>() };
        return true;
    } );
    for ( const bool bCompressed : { false, true } )
    {
        std::vector<uint8_t> aucFile;
        EXPECT_TRUE( xBlock.SaveFile( "save", bCompressed ) && Mireo_Os::ReadFile( "save", aucFile ) );
        EXPECT_THAT( xBlock.GetBytes(), ElementsAreArray( bCompressed ? HuffmanDecompress( aucFile ).value() : aucFile ) );

        // Cleared so that the second pass can't succeed on the result of the first.
        s_xLoaded = {};
        EXPECT_TRUE( Mireo_Chunk_Loaders::LoadFile( "save" ) );
        EXPECT_EQ( s_xLoaded, std::pair( 8, 1234 ) );
    }
    // The callback is shared by the whole program and would otherwise stay set for later tests.
    Mireo_Chunk_Loaders::SetUnknownChunkCallback( nullptr );
}
