/*
 * Parses numbers, compares without case, trims, unquotes, replaces and decodes text. Functions
 * that exist for 8-bit and 16-bit characters share one template each. Parsing runs in a fixed
 * order: white space, sign, digits, then a check of what follows, with the result stored last. The
 * functions that return new text all end in JoinOnHeap, and the caller owns what they give.
 */
#include "Core/Mireo_String.h"

#include "Core/Mireo_Assert.h"

#include <algorithm>
#include <cmath>

namespace
{
// Not below either base, so a single comparison with the base ends a number at any other
// character, the terminator included.
constexpr uint32_t STRING_NO_DIGIT = 16;

constexpr bool IsWhiteSpace( int iCharacter )
{
    // The range from tab to carriage return also takes in line feed, vertical tab and form feed.
    // Zero is not in it, which stops SkipWhiteSpace at the end of the text.
    return iCharacter == ' ' || ( iCharacter >= '\t' && iCharacter <= '\r' );
}

constexpr bool EndsNumber( int iCharacter )
{
    return iCharacter == 0 || IsWhiteSpace( iCharacter );
}

constexpr uint32_t GetDigitValue( int iCharacter )
{
    const int iLower = Mireo_String::ToLower( iCharacter );
    if ( iLower >= '0' && iLower <= '9' )
        return iLower - '0';
    return iLower >= 'a' && iLower <= 'f' ? iLower - 'a' + 10 : STRING_NO_DIGIT;
}

template <class Char> Char* SkipWhiteSpace( Char* pxText )
{
    while ( IsWhiteSpace( *pxText ) )
        ++pxText;
    return pxText;
}

// True for a minus.
template <class Char> bool SkipSign( const Char*& pxNext )
{
    // Takes one sign at most: in "+-5" the minus is left over, and the parser finds no digit
    // there.
    const bool bNegative = *pxNext == '-';
    if ( bNegative || *pxNext == '+' )
        ++pxNext;
    return bNegative;
}

template <class Char> bool ParseInt( const Char* szToConvert, int& iResult )
{
    if ( !MIREO_VERIFY( szToConvert, "No text to convert to an integer" ) )
        return false;

    const Char* pxNext = SkipWhiteSpace( szToConvert );
    const bool bNegative = SkipSign( pxNext );

    uint32_t uBase = 10;
    // A lone "0" goes on as a decimal. "0x1F" switches to base 16, and "017" is refused rather
    // than read as octal or decimal.
    if ( pxNext[0] == '0' && pxNext[1] != 0 )
    {
        if ( Mireo_String::ToLower( pxNext[1] ) != 'x' )
            return false;
        uBase = 16;
        pxNext += 2;
    }

    const Char* const pxFirstDigit = pxNext;
    // Unsigned, because overflow has to wrap, and in a signed int it would be undefined.
    // "4294967295" comes out as -1.
    uint32_t uValue = 0;
    for ( ; GetDigitValue( *pxNext ) < uBase; ++pxNext )
        uValue = uValue * uBase + GetDigitValue( *pxNext );
    // Refuses a text without digits, such as "-" or "0x", and one with something stuck to the
    // number, such as "12a".
    if ( pxNext == pxFirstDigit || !EndsNumber( *pxNext ) )
        return false;

    iResult = static_cast<int>( bNegative ? 0 - uValue : uValue );
    return true;
}

Mireo_HeapText JoinOnHeap( std::initializer_list<std::string_view> axPieces )
{
    size_t uLength = 0;
    for ( const std::string_view xPiece : axPieces )
        uLength += xPiece.size();

    // make_unique fills the array with zeros, so the one extra character is already the
    // terminator. Pieces that are all empty give an empty text, not null.
    Mireo_HeapText szJoined = std::make_unique<char[]>( uLength + 1 );
    char* pcEnd = szJoined.get();
    for ( const std::string_view xPiece : axPieces )
        pcEnd = std::ranges::copy( xPiece, pcEnd ).out;
    return szJoined;
}
}

