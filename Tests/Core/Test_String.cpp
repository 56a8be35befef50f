/*
 * Checks formatting, number parsing, trimming, replacing, UTF-8 decoding and path splitting,
 * mostly by tables of inputs and expected results. The formatter is reached in two ways, with
 * typed arguments through Formatted and with a va_list through FormattedFromList, and both must
 * agree. Where input is refused or cut, the tests also look at what is left in the caller's
 * variable or buffer, and at the report that was made.
 */
#include "Core/Mireo_CharString.h"
#include "Core/Mireo_String.h"
#include "Support/Test_Support.h"

namespace
{
// Formats into 64 characters, so longer results come back cut to 63 and a terminator. On the way
// it checks that the returned length is that of the terminated text.
template <class Char, class... Args> std::basic_string<Char> Formatted( const Char* pxFormat, Args... axArguments )
{
    Char axBuffer[64];
    const int iLength = Mireo_String::Format( axBuffer, pxFormat, axArguments... );
    EXPECT_EQ( std::char_traits<Char>::length( axBuffer ), static_cast<size_t>( iLength ) );
    return axBuffer;
}

std::u16string FormattedFromList( const char16_t* wszFormat, ... )
{
    char16_t wszBuffer[64];
    va_list xArguments;
    va_start( xArguments, wszFormat );
    VWPrintfToBfr( wszBuffer, wszFormat, std::size( wszBuffer ), true, xArguments );
    va_end( xArguments );
    return wszBuffer;
}
}

TEST( Formatter, Conversions )
{
    const char acUnterminated[2] = { 'a', 'b' };
    // Some results differ from the standard printf. "%05s" fills a text with zeros on its right, a
    // null text gives "[NULL]" uncut by the precision, and "%lld" keeps just the low 32 bits, so
    // 0x100000002 prints 2. An unknown conversion such as "%-3q" is copied as it stands and takes
    // no argument, which leaves the 1 for "%d". Wide characters that do not fit in one byte become
    // '?'.
    const std::pair<std::string, const char*> axCases[] = {
        { Formatted( "%5s|%-5s|%05s|%1s", "ab", "ab", "ab", "ab" ), "   ab|ab   |ab000|ab" },
        { Formatted( "%.2s|%.s|%.2s", &acUnterminated[0], "gone", nullptr ), "ab||[NULL]" },
        { Formatted( "%S %C%3c", u"\u00E9\u0141", u'\u0141', 'x' ), "\xE9? ?  x" },
        { Formatted( "%d %+i %u %#x %04X %o", -5, 5, -1, 255, 171, 8 ), "-5 +5 4294967295 0xff 00AB 10" },
        { Formatted( "%.2d|%-4d|% d|%hd|%lld", 7, 7, 7, 0x10001, 0x100000002 ), "07|7   | 7|1|2" },
        { Formatted( "%f %.1f %6.2Lf %g %.1e", 1.5f, 0.26, 3.14159, 0.5, 1500.0 ), "1.500000 0.3   3.14 0.5 1.5e+03" },
        { Formatted( "100%% %-3q %d%", 1 ), "100% %-3q 1%" },
    };
    for ( const auto& [xActual, szExpected] : axCases )
        EXPECT_EQ( xActual, szExpected );

    // "%n" stores the number of characters written before it, here 3, and a null pointer for it is
    // passed over.
    int iSoFar = 0;
    EXPECT_EQ( Formatted( "abc%n%nd", &iSoFar, nullptr ), "abcd" );
    EXPECT_EQ( iSoFar, 3 );
}

TEST( Formatter, WideTextsFromTypedArgumentsAndFromAList )
{
    // In a wide format %S and %C take narrow arguments. '\xE9' is negative where char is signed,
    // and must still become U+00E9 instead of being sign-extended to U+FFE9.
    const char16_t* const wszFormat = u"\u0141 %ls %S %c%C %.1f %3d %s";
    const char16_t* const wszNull = nullptr;
    const std::u16string xExpected = u"\u0141 \u0142 \u00E9 \u0143\u00E9 2.5   7 [NULL]";
    EXPECT_EQ( Formatted( wszFormat, u"\u0142", "\xE9", u'\u0143', '\xE9', 2.5f, 7, wszNull ), xExpected );
    EXPECT_EQ( FormattedFromList( wszFormat, u"\u0142", "\xE9", u'\u0143', '\xE9', 2.5f, 7, wszNull ), xExpected );
}

