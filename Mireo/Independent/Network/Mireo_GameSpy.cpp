/*
 * Carves one block of memory into a heap for the online services and keeps the game version they
 * compare. The block pointer doubles as the sign that the heap exists: Initialise, Shutdown, Free
 * and the statistics all test it. Alloc brings the heap up by itself if need be, and Realloc is
 * built from Alloc and Free.
 */
#include "Network/Mireo_GameSpy.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_MemHeap.h"
#include "Multiplayer/Mireo_GameSpy_HTTP.h"

#include <algorithm>
#include <cstring>
#include <memory>

namespace
{
constexpr uint32_t GAMESPY_DEFAULT_HEAP_SIZE = 1024 * 1024;

std::unique_ptr<uint8_t[]> s_pucGameSpyBlock;
Mireo_MemHeap s_xGameSpyHeap;
int s_iGameVersion = 0;
}

void Mireo_GameSpy::Initialise( uint32_t uHeapSize )
{
    if ( s_pucGameSpyBlock )
        return;
    uHeapSize = uHeapSize != 0 ? uHeapSize : GAMESPY_DEFAULT_HEAP_SIZE;
    s_pucGameSpyBlock = std::make_unique_for_overwrite<uint8_t[]>( uHeapSize );
    s_xGameSpyHeap.Initialise( s_pucGameSpyBlock.get(), uHeapSize );
    Mireo_GameSpy_HTTP::Initialise();
}

void Mireo_GameSpy::Shutdown()
{
    // A second call ends here. Below, HTTP stops while the heap still exists, and the block goes
    // last because the heap lies inside it.
    if ( !s_pucGameSpyBlock )
        return;
    Mireo_GameSpy_HTTP::Shutdown();
    s_xGameSpyHeap.Destroy();
    s_pucGameSpyBlock.reset();
}

void* Mireo_GameSpy::Alloc( size_t uBytes )
{
    MIREO_ASSERT( s_pucGameSpyBlock,
                  "GameSpy not intialised. Will allocate GameSpy heap memory but this probably won't be freed. "
                  "Add calls to Mireo_GameSpy::Initialise() / Shutdown()" );
    // Does nothing when the heap is there; otherwise makes one of the default size.
    Initialise();
    return s_xGameSpyHeap.Alloc( uBytes );
}

void* Mireo_GameSpy::AllocAligned( size_t, size_t )
{
    MIREO_FAIL( "not supported yet" );
    return nullptr;
}

void* Mireo_GameSpy::Realloc( void* pMemory, size_t uBytes )
{
    // The block always moves, even to shrink, so the heap must have room for old and new at once.
    void* const pNew = Alloc( uBytes );
    if ( pNew && pMemory )
    {
        // The smaller size limits the copy: 64 usable bytes grown to 200 copy 64, shrunk to 16
        // copy 16.
        std::memcpy( pNew, pMemory, std::min<size_t>( uBytes, Mireo_MemHeap::GetUsableSize( pMemory ) ) );
        Free( pMemory );
    }
    return pNew;
}

void Mireo_GameSpy::Free( void* pMemory )
{
    if ( MIREO_VERIFY( s_pucGameSpyBlock, "GameSpy not intialised" ) )
        s_xGameSpyHeap.Free( pMemory );
}

bool Mireo_GameSpy::GetHeapStatistics( HeapStatistics& xStatistics )
{
    xStatistics = {};
    if ( !s_pucGameSpyBlock )
        return false;
    xStatistics = { s_pucGameSpyBlock.get(), s_xGameSpyHeap.GetTotalFree(), s_xGameSpyHeap.GetLargestFree(),
                    s_xGameSpyHeap.GetFreeBlockCount() };
    return true;
}

void Mireo_GameSpy::SetGameVersion( int iVersion )
{
    s_iGameVersion = iVersion;
}

int16_t Mireo_GameSpy::GetGameVersion()
{
    MIREO_ASSERT( s_iGameVersion <= INT16_MAX, "game version too big" );
    return static_cast<int16_t>( s_iGameVersion );
}