template <class Char> static int CompareLowerCase( std::basic_string_view<Char> xA, std::basic_string_view<Char> xB )
{
    using Unsigned = std::make_unsigned_t<Char>;
    const size_t uShared = std::min( xA.size(), xB.size() );
    for ( size_t u = 0; u < uShared; ++u )
    {
        if ( xA[u] == xB[u] )
            continue;
        // Unsigned values put characters above 127 after the ASCII ones, even where char is
        // signed. Both promote to int, so the difference can't wrap.
        if ( const int iDifference = Mireo_String::ToLower<Unsigned>( xA[u] ) - Mireo_String::ToLower<Unsigned>( xB[u] ) )
            return iDifference;
    }
    // All shared characters are equal here, so the shorter text comes first: "abc" against "ABCD"
    // gives 0 - 1 = -1.
    return ( xA.size() > uShared ) - ( xB.size() > uShared );
}

int Mireo_String::CompareIgnoreCase( std::string_view xA, std::string_view xB )
{
    return CompareLowerCase( xA, xB );
}

int Mireo_String::CompareIgnoreCase( std::u16string_view xA, std::u16string_view xB )
{
    return CompareLowerCase( xA, xB );
}

bool Mireo_String::StringToInt( const char* szToConvert, int& iResult )
{
    return ParseInt( szToConvert, iResult );
}

bool Mireo_String::WideStringToInt( const Mireo_UnicodeChar* wszToConvert, int& iResult )
{
    return ParseInt( wszToConvert, iResult );
}

bool Mireo_String::StringToFloat( const char* szToConvert, float& fResult )
{
    if ( !MIREO_VERIFY( szToConvert, "No text to convert to a float" ) )
        return false;

    const char* pcNext = SkipWhiteSpace( szToConvert );
    const bool bNegative = SkipSign( pcNext );

    bool bHasDigits = false;
    float fValue = 0.0f;
    // bHasDigits is set on either side of the point, so ".5" and "5." are accepted and "." is not.
    for ( ; GetDigitValue( *pcNext ) < 10; ++pcNext, bHasDigits = true )
        fValue = fValue * 10.0f + static_cast<float>( GetDigitValue( *pcNext ) );
    if ( *pcNext == '.' )
    {
        // The worth of the next decimal: "2.25" adds 2 * 0.1 and then 5 * 0.01. Each step rounds,
        // so the last bits can differ from those of strtof.
        float fPlace = 0.1f;
        for ( ++pcNext; GetDigitValue( *pcNext ) < 10; ++pcNext, fPlace *= 0.1f, bHasDigits = true )
            fValue += fPlace * static_cast<float>( GetDigitValue( *pcNext ) );
    }
    if ( *pcNext == 'f' )
        ++pcNext;
    // A long row of digits can overflow to infinity, which is refused too.
    if ( !bHasDigits || !EndsNumber( *pcNext ) || !std::isfinite( fValue ) )
        return false;

    fResult = bNegative ? -fValue : fValue;
    return true;
}

Mireo_UnicodeChar* Mireo_String::TrimWide( Mireo_UnicodeChar* wszText, int iFlags )
{
    if ( wszText && ( iFlags & TRIM_LEADING ) )
        wszText = SkipWhiteSpace( wszText );
    if ( !wszText || !*wszText )
        return nullptr;

    if ( iFlags & TRIM_TRAILING )
    {
        // Writes into the caller's text. With TRIM_TRAILING alone, a text of nothing but spaces
        // becomes empty and is still returned, not null.
        for ( size_t uLength = std::u16string_view( wszText ).size(); uLength > 0 && IsWhiteSpace( wszText[uLength - 1] );
              --uLength )
            wszText[uLength - 1] = 0;
    }
    return wszText;
}

