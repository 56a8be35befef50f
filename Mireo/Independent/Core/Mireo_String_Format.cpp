/*
 * Expands a printf-style format into a caller's buffer, in narrow or 16-bit characters. The public
 * functions end in InternalPrintfToBfr, which lets a Mireo_Formatter walk the format with Print
 * and close the text with Finish. For each percent sign the formatter parses a specification and
 * takes the value from a Mireo_FormatSource, which hides whether the arguments came as a typed
 * list or as a va_list. Text that doesn't fit is cut off, and the result is the number of
 * characters kept, not the number wanted.
 */
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_String.h"

#include <algorithm>
#include <cstdio>

namespace
{
// The longest format that PutNumber rebuilds is a percent sign, five flags, "*.*h", a conversion
// and the terminator: 12 characters.
constexpr size_t NUM_CHARS_TO_ALLOW_FOR_FMT_SPEC_COPY = 16;

// Widths and precisions are cut to these, so that no format can ask for endless work. The largest double has 309 digits.
constexpr int FORMAT_MAX_COUNT = 1000000;
constexpr int FORMAT_MAX_NUMBER_WIDTH = 1023;
// With a sign, 309 digits and a point, 700 decimals make 1011 characters, which
// FORMAT_MAX_NUMBER_WIDTH still covers.
constexpr int FORMAT_MAX_NUMBER_PRECISION = 700;

// A flag's place in this text is its bit in m_uFlags: '-' is at 3, so its bit is 1 << 3.
constexpr std::string_view FORMAT_FLAGS = " #+-0";

struct Mireo_FormatSpecification
{
    // cFlag has to be one of FORMAT_FLAGS; for another character find gives npos, which is no
    // valid shift.
    bool HasFlag( char cFlag ) const { return ( m_uFlags >> FORMAT_FLAGS.find( cFlag ) ) & 1; }

    unsigned int m_uFlags = 0; // a bit for each of FORMAT_FLAGS
    // -1 stands for "not given" here and in the precision, where 0 means something else: "%.0f"
    // asks for no decimals, "%f" for the usual six.
    int m_iWidth = -1;
    int m_iPrecision = -1;
    bool m_bShort = false;
    // Stays 0 when the format ends before its conversion character.
    char m_cConversion = 0;
};

// The arguments that are still to come, with their types or without.
class Mireo_FormatSource
{
public:
    // Only a view is kept, so the caller's list has to outlive the source.
    explicit Mireo_FormatSource( Mireo_FormatArguments axArguments ) : m_axTyped( axArguments.begin(), axArguments.size() ) {}
    explicit Mireo_FormatSource( va_list* pxArguments ) : m_pxUntyped( pxArguments ) {}

    // The format expects a T. An argument that knows its own type comes as that.
    template <class T> Mireo_FormatArgument Take()
    {
        // A va_list carries no types, so T alone decides what is read. It must be a type that
        // passes unchanged through a variadic call, such as int, double or a pointer; a char or a
        // short arrives as an int.
        if ( m_pxUntyped )
            return va_arg( *m_pxUntyped, T );
        if ( !MIREO_VERIFY( !m_axTyped.empty(), "A format asks for more arguments than it was given" ) )
            return nullptr;
        const Mireo_FormatArgument xArgument = m_axTyped.front();
        m_axTyped = m_axTyped.subspan( 1 );
        return xArgument;
    }

    template <class T> T TakeValue() { return ValueOf<T>( Take<T>() ); }

