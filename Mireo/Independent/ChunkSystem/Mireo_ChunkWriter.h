#pragma once

// Builds a chunked file in memory, and fills in the sizes by itself.
//
//     Mireo_ChunkWriter xFile;
//     xFile.Begin( "MTRL", 1, 0, { axMaterials.size() } );
//     for ( const Material& xMaterial : axMaterials )
//         xFile.I32( xMaterial.m_iTexture ).U32( xMaterial.m_uFlags ).U32( xMaterial.m_uSurface );
//     xFile.End();
//     xFile.Save( "Environments\\Level01a.pc" );

#include "ChunkSystem/Mireo_ChunkHeader.h"
#include "Core/Mireo_RecordCursor.h"

#include <bit>
#include <concepts>
#include <initializer_list>
#include <optional>
#include <vector>

class Mireo_ChunkWriter
{
public:
    // An extra word of a header: any whole number, or a float.
    struct Word
    {
        Word( std::integral auto iValue ) : m_uBits( static_cast<uint32_t>( iValue ) ) {}
        Word( float fValue ) : m_uBits( std::bit_cast<uint32_t>( fValue ) ) {}
        uint32_t m_uBits;
    };
    enum Form
    {
        PLAIN,
        PACKED
    };

    Mireo_ChunkWriter();
    Mireo_ChunkWriter( const Mireo_ChunkWriter& ) = delete;
    Mireo_ChunkWriter& operator=( const Mireo_ChunkWriter& ) = delete;

    // The chunk that tells the loading bar how long the file is; it comes first.
    Mireo_ChunkWriter& FileInfo();

    Mireo_ChunkWriter& Begin( const char ( &szTag )[5], int iVersion = 0, uint32_t uFlags = 0,
                              std::initializer_list<Word> axExtra = {} );
    Mireo_ChunkWriter& SetExtraWord( int iWord, Word xValue ); // of the open chunk, for what is known only after its body
    Mireo_ChunkWriter& End();

    Mireo_ChunkWriter& U8( uint8_t ucValue ) { return Field( ucValue ); }
    Mireo_ChunkWriter& U16( uint16_t usValue ) { return Field( usValue ); }
    Mireo_ChunkWriter& U32( uint32_t uValue ) { return Field( uValue ); }
    Mireo_ChunkWriter& I32( int32_t iValue ) { return Field( iValue ); }
    Mireo_ChunkWriter& Float( float fValue ) { return Field( fValue ); }
    Mireo_ChunkWriter& Bytes( std::span<const uint8_t> aucBytes ) { return Array( aucBytes ); }
    Mireo_ChunkWriter& Zeros( size_t uCount );
    Mireo_ChunkWriter& Pad();                                               // zeros, until the chunk is a multiple of 4 long
    Mireo_ChunkWriter& String( std::string_view xText );                    // with 1 to 4 zeros, to a multiple of 4
    Mireo_ChunkWriter& FixedString( std::string_view xText, size_t uSize ); // zeros fill the field; at least one
    Mireo_ChunkWriter& WideText( std::u16string_view xText );               // length, then characters; both with the terminator

    // Whatever the record cursor takes for a field: numbers, maths types, arrays, records with a Fields function.
    template <class... T> Mireo_ChunkWriter& Field( const T&... axValues )
    {
        ( m_xCursor.Write( axValues ), ... );
        return *this;
    }
    template <class Range> Mireo_ChunkWriter& Array( const Range& axValues ) // without a count
    {
        m_xCursor.WriteArray( axValues );
        return *this;
    }

    // Writes at the end of the file, for code that wants a cursor.
    Mireo_RecordCursor& GetCursor() { return m_xCursor; }

    // What is written between the two is preceded by its size in bytes, a 32-bit word. They may nest.
    Mireo_ChunkWriter& BeginSized();
    Mireo_ChunkWriter& EndSized();

    size_t GetSize() const { return m_aucBytes.size(); } // so far, with the signature

    // The whole file, with its end mark; reported and empty when something is still open or could not be written.
    std::vector<uint8_t> Finish( Form eForm = PLAIN ) const;
    bool Save( const char* szName, Form eForm = PLAIN ) const; // named as for Mireo_Os::WriteFile

private:
    size_t GetChunkStart();

    std::vector<uint8_t> m_aucBytes;
    Mireo_RecordCursor m_xCursor = Mireo_RecordCursor::Writer( m_aucBytes );
    std::optional<size_t> m_uChunkStart;  // of the open chunk
    std::optional<size_t> m_uTotalOffset; // of the file information's word
    std::vector<size_t> m_auSizeOffsets;  // of the open sized stretches, the innermost last
};