const Mireo_UnicodeChar* Mireo_String::UnquoteWide( const Mireo_UnicodeChar* wszText, int& iLength )
{
    const std::u16string_view xText = wszText ? wszText : u"";
    // The next quote after the first must be the last character. A lone quote finds none and stays
    // as it is, two quotes give length 0, and "a"b" keeps all its quotes.
    const bool bQuoted = xText.starts_with( u'"' ) && xText.find( u'"', 1 ) == xText.size() - 1;
    iLength = static_cast<int>( bQuoted ? xText.size() - 2 : xText.size() );
    // The closing quote is still in the text behind the result, so the caller has to go by iLength
    // and not by the terminator.
    return bQuoted ? wszText + 1 : wszText;
}

Mireo_HeapText Mireo_String::Duplicate( const char* szText )
{
    return szText ? JoinOnHeap( { szText } ) : nullptr;
}

Mireo_HeapText Mireo_String::Replace( const char* szText, size_t uToReplaceStart, size_t uToReplaceLen,
                                      const char* szReplacement )
{
    if ( !szText )
        return nullptr;

    const std::string_view xText = szText;
    const size_t uOriginalLen = xText.size();
    MIREO_ASSERT( uToReplaceStart + uToReplaceLen <= uOriginalLen, "The range to replace runs past the end of the text" );

    // Both ends are clamped, so a range that gets past the assertion still stays inside the text:
    // in "hello", start 3 and length 9 replace just "lo".
    const std::string_view xBefore = xText.substr( 0, uToReplaceStart );
    const std::string_view xRest = xText.substr( xBefore.size() );
    return JoinOnHeap( { xBefore, szReplacement ? szReplacement : "", xRest.substr( std::min( uToReplaceLen, xRest.size() ) ) } );
}

Mireo_HeapText Mireo_String::ReplaceFirst( const char* szText, const char* szSearch, const char* szReplacement )
{
    // An empty search text would be found at position 0 and put the replacement in front, so it
    // gives a plain copy instead.
    if ( !szText || !szSearch || !*szSearch )
        return Duplicate( szText );

    const std::string_view xSearch = szSearch;
    const size_t uStart = std::string_view( szText ).find( xSearch );
    return uStart == std::string_view::npos ? Duplicate( szText ) : Replace( szText, uStart, xSearch.size(), szReplacement );
}

int Mireo_String::DecodeUTF8( const char* pcSource, Mireo_UnicodeChar* wszBuffer, size_t uSize )
{
    // There is no room even for the terminator, so the buffer is left untouched.
    if ( uSize == 0 )
        return 0;

    size_t uLength = 0;
    while ( pcSource && *pcSource && uLength + 1 < uSize )
    {
        // The cast keeps a signed char from turning bytes above 127 into huge codes. The lead byte
        // then tells how many bytes follow, and the mask below strips its length bits.
        uint32_t uCode = static_cast<uint8_t>( *pcSource );
        int iFollowing = uCode >= 0xE0 ? 2 : uCode >= 0xC0 ? 1 : 0;
        if ( iFollowing == 0 )
            MIREO_ASSERT( !( *pcSource & 0x80 ), "UTF8 decoding gone wrong somewhere" );
        else
            uCode &= iFollowing == 2 ? 0x0F : 0x1F;

        // Each following byte adds 6 bits: E2 82 AC goes from 0x2 to 0x82 to 0x20AC. The test for
        // zero keeps a sequence that is cut short from running past the terminator.
        for ( ++pcSource; iFollowing > 0 && *pcSource; --iFollowing )
            uCode = ( uCode << 6 ) | ( *pcSource++ & 0x3F );
        // A sequence that the end of the text cut short still has bytes to come, and is dropped.
        if ( iFollowing == 0 )
            wszBuffer[uLength++] = static_cast<Mireo_UnicodeChar>( uCode );
    }
    wszBuffer[uLength] = 0;
    return static_cast<int>( uLength );
}
