/*
 * Pins hash IDs and MD5 digests to known values, since a changed result would no longer match the
 * IDs that files hold.
 */
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_MD5.h"
#include "Core/Mireo_String.h"
#include "Support/Test_Support.h"

namespace
{
std::string InHexadecimal( const Mireo_MD5Digest& aucDigest )
{
    std::string xText;
    for ( const uint8_t ucByte : aucDigest )
    {
        char szDigits[3];
        Mireo_String::Format( szDigits, "%02x", ucByte );
        xText += szDigits;
    }
    return xText;
}
}

TEST( Hashes, IdsAreThoseThatFilesHold )
{
    // 'a' is 97 and 'b' is 98: 97 * 31 + 98 = 3105.
    static_assert( Mireo_CalculateHashID( "ab" ) == 3105 );
    EXPECT_EQ( Mireo_CalculateHashID( "A\\Z" ), Mireo_CalculateHashID( "a/z" ) );
    // The character counts as signed: 0xE9 is 233 - 256 = -23. The buffer hash below adds the same
    // byte as 233.
    EXPECT_EQ( Mireo_CalculateHashID( "a\xE9" ), 97u * 31 - 23 );
    EXPECT_EQ( Mireo_CalculateHashID( nullptr ), 0u );
    EXPECT_EQ( Mireo_CalculateHashIDNoExtension( "a.b.c" ), 97u );
    EXPECT_EQ( Mireo_CalculateBufferHash( "\xE9", 1 ), 0x9E3779B9u * 31 + 0xE9 );
    EXPECT_EQ( Mireo_CalculateBufferHash( nullptr, 5 ), 0x9E3779B9u );
}

// The lengths are those at which the padding changes.
TEST( Hashes, MD5WholeAndInPieces )
{
    // Padding takes at least nine bytes, a marker and an eight-byte length: 55 + 9 fills one
    // 64-byte block, 56 needs a second.
    const std::pair<std::string, const char*> axCases[] = {
        { "", "d41d8cd98f00b204e9800998ecf8427e" },
        { "abc", "900150983cd24fb0d6963f7d28e17f72" },
        { std::string( 55, 'x' ), "04364420e25c512fd958a70738aa8f72" },
        { std::string( 56, 'x' ), "668a72d5ba17f08e62dabcafad6db14b" },
        { std::string( 64, 'x' ), "c1bb4f81d892b2d57947682aeb252456" },
        { std::string( 200, 'x' ), "30a83621ce5422fbdfdd539777458c78" },
    };
    Mireo_MD5 xContext;
    for ( const auto& [xText, szDigest] : axCases )
    {
        EXPECT_EQ( InHexadecimal( Mireo_MD5::Digest( xText.data(), xText.size() ) ), szDigest );
        // Pieces of seven bytes straddle the 64-byte blocks. The context is used again for the
        // next text, so Final must leave it as new.
        for ( size_t uStart = 0; uStart < xText.size(); uStart += 7 )
            xContext.Update( xText.data() + uStart, std::min<size_t>( 7, xText.size() - uStart ) );
        EXPECT_EQ( InHexadecimal( xContext.Final() ), szDigest );
    }
}
