/*
 * Moves values between integers and a row of bytes through a 64-bit window, so that a value may
 * start at any bit and spread over up to five bytes. The writer goes on counting after the buffer
 * is full, which is how GetData can tell that something was dropped.
 */
#include "Core/Mireo_BitPacker.h"

#include "Core/Mireo_Assert.h"

#include <algorithm>

namespace
{
constexpr uint32_t BITPACKER_MAX_BITS = 32;

constexpr uint32_t KeepLowBits( uint64_t uValue, uint32_t uNumBits )
{
    // The mask is made in 64 bits because keeping all 32 bits shifts by 32, which is undefined for
    // a 32-bit number.
    return static_cast<uint32_t>( uValue & ( ( uint64_t{ 1 } << uNumBits ) - 1 ) );
}
}

void Mireo_BitPacker::Reset()
{
    std::ranges::fill( m_aucBuffer, 0 );
    m_uNextBitToWrite = 0;
    m_uBytesSkipped = 0;
}

void Mireo_BitPacker::SkipBytes( uint32_t uNumBytes )
{
    if ( MIREO_VERIFY( m_uBytesSkipped == 0, "can only skip bytes once" ) &&
         MIREO_VERIFY( m_uNextBitToWrite == 0, "can only skip bytes at the beginning" ) &&
         MIREO_VERIFY( uNumBytes < m_aucBuffer.size(), "can't skip more than buffersize bytes" ) )
    {
        m_uBytesSkipped = uNumBytes;
        m_uNextBitToWrite = uNumBytes * 8;
    }
}

void Mireo_BitPacker::SetByte( uint32_t uByte, uint8_t ucValue )
{
    if ( MIREO_VERIFY( uByte < m_uBytesSkipped, "out of range - did you call SkipBytes?" ) )
        m_aucBuffer[uByte] = ucValue;
}

void Mireo_BitPacker::Pack( uint32_t uValue, uint32_t uNumBits )
{
    if ( !MIREO_VERIFY( uNumBits <= BITPACKER_MAX_BITS, "too many bits" ) )
        return;
    MIREO_ASSERT( KeepLowBits( uValue, uNumBits ) == uValue, "value out of range" );
    if ( uNumBits == 0 )
        return;

    // The top byte of the window lies over the byte being written.
    uint64_t uWindow = uint64_t{ KeepLowBits( uValue, uNumBits ) } << ( 64 - uNumBits - m_uNextBitToWrite % 8 );
    // Five bits 10110 at position 6 are shifted up by 64 - 5 - 6 = 53: the first byte gets 10 at
    // its bottom, the next 110 at its top. The OR relies on the bits not yet written being zero,
    // which Reset restores.
    for ( size_t uByte = m_uNextBitToWrite / 8; uWindow != 0 && uByte < m_aucBuffer.size(); ++uByte, uWindow <<= 8 )
        m_aucBuffer[uByte] |= static_cast<uint8_t>( uWindow >> 56 );
    m_uNextBitToWrite += uNumBits;
}

std::span<const uint8_t> Mireo_BitPacker::GetData() const
{
    if ( !MIREO_VERIFY( !HasOverflowed(), "bit packer overflowed" ) )
        return m_aucBuffer;
    return { m_aucBuffer.data(), GetNumBytesWritten() };
}

uint32_t Mireo_BitUnpacker::Unpack( uint32_t uNumBitsToUnpack )
{
    if ( !MIREO_VERIFY( uNumBitsToUnpack <= BITPACKER_MAX_BITS, "invalid unpack amount requested" ) ||
         !MIREO_VERIFY( uNumBitsToUnpack <= m_uNumBitsRemaining, "invalid unpack amount requested" ) )
    {
        // With nothing left, every later request for a bit fails too, so a caller can read a whole
        // row of values and ask HasFailed once.
        m_uNumBitsRemaining = 0;
        m_bFailed = true;
        return 0;
    }

    const uint32_t uEnd = m_uPosition + uNumBitsToUnpack;
    uint64_t uWindow = 0;
    uint32_t uByte = m_uPosition / 8;
    for ( ; uByte * 8 < uEnd; ++uByte )
        uWindow = ( uWindow << 8 ) | m_pucData[uByte];

    m_uPosition = uEnd;
    m_uNumBitsRemaining -= uNumBitsToUnpack;
    // Reading those five bits ends at bit 11 with two bytes in the window, so a shift by 16 - 11 =
    // 5 drops what follows them.
    return KeepLowBits( uWindow >> ( uByte * 8 - uEnd ), uNumBitsToUnpack );
}
