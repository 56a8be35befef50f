/*
 * Checks the Huffman packer and decoder, together and against a package laid out by hand. A
 * package is a header, a count of codes for each length from 1 to 11 bits, a table of 256 byte
 * values filled from its end, and from byte 316 on a stream of 32-bit words. Damaged packages are
 * made by changing one word of the handmade one, so that each refusal has a single cause.
 */
#include "FileAccess/Mireo_FileDecompress.h"
#include "Support/Test_GameFolders.h"

#include <random>

namespace
{
using Bytes = std::vector<uint8_t>;

constexpr size_t STREAM_SIZE_OFFSET = 8;
constexpr size_t DATA_SIZE_OFFSET = 12;
constexpr size_t COUNTS_OFFSET = 16;

// Copied byte by byte, as the offset need not suit an int32_t. The package must already be long
// enough.
void SetWord( Bytes& aucPackage, size_t uOffset, int32_t iValue )
{
    std::memcpy( &aucPackage[uOffset], &iValue, sizeof( iValue ) );
}

Bytes Generate( size_t uSize, const std::function<unsigned int( size_t )>& fnByte )
{
    Bytes aucBytes( uSize );
    for ( size_t u = 0; u < uSize; ++u )
        aucBytes[u] = static_cast<uint8_t>( fnByte( u ) );
    return aucBytes;
}

// Each value is rarer than the one before by a fixed factor: the deep trees whose codes must be cut to 11 bits.
Bytes GenerateSkewed( size_t uSize, double dChance )
{
    std::mt19937 xRandom( 1 );
    std::geometric_distribution<unsigned int> xValue( dChance );
    return Generate( uSize, [&]( size_t ) { return xValue( xRandom ); } );
}

// Built by hand, so that packer and decoder can't agree on a mistake. One code of 1 bit ("0": 'a'), 256 of 9 bits
// ("100000000": 'b', "100000001": 'c' ... "111111111": the end).
Bytes MakePackage( uint32_t uStream, int32_t iDataSize )
{
    Bytes aucPackage = Test_ToBytes( "MireoCmp" );
    aucPackage.resize( 320 );
    SetWord( aucPackage, STREAM_SIZE_OFFSET, 4 );
    SetWord( aucPackage, DATA_SIZE_OFFSET, iDataSize );
    SetWord( aucPackage, COUNTS_OFFSET, 1 );
    // The counts start with length 1, so index 8 is length 9. With the end code there are 257
    // codes for 256 byte values; the end has no place in the table.
    SetWord( aucPackage, COUNTS_OFFSET + 8 * 4, 256 );
    aucPackage[315] = 'a';
    aucPackage[314] = 'b';
    aucPackage[313] = 'c';
    SetWord( aucPackage, 316, uStream );
    return aucPackage;
}
// The lowest bit comes first: 9 bits for b, 1 for a, 9 for c, 1 for a and 9 for the end make 29,
// and the top three bits stay unused.
constexpr uint32_t STREAM_OF_BACA = 0b111111111'0'100000001'0'000000001; // read from the right
}

TEST( Huffman, DecodesTheStoredFormat )
{
    EXPECT_EQ( HuffmanDecompress( MakePackage( STREAM_OF_BACA, 4 ) ), Test_ToBytes( "baca" ) );
    // The size in the header decides where decoding stops, even with codes left in the stream.
    EXPECT_EQ( HuffmanDecompress( MakePackage( STREAM_OF_BACA, 2 ) ), Test_ToBytes( "ba" ) );
}

TEST( Huffman, PacksAnythingWithAFullCodeOfAtMostElevenBits )
{
    std::mt19937 xRandom( 1 );
    // The extremes: a single byte, all 256 values equally often, and noise that can hardly be made
    // smaller.
    std::vector<Bytes> aaucSources = { { 7 }, Generate( 2560, []( size_t u ) { return u; } ), Generate( 30001, [&]( size_t ) {
                                           return xRandom();
                                       } ) };
    for ( double dChance = 0.01; dChance < 1.0; dChance += 0.02 )
        aaucSources.push_back( GenerateSkewed( 20000, dChance ) );

    for ( const Bytes& aucSource : aaucSources )
    {
        const Bytes aucPackage = HuffmanCompression( aucSource );
        // Not EXPECT_EQ, which would print thousands of bytes on failure.
        EXPECT_TRUE( HuffmanDecompress( aucPackage ) == aucSource );

        const HuffmanPackage xHeader = HuffmanPackage::Read( aucPackage ).value();
        EXPECT_EQ( aucPackage.size(), 316u + xHeader.CompressedDataSize );
        int iUsed = 0;
        // A code of i + 1 bits covers 1024 >> i of the 2048 patterns of 11 bits. The sum is 2048
        // when no pattern is left over or used twice; for the handmade package it is 1 * 1024 +
        // 256 * 4.
        for ( int i = 0; i < 11; ++i )
            iUsed += xHeader.CodeCounts[i] * ( 1024 >> i );
        EXPECT_EQ( iUsed, 2048 );
    }
}

