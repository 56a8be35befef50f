/*
 * Hands out memory and keeps large blocks that come back, in lists by size class behind one lock,
 * for later requests of the same class. A block must be returned with the size it was taken with,
 * since that picks its list.
 */
#include "Toolkit/Content_Recycler.h"

#include <bit>
#include <mutex>

static constexpr size_t RECYCLER_LEAST_BYTES = 64 * 1024; // the heap is quick with smaller ones

static std::mutex s_xRecyclerLock;
static std::vector<std::unique_ptr<std::byte[]>> s_aapucSpareBlocks[64]; // by the power of two that is their size

void* Content_TakeBlock( size_t uBytes )
{
    if ( uBytes < RECYCLER_LEAST_BYTES )
    {
        return new std::byte[uBytes];
    }
    const std::scoped_lock xLock( s_xRecyclerLock );
    // Requests for 65537 and 131072 bytes both lead to list 17, whose blocks hold 131072. A reused
    // block still has its old contents.
    auto& apucSpare = s_aapucSpareBlocks[std::bit_width( uBytes - 1 )];
    if ( apucSpare.empty() )
    {
        return new std::byte[std::bit_ceil( uBytes )];
    }
    std::byte* const pucBlock = apucSpare.back().release();
    apucSpare.pop_back();
    return pucBlock;
}

void Content_ReturnBlock( void* pBlock, size_t uBytes )
{
    std::unique_ptr<std::byte[]> pucBlock( static_cast<std::byte*>( pBlock ) );
    if ( uBytes >= RECYCLER_LEAST_BYTES )
    {
        const std::scoped_lock xLock( s_xRecyclerLock );
        s_aapucSpareBlocks[std::bit_width( uBytes - 1 )].push_back( std::move( pucBlock ) );
    }
}
