#pragma once

// Values of up to 32 bits in a row of bytes, without gaps: each byte is filled from its top, and each value goes highest bit
// first.

#include <cstdint>
#include <span>
#include <vector>

class Mireo_BitPacker
{
public:
    explicit Mireo_BitPacker( uint32_t uBufferSize ) : m_aucBuffer( uBufferSize ) {} // in bytes; it allocates only here
    void Reset();

    // Keeps whole bytes at the start, which SetByte may fill at any time. Once, before anything is packed.
    void SkipBytes( uint32_t uNumBytes );
    void SetByte( uint32_t uByte, uint8_t ucValue );

    // A value that doesn't fit is reported and cut. Bits beyond the buffer are counted, but dropped.
    void Pack( uint32_t uValue, uint32_t uNumBits );

    uint32_t GetNumBitsWritten() const { return m_uNextBitToWrite; } // skipped bytes count
    bool HasOverflowed() const { return GetNumBytesWritten() > m_aucBuffer.size(); }
    std::span<const uint8_t> GetData() const; // reports an overflow, and never reaches past the buffer

private:
    uint32_t GetNumBytesWritten() const { return ( m_uNextBitToWrite + 7 ) / 8; }

    std::vector<uint8_t> m_aucBuffer; // zero beyond what is written
    uint32_t m_uNextBitToWrite = 0;
    uint32_t m_uBytesSkipped = 0;
};

// Reads them back from borrowed bytes. Asking for more than is left is reported, gives 0 and leaves nothing to read.
class Mireo_BitUnpacker
{
public:
    Mireo_BitUnpacker( const void* pData, uint32_t uNumBytes )
        : m_pucData( static_cast<const uint8_t*>( pData ) ), m_uNumBitsRemaining( uNumBytes * 8 )
    {
    }
    explicit Mireo_BitUnpacker( std::span<const uint8_t> aucData )
        : Mireo_BitUnpacker( aucData.data(), static_cast<uint32_t>( aucData.size() ) )
    {
    }

    uint32_t Unpack( uint32_t uNumBitsToUnpack );
    uint32_t Peek( uint32_t uNumBits ) const { return Mireo_BitUnpacker( *this ).Unpack( uNumBits ); }

    uint32_t GetNumBitsRemaining() const { return m_uNumBitsRemaining; }
    uint32_t GetNumBitsRead() const { return m_uPosition; }
    bool HasFailed() const { return m_bFailed; } // some value was not there

private:
    const uint8_t* m_pucData;
    uint32_t m_uNumBitsRemaining;
    uint32_t m_uPosition = 0;
    bool m_bFailed = false;
};
