/*
 * Checks that one list of fields, given by a Fields method, writes, measures and reads the same
 * bytes. Test_Record passes through a Mireo_RecordCursor in its different modes, and SAMPLE_RECORD
 * spells out the bytes expected for the values of MakeSampleRecord. The other tests shorten,
 * damage or overstate such data and look at the state of the cursor: a failure stays set, and
 * reads after it give zeros.
 */
#include "Core/Mireo_RecordCursor.h"
#include "Support/Test_Support.h"

using namespace std::string_view_literals;

namespace
{
enum class Test_Side : uint16_t
{
    Left,
    Right
};

struct Test_Link
{
    void Fields( Mireo_RecordCursor& xRecord )
    {
        xRecord.Field( m_eSide );
        xRecord.Text( m_xName );
    }
    bool operator==( const Test_Link& ) const = default;

    Test_Side m_eSide = Test_Side::Left;
    std::string m_xName;
};

// Fields defines the stored layout, so its order must agree with SAMPLE_RECORD, while the order of
// the members must agree with the braces in MakeSampleRecord.
struct Test_Record
{
    void Fields( Mireo_RecordCursor& xRecord )
    {
        if ( xRecord.Version( 2 ) > 2 )
            return xRecord.Fail();
        xRecord.FieldAs<int8_t>( m_iSmall );
        xRecord.Flag( m_bFlag );
        xRecord.Field( m_xPosition, m_asPair );
        xRecord.CountedArray( m_afValues );
        xRecord.CountedArray( m_axLinks );
        xRecord.Text( m_xPadded );
        xRecord.CountedText( m_xCounted );
        xRecord.FixedText( m_wszFixed );
        // The fields so far end after 71 bytes, so one zero byte is added before the marker, whose
        // bytes in stored order read "END!".
        xRecord.Align( 4 );
        if ( !xRecord.Marker( 0x21444E45 ) )
            xRecord.Fail();
    }
    bool operator==( const Test_Record& ) const = default;

    int m_iSmall = 0;
    bool m_bFlag = false;
    Mireo_Vector_2 m_xPosition = {};
    int16_t m_asPair[2] = {};
    std::vector<float> m_afValues;
    std::vector<Test_Link> m_axLinks;
    std::u16string m_xPadded, m_xCounted;
    char16_t m_wszFixed[3] = {};
};

// The values are chosen to show the layout. 0x0102 is stored as the bytes 2, 1. A text with its
// terminator is filled up to a multiple of four bytes, so "abc" takes 4 and "abcd" takes 8. The
// count stored for u"z" is 2, as it includes the terminator.
Test_Record MakeSampleRecord()
{
    return { -2,
             true,
             { 1.0f, -2.0f },
             { 0x0102, -1 },
             { 0.5f },
             { { Test_Side::Right, "abc" }, { Test_Side::Left, "abcd" } },
             u"xy",
             u"z",
             u"q" };
}

// clang-format off
constexpr std::string_view SAMPLE_RECORD =
    "\2\0\0\0" "\xFE" "\1\0\0\0" "\0\0\x80\x3F" "\0\0\0\xC0" "\2\1" "\xFF\xFF"
    "\1\0\0\0" "\0\0\0\x3F"
    "\2\0\0\0" "\1\0" "abc\0" "\0\0" "abcd\0\0\0\0"
    "x\0y\0\0\0\0\0"
    "\2\0\0\0" "z\0\0\0"
    "q\0\0\0\0\0"
    "\0" "END!"sv;
// clang-format on

Mireo_RecordCursor ReaderOf( std::string_view xBytes )
{
    return Mireo_RecordCursor::Reader( xBytes.data(), xBytes.size() );
}

std::vector<uint8_t> BytesOf( std::string_view xBytes )
{
    return { xBytes.begin(), xBytes.end() };
}
}

TEST( RecordCursor, OneListOfFieldsWritesMeasuresAndReads )
{
    // The 0xAA would show through wherever a writer skips padding instead of clearing it.
    std::vector<uint8_t> aucGrown, aucFixed( SAMPLE_RECORD.size(), 0xAA );
    for ( Mireo_RecordCursor xCursor :
          { Mireo_RecordCursor::Writer( aucGrown ), Mireo_RecordCursor::Writer( aucFixed.data(), aucFixed.size() ),
            Mireo_RecordCursor::Meter() } )
    {
        xCursor.Write( MakeSampleRecord() );
        EXPECT_FALSE( xCursor.HasFailed() );
        EXPECT_EQ( xCursor.GetPosition(), SAMPLE_RECORD.size() );
    }
    EXPECT_EQ( aucGrown, BytesOf( SAMPLE_RECORD ) );
    EXPECT_EQ( aucFixed, BytesOf( SAMPLE_RECORD ) );

    Mireo_RecordCursor xReader = ReaderOf( SAMPLE_RECORD );
    EXPECT_EQ( xReader.Read<Test_Record>(), MakeSampleRecord() );
    EXPECT_FALSE( xReader.HasFailed() );
    EXPECT_EQ( xReader.GetBytesLeft(), 0u );
}

