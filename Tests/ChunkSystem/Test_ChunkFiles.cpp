/*
 * Writes chunk files with Mireo_ChunkWriter and checks how Mireo_Chunk_Loaders reads them back.
 * The fixture stores the bytes as "main" and loads them; chunks the loader doesn't know go to
 * LoadGameChunk, which records each text with its file in s_axSeen. From that list a test can tell
 * how far a load got and in what order. The fixture's tests run for plain and for packed files.
 */
#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "FileAccess/Mireo_Huffman.h"
#include "Support/Test_GameFolders.h"

using namespace std::literals;
using testing::ElementsAre;

namespace
{
std::vector<std::string> s_axSeen;

// Chunks of a game of the test's own. Each holds a text: "note" keeps it, "nest" loads the file of that name.
bool LoadGameChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    // A false answer leaves the chunk to the loader, which reports its type as unknown, as the
    // 'what' case below expects.
    if ( xHeader.m_uTag != Mireo_ChunkTag( "note" ) && xHeader.m_uTag != Mireo_ChunkTag( "nest" ) )
        return false;
    const char* szText = xBody.ReadText();
    if ( xHeader.m_uTag == Mireo_ChunkTag( "nest" ) )
        Mireo_Chunk_Loaders::LoadFile( szText );
    // Noted only after a nested load has returned, so the inner file's texts come first and the
    // current file is the outer one again. A text cut short isn't kept.
    if ( !xBody.HasFailed() )
        s_axSeen.push_back( szText + " in "s + Mireo_Chunk_Loaders::GetCurrentFileName() );
    return true;
}

Mireo_ChunkWriter& Note( Mireo_ChunkWriter& xFile, const char* szText )
{
    return xFile.Begin( "note" ).String( szText ).End();
}

// The parameter: the form in which the files are stored.
class ChunkFiles : public testing::TestWithParam<Mireo_ChunkWriter::Form>, public Test_GameFolders
{
protected:
    void SetUp() override { Mireo_Chunk_Loaders::SetUnknownChunkCallback( LoadGameChunk ); }
    void TearDown() override { Mireo_Chunk_Loaders::SetUnknownChunkCallback( nullptr ); }

    // For bytes already in their stored form; Load takes plain ones and packs them if the
    // parameter asks for it.
    bool LoadAsItIs( std::span<const uint8_t> aucFile )
    {
        s_axSeen.clear();
        m_xData.Write( "main", aucFile );
        return Mireo_Chunk_Loaders::LoadFile( "main" );
    }
    bool Load( std::span<const uint8_t> aucPlain )
    {
        return GetParam() == Mireo_ChunkWriter::PACKED ? LoadAsItIs( HuffmanCompression( aucPlain ) ) : LoadAsItIs( aucPlain );
    }
};
INSTANTIATE_TEST_SUITE_P( PlainAndPacked, ChunkFiles, testing::Values( Mireo_ChunkWriter::PLAIN, Mireo_ChunkWriter::PACKED ) );
}

TEST( ChunkWriter, WritesTheStoredFormat )
{
    Mireo_ChunkWriter xFile;
    xFile.FileInfo().Begin( "FOG ", 2, 3, { 0, 1.0f } ).SetExtraWord( 0, -1 );
    // The outer size is 13: eight bytes for "abcd" with its padding, four for the inner size and
    // one for the 9. Pad then adds three zeros.
    xFile.BeginSized().String( "abcd" ).BeginSized().U8( 9 ).EndSized().EndSized().Pad();
    xFile.WideText( u"A" ).FixedString( "xy", 4 ).End();

    // Without the sv the text would end at its first zero. 0x58 is the whole file of 88 bytes: 8
    // of signature, 20 of FNFO, 56 (0x38) of FOG and the 4 zeros that end it.
    EXPECT_EQ( xFile.Finish(), Test_ToBytes( "Mireo   "
                                             "FNFO\x14\0\0\0\0\0\0\0\0\0\0\0\x58\0\0\0"
                                             "FOG \x38\0\0\0\2\0\0\0\3\0\0\0\xFF\xFF\xFF\xFF\0\0\x80\x3F"
                                             "\x0D\0\0\0abcd\0\0\0\0\1\0\0\0\x09\0\0\0"
                                             "\2\0\0\0A\0\0\0xy\0\0"
                                             "\0\0\0\0"sv ) );
}

TEST( ChunkWriter, GivesNoFileWhoseChunksDoNotPair )
{
    // In turn: a chunk left open, a second one begun before the first has ended, a sized part left
    // open, and an End without a Begin.
    EXPECT_TRUE( Mireo_ChunkWriter().Begin( "note" ).Finish().empty() );
    EXPECT_TRUE( Mireo_ChunkWriter().Begin( "note" ).Begin( "note" ).End().Finish().empty() );
    EXPECT_TRUE( Mireo_ChunkWriter().Begin( "note" ).BeginSized().End().Finish().empty() );
    EXPECT_TRUE( Mireo_ChunkWriter().End().Finish().empty() );
    EXPECT_REPORT( "not complete" );
}

TEST_P( ChunkFiles, AreKnownByTheirSignatureInAnyCase )
{
    Mireo_ChunkWriter xFile;
    std::vector<uint8_t> aucFile = Note( xFile, "a" ).Finish( GetParam() );
    std::ranges::copy( GetParam() == Mireo_ChunkWriter::PACKED ? "MIREOCMP"sv : "mIrEo123"sv, aucFile.begin() );
    EXPECT_TRUE( LoadAsItIs( aucFile ) );
    EXPECT_THAT( s_axSeen, ElementsAre( "a in main" ) );
    EXPECT_FALSE( Mireo_Chunk_Loaders::LoadFile( "missing" ) );
    EXPECT_NO_REPORTS();

    aucFile[4] = 'x';
    EXPECT_FALSE( LoadAsItIs( aucFile ) );
    EXPECT_REPORT( "\"main\" isn't an Mireo file." );
}

