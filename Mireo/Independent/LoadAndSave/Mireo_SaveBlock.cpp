/*
 * Builds a chunked file in one growing buffer and writes it out, compressed if asked. Signature,
 * chunks and end mark all get their bytes from Allocate, which turns to Grow when the buffer is
 * full. AddChunk runs the same writing code twice, first to learn the size and then to fill
 * exactly that many bytes.
 */
#include "LoadAndSave/Mireo_SaveBlock.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Os.h"
#include "Core/Mireo_RecordCursor.h"
#include "FileAccess/Mireo_Huffman.h"

#include <limits>

Mireo_SaveBlock::Mireo_SaveBlock()
{
    Reset();
}

void Mireo_SaveBlock::Reset()
{
    // Only the size goes back; the buffer stays for the next save.
    m_iSize = 0;
    if ( uint8_t* pucSignature = Allocate( MIREO_FILE_SIGNATURE_SIZE ) )
        std::ranges::copy( MIREO_FILE_SIGNATURE, pucSignature );
}

uint8_t* Mireo_SaveBlock::Allocate( int iNumBytesRequired )
{
    MIREO_ASSERT( iNumBytesRequired > 0, "Invalid data size." );
    // Added in 64 bits, for the sum may go beyond an int; Grow refuses such a size.
    const int64_t iNewSize = int64_t{ m_iSize } + iNumBytesRequired;
    if ( iNumBytesRequired < 0 || ( iNewSize > m_iCapacity && !Grow( iNewSize ) ) )
        return nullptr;

    // Zeros, so that nothing of an earlier save or of the heap reaches a file.
    uint8_t* pucBytes = m_pucBuffer.get() + m_iSize;
    std::fill_n( pucBytes, iNumBytesRequired, 0 );
    m_iSize += iNumBytesRequired;
    return pucBytes;
}

bool Mireo_SaveBlock::AddChunk( uint32_t uTag, int iVersion, const std::function<void( Mireo_RecordCursor& )>& fnFields )
{
    Mireo_ChunkHeader xHeader = { .m_uTag = uTag, .m_iVersion = iVersion };
    // Used for both passes. The header's size is still 0 while measuring and is set before the
    // second pass. fnFields must write equally much each time, and must not add to this block, as
    // growing would move the bytes under the writer.
    const auto fnWriteChunk = [&]( Mireo_RecordCursor xRecord ) {
        xHeader.Fields( xRecord );
        fnFields( xRecord );
        return xRecord;
    };

    const Mireo_RecordCursor xMeter = fnWriteChunk( Mireo_RecordCursor::Meter() );
    xHeader.m_uSize = xMeter.GetPosition();
    uint8_t* pucChunk = xMeter.HasFailed() ? nullptr : Allocate( xHeader.m_uSize );
    if ( !pucChunk )
        return false;

    const Mireo_RecordCursor xWriter = fnWriteChunk( Mireo_RecordCursor::Writer( pucChunk, xHeader.m_uSize ) );
    if ( MIREO_VERIFY( !xWriter.HasFailed() && xWriter.GetBytesLeft() == 0, "Written size did not match expected size!" ) )
        return true;
    // Taking the size back is enough to remove the chunk, because it is the last thing in the
    // block.
    m_iSize -= xHeader.m_uSize;
    return false;
}

bool Mireo_SaveBlock::AddEndMark()
{
    return Allocate( Mireo_ChunkHeader::SIZE ) != nullptr;
}

bool Mireo_SaveBlock::SaveFile( const char* szFileName, bool bCompressed ) const
{
    const std::vector<uint8_t> aucPackage = bCompressed ? HuffmanCompression( GetBytes() ) : std::vector<uint8_t>();
    const std::span<const uint8_t> aucFile = bCompressed ? aucPackage : GetBytes();
    // An empty result is a failure, and no file is written for it.
    return !aucFile.empty() && Mireo_Os::WriteFile( szFileName, aucFile.data(), aucFile.size() );
}

bool Mireo_SaveBlock::Grow( int64_t iSizeNeeded )
{
    // Rounds up to the next whole step, and beyond it on an exact multiple: 250000 gives 300000,
    // 100000 gives 200000.
    const int64_t iCapacity = ( iSizeNeeded / GROWTH_BYTES + 1 ) * GROWTH_BYTES;
    if ( iCapacity > std::numeric_limits<int>::max() )
        return false;
    std::unique_ptr<uint8_t[]> pucBuffer( new ( std::nothrow ) uint8_t[iCapacity] );
    if ( !pucBuffer )
        return false;

    // Only the used bytes are copied. The old buffer is given up after that, so a failure above
    // leaves the block as it was.
    std::ranges::copy( GetBytes(), pucBuffer.get() );
    m_pucBuffer = std::move( pucBuffer );
    m_iCapacity = static_cast<int>( iCapacity );
    return true;
}