TEST( RecordCursor, TooFewBytesFailAndAreNeverLeft )
{
    for ( size_t uSize = 0; uSize < SAMPLE_RECORD.size(); ++uSize )
    {
        // The vector has exactly uSize bytes, of the 76 that a whole record takes, and serves
        // first as the input and then as the writer's buffer.
        std::vector<uint8_t> aucBytes = BytesOf( SAMPLE_RECORD.substr( 0, uSize ) );
        Test_Record xRecord = MakeSampleRecord();
        Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( aucBytes );
        xReader.Field( xRecord );
        EXPECT_TRUE( xReader.HasFailed() ) << uSize;
        EXPECT_EQ( xReader.Read<uint8_t>(), 0 ) << uSize;
        // Without a single byte the sample values must still give way to zeros and empty texts,
        // not stay as they were.
        if ( uSize == 0 )
        {
            EXPECT_EQ( xRecord, Test_Record{} );
        }

        Mireo_RecordCursor xWriter = Mireo_RecordCursor::Writer( aucBytes.data(), uSize );
        xWriter.Write( MakeSampleRecord() );
        EXPECT_TRUE( xWriter.HasFailed() ) << uSize;
    }
}

TEST( RecordCursor, ACountThatCannotBeTrueAllocatesNothing )
{
    const std::string_view xBytes = "\0\0\0\x40 and a few bytes"sv; // times four it wraps to 0 in 32 bits
    const uint64_t uAllocations = Test_CountAllocations();
    std::vector<float> afValues;
    std::u16string xText;
    // Copies of a cursor have their own position and failure, so that all three meet the same
    // count: 0x40000000 elements, with 16 bytes behind it.
    Mireo_RecordCursor xArrayReader = ReaderOf( xBytes ), xTextReader = xArrayReader, xCountReader = xArrayReader;
    xArrayReader.CountedArray( afValues );
    xTextReader.CountedText( xText );
    const uint32_t uCount = xCountReader.ReadCount( 4 );

    EXPECT_EQ( Test_CountAllocations(), uAllocations );
    EXPECT_EQ( uCount, 0u );
    EXPECT_TRUE( xArrayReader.HasFailed() && xTextReader.HasFailed() && xCountReader.HasFailed() );
}

TEST( RecordCursor, FloatsThatAreNotFiniteBecomeZero )
{
    const float afStored[] = { 1, 2, NAN, -INFINITY };
    Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( afStored, sizeof( afStored ) );
    EXPECT_EQ( xReader.Read<float>(), 1.0f );
    EXPECT_FALSE( xReader.HasReadNonFinite() );
    // The vector is made of 2, NAN and -INFINITY. The last two become 0 and set a flag of their
    // own, without failing the reader.
    EXPECT_EQ( xReader.Read<Mireo_Vector_3>(), ( Mireo_Vector_3{ 2, 0, 0 } ) );
    EXPECT_TRUE( xReader.HasReadNonFinite() );
    EXPECT_FALSE( xReader.HasFailed() );
}

TEST( RecordCursor, AFixedTextIsTerminatedAndShowsNothingOfAnOlderOne )
{
    char szText[6] = "a\0old";
    std::string xLong = "abcdef";
    std::vector<uint8_t> aucBytes;
    Mireo_RecordCursor xWriter = Mireo_RecordCursor::Writer( aucBytes );
    xWriter.FixedText( szText );
    xWriter.FixedText( xLong, 3 );
    EXPECT_EQ( aucBytes, BytesOf( "a\0\0\0\0\0ab\0"sv ) );

    // Of the first six bytes the '6' gives way to the terminator, and of the next three the '9',
    // so a full field loses its last character.
    Mireo_RecordCursor xReader = ReaderOf( "123456789" );
    xReader.FixedText( szText );
    xReader.FixedText( xLong, 3 );
    EXPECT_STREQ( szText, "12345" );
    EXPECT_EQ( xLong, "78" );
}

TEST( RecordCursor, ASubCursorKeepsToItsPart )
{
    std::vector<uint8_t> aucBytes;
    Mireo_RecordCursor xWriter = Mireo_RecordCursor::Writer( aucBytes );
    xWriter.Skip( 4 );
    xWriter.WriteText( "part" );
    // Fills in the length that Skip left room for. This must come before the 77, as the length is
    // taken from the current position.
    xWriter.Patch( 0, xWriter.GetPosition() - 4 );
    xWriter.Write( 77 );

    Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( aucBytes );
    Mireo_RecordCursor xPart = xReader.SubCursor( xReader.Read<uint32_t>() );
    EXPECT_STREQ( xPart.ReadText(), "part" );
    EXPECT_EQ( xPart.Read<int>(), 0 );
    EXPECT_TRUE( xPart.HasFailed() );
    // The parent already stands behind the part, and the failure of xPart has not reached it.
    // Asking for five bytes, where the 77 has four, then fails both the new cursor and the parent.
    EXPECT_EQ( xReader.Peek<int>(), 77 );
    EXPECT_TRUE( xReader.SubCursor( 5 ).HasFailed() );
    EXPECT_TRUE( xReader.HasFailed() );

    xWriter.Patch( aucBytes.size() - 3, 0 );
    EXPECT_TRUE( xWriter.HasFailed() );
}

TEST( RecordCursor, DamagedRecordsDoNoHarm )
{
    Test_Fuzz( BytesOf( SAMPLE_RECORD ), 2000, []( std::span<const uint8_t> aucBytes ) {
        Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( aucBytes );
        // A link takes two bytes for its side alone, so more links than bytes would mean elements
        // made from nothing.
        EXPECT_LE( xReader.Read<Test_Record>().m_axLinks.size(), aucBytes.size() );
        EXPECT_LE( xReader.GetPosition(), aucBytes.size() );
    } );
}
