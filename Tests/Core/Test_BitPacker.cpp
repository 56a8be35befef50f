/*
 * Checks that bits are packed from the top of a byte downwards, that the unpacker gives the same
 * values back, and that misuse is reported without spoiling bits already written.
 */
#include "Core/Mireo_BitPacker.h"
#include "Support/Test_Support.h"

namespace
{
using Test_Bytes = std::vector<uint8_t>;

Test_Bytes PackedBytes( const Mireo_BitPacker& xPacker )
{
    const std::span<const uint8_t> aucData = xPacker.GetData();
    return { aucData.begin(), aucData.end() };
}
}

TEST( BitPacker, FillsBytesFromTheTop )
{
    Mireo_BitPacker xPacker( 16 );
    xPacker.SkipBytes( 2 );
    // 5 in three bits and 1 in five make 101 00001, which is 0xA1; a width of 0 adds nothing. Four
    // zeros and the first four ones then make 0x0F.
    for ( const auto& [uValue, uBits] : { std::pair( 5u, 3u ), { 0, 0 }, { 1, 5 }, { 0, 4 }, { 0xFFFFFFFF, 32 }, { 0, 5 } } )
        xPacker.Pack( uValue, uBits );
    xPacker.SetByte( 1, 0x77 );
    EXPECT_EQ( PackedBytes( xPacker ), ( Test_Bytes{ 0, 0x77, 0xA1, 0x0F, 0xFF, 0xFF, 0xFF, 0xF0, 0 } ) );

    xPacker.Reset();
    xPacker.Pack( 0, 17 );
    EXPECT_EQ( PackedBytes( xPacker ), ( Test_Bytes{ 0, 0, 0 } ) );
}

TEST( BitPacker, EveryWidthComesBackFromEveryPlaceInAByte )
{
    for ( uint32_t uLead = 0; uLead < 8; ++uLead )
    {
        for ( uint32_t uBits = 1; uBits <= 32; ++uBits )
        {
            // Takes the top bits of the constant, so the value starts with a 1 at each width:
            // three bits give 110. Widths begin at 1 because a shift by 32 is undefined.
            const uint32_t uValue = 0xC5A3961Du >> ( 32 - uBits ), uOnes = ( 1u << uLead ) - 1;
            Mireo_BitPacker xPacker( ( uLead + uBits + 7 ) / 8 );
            xPacker.Pack( uOnes, uLead );
            xPacker.Pack( uValue, uBits );

            Mireo_BitUnpacker xUnpacker( xPacker.GetData() );
            EXPECT_EQ( xUnpacker.Unpack( uLead ), uOnes );
            EXPECT_EQ( xUnpacker.Peek( uBits ), uValue );
            EXPECT_EQ( xUnpacker.Unpack( uBits ), uValue );
            EXPECT_LT( xUnpacker.GetNumBitsRemaining(), 8u );
        }
    }
}

TEST( BitPacker, MisuseIsReportedAndHarmsNoOtherBits )
{
    Mireo_BitPacker xPacker( 1 );
    xPacker.SkipBytes( 1 );
    EXPECT_REPORT( "can't skip more" );
    xPacker.SetByte( 0, 0xFF );
    EXPECT_REPORT( "did you call SkipBytes" );
    xPacker.Pack( 0, 2 );
    xPacker.SkipBytes( 0 );
    EXPECT_REPORT( "at the beginning" );
    xPacker.Pack( 5, 2 );
    EXPECT_REPORT( "value out of range" );
    xPacker.Pack( 1, 33 );
    EXPECT_REPORT( "too many bits" );
    xPacker.Pack( 0xAFFF, 16 );
    // 00 from the first Pack, 01 from 5 cut to two bits, nothing from the width of 33, then 1010,
    // the top of 0xAFFF: together 0x1A.
    EXPECT_EQ( PackedBytes( xPacker ), Test_Bytes{ 0x1A } );
    EXPECT_REPORT( "bit packer overflowed" );
}

TEST( BitPacker, ReadingPastTheEndGivesZeroFromThenOn )
{
    const uint8_t ucByte = 0xFF;
    Mireo_BitUnpacker xUnpacker( &ucByte, 1 );
    EXPECT_EQ( xUnpacker.Peek( 9 ), 0u );
    EXPECT_EQ( xUnpacker.GetNumBitsRemaining(), 8u );
    EXPECT_EQ( xUnpacker.Unpack( 9 ), 0u );
    // One bit would have been there, but the failed read before it spoils this one too.
    EXPECT_EQ( xUnpacker.Unpack( 1 ), 0u );
    EXPECT_TRUE( xUnpacker.HasFailed() );
    EXPECT_REPORT( "invalid unpack amount requested" );
}
