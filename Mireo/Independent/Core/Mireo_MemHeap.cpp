#include "Core/Mireo_MemHeap.h"

#include "Core/Mireo_Assert.h"

#include <algorithm>

template <class Visit> void Mireo_MemHeap::ForEachFreeBlock( Visit fnVisit ) const
{
    if ( m_uRover == NO_BLOCK )
        return;
    uint32_t uBlock = m_uRover;
    do
    {
        fnVisit( m_pxBase[uBlock] );
        uBlock = m_pxBase[uBlock].m_uNext;
    } while ( uBlock != m_uRover );
}

void Mireo_MemHeap::Initialise( void* pBlock, uint32_t uBytes )
{
    SetBlock( nullptr, 0 );

    const uint32_t uUnits = uBytes / UNIT_SIZE;
    if ( !MIREO_VERIFY( uUnits >= 1, "mem heap bug" ) ||
         !MIREO_VERIFY( reinterpret_cast<uintptr_t>( pBlock ) % alignof( Header ) == 0, "heap base should be 4-byte aligned" ) )
        return;

    if ( m_pxParent )
        pBlock = m_pxParent->Alloc( uUnits * UNIT_SIZE );
    if ( MIREO_VERIFY( pBlock, "Couldn't allocate memory for heap: please abort." ) )
        SetBlock( pBlock, uUnits );
}

void Mireo_MemHeap::InitialiseFromHeap( Mireo_MemHeap* pxFromHeap, uint32_t uBytes )
{
    MIREO_ASSERT( pxFromHeap, "must supply heap to init from" );
    m_pxParent = pxFromHeap;
    Initialise( nullptr, uBytes );
}

void Mireo_MemHeap::Destroy()
{
    if ( MIREO_VERIFY( m_iOutstanding == 0, "all memory not yet freed but destroying heap" ) && m_pxParent )
        m_pxParent->Free( m_pxBase );

    m_pxParent = nullptr;
    SetBlock( nullptr, 0 );
}

void* Mireo_MemHeap::Alloc( size_t uBytes )
{
    if ( uBytes == 0 || !MIREO_VERIFY( m_uRover != NO_BLOCK, "out of memory" ) )
        return nullptr;

    const size_t uUnits = ( uBytes - 1 ) / UNIT_SIZE + 2; // rounded up, and the header
    uint32_t uPrevious = m_uRover;
    do
    {
        const uint32_t uBlock = m_pxBase[uPrevious].m_uNext;
        if ( m_pxBase[uBlock].m_uUnits >= uUnits )
            return TakeFromNext( uPrevious, static_cast<uint32_t>( uUnits ) );
        uPrevious = uBlock;
    } while ( uPrevious != m_uRover );

    Mireo_DebugPrintf( "Mireo_MemHeap::Alloc() failed to allocate %i bytes. Largest block is %i.\n", static_cast<int>( uBytes ),
                       GetLargestFree() );
    Mireo_DebugPrintf( "Total free memory is %i\n", GetFreeBytes() );
    MIREO_FAIL( "out of memory" );
    return nullptr;
}

void Mireo_MemHeap::Free( void* pMemory )
{
    if ( !pMemory )
        return;

    // Below the base, the offset wraps to a huge one.
    const uintptr_t uOffset = reinterpret_cast<uintptr_t>( pMemory ) - UNIT_SIZE - reinterpret_cast<uintptr_t>( m_pxBase );
    if ( !MIREO_VERIFY( uOffset < GetSize(), "Free: block out of heap range" ) ||
         !MIREO_VERIFY( uOffset % UNIT_SIZE == 0, "Free error" ) )
        return;

    const uint32_t uBlock = static_cast<uint32_t>( uOffset / UNIT_SIZE );
    const uint32_t uPrevious = FindFreeBlockBefore( uBlock );
    if ( !CheckNotFree( uBlock, uPrevious ) )
        return;

    --m_iOutstanding;
    m_uFreeUnits += m_pxBase[uBlock].m_uUnits;
    if ( uPrevious == NO_BLOCK )
    {
        m_uRover = m_pxBase[uBlock].m_uNext = uBlock;
        return;
    }

    m_pxBase[uBlock].m_uNext = m_pxBase[uPrevious].m_uNext;
    m_pxBase[uPrevious].m_uNext = uBlock;
    m_uRover = uPrevious;
    MergeWithNext( uBlock );
    MergeWithNext( m_uRover );
}