// 3,200 is a multiple of 32, so the data fills its last word exactly and the end code must open a
// new one.
TEST( Huffman, ARepeatedByteTakesOneBit )
{
    // 3,200 bits, and one more word for the end code.
    EXPECT_EQ( HuffmanCompression( Bytes( 3200, 'x' ) ).size(), 316u + 400 + 4 );
}

TEST( Huffman, DecodesInPiecesOfAnySize )
{
    const Bytes aucSource = GenerateSkewed( 5000, 0.1 );
    const Bytes aucPackage = HuffmanCompression( aucSource );
    Mireo_FileDecompress xDecoder;
    ASSERT_TRUE( xDecoder.Start( aucPackage ) );

    Bytes aucDecoded;
    // Pieces of 1, 2, 3 bytes and so on end at ever different places in the stream. The first 99
    // give 4950 bytes, so the hundredth asks for 100 and gets 50.
    for ( size_t uPiece = 1; aucDecoded.size() < aucSource.size(); ++uPiece )
    {
        Bytes aucPiece( uPiece );
        ASSERT_EQ( xDecoder.Decode( aucPiece ), std::min( uPiece, aucSource.size() - aucDecoded.size() ) );
        aucDecoded.insert( aucDecoded.end(), aucPiece.begin(), aucPiece.end() );
    }
    // The last piece was added whole, with its unfilled tail.
    aucDecoded.resize( aucSource.size() );
    EXPECT_EQ( aucDecoded, aucSource );
}

TEST( Huffman, RefusesWhatCannotBeTrue )
{
    const struct
    {
        size_t m_uOffset;
        int32_t m_iValue;
        const char* m_szReport;
    } axCases[] = {
        { 4, 0, "Not a Huffman package" },
        { STREAM_SIZE_OFFSET, 8, "impossible sizes" },
        { STREAM_SIZE_OFFSET, 3, "impossible sizes" },
        { STREAM_SIZE_OFFSET, -4, "impossible sizes" },
        { DATA_SIZE_OFFSET, -1, "impossible sizes" },
        { DATA_SIZE_OFFSET, 33, "impossible sizes" },
        { DATA_SIZE_OFFSET, 5, "ends before its data" },
        { 316, 0x08040201, "ends before its data" }, // the fourth code runs out of the stream
        { COUNTS_OFFSET, 0, "impossible code counts" },
        { COUNTS_OFFSET, 3, "impossible code counts" },
        { COUNTS_OFFSET + 4, -1, "impossible code counts" },
    };
    // Why some values can't be: 32 bits hold at most 32 codes, so 33 bytes are too many. Without
    // the 1-bit code half of all patterns mean nothing, and three such codes are more than one bit
    // can tell apart. 0x08040201 is 'b' three times in 27 bits, and the fourth would need 36.
    for ( const auto& xCase : axCases )
    {
        Bytes aucPackage = MakePackage( STREAM_OF_BACA, 4 );
        SetWord( aucPackage, xCase.m_uOffset, xCase.m_iValue );
        EXPECT_FALSE( HuffmanDecompress( aucPackage ) ) << xCase.m_uOffset << ": " << xCase.m_iValue;
        EXPECT_REPORT( xCase.m_szReport );
    }

    // One byte less than the package unpacks to.
    uint8_t aucTooSmall[3];
    EXPECT_FALSE( HuffmanDecompressToBuffer( MakePackage( STREAM_OF_BACA, 4 ), aucTooSmall ) );
    EXPECT_REPORT( "Invalid decompression buffer" );
    EXPECT_THAT( HuffmanCompression( {} ), testing::IsEmpty() );
    EXPECT_REPORT( "Invalid source" );
}

TEST( Huffman, SurvivesDamage )
{
    // The result is ignored, as a changed package may be refused or decode to something else. What
    // counts is that the decoder gets through.
    Test_Fuzz( HuffmanCompression( GenerateSkewed( 1500, 0.2 ) ), 3000,
               []( std::span<const uint8_t> aucPackage ) { HuffmanDecompress( aucPackage ); } );
}