TEST( Formatter, AFullBufferIsCutAndNeverLeft )
{
    const std::string xWhole = "a  12bc   ";
    for ( size_t uSize = 1; uSize <= xWhole.size() + 1; ++uSize )
    {
        for ( const bool bTerminate : { false, true } )
        {
            std::vector<char> acBuffer( uSize, '#' );
            const size_t uLength = PrintfToBfr( acBuffer.data(), "a%4d%-5s", uSize, bTerminate, 12, "bc" );
            // With bTerminate one place is kept for the terminator: of size 5, four characters are
            // used. Without it all five hold text and no terminator follows, but one is still
            // written when there is room, as at size 11.
            EXPECT_EQ( uLength, std::min( xWhole.size(), uSize - bTerminate ) );
            EXPECT_EQ( std::string( acBuffer.begin(), acBuffer.end() ),
                       ( xWhole.substr( 0, uLength ) + '\0' ).substr( 0, uSize ) );
        }
    }

    char szBuffer[4] = "old";
    EXPECT_EQ( CopyToBfr( szBuffer, "new", 0 ), 0 );
    EXPECT_EQ( CopyToBfr( szBuffer, nullptr, sizeof( szBuffer ) ), 0 );
    EXPECT_REPORT( "Null pointer passed to InternalPrintfToBfr" );
    EXPECT_STREQ( szBuffer, "old" );
    // Copy takes its source literally, so the percent signs stay, and three characters fit beside
    // the terminator.
    EXPECT_EQ( Mireo_String::Copy( szBuffer, "%d%s" ), 3 );
    EXPECT_STREQ( szBuffer, "%d%" );
}

TEST( Formatter, AFormatThatDoesNotFitItsArgumentsIsHarmless )
{
    // An argument of the wrong kind counts as null or 0, and so does a missing one. The 6 must not
    // be used as an address by "%n".
    EXPECT_EQ( Formatted( "%s %d%n", 5, "text", 6 ), "[NULL] 0" );
    EXPECT_REPORT( "does not fit" );
    EXPECT_EQ( Formatted( "%s %d" ), "[NULL] 0" );
    EXPECT_REPORT( "more arguments" );
    // The star still takes its argument, the 5, so that "%s" gets the text, but no width is
    // applied.
    EXPECT_EQ( FormattedFromList( u"%*s", 5, u"ab" ), u"ab" );
    EXPECT_REPORT( "no longer supported" );
    EXPECT_EQ( Formatted( "%99999999999.99999999999f", 1e308 ).size(), 63u );
    EXPECT_REPORT( "Need a bigger buffer" );

    const std::string_view xSound = "%-5s %08.3f %#x %S %c %.2d %%";
    Test_Fuzz( std::vector<uint8_t>( xSound.begin(), xSound.end() ), 1000, []( std::span<const uint8_t> aucFormat ) {
        char szText[64];
        const std::string xFormat( aucFormat.begin(), aucFormat.end() );
        EXPECT_EQ( szText[Mireo_String::Format( szText, xFormat.c_str(), "a", 1.0, 2, u"b", 'c', 3 )], 0 );
    } );
}

TEST( String, Integers )
{
    // Stands for a refusal in the table: the call returns false and the variable keeps this value.
    // Blanks may come first and text may follow after a blank, but a leading zero must be the
    // whole number or begin "0x", so "012" and even "0 " are refused. 4294967297 is 2^32 + 1 and
    // wraps to 1.
    constexpr int REFUSED = 4711;
    const std::pair<std::string, int> axCases[] = {
        { "0", 0 },          { " -0x1F", -31 }, { "+0Xa0 z", 160 }, { "\t12 13", 12 },   { "-2147483648", INT32_MIN },
        { "4294967297", 1 }, { "", REFUSED },   { "012", REFUSED }, { "12ab", REFUSED }, { "0 ", REFUSED },
        { "0x", REFUSED },   { "-", REFUSED }
    };
    for ( const auto& [xText, iExpected] : axCases )
    {
        int iNarrow = REFUSED, iWide = REFUSED;
        EXPECT_EQ( Mireo_String::StringToInt( xText.c_str(), iNarrow ), iExpected != REFUSED ) << xText;
        Mireo_String::WideStringToInt( std::u16string( xText.begin(), xText.end() ).c_str(), iWide );
        EXPECT_EQ( iNarrow, iExpected ) << xText;
        EXPECT_EQ( iWide, iExpected ) << xText;
    }

    int iValue = 0;
    EXPECT_FALSE( Mireo_String::StringToInt( nullptr, iValue ) );
    EXPECT_REPORT( "szToConvert" );
}

TEST( String, Floats )
{
    constexpr float REFUSED = 4711;
    // Unlike the integers, floats may have leading zeros. Exponents are refused, and so are forty
    // nines, which exceed the largest float of about 3.4e38.
    const std::pair<std::string, float> axCases[] = { { "1.5f", 1.5f },          { ".5", 0.5f },
                                                      { " -012.25 x", -12.25f }, { "3.", 3 },
                                                      { "1e3", REFUSED },        { ".", REFUSED },
                                                      { "", REFUSED },           { std::string( 40, '9' ), REFUSED } };
    for ( const auto& [xText, fExpected] : axCases )
    {
        float fValue = REFUSED;
        EXPECT_EQ( Mireo_String::StringToFloat( xText.c_str(), fValue ), fExpected != REFUSED ) << xText;
        EXPECT_FLOAT_EQ( fValue, fExpected ) << xText;
    }
}

