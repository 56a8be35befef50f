#pragma once

// Reads, writes or measures a record, so that one list of fields serves all three. Everything is little-endian and unpadded.
//
//     void Tovak_Waypoint::Fields( Mireo_RecordCursor& xRecord )
//     {
//         if ( xRecord.Version( 2 ) > 2 )
//             return xRecord.Fail();
//         xRecord.Field( m_uGuid, m_xPosition, m_afTimes );
//         xRecord.Flag( m_bActive );
//         xRecord.Text( m_xName );
//         xRecord.CountedArray( m_axLinks );
//     }
//
// A field is a number, an enum with a fixed type, a maths type, an object with such a Fields function, or a C array or std::array
// of fields. Code that goes one way only has Read<T>() and Write( value ).
//
// A cursor never leaves its bytes, and allocates nothing for a count that the bytes left can't hold. After its first failure
// every read gives zero or nothing and every write is dropped, so one look at HasFailed at the end is enough. A float that is not
// finite is read as 0. The cursor reports nothing itself: its user knows what to say. A copy goes on from the same place on its
// own.

#include "Core/Mireo_Maths.h"

#include <algorithm>
#include <array>
#include <bit>
#include <concepts>
#include <cstdint>
#include <cstring>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

static_assert( std::endian::native == std::endian::little, "numbers are copied as they lie in memory" );

template <class T, class... Choices>
concept Mireo_OneOf = ( std::same_as<T, Choices> || ... );

template <class T>
concept Mireo_FloatField =
    Mireo_OneOf<T, float, Mireo_Vector_2, Mireo_Vector_3, Mireo_Euler_3, Mireo_Quat, Mireo_Matrix_3x3, Mireo_AABB>;

// Not size_t, which would slip in as 8 bytes (a real 64-bit field is a long long), and only enums that can hold any value read.
template <class T>
concept Mireo_IntegerField = (std::integral<T> && !Mireo_OneOf<T, bool, long, unsigned long>) ||
                             ( std::is_enum_v<T> && requires { T{ std::underlying_type_t<T>{} }; } );

// Lies in memory as it does in a record.
template <class T>
concept Mireo_PlainField = Mireo_FloatField<T> || Mireo_IntegerField<T>;

class Mireo_RecordCursor
{
public:
    // The bytes are borrowed, and may lie at any address.
    static Mireo_RecordCursor Reader( std::span<const uint8_t> aucBytes ) { return Reader( aucBytes.data(), aucBytes.size() ); }
    static Mireo_RecordCursor Reader( const void* pData, size_t uSize )
    {
        return { Mode::Read, const_cast<void*>( pData ), uSize };
    }
    static Mireo_RecordCursor Writer( void* pData, size_t uSize ) { return { Mode::Write, pData, uSize }; }
    static Mireo_RecordCursor Writer( std::vector<uint8_t>& aucBytes ); // appends; its positions are those of the vector
    static Mireo_RecordCursor Meter() { return { Mode::Measure, nullptr, MAX_SIZE }; } // GetPosition is the size afterwards

    bool IsReading() const { return m_eMode == Mode::Read; }
    bool HasFailed() const { return m_bFailed; }
    bool HasReadNonFinite() const { return m_bReadNonFinite; } // no failure by itself
    void Fail() { m_bFailed = true; }                          // for a value that the user can't accept

    uint32_t GetPosition() const { return m_paucGrowing ? static_cast<uint32_t>( m_paucGrowing->size() ) : m_uPosition; }
    uint32_t GetBytesLeft() const { return m_bFailed ? 0 : m_uSize - GetPosition(); }
    uint32_t GetBytesRefused() const { return m_uBytesRefused; } // of the field that did not fit

    // ---- Both ways ----

    template <class... T> void Field( T&... axValues ) { ( OneField( axValues ), ... ); }

    // A value that is kept in another type than the record's: FieldAs<uint8_t>( m_iTeam ), FieldAs<int32_t>( m_eState ).
    template <Mireo_PlainField Stored, class T> void FieldAs( T& xValue )
    {
        if ( IsReading() )
            xValue = static_cast<T>( Read<Stored>() );
        else
            Write( static_cast<Stored>( xValue ) );
    }

    void Flag( bool& bValue ) { FieldAs<uint32_t>( bValue ); }
    void ByteFlag( bool& bValue ) { FieldAs<uint8_t>( bValue ); }