TEST_P( ChunkFiles, GoOnOrStopAfterAnOddChunk )
{
    // Sizes count the 16 bytes of the header, so FNFO with a body of 8 has 24. After a loader that
    // read too little the file goes on; one that read past its chunk stops it. A zero in place of
    // a tag ends the file without a report. The last two cases write the header by hand, with a
    // size smaller than the header and one far beyond the file.
    const struct
    {
        void ( *m_pfnWrite )( Mireo_ChunkWriter& );
        const char* m_szReport;
        bool m_bGoesOn;
    } axCases[] = {
        { []( auto& x ) { x.Begin( "MSHV" ).Zeros( 3001 ).End(); }, nullptr, true },
        { []( auto& x ) {
             x.Begin( "ENTT", 9, 0, { 1, 2, 3, 4 } ).U32( 5 ).End();
         },
          nullptr, true },
        { []( auto& x ) { x.U32( 0 ); }, nullptr, false },
        { []( auto& x ) {
             x.Begin( "ATBL", 0, 0, { 1, 2 } ).End();
         },
          "Anim table not supported", true },
        { []( auto& x ) { x.Begin( "what" ).U32( 5 ).End(); }, "ERROR: Unknown chunk type 'what'.", true },
        { []( auto& x ) { x.Begin( "FNFO" ).Zeros( 8 ).End(); },
          "Error reading chunk 'FNFO'. Read 20 bytes , was expecting to read 24 bytes.", true },
        { []( auto& x ) { x.Begin( "FNFO" ).U16( 5 ).End(); },
          "Read too much while processing chunk 'FNFO' . Read 20 bytes , was expecting 18 bytes", false },
        { []( auto& x ) { x.Begin( "ENTT" ).End(); }, "'ENTT' . Read 32 bytes , was expecting 16 bytes", false },
        { []( auto& x ) { x.U32( Mireo_ChunkTag( "MSHV" ) ).U32( 0 ).Zeros( 8 ); }, "was expecting 0 bytes", false },
        { []( auto& x ) { x.U32( Mireo_ChunkTag( "MSHV" ) ).U32( ~0u ).Zeros( 8 ); }, "Error skipping to end of chunk", false },
    };
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( &xCase - axCases );
        Mireo_ChunkWriter xFile;
        xCase.m_pfnWrite( Note( xFile, "before" ) );
        // True even where the load stops early, so it takes the last text seen to tell whether
        // "after" was reached.
        EXPECT_TRUE( Load( Note( xFile, "after" ).Finish() ) );
        EXPECT_EQ( s_axSeen.back(), xCase.m_bGoesOn ? "after in main" : "before in main" );
        if ( xCase.m_szReport )
        {
            EXPECT_REPORT( xCase.m_szReport );
        }
        EXPECT_NO_REPORTS();
    }
}

TEST_P( ChunkFiles, CutShortAnywhereAreReportedAndGiveOnlyWholeChunks )
{
    Mireo_ChunkWriter xFile;
    const size_t uFirstEnd = Note( xFile, "first" ).GetSize();
    const size_t uSecondEnd = Note( xFile, "second" ).GetSize();
    const std::vector<uint8_t> aucFile = xFile.Finish();

    // The first chunk ends at 8 + 16 + 8 = 32 bytes, the second at 56, and the closing zeros make
    // 60. At 56 both texts are there, but the missing end must still be reported.
    for ( size_t uSize = 1; uSize < aucFile.size(); ++uSize )
    {
        EXPECT_EQ( Load( std::span( aucFile ).first( uSize ) ), uSize >= MIREO_FILE_SIGNATURE_SIZE ) << uSize;
        EXPECT_EQ( std::ssize( s_axSeen ), ( uSize >= uFirstEnd ) + ( uSize >= uSecondEnd ) ) << uSize;
        EXPECT_FALSE( Test_TakeReports().empty() ) << uSize;
    }
}

TEST_P( ChunkFiles, NestOnceSoAFileThatNamesItselfEnds )
{
    Mireo_ChunkWriter xInner, xOuter;
    ASSERT_TRUE( Note( xInner, "a" ).Begin( "nest" ).String( "inner" ).End().Save( "inner", GetParam() ) );
    xOuter.Begin( "nest" ).String( "inner" ).End();

    EXPECT_TRUE( Load( Note( xOuter, "b" ).Finish() ) );
    // The inner file's request to load itself is refused, but the chunk that made it is still
    // noted, and both files go on.
    EXPECT_THAT( s_axSeen, ElementsAre( "a in inner", "inner in inner", "inner in main", "b in main" ) );
    EXPECT_REPORT( "Too many files open" );
}

TEST_P( ChunkFiles, SurviveDamage )
{
    Mireo_ChunkWriter xFile;
    Note( xFile.FileInfo(), "a text of some length" ).Begin( "nest" ).String( "other" ).End();
    xFile.Begin( "RSFL", 0, 0, { 1 } ).Zeros( 40 ).End();
    // Unlike in Load, the damage falls on the packed bytes themselves. The result of the load
    // doesn't matter here.
    Test_Fuzz( xFile.Finish( GetParam() ), 1000, [&]( std::span<const uint8_t> aucFile ) { LoadAsItIs( aucFile ); } );
}