    // Zero or null when it is no T.
    template <class T> static T ValueOf( const Mireo_FormatArgument& xArgument )
    {
        // The type has to match exactly, as nothing is converted: a double given to "%d" prints as
        // 0.
        if ( const T* pxValue = std::get_if<T>( &xArgument.m_xValue ) )
            return *pxValue;
        MIREO_ASSERT( std::holds_alternative<std::monostate>( xArgument.m_xValue ),
                      "A format does not fit the type of its argument" );
        return T{};
    }

private:
    std::span<const Mireo_FormatArgument> m_axTyped;
    va_list* m_pxUntyped = nullptr;
};

// Keeps m_uLength at or below m_uSize. Put doesn't check this itself, so whoever calls it must
// have seen that IsFull is false.
template <class Char> class Mireo_Formatter
{
public:
    // uSize counts characters, not bytes, and includes room for the terminator.
    Mireo_Formatter( Char* pxBuffer, size_t uSize ) : m_pxBuffer( pxBuffer ), m_uSize( uSize ) {}

    // Without arguments the source is plain text.
    void Print( const Char* pxNext, Mireo_FormatSource* pxArguments )
    {
        // Once the buffer is full the rest of the format isn't even parsed: its arguments stay
        // untaken, and a later "%n" stores nothing.
        while ( *pxNext && !IsFull() )
        {
            if ( *pxNext == '%' && pxArguments )
                pxNext = PrintConversion( pxNext, *pxArguments );
            else
                Put( *pxNext++ );
        }
    }

    // For "hello" in a buffer of 4, Print stops at "hell". With bAlwaysTerminate the last
    // character gives way to the terminator, leaving "hel" and 3; without it "hell" stays
    // unterminated and the result is 4.
    int Finish( bool bAlwaysTerminate )
    {
        // The test for a length above 0 keeps a buffer of size 0 from wrapping the length round;
        // nothing is written to it then.
        if ( IsFull() && bAlwaysTerminate && m_uLength > 0 )
            --m_uLength;
        if ( !IsFull() )
            m_pxBuffer[m_uLength] = 0;
        return static_cast<int>( m_uLength );
    }

private:
    using OtherChar = std::conditional_t<std::is_same_v<Char, char>, Mireo_UnicodeChar, char>;

    // Without the test the cast would keep the low byte alone, and U+0125 would turn into a
    // percent sign. Parse relies on this too, when it compares wide characters with flags and
    // conversions.
    static char Narrow( Mireo_UnicodeChar wc ) { return wc > 0xFF ? '?' : static_cast<char>( wc ); }
    static char Narrow( char c ) { return c; }

    bool IsFull() const { return m_uLength == m_uSize; }

    template <class From> void Put( From c )
    {
        // Widening goes through the unsigned type, or a char of 0xE9 would become 0xFFE9 where
        // char is signed.
        if constexpr ( std::is_same_v<Char, char> )
            m_pxBuffer[m_uLength++] = Narrow( c );
        else
            m_pxBuffer[m_uLength++] = static_cast<std::make_unsigned_t<From>>( c );
    }

    template <class From> void PutText( const From* pxText, size_t uLength )
    {
        for ( size_t u = 0; u < uLength && !IsFull(); ++u )
            Put( pxText[u] );
    }

    // Ends with the buffer, so a width of a million costs no more than the room that is left.
    void PutRepeated( char c, size_t uTimes )
    {
        for ( ; uTimes > 0 && !IsFull(); --uTimes )
            Put( c );
    }

    template <class From> void PutPadded( const From* pxText, size_t uLength, const Mireo_FormatSpecification& xSpec )
    {
        // A text longer than the width gets no padding; without the inner maximum the unsigned
        // difference would wrap. Width 5 and "abc" give 2.
        const size_t uPadding = std::max<size_t>( std::max( xSpec.m_iWidth, 0 ), uLength ) - uLength;
        // Zeros go behind the text too: "%05s" makes "abc00" of "abc". A minus sign wins over the
        // zero and pads with spaces.
        const bool bPadBehind = xSpec.HasFlag( '-' ) || xSpec.HasFlag( '0' );
        if ( !bPadBehind )
            PutRepeated( ' ', uPadding );
        PutText( pxText, uLength );
        if ( bPadBehind )
            PutRepeated( xSpec.HasFlag( '-' ) ? ' ' : '0', uPadding );
    }

    // The length is counted before anything is put, because padding in front depends on it. The
    // text for null is padded to the width but not cut by the precision.
    template <class From> void PutString( const From* pxText, const Mireo_FormatSpecification& xSpec )
    {
        constexpr std::string_view NULL_TEXT = "[NULL]";
        if ( !pxText )
            return PutPadded( NULL_TEXT.data(), NULL_TEXT.size(), xSpec );

        // With a precision the text need not be terminated.
        const size_t uLimit = xSpec.m_iPrecision < 0 ? SIZE_MAX : xSpec.m_iPrecision;
        size_t uLength = 0;
        // The limit is tested first, so "%.3s" never reads a fourth character.
        while ( uLength < uLimit && pxText[uLength] )
            ++uLength;
        PutPadded( pxText, uLength, xSpec );
    }

    // What the argument holds decides its character size, so a typed list may pass either kind of
    // text to "%s" and "%S". From a va_list it is the letter that decides, through the type given
    // to Take.
    void PutString( const Mireo_FormatArgument& xText, const Mireo_FormatSpecification& xSpec )
    {
        if ( const auto* pwszText = std::get_if<const Mireo_UnicodeChar*>( &xText.m_xValue ) )
            PutString( *pwszText, xSpec );
        else
            PutString( Mireo_FormatSource::ValueOf<const char*>( xText ), xSpec );
    }

    // The length is fixed at 1, so a zero character is put and counted like any other.
    template <class From> void PutCharacter( int iCharacter, const Mireo_FormatSpecification& xSpec )
    {
        const From c = static_cast<From>( iCharacter );
        PutPadded( &c, 1, xSpec );
    }

    // The C library does the digits, from a format that is rebuilt so that it can only ask for the value it gets.
    template <class Number> void PutNumber( Number xValue, const Mireo_FormatSpecification& xSpec, size_t uNumChars )
    {
        MIREO_ASSERT( uNumChars < NUM_CHARS_TO_ALLOW_FOR_FMT_SPEC_COPY, "Need a bigger buffer for fmt spec copy." );

        // The initialiser also zeroes the rest of the array. That is the terminator, as none is
        // written behind the conversion.
        char szFormat[NUM_CHARS_TO_ALLOW_FOR_FMT_SPEC_COPY] = "%";
        char* pcEnd =
            std::ranges::copy_if( FORMAT_FLAGS, szFormat + 1, [&]( char cFlag ) { return xSpec.HasFlag( cFlag ); } ).out;
        // Width and precision go in as arguments, so their digits take no room here. Of the length
        // letters only h is kept, and only for integers: "%hd" becomes "%*.*hd", and "%ld" becomes
        // "%*.*d" to match the int that is passed.
        pcEnd = std::ranges::copy( std::string_view( xSpec.m_bShort && std::is_integral_v<Number> ? "*.*h" : "*.*" ), pcEnd ).out;
        *pcEnd = xSpec.m_cConversion;

        char szDigits[FORMAT_MAX_NUMBER_WIDTH + 1];
        // A negative width would mean left alignment to snprintf, so -1 becomes 0. A negative
        // precision counts as left out, so -1 may pass.
        const int iLength =
            std::snprintf( szDigits, sizeof( szDigits ), szFormat, std::clamp( xSpec.m_iWidth, 0, FORMAT_MAX_NUMBER_WIDTH ),
                           std::min( xSpec.m_iPrecision, FORMAT_MAX_NUMBER_PRECISION ), xValue );
        // A failed snprintf gives a negative length, which has to become 0 before it turns into a
        // size_t.
        PutText( szDigits, std::clamp( iLength, 0, FORMAT_MAX_NUMBER_WIDTH ) );
    }

    // A width or a precision; -1 when there is none.
    static int ParseCount( const Char*& pxNext, Mireo_FormatSource& xArguments )
    {
        if ( *pxNext == '*' )
        {
            MIREO_ASSERT( false, "This format specifier is no longer supported." );
            xArguments.Take<int>(); // or the conversion would take it for its own
            ++pxNext;
        }

        // The first digit lifts -1 to 0, so "12" goes through 1 to 12. The cut at each step keeps
        // the product at 10000009 or less, well inside an int.
        int iCount = -1;
        for ( ; *pxNext >= '0' && *pxNext <= '9'; ++pxNext )
            iCount = std::min( std::max( iCount, 0 ) * 10 + ( *pxNext - '0' ), FORMAT_MAX_COUNT );
        return iCount;
    }

    // From behind the percent sign to behind the conversion character, but never past the terminator.
    static Mireo_FormatSpecification Parse( const Char*& pxNext, Mireo_FormatSource& xArguments )
    {
        Mireo_FormatSpecification xSpec;
        // The terminator isn't part of the string_view, so the loop also ends at the end of the
        // format.
        for ( size_t uFlag; ( uFlag = FORMAT_FLAGS.find( Narrow( *pxNext ) ) ) != std::string_view::npos; ++pxNext )
            xSpec.m_uFlags |= 1u << uFlag;

        xSpec.m_iWidth = ParseCount( pxNext, xArguments );
        if ( *pxNext == '.' )
        {
            const bool bStar = *++pxNext == '*';
            // A point without digits means 0, but a point with a star leaves the precision unset,
            // so "%.*s" prints the whole text.
            xSpec.m_iPrecision = std::max( ParseCount( pxNext, xArguments ), bStar ? -1 : 0 );
        }

        for ( ; *pxNext == 'h' || *pxNext == 'l' || *pxNext == 'L'; ++pxNext )
            xSpec.m_bShort |= *pxNext == 'h';
        // At the terminator pxNext stays put, so that Print sees the end of the format as well.
        if ( *pxNext )
            xSpec.m_cConversion = Narrow( *pxNext++ );
        return xSpec;
    }

    // Gives the text behind the conversion.
    const Char* PrintConversion( const Char* pxPercent, Mireo_FormatSource& xArguments )
    {
        const Char* pxNext = pxPercent + 1;
        const Mireo_FormatSpecification xSpec = Parse( pxNext, xArguments );
        const size_t uSpecLength = pxNext - pxPercent;
        switch ( xSpec.m_cConversion )
        {
        // Print has just seen that there is room, so one Put needs no test.
        case '%': Put( '%' ); break;
        case 's': PutString( xArguments.Take<const Char*>(), xSpec ); break;
        case 'S': PutString( xArguments.Take<const OtherChar*>(), xSpec ); break;
        case 'c': PutCharacter<Char>( xArguments.TakeValue<int>(), xSpec ); break;
        case 'C': PutCharacter<OtherChar>( xArguments.TakeValue<int>(), xSpec ); break;
        case 'p': PutNumber( xArguments.TakeValue<const void*>(), xSpec, uSpecLength ); break;
        case 'd':
        case 'i':
        case 'o':
        case 'u':
        case 'x':
        case 'X': PutNumber( xArguments.TakeValue<int>(), xSpec, uSpecLength ); break;
        case 'e':
        case 'E':
        case 'f':
        case 'g':
        case 'G': PutNumber( xArguments.TakeValue<double>(), xSpec, uSpecLength ); break;
        case 'n':
            if ( int* const piCount = xArguments.TakeValue<int*>() )
                *piCount = static_cast<int>( m_uLength );
            break;
        // An unknown or unfinished conversion is printed as it was written, and takes no argument
        // of its own.
        default: PutText( pxPercent, uSpecLength ); break;
        }
        return pxNext;
    }

    Char* m_pxBuffer;
    size_t m_uSize;
    size_t m_uLength = 0;
};

template <class Char>
int InternalPrintfToBfr( Char* pxBfr, const Char* pxFormat, size_t uSize, bool bAlwaysTerminate, Mireo_FormatSource* pxArguments )
{
    if ( !MIREO_VERIFY( pxBfr && pxFormat, "Null pointer passed to InternalPrintfToBfr" ) )
        return 0;

    Mireo_Formatter<Char> xFormatter( pxBfr, uSize );
    xFormatter.Print( pxFormat, pxArguments );
    return xFormatter.Finish( bAlwaysTerminate );
}

template <class Char>
int PrintfUntyped( Char* pxBuffer, const Char* pxFormat, size_t uSize, bool bAlwaysTerminate, va_list xArguments )
{
    va_list xOwnArguments; // a parameter of this type has no usable address
    // Reading from a copy leaves the caller's list where it was.
    va_copy( xOwnArguments, xArguments );
    Mireo_FormatSource xSource( &xOwnArguments );
    const int iLength = InternalPrintfToBfr( pxBuffer, pxFormat, uSize, bAlwaysTerminate, &xSource );
    va_end( xOwnArguments );
    return iLength;
}
}