    // Writes the newest version, or gives the one that is read.
    uint32_t Version( uint32_t uNewest )
    {
        Field( uNewest );
        return uNewest;
    }

    // A fixed word, such as a trailer. False when another is read, which is no failure by itself.
    [[nodiscard]] bool Marker( uint32_t uWord ) { return Version( uWord ) == uWord && !m_bFailed; }

    // A 32-bit count: writes uHave, or gives the one that is read; 0 and a failure when the bytes left can't hold so many.
    uint32_t Count( size_t uHave, size_t uLeastBytesEach );

    // Whether the bytes left hold so many, for a count that came another way. If not, the cursor fails.
    bool CheckCount( size_t uCount, size_t uLeastBytesEach );

    // Fields in a row, without a count.
    template <class T, size_t uEXTENT> void Array( std::span<T, uEXTENT> axValues );

    // The same for a vector, which reading sizes to uCount; after a failure it is empty.
    template <class T> void Array( std::vector<T>& axValues, size_t uCount );

    template <class T> void CountedArray( std::vector<T>& axValues ) { Array( axValues, Count( axValues.size(), 1 ) ); }

    // Zero-terminated, then filled with zeros to a multiple of 4 bytes.
    void Text( std::string& xText );
    void Text( std::u16string& xText );

    // A 32-bit count of characters that includes the terminator, then those; no padding.
    void CountedText( std::string& xText );
    void CountedText( std::u16string& xText );

    // Exactly uCharacters, the last of them a terminator at the latest; a longer text is cut.
    void FixedText( std::string& xText, size_t uCharacters );
    void FixedText( std::u16string& xText, size_t uCharacters );

    // The whole array, with zeros behind the text: what was left in it from earlier texts reaches no file and no peer.
    template <Mireo_OneOf<char, char16_t> Char, size_t uCHARACTERS> void FixedText( Char ( &szText )[uCHARACTERS] );

    void Bytes( void* pData, size_t uSize ); // as they are, unchecked
    void Skip( size_t uBytes );              // writes zeros
    void Align( size_t uMultiple ) { Skip( ( uMultiple - GetPosition() % uMultiple ) % uMultiple ); }

    // ---- Reading only; any other cursor fails ----

    template <class T> [[nodiscard]] T Read()
    {
        T xValue{};
        if ( Require( IsReading() ) )
            Field( xValue );
        return xValue;
    }
    template <class T> [[nodiscard]] T Peek() const { return Mireo_RecordCursor( *this ).Read<T>(); }
    [[nodiscard]] bool ReadFlag() { return Read<uint32_t>() != 0; }
    [[nodiscard]] uint32_t ReadCount( size_t uLeastBytesEach )
    {
        return Require( IsReading() ) ? Count( 0, uLeastBytesEach ) : 0;
    }

    template <class T> [[nodiscard]] std::vector<T> ReadArray( size_t uCount )
    {
        std::vector<T> axValues;
        if ( Require( IsReading() ) )
            Array( axValues, uCount );
        return axValues;
    }

    // These two point into the cursor's bytes. The text is in the form of Text, terminated, and never null.
    const char* ReadText();
    std::span<const uint8_t> ReadBytes( size_t uSize );

    // A reader of the next uSize bytes, which this one skips. Its failures are its own; it starts failed if they aren't there.
    [[nodiscard]] Mireo_RecordCursor SubCursor( size_t uSize );

    // ---- Writing and measuring only; a reader fails ----

    template <class T> void Write( const T& xValue )
    {
        if ( Require( !IsReading() ) )
            Field( const_cast<T&>( xValue ) );
    }

    // A vector, span or array of fields, without a count.
    template <class Range> void WriteArray( const Range& axValues )
    {
        using Element = std::remove_cvref_t<decltype( *std::data( axValues ) )>;
        if ( Require( !IsReading() ) )
            Array( std::span( const_cast<Element*>( std::data( axValues ) ), std::size( axValues ) ) );
    }

    // In the form of Text; they end at a zero within.
    void WriteText( std::string_view xText );
    void WriteText( std::u16string_view xText );
    void WriteBytes( std::span<const uint8_t> aucBytes ) { WriteArray( aucBytes ); }

