#pragma once

// The format that resource files, save blocks and profiles share. All numbers are little-endian.
//
//     file    "Mireo   ", chunks, a tag of zero          (or all of that as a Huffman package: Mireo_Huffman.h)
//     chunk   tag, size, version, flags, the tag's extra words, body

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

class Mireo_RecordCursor;

inline constexpr std::string_view MIREO_FILE_SIGNATURE = "Mireo   ";
inline constexpr uint32_t MIREO_FILE_SIGNATURE_SIZE = MIREO_FILE_SIGNATURE.size();
inline constexpr uint32_t MIREO_CHUNK_TAG_END = 0;
inline constexpr int MIREO_CHUNK_FILEINFO_VERSION = 0;

bool Mireo_BeginsWithSignature( std::span<const uint8_t> aucFile, std::string_view xSignature ); // in any case

// Only the five letters count, in any case; so a package passes too.
bool Mireo_HasFileSignature( std::span<const uint8_t> aucFile );

constexpr uint32_t Mireo_ChunkTag( const char ( &szTag )[5] )
{
    return uint8_t( szTag[0] ) | uint8_t( szTag[1] ) << 8 | uint8_t( szTag[2] ) << 16 | uint32_t( uint8_t( szTag[3] ) ) << 24;
}

struct Mireo_ChunkHeader
{
    static constexpr uint32_t SIZE = 16; // in the file, without extra words
    static constexpr int MAX_EXTRA_WORDS = 12;

    uint32_t m_uTag = MIREO_CHUNK_TAG_END;
    uint32_t m_uSize = 0; // from the tag's first byte to the body's last
    int32_t m_iVersion = 0;
    uint32_t m_uFlags = 0;
    uint32_t m_auExtra[MAX_EXTRA_WORDS] = {}; // the words at offsets 16, 20 ...; unchecked, like all that comes from a file

    void Fields( Mireo_RecordCursor& xRecord, int iExtraWords = 0 );

    float GetExtraFloat( int iWord ) const; // 0 in place of an infinity or not-a-number
    std::string GetTagText() const { return { reinterpret_cast<const char*>( &m_uTag ), sizeof( m_uTag ) }; }
};
