#pragma once

// The memory that a save is written into: a chunked file's signature, then whatever is added. It grows and never shrinks, so
// that saving again allocates nothing. When memory runs out the block stays as it was, and the caller is told.

#include "ChunkSystem/Mireo_ChunkHeader.h"

#include <functional>
#include <memory>

class Mireo_SaveBlock
{
public:
    static constexpr int GROWTH_BYTES = 100000; // so many small chunks copy the block rarely

    Mireo_SaveBlock();

    void Reset(); // back to the signature alone

    // Adds so many zeros at the end, for the caller to fill before adding more: growing moves the block. Null on failure.
    [[nodiscard]] uint8_t* Allocate( int iNumBytesRequired );

    // Adds a whole chunk or nothing. fnFields writes all that follows the 16-byte header, and is called twice: first to measure.
    [[nodiscard]] bool AddChunk( uint32_t uTag, int iVersion, const std::function<void( Mireo_RecordCursor& )>& fnFields );
    [[nodiscard]] bool AddEndMark(); // a header of zeros

    int GetSize() const { return m_iSize; } // with the signature
    int GetCapacity() const { return m_iCapacity; }
    std::span<const uint8_t> GetBytes() const { return { m_pucBuffer.get(), static_cast<size_t>( m_iSize ) }; }

    // Named as for Mireo_Os::WriteFile. After a failure an older file of that name is still whole.
    [[nodiscard]] bool SaveFile( const char* szFileName, bool bCompressed ) const;

private:
    bool Grow( int64_t iSizeNeeded );

    std::unique_ptr<uint8_t[]> m_pucBuffer;
    int m_iCapacity = 0;
    int m_iSize = 0;
};