    // Replaces a word that was written earlier, such as a size that wasn't known yet.
    void Patch( size_t uPosition, uint32_t uWord );

private:
    enum class Mode : uint8_t
    {
        Read,
        Write,
        Measure
    };

    static constexpr size_t MAX_SIZE = INT32_MAX; // so that every position fits an int

    Mireo_RecordCursor( Mode eMode, void* pData, size_t uSize )
        : m_pucData( static_cast<uint8_t*>( pData ) ), m_uSize( static_cast<uint32_t>( std::min( uSize, MAX_SIZE ) ) ),
          m_eMode( eMode )
    {
    }

    // Fails unless the condition holds. False after any failure.
    bool Require( bool bCondition )
    {
        m_bFailed |= !bCondition;
        return !m_bFailed;
    }

    // Moves on, and gives the bytes passed: null after a failure, and for a meter.
    uint8_t* Advance( size_t uBytes );
    void ZeroNonFinite( void* pFloats, size_t uBytes );

    template <class T> void OneField( T& xValue );
    template <class T, size_t uCOUNT> void OneField( T ( &axValues )[uCOUNT] ) { Array( std::span( axValues ) ); }
    template <class T, size_t uCOUNT> void OneField( std::array<T, uCOUNT>& axValues ) { Array( std::span( axValues ) ); }

    template <class Char> void WriteCharacters( std::basic_string_view<Char> xText, size_t uCharacters );
    template <class Char> void WritePaddedText( std::basic_string_view<Char> xText );
    template <class Char> void SizedText( std::basic_string<Char>& xText, size_t uCharacters );

    uint8_t* m_pucData;
    std::vector<uint8_t>* m_paucGrowing = nullptr; // in place of data and position
    uint32_t m_uSize;
    uint32_t m_uPosition = 0;
    uint32_t m_uBytesRefused = 0;
    Mode m_eMode;
    bool m_bFailed = false;
    bool m_bReadNonFinite = false;
};

template <class T> void Mireo_RecordCursor::OneField( T& xValue )
{
    if constexpr ( Mireo_PlainField<T> )
    {
        Array( std::span( &xValue, 1 ) );
    }
    else
    {
        static_assert(
            requires { xValue.Fields( *this ); }, "not a field: a bool needs Flag, a string Text, a size_t or an enum "
                                                  "without a fixed type FieldAs, a constant Write" );
        xValue.Fields( *this );
    }
}

template <class T, size_t uEXTENT> void Mireo_RecordCursor::Array( std::span<T, uEXTENT> axValues )
{
    if constexpr ( Mireo_PlainField<T> )
    {
        Bytes( axValues.data(), axValues.size_bytes() );
        if ( Mireo_FloatField<T> && IsReading() )
            ZeroNonFinite( axValues.data(), axValues.size_bytes() );
    }
    else
    {
        for ( T& xValue : axValues )
            OneField( xValue );
    }
}

template <class T> void Mireo_RecordCursor::Array( std::vector<T>& axValues, size_t uCount )
{
    if ( !IsReading() )
    {
        if ( Require( uCount <= axValues.size() ) )
            Array( std::span( axValues.data(), uCount ) );
        return;
    }

    axValues.clear();
    if ( !CheckCount( uCount, Mireo_PlainField<T> ? sizeof( T ) : 1 ) )
        return;

    if constexpr ( Mireo_PlainField<T> )
    {
        axValues.resize( uCount );
        Array( std::span( axValues ) );
    }
    else
    {
        // Their size in the record isn't known: grow only with what is really there.
        while ( axValues.size() < uCount && !m_bFailed )
            OneField( axValues.emplace_back() );
        if ( m_bFailed )
            axValues.clear();
    }
}

template <Mireo_OneOf<char, char16_t> Char, size_t uCHARACTERS>
void Mireo_RecordCursor::FixedText( Char ( &szText )[uCHARACTERS] )
{
    if ( IsReading() )
        Field( szText );
    Char* const pxEnd = std::find( szText, szText + uCHARACTERS - 1, Char{} );
    if ( IsReading() )
    {
        std::fill( pxEnd, szText + uCHARACTERS, Char{} );
    }
    else
    {
        Array( std::span( szText, pxEnd ) );
        Skip( ( szText + uCHARACTERS - pxEnd ) * sizeof( Char ) );
    }
}
