#include "FileAccess/Mireo_FileDecompress.h"

#include "Core/Mireo_Assert.h"

#include <algorithm>
#include <cstring>

namespace
{
constexpr uint64_t CODE_MASK = HuffmanPackage::CODE_SPACE - 1;

// Of a 64-bit window that begins on a byte, up to seven bits have been read already; the rest holds this many codes.
constexpr size_t CODES_PER_GROUP = ( 64 - 7 ) / HuffmanPackage::MAX_CODE_LENGTH;
}

bool Mireo_FileDecompress::Start( std::span<const uint8_t> aucPackage )
{
    *this = {};
    const std::optional<HuffmanPackage> xHeader = HuffmanPackage::Read( aucPackage );
    if ( !xHeader )
        return false;

    m_aucStream = aucPackage.subspan( HuffmanPackage::HEADER_SIZE, xHeader->CompressedDataSize );
    m_uSize = xHeader->UncompressedDataSize;
    for ( const HuffmanPackage::Code& xCode : xHeader->GetCodes() )
    {
        if ( xCode.m_usSymbol == HuffmanPackage::END_SYMBOL )
            continue;
        for ( size_t uIndex = xCode.m_usBits; uIndex < m_axTable.size(); uIndex += size_t{ 1 } << xCode.m_ucLength )
            m_axTable[uIndex] = { xCode.m_ucLength, static_cast<uint8_t>( xCode.m_usSymbol ) };
    }
    return true;
}

size_t Mireo_FileDecompress::Decode( std::span<uint8_t> aucDestination )
{
    const std::span<uint8_t> aucWanted = aucDestination.first( std::min( aucDestination.size(), m_uSize - m_uPosition ) );
    size_t uDecoded = DecodeInGroups( aucWanted );
    uDecoded += DecodeSingly( aucWanted.subspan( uDecoded ) );
    MIREO_ASSERT( uDecoded == aucWanted.size(), "Huffman stream ends before its data does" );
    m_uPosition += uDecoded;
    return uDecoded;
}

// The fast way, with one test for a whole group of codes. It stops short of every kind of end.
size_t Mireo_FileDecompress::DecodeInGroups( std::span<uint8_t> aucDestination )
{
    // Copies, since for all the compiler knows every byte that is written could change a member.
    const std::span<const uint8_t> aucStream = m_aucStream;
    const Entry* const pxTable = m_axTable.data();
    size_t uBitsRead = m_uBitsRead;

    size_t uDecoded = 0;
    uint64_t uWindow;
    while ( uDecoded + CODES_PER_GROUP <= aucDestination.size() && uBitsRead / 8 + sizeof( uWindow ) <= aucStream.size() )
    {
        std::memcpy( &uWindow, &aucStream[uBitsRead / 8], sizeof( uWindow ) );
        uWindow >>= uBitsRead % 8;

        size_t uGroupBits = 0;
        Entry xEntry;
#pragma GCC unroll CODES_PER_GROUP
        for ( size_t u = 0; u < CODES_PER_GROUP; ++u )
        {
            xEntry = pxTable[uWindow & CODE_MASK];
            aucDestination[uDecoded + u] = xEntry.m_ucByte;
            uWindow >>= xEntry.m_ucLength;
            uGroupBits += xEntry.m_ucLength;
        }
        if ( xEntry.m_ucLength == 0 ) // an end code doesn't move the window, so it is still there for the last look
            break;
        uBitsRead += uGroupBits;
        uDecoded += CODES_PER_GROUP;
    }
    m_uBitsRead = uBitsRead;
    return uDecoded;
}

size_t Mireo_FileDecompress::DecodeSingly( std::span<uint8_t> aucDestination )
{
    size_t uDecoded = 0;
    while ( uDecoded < aucDestination.size() )
    {
        const std::span<const uint8_t> aucRest = m_aucStream.subspan( m_uBitsRead / 8 );
        uint32_t uWindow = 0;
        std::memcpy( &uWindow, aucRest.data(), std::min( sizeof( uWindow ), aucRest.size() ) );

        const Entry xEntry = m_axTable[uWindow >> m_uBitsRead % 8 & CODE_MASK];
        if ( xEntry.m_ucLength == 0 || m_uBitsRead + xEntry.m_ucLength > m_aucStream.size() * 8 )
            break;
        aucDestination[uDecoded++] = xEntry.m_ucByte;
        m_uBitsRead += xEntry.m_ucLength;
    }
    return uDecoded;
}
