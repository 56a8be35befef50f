/*
 * Moves through a record in one of three modes, so that the same call reads, writes or measures.
 * The position changes only by way of Advance, which checks the room left and gives a pointer to
 * the bytes passed, or null after a failure or when measuring. Bytes and Skip build on it, and the
 * texts on those, either padded to 4 bytes or with a given number of characters. A failure stays
 * in m_bFailed, which Require tests again at each step.
 */
#include "Core/Mireo_RecordCursor.h"

namespace
{
constexpr size_t RECORD_TEXT_ALIGNMENT = 4;

// The characters that a text of this length takes with its terminator and padding.
template <class Char> constexpr size_t GetPaddedLength( size_t uLength )
{
    constexpr size_t uPerGroup = RECORD_TEXT_ALIGNMENT / sizeof( Char );
    // The + 1 keeps room for the terminator even when the text fills its groups: 3 chars take 4,
    // but 4 take 8.
    return ( uLength / uPerGroup + 1 ) * uPerGroup;
}

template <class Char> std::basic_string_view<Char> UpToTerminator( std::basic_string_view<Char> xText )
{
    return xText.substr( 0, xText.find( Char{} ) );
}
}

Mireo_RecordCursor Mireo_RecordCursor::Writer( std::vector<uint8_t>& aucBytes )
{
    Mireo_RecordCursor xWriter( Mode::Write, nullptr, MAX_SIZE );
    // The vector is borrowed and must outlive the writer. Its size serves as the position.
    xWriter.m_paucGrowing = &aucBytes;
    return xWriter;
}

uint32_t Mireo_RecordCursor::Count( size_t uHave, size_t uLeastBytesEach )
{
    uint32_t uCount = static_cast<uint32_t>( uHave );
    Field( uCount );
    // After a failed read CheckCount is false too, so the caller gets 0 and loops over nothing.
    return !IsReading() || CheckCount( uCount, uLeastBytesEach ) ? uCount : 0;
}

bool Mireo_RecordCursor::CheckCount( size_t uCount, size_t uLeastBytesEach )
{
    // Dividing can't overflow as a product could. With 10 bytes left and 4 for each, 2 pass and 3
    // fail.
    return Require( uCount <= GetBytesLeft() / std::max<size_t>( uLeastBytesEach, 1 ) );
}

void Mireo_RecordCursor::Text( std::string& xText )
{
    if ( IsReading() )
        xText = ReadText();
    else
        WriteText( xText );
}

void Mireo_RecordCursor::Text( std::u16string& xText )
{
    if ( !IsReading() )
        return WriteText( xText );

    xText.clear();
    // Read gives 0 after a failure, which also ends a text without a terminator. Going by single
    // characters copes with odd addresses.
    while ( const char16_t cNext = Read<char16_t>() )
        xText += cNext;
    Skip( ( GetPaddedLength<char16_t>( xText.size() ) - xText.size() - 1 ) * sizeof( char16_t ) );
    if ( m_bFailed )
        xText.clear();
}

void Mireo_RecordCursor::CountedText( std::string& xText )
{
    SizedText( xText, Count( xText.size() + 1, sizeof( char ) ) );
}

void Mireo_RecordCursor::CountedText( std::u16string& xText )
{
    SizedText( xText, Count( xText.size() + 1, sizeof( char16_t ) ) );
}

void Mireo_RecordCursor::FixedText( std::string& xText, size_t uCharacters )
{
    SizedText( xText, uCharacters );
}

void Mireo_RecordCursor::FixedText( std::u16string& xText, size_t uCharacters )
{
    SizedText( xText, uCharacters );
}

void Mireo_RecordCursor::Bytes( void* pData, size_t uSize )
{
    // An empty vector may give a null pData, which memcpy must not get even for 0 bytes.
    if ( uSize == 0 )
        return;

    uint8_t* const pucRecord = Advance( uSize );
    if ( IsReading() && pucRecord )
        std::memcpy( pData, pucRecord, uSize );
    else if ( IsReading() )
        std::memset( pData, 0, uSize );
    else if ( pucRecord )
        std::memcpy( pucRecord, pData, uSize );
}

void Mireo_RecordCursor::Skip( size_t uBytes )
{
    uint8_t* const pucRecord = Advance( uBytes );
    if ( pucRecord && !IsReading() )
        std::memset( pucRecord, 0, uBytes );
}

const char* Mireo_RecordCursor::ReadText()
{
    if ( !Require( IsReading() && GetBytesLeft() > 0 ) )
        return "";

    // Without a terminator the length is all that is left, and the padded length more than that.
    const char* const szText = reinterpret_cast<const char*>( m_pucData + m_uPosition );
    const size_t uLength = UpToTerminator( std::string_view( szText, GetBytesLeft() ) ).size();
    return Advance( GetPaddedLength<char>( uLength ) ) ? szText : "";
}

