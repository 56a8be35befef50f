#pragma once

// The engine's formatter, for 8-bit and 16-bit texts, and small text helpers. Sizes are counted in characters of the buffer's own
// width, terminator included; nothing writes past them or allocates, but for what returns a Mireo_HeapText. Any thread may call.
//
// Formats are those of printf, but for:
//     %s %c   a text or character of the output's width; %S %C one of the other width (above 255 becomes '?' in 8 bits)
//     %s      null prints "[NULL]"; the flag 0 fills with zeros BEHIND the text
//     %d ...  integers have 32 bits, whatever l, ll or L say; there is no z, and no * for width or precision
// Arguments keep their types, so a format from a text file that doesn't fit them is reported and can do no harm. Only the forms
// that take a va_list must trust their format.

#include "Core/Mireo_Types.h"

#include <concepts>
#include <cstdarg>
#include <initializer_list>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

// One argument of a format. Texts are borrowed.
struct Mireo_FormatArgument
{
    template <class T>
    requires std::integral<T> || std::is_enum_v<T> Mireo_FormatArgument( T xValue ) : m_xValue( static_cast<int>( xValue ) ) {}
    Mireo_FormatArgument( double dValue ) : m_xValue( dValue ) {}
    Mireo_FormatArgument( const char* szText ) : m_xValue( szText ) {}
    Mireo_FormatArgument( const Mireo_UnicodeChar* wszText ) : m_xValue( wszText ) {}
    Mireo_FormatArgument( const std::string& xText ) : m_xValue( xText.c_str() ) {}
    Mireo_FormatArgument( const std::u16string& xText ) : m_xValue( xText.c_str() ) {}
    Mireo_FormatArgument( int* piCount ) : m_xValue( piCount ) {}
    Mireo_FormatArgument( const void* pAddress ) : m_xValue( pAddress ) {}
    Mireo_FormatArgument( std::nullptr_t ) {}

    std::variant<std::monostate, int, double, const char*, const Mireo_UnicodeChar*, int*, const void*> m_xValue;
};

using Mireo_FormatArguments = std::initializer_list<Mireo_FormatArgument>;

// All of these give the number of characters written, without the terminator. A text that fills the buffer loses its last
// character to the terminator with bAlwaysTerminate, and has no terminator without.
int VPrintfToBfr( char* szBuffer, const char* szFormat, size_t uSize, bool bAlwaysTerminate, Mireo_FormatArguments axArguments );
int VPrintfToBfr( char* szBuffer, const char* szFormat, size_t uSize, bool bAlwaysTerminate, va_list xArguments );
int VWPrintfToBfr( Mireo_UnicodeChar* wszBuffer, const Mireo_UnicodeChar* wszFormat, size_t uSize, bool bAlwaysTerminate,
                   Mireo_FormatArguments axArguments );
int VWPrintfToBfr( Mireo_UnicodeChar* wszBuffer, const Mireo_UnicodeChar* wszFormat, size_t uSize, bool bAlwaysTerminate,
                   va_list xArguments );
int CopyToBfr( char* szBuffer, const char* szText, size_t uSize, bool bAlwaysTerminate = true );
int WCopyToBfr( Mireo_UnicodeChar* wszBuffer, const Mireo_UnicodeChar* wszText, size_t uSize, bool bAlwaysTerminate = true );

template <class... Args>
int PrintfToBfr( char* szBuffer, const char* szFormat, size_t uSize, bool bAlwaysTerminate, Args&&... axArguments )
{
    return VPrintfToBfr( szBuffer, szFormat, uSize, bAlwaysTerminate, Mireo_FormatArguments{ axArguments... } );
}

template <class... Args>
int WPrintfToBfr( Mireo_UnicodeChar* wszBuffer, const Mireo_UnicodeChar* wszFormat, size_t uSize, bool bAlwaysTerminate,
                  Args&&... axArguments )
{
    return VWPrintfToBfr( wszBuffer, wszFormat, uSize, bAlwaysTerminate, Mireo_FormatArguments{ axArguments... } );
}

using Mireo_HeapText = std::unique_ptr<char[]>;

class Mireo_String
{
public:
    // The usual case, in either width: an array that knows its size, always terminated.
    template <class... Args> static int Format( std::span<char> acBuffer, const char* szFormat, Args&&... axArguments )
    {
        return PrintfToBfr( acBuffer.data(), szFormat, acBuffer.size(), true, axArguments... );
    }
    template <class... Args>
    static int Format( std::span<Mireo_UnicodeChar> awcBuffer, const Mireo_UnicodeChar* wszFormat, Args&&... axArguments )
    {
        return WPrintfToBfr( awcBuffer.data(), wszFormat, awcBuffer.size(), true, axArguments... );
    }
    static int Copy( std::span<char> acBuffer, const char* szText )
    {
        return CopyToBfr( acBuffer.data(), szText, acBuffer.size() );
    }
    static int Copy( std::span<Mireo_UnicodeChar> awcBuffer, const Mireo_UnicodeChar* wszText )
    {
        return WCopyToBfr( awcBuffer.data(), wszText, awcBuffer.size() );
    }

    // Only A to Z have a case here, whatever the locale.
    template <class Char> static constexpr Char ToLower( Char c )
    {
        return c >= 'A' && c <= 'Z' ? static_cast<Char>( c - 'A' + 'a' ) : c;
    }
    static int CompareIgnoreCase( std::string_view xA, std::string_view xB ); // below, at or above 0
    static int CompareIgnoreCase( std::u16string_view xA, std::u16string_view xB );
    static bool EqualsIgnoreCase( std::string_view xA, std::string_view xB )
    {
        return xA.size() == xB.size() && CompareIgnoreCase( xA, xB ) == 0;
    }

    // White space, a sign, the number, then the end or white space. The result is written only on success.
    // Integers are decimal without a leading zero, or hexadecimal after "0x", and wrap. Floats have no exponent, and may end in
    // f.
    static bool StringToInt( const char* szToConvert, int& iResult );
    static bool WideStringToInt( const Mireo_UnicodeChar* wszToConvert, int& iResult );
    static bool StringToFloat( const char* szToConvert, float& fResult );

    enum TrimFlags
    {
        TRIM_LEADING = 1,  // by returning a later pointer; null when nothing is left
        TRIM_TRAILING = 2, // by writing terminators
        TRIM_BOTH = TRIM_LEADING | TRIM_TRAILING
    };
    static Mireo_UnicodeChar* TrimWide( Mireo_UnicodeChar* wszText, int iFlags ); // null for a null or empty text

    // Without the double quotes around it, if it has those and no others.
    static const Mireo_UnicodeChar* UnquoteWide( const Mireo_UnicodeChar* wszText, int& iLength );

    // Null for a null text. A null replacement is an empty one.
    static Mireo_HeapText Duplicate( const char* szText );
    static Mireo_HeapText Replace( const char* szText, size_t uToReplaceStart, size_t uToReplaceLen, const char* szReplacement );
    static Mireo_HeapText ReplaceFirst( const char* szText, const char* szSearch, const char* szReplacement );

    // Sequences of up to three bytes. Terminates, and gives the number of characters.
    static int DecodeUTF8( const char* pcSource, Mireo_UnicodeChar* wszBuffer, size_t uSize );
};
