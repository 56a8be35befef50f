#pragma once

// What the online services share: a heap of their own, so that nothing downloaded can take the game's memory, and the game's
// version. Main thread only.

#include <cstddef>
#include <cstdint>

class Mireo_GameSpy
{
public:
    struct HeapStatistics
    {
        const void* m_pBlock = nullptr;
        uint32_t m_uTotalFree = 0;
        uint32_t m_uLargestFree = 0;
        int m_iFreeBlocks = 0;
    };

    static void Initialise( uint32_t uHeapSize = 0 ); // bytes; 0 is a megabyte. A second call does nothing.
    static void Shutdown();

    static void* Alloc( size_t uBytes ); // initialises if nobody has, with a report
    static void* AllocAligned( size_t uAlignment, size_t uBytes );
    static void* Realloc( void* pMemory, size_t uBytes ); // after null the old block is still there
    static void Free( void* pMemory );
    static bool GetHeapStatistics( HeapStatistics& xStatistics ); // false and zeros without a heap

    // Machines of different versions don't play together. The game sets it at start-up.
    static void SetGameVersion( int iVersion );
    static int16_t GetGameVersion();
};