std::span<const uint8_t> Mireo_RecordCursor::ReadBytes( size_t uSize )
{
    // The result can be ignored: once the cursor has failed, Advance gives null for any size.
    Require( IsReading() );
    const uint8_t* const pucBytes = Advance( uSize );
    return { pucBytes, pucBytes ? uSize : 0 };
}

Mireo_RecordCursor Mireo_RecordCursor::SubCursor( size_t uSize )
{
    Mireo_RecordCursor xPart = Reader( ReadBytes( uSize ) );
    // A refused part is an empty reader, which would otherwise look like a valid one of 0 bytes.
    xPart.m_bFailed = m_bFailed;
    return xPart;
}

void Mireo_RecordCursor::WriteText( std::string_view xText )
{
    WritePaddedText( xText );
}

void Mireo_RecordCursor::WriteText( std::u16string_view xText )
{
    WritePaddedText( xText );
}

void Mireo_RecordCursor::Patch( size_t uPosition, uint32_t uWord )
{
    // Subtracting after the first test avoids overflow. At position 8 a word at 4 fits, but one at
    // 5 has only 3 bytes.
    const bool bWritten = uPosition <= GetPosition() && sizeof( uWord ) <= GetPosition() - uPosition;
    if ( Require( !IsReading() && bWritten ) && m_eMode == Mode::Write )
        std::memcpy( ( m_paucGrowing ? m_paucGrowing->data() : m_pucData ) + uPosition, &uWord, sizeof( uWord ) );
}

uint8_t* Mireo_RecordCursor::Advance( size_t uBytes )
{
    // Only the first failure is recorded. One that comes from CheckCount or Fail leaves this at 0.
    if ( !m_bFailed && uBytes > GetBytesLeft() )
        m_uBytesRefused = static_cast<uint32_t>( std::min( uBytes, MAX_SIZE ) );
    if ( !Require( uBytes <= GetBytesLeft() ) )
        return nullptr;

    const uint32_t uStart = GetPosition();
    if ( m_paucGrowing )
    {
        // Growing may move the storage, so the pointer is taken afterwards and holds only until
        // the next resize.
        m_paucGrowing->resize( uStart + uBytes );
        return m_paucGrowing->data() + uStart;
    }
    m_uPosition += static_cast<uint32_t>( uBytes );
    // A meter has no data: its position has moved, but null tells Bytes and Skip to copy nothing.
    return m_pucData ? m_pucData + uStart : nullptr;
}

void Mireo_RecordCursor::ZeroNonFinite( void* pFloats, size_t uBytes )
{
    uint8_t* const pucFloats = static_cast<uint8_t*>( pFloats );
    // Goes float by float whatever the field's type, so one bad component of a vector becomes 0
    // and the others stay.
    for ( size_t uOffset = 0; uOffset < uBytes; uOffset += sizeof( float ) )
    {
        float fValue;
        std::memcpy( &fValue, pucFloats + uOffset, sizeof( float ) );
        if ( !std::isfinite( fValue ) ) [[unlikely]]
        {
            std::memset( pucFloats + uOffset, 0, sizeof( float ) );
            m_bReadNonFinite = true;
        }
    }
}

// Exactly uCharacters: as much of the text as leaves room for a terminator, then zeros.
template <class Char> void Mireo_RecordCursor::WriteCharacters( std::basic_string_view<Char> xText, size_t uCharacters )
{
    // With 4 characters, "abcdef" becomes "abc" and one zero, and "ab" gets two zeros.
    xText = xText.substr( 0, uCharacters > 0 ? uCharacters - 1 : 0 );
    WriteArray( xText );
    Skip( ( uCharacters - xText.size() ) * sizeof( Char ) );
}

template <class Char> void Mireo_RecordCursor::WritePaddedText( std::basic_string_view<Char> xText )
{
    // A zero within would end the text early for a reader, which would then take the rest for the
    // next field.
    xText = UpToTerminator( xText );
    WriteCharacters( xText, GetPaddedLength<Char>( xText.size() ) );
}

template <class Char> void Mireo_RecordCursor::SizedText( std::basic_string<Char>& xText, size_t uCharacters )
{
    if ( !IsReading() )
        return WriteCharacters<Char>( xText, uCharacters );

    xText.clear();
    // The check comes before the resize, so a corrupt count allocates nothing. 0 must leave here,
    // as uCharacters - 1 would wrap.
    if ( !CheckCount( uCharacters, sizeof( Char ) ) || uCharacters == 0 )
        return;
    xText.resize( uCharacters );
    Array( std::span( xText ) );
    // Without a terminator the last character is dropped: "abcd" read as 4 characters gives "abc".
    xText.resize( std::min( xText.find( Char{} ), uCharacters - 1 ) );
}