int VPrintfToBfr( char* szBuffer, const char* szFormat, size_t uSize, bool bAlwaysTerminate, Mireo_FormatArguments axArguments )
{
    Mireo_FormatSource xSource( axArguments );
    return InternalPrintfToBfr( szBuffer, szFormat, uSize, bAlwaysTerminate, &xSource );
}

int VPrintfToBfr( char* szBuffer, const char* szFormat, size_t uSize, bool bAlwaysTerminate, va_list xArguments )
{
    return PrintfUntyped( szBuffer, szFormat, uSize, bAlwaysTerminate, xArguments );
}

int VWPrintfToBfr( Mireo_UnicodeChar* wszBuffer, const Mireo_UnicodeChar* wszFormat, size_t uSize, bool bAlwaysTerminate,
                   Mireo_FormatArguments axArguments )
{
    Mireo_FormatSource xSource( axArguments );
    return InternalPrintfToBfr( wszBuffer, wszFormat, uSize, bAlwaysTerminate, &xSource );
}

int VWPrintfToBfr( Mireo_UnicodeChar* wszBuffer, const Mireo_UnicodeChar* wszFormat, size_t uSize, bool bAlwaysTerminate,
                   va_list xArguments )
{
    return PrintfUntyped( wszBuffer, wszFormat, uSize, bAlwaysTerminate, xArguments );
}

// Without a source a percent sign is an ordinary character, so texts that aren't formats can be
// copied with the same rules for cutting and terminating.
int CopyToBfr( char* szBuffer, const char* szText, size_t uSize, bool bAlwaysTerminate )
{
    return InternalPrintfToBfr( szBuffer, szText, uSize, bAlwaysTerminate, nullptr );
}

int WCopyToBfr( Mireo_UnicodeChar* wszBuffer, const Mireo_UnicodeChar* wszText, size_t uSize, bool bAlwaysTerminate )
{
    return InternalPrintfToBfr( wszBuffer, wszText, uSize, bAlwaysTerminate, nullptr );
}
