#pragma once

// An owned 8-bit name or path. It takes null for an empty text, and never gives null.

#include <string>
#include <string_view>

class Mireo_CharString
{
public:
    Mireo_CharString() = default;
    Mireo_CharString( const char* szText ) : m_xText( szText ? szText : "" ) {}
    explicit Mireo_CharString( std::string_view xText ) : m_xText( xText ) {}

    void Assign( const char* szText ) { *this = szText; }
    void Append( std::string_view xText ) { m_xText += xText; }
    bool Reserve( size_t uMoreBytes ); // false, and unchanged, when there is no memory
    void Free() { std::string().swap( m_xText ); }

    const char* GetString() const { return m_xText.c_str(); }
    int GetLength() const { return static_cast<int>( m_xText.size() ); }
    bool IsEmpty() const { return m_xText.empty(); }
    operator std::string_view() const { return m_xText; }

    bool operator==( const Mireo_CharString& ) const = default;
    bool EqualsIgnoreCase( std::string_view xOther ) const;

    // "a\b/c.d.e" gives "a\b", "c.d" and "e". A part that is missing is empty; each output may be null, or this string.
    void SplitPath( Mireo_CharString* pxDirectory, Mireo_CharString* pxName, Mireo_CharString* pxExtension ) const;

private:
    std::string m_xText;
};