uint32_t Mireo_MemHeap::GetUsableSize( const void* pMemory )
{
    return ( static_cast<const Header*>( pMemory )[-1].m_uUnits - 1 ) * UNIT_SIZE;
}

uint32_t Mireo_MemHeap::GetTotalFree() const
{
    return GetFreeBytes() - GetFreeBlockCount() * UNIT_SIZE;
}

uint32_t Mireo_MemHeap::GetLargestFree() const
{
    uint32_t uLargest = 0;
    ForEachFreeBlock( [&]( const Header& xBlock ) { uLargest = std::max( uLargest, ( xBlock.m_uUnits - 1 ) * UNIT_SIZE ); } );
    return uLargest;
}

int Mireo_MemHeap::GetFreeBlockCount() const
{
    int iCount = 0;
    ForEachFreeBlock( [&]( const Header& ) { ++iCount; } );
    return iCount;
}

// All of it is free. Null: no block.
void Mireo_MemHeap::SetBlock( void* pBlock, uint32_t uUnits )
{
    m_pxBase = static_cast<Header*>( pBlock );
    m_uRover = pBlock ? 0 : NO_BLOCK;
    m_uUnits = m_uFreeUnits = uUnits;
    m_iOutstanding = 0;
    if ( pBlock )
        m_pxBase[0] = { 0, uUnits };
}

// From the end of the free block, so that what is left of it keeps its place in the ring.
void* Mireo_MemHeap::TakeFromNext( uint32_t uPrevious, uint32_t uUnits )
{
    const uint32_t uFree = m_pxBase[uPrevious].m_uNext;
    m_uRover = uPrevious;
    m_pxBase[uFree].m_uUnits -= uUnits;
    if ( m_pxBase[uFree].m_uUnits == 0 )
    {
        m_pxBase[uPrevious].m_uNext = m_pxBase[uFree].m_uNext;
        if ( uFree == uPrevious )
            m_uRover = NO_BLOCK;
    }

    ++m_iOutstanding;
    m_uFreeUnits -= uUnits;
    Header* const pxTaken = m_pxBase + GetEnd( uFree );
    *pxTaken = { NO_BLOCK, uUnits };
    return pxTaken + 1;
}

// The last that starts at or before it; if none does, the last of all.
uint32_t Mireo_MemHeap::FindFreeBlockBefore( uint32_t uBlock ) const
{
    if ( m_uRover == NO_BLOCK )
        return NO_BLOCK;

    for ( uint32_t uFree = m_uRover;; uFree = m_pxBase[uFree].m_uNext )
    {
        const uint32_t uNext = m_pxBase[uFree].m_uNext;
        const bool bRingWraps = uNext <= uFree;
        if ( bRingWraps ? uBlock >= uFree || uBlock < uNext : uBlock >= uFree && uBlock < uNext )
            return uFree;
    }
}

bool Mireo_MemHeap::CheckNotFree( uint32_t uBlock, uint32_t uPrevious ) const
{
    const Header& xHeader = m_pxBase[uBlock];
    const bool bInsideFreeBlock = uPrevious <= uBlock && uBlock < GetEnd( uPrevious );
    const bool bFreedBefore = bInsideFreeBlock && ( uBlock == uPrevious || xHeader.m_uNext == MERGED_AWAY );

    const uint32_t uNext = uPrevious == NO_BLOCK ? 0 : m_pxBase[uPrevious].m_uNext;
    const uint32_t uRoom = ( uNext > uBlock ? uNext : m_uUnits ) - uBlock;

    return MIREO_VERIFY( !bFreedBefore, "Free: block has already been freed" ) &&
           MIREO_VERIFY( !bInsideFreeBlock && xHeader.m_uUnits > 1 && xHeader.m_uUnits <= uRoom, "Free error" );
}

void Mireo_MemHeap::MergeWithNext( uint32_t uBlock )
{
    const uint32_t uNext = m_pxBase[uBlock].m_uNext;
    if ( GetEnd( uBlock ) != uNext )
        return;

    m_pxBase[uBlock] = { m_pxBase[uNext].m_uNext, m_pxBase[uBlock].m_uUnits + m_pxBase[uNext].m_uUnits };
    m_pxBase[uNext].m_uNext = MERGED_AWAY;
    if ( m_uRover == uNext )
        m_uRover = uBlock;
}