TEST( String, TrimmingAndUnquoting )
{
    // Takes the text by value because trimming the end changes it in place. The result is copied
    // into a string before that text goes away.
    const auto Trimmed = []( std::u16string xText, int iFlags ) -> std::u16string {
        const char16_t* const wszRest = Mireo_String::TrimWide( xText.data(), iFlags );
        return wszRest ? wszRest : u"null";
    };
    EXPECT_EQ( Trimmed( u" a b\t\n", Mireo_String::TRIM_BOTH ), u"a b" );
    EXPECT_EQ( Trimmed( u" a ", Mireo_String::TRIM_LEADING ), u"a " );
    EXPECT_EQ( Trimmed( u" a ", Mireo_String::TRIM_TRAILING ), u" a" );
    EXPECT_EQ( Trimmed( u"  ", Mireo_String::TRIM_LEADING ), u"null" );
    EXPECT_EQ( Trimmed( u"  ", Mireo_String::TRIM_TRAILING ), u"" );

    const std::pair<const char16_t*, std::u16string_view> axCases[] = { { u"\"ab\"", u"ab" }, { u"\"\"", u"" },
                                                                        { u"\"", u"\"" },     { u"\"a\"b\"", u"\"a\"b\"" },
                                                                        { u"a\"", u"a\"" },   { nullptr, u"" } };
    for ( const auto& [wszText, xExpected] : axCases )
    {
        // UnquoteWide returns a place inside the constant text, where the closing quote still
        // follows, so the length alone marks the end. Quotes are taken off just as an outer pair
        // with none between them.
        int iLength = -1;
        const char16_t* const wszStart = Mireo_String::UnquoteWide( wszText, iLength );
        EXPECT_TRUE( std::u16string_view( wszStart, iLength ) == xExpected );
    }
}

TEST( String, Replacing )
{
    EXPECT_STREQ( Mireo_String::ReplaceFirst( "a-b-c", "-", "==" ).get(), "a==b-c" );
    EXPECT_STREQ( Mireo_String::ReplaceFirst( "abc", "bc", nullptr ).get(), "a" );
    EXPECT_STREQ( Mireo_String::ReplaceFirst( "abc", "B", "x" ).get(), "abc" );
    EXPECT_STREQ( Mireo_String::ReplaceFirst( "abc", "", "x" ).get(), "abc" );
    EXPECT_EQ( Mireo_String::ReplaceFirst( nullptr, "a", "x" ), nullptr );
    EXPECT_NO_REPORTS();
    // The range is clipped to the text after the report: 2 + 5 exceeds the length 3, so one
    // character is replaced, and a start of 9 becomes 3, which appends.
    EXPECT_STREQ( Mireo_String::Replace( "abc", 2, 5, "x" ).get(), "abx" );
    EXPECT_STREQ( Mireo_String::Replace( "abc", 9, 1, "x" ).get(), "abcx" );
    EXPECT_REPORT( "uToReplaceStart + uToReplaceLen <= uOriginalLen" );
}

TEST( String, DecodingUTF8 )
{
    const auto Decoded = []( const char* szSource ) {
        // Holds three units and the terminator, so the first text is cut after the euro sign. A
        // sequence broken off at the end is dropped silently, while a stray continuation byte is
        // reported and taken by its value, 0xA9 as U+00A9.
        char16_t wszText[4];
        const int iLength = Mireo_String::DecodeUTF8( szSource, wszText, std::size( wszText ) );
        EXPECT_EQ( wszText[iLength], 0 );
        return std::u16string( wszText, iLength );
    };
    EXPECT_EQ( Decoded( "a\xC3\xA9\xE2\x82\xAC and more" ), u"a\u00E9\u20AC" );
    EXPECT_EQ( Decoded( "a\xE2\x82" ), u"a" );
    EXPECT_EQ( Decoded( "" ), u"" );
    EXPECT_NO_REPORTS();
    EXPECT_EQ( Decoded( "\xA9z" ), u"\u00A9z" );
    EXPECT_REPORT( "UTF8 decoding gone wrong" );
}

TEST( String, SplittingPaths )
{
    const char* const aszCases[][4] = { { "a\\b/c.d.e", "a\\b", "c.d", "e" }, { "name", "", "name", "" },
                                        { "\\name.", "", "name", "" },        { "v1.2\\name", "v1.2", "name", "" },
                                        { "folder/", "folder", "", "" },      { "", "", "", "" } };
    for ( const auto& [szPath, szDirectory, szName, szExtension] : aszCases )
    {
        Mireo_CharString xPath = szPath, xName = "old", xExtension = "old";
        // xPath is both the source and the place for the directory, so the split must not lose the
        // name when it overwrites the path. The "old" texts must go even where the result is
        // empty.
        xPath.SplitPath( &xPath, &xName, &xExtension );
        EXPECT_STREQ( xPath.GetString(), szDirectory );
        EXPECT_STREQ( xName.GetString(), szName );
        EXPECT_STREQ( xExtension.GetString(), szExtension );
    }
}
