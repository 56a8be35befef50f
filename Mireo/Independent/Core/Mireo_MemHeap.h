#pragma once

// A first-fit heap in one fixed block of memory, for a user that is to have an arena of its own. It deals in units of 8 bytes,
// and every allocation costs one more for its header; memory is aligned as the block is, to at most 8. Faults are reported, and
// answered with null or no change. It has no lock.

#include <cstddef>
#include <cstdint>

class Mireo_MemHeap
{
public:
    Mireo_MemHeap() = default;
    Mireo_MemHeap( const Mireo_MemHeap& ) = delete;
    Mireo_MemHeap& operator=( const Mireo_MemHeap& ) = delete;

    void Initialise( void* pBlock, uint32_t uBytes ); // borrows the block
    void InitialiseFromHeap( Mireo_MemHeap* pxFromHeap, uint32_t uBytes );
    void Destroy(); // gives a parent's block back, unless some of it is still in use

    void* Alloc( size_t uBytes ); // null for 0 bytes, or when nothing fits
    void Free( void* pMemory );   // null is ignored

    static uint32_t GetUsableSize( const void* pMemory ); // of an allocation: what was asked for, rounded up

    uint32_t GetSize() const { return m_uUnits * UNIT_SIZE; }
    uint32_t GetFreeBytes() const { return m_uFreeUnits * UNIT_SIZE; } // with the headers of the free blocks
    uint32_t GetTotalFree() const;                                     // without them
    uint32_t GetLargestFree() const;
    int GetFreeBlockCount() const;

private:
    // Blocks are known by the number of their first unit, which is this header.
    struct Header
    {
        uint32_t m_uNext;  // in the ring of free blocks, which is sorted by address
        uint32_t m_uUnits; // with the header
    };
    static constexpr uint32_t UNIT_SIZE = sizeof( Header );
    static constexpr uint32_t NO_BLOCK = UINT32_MAX;
    static constexpr uint32_t MERGED_AWAY = UINT32_MAX - 1; // left in the header of a block that became part of another

    uint32_t GetEnd( uint32_t uBlock ) const { return uBlock + m_pxBase[uBlock].m_uUnits; }
    template <class Visit> void ForEachFreeBlock( Visit fnVisit ) const;
    void SetBlock( void* pBlock, uint32_t uUnits );
    void* TakeFromNext( uint32_t uPrevious, uint32_t uUnits );
    uint32_t FindFreeBlockBefore( uint32_t uBlock ) const;
    bool CheckNotFree( uint32_t uBlock, uint32_t uPrevious ) const;
    void MergeWithNext( uint32_t uBlock );

    Mireo_MemHeap* m_pxParent = nullptr;
    Header* m_pxBase = nullptr;
    uint32_t m_uRover = NO_BLOCK; // the free block behind which the next search starts
    uint32_t m_uUnits = 0;
    uint32_t m_uFreeUnits = 0;
    int m_iOutstanding = 0;
};
