/*
 * Checks the heap's arithmetic, its refusal of bad pointers and the merging of freed blocks, then
 * that the critical section shuts out other threads. The expected numbers rest on eight bytes of
 * bookkeeping before each allocation and on sizes in multiples of eight.
 */
#include "Core/Mireo_CriticalSection.h"
#include "Core/Mireo_MemHeap.h"
#include "Support/Test_Support.h"

#include <random>
#include <thread>

namespace
{
struct Test_Heap : Mireo_MemHeap
{
    // The vector doesn't exist yet while the base is constructed, so Initialise has to be called
    // in the body.
    explicit Test_Heap( uint32_t uBytes ) : m_aucBlock( uBytes ) { Initialise( m_aucBlock.data(), uBytes ); }

    std::vector<uint8_t> m_aucBlock;
};
}

TEST( MemHeap, CarvesFromTheEndUntilNothingIsLeft )
{
    // The odd 7 bytes are dropped, leaving 64. One byte takes 8 + 8 at the end: its data starts at
    // 56, 48 bytes stay free, and 48 - 8 = 40 can be had in one piece.
    Test_Heap xHeap( 64 + 7 );
    EXPECT_EQ( xHeap.Alloc( 0 ), nullptr );
    void* const pSmall = xHeap.Alloc( 1 );
    EXPECT_EQ( pSmall, &xHeap.m_aucBlock[56] );
    EXPECT_EQ( xHeap.GetFreeBytes(), 48u );
    EXPECT_EQ( xHeap.GetLargestFree(), 40u );

    // One byte too many, and a size that would wrap round if it were rounded up.
    for ( const size_t uTooMuch : { size_t{ 41 }, SIZE_MAX } )
    {
        EXPECT_EQ( xHeap.Alloc( uTooMuch ), nullptr );
        EXPECT_REPORT( "out of memory" );
    }

    void* const pRest = xHeap.Alloc( 40 );
    EXPECT_EQ( xHeap.GetFreeBlockCount(), 0 );
    EXPECT_EQ( xHeap.Alloc( 1 ), nullptr );
    EXPECT_REPORT( "out of memory" );

    xHeap.Free( pSmall );
    xHeap.Free( pRest );
    EXPECT_EQ( xHeap.GetTotalFree(), 56u );
    xHeap.Destroy();
}

TEST( MemHeap, ARefusedFreeChangesNothing )
{
    Test_Heap xHeap( 256 ), xOther( 64 );
    void* const pAlone = xHeap.Alloc( 8 );
    uint8_t* const pucKept = static_cast<uint8_t*>( xHeap.Alloc( 32 ) );
    void* const pMerged = xHeap.Alloc( 8 );
    xHeap.Free( pAlone );
    xHeap.Free( pMerged );
    // Fills what lies before pucKept + 16, so that Free finds 0x7F bytes there instead of a
    // header.
    std::memset( pucKept, 0x7F, 32 );

    const std::pair<void*, const char*> axCases[] = {
        { pAlone, "already been freed" }, { pMerged, "already been freed" }, { xOther.Alloc( 8 ), "out of heap range" },
        { pucKept + 16, "Free error" },   { pucKept + 1, "Free error" },     { &xHeap.m_aucBlock[32], "Free error" }
    };
    for ( const auto& [pMemory, szReport] : axCases )
    {
        xHeap.Free( pMemory );
        EXPECT_REPORT( szReport );
        EXPECT_EQ( xHeap.GetFreeBytes(), 256u - 40 );
    }
    xHeap.Destroy();
    EXPECT_REPORT( "not yet freed" );
}

TEST( MemHeap, AllocationsNeverOverlapAndMergeBackIntoOneBlock )
{
    Test_Heap xHeap( 1024 );
    std::minstd_rand xRandom;
    std::span<uint8_t> aaucHeld[32];
    for ( int iStep = 0; iStep < 20000; ++iStep )
    {
        const uint8_t ucOwner = xRandom() % std::size( aaucHeld );
        std::span<uint8_t>& aucHeld = aaucHeld[ucOwner];
        // Each holder fills its bytes with its own number, so a foreign value here means that two
        // allocations overlapped.
        ASSERT_EQ( std::ranges::count( aucHeld, ucOwner ), std::ssize( aucHeld ) );
        xHeap.Free( aucHeld.data() );

        // Asking for no more than fits keeps Alloc from running out. Zero is possible and yields
        // null, which is later passed to Free.
        const size_t uBytes = std::min<size_t>( xRandom() % 80, xHeap.GetLargestFree() );
        aucHeld = { static_cast<uint8_t*>( xHeap.Alloc( uBytes ) ), uBytes };
        std::ranges::fill( aucHeld, ucOwner );
    }
    for ( const std::span<uint8_t> aucHeld : aaucHeld )
        xHeap.Free( aucHeld.data() );
    EXPECT_EQ( xHeap.GetLargestFree(), 1024u - 8 );
    EXPECT_EQ( xHeap.GetFreeBytes(), 1024u );
    xHeap.Destroy();
}

TEST( MemHeap, AChildGivesItsBlockBack )
{
    Test_Heap xParent( 256 );
    Mireo_MemHeap xChild;
    xChild.InitialiseFromHeap( &xParent, 128 );
    // The child's 128 bytes and their header take 136 from 256.
    EXPECT_EQ( xParent.GetFreeBytes(), 120u );
    xChild.Free( xChild.Alloc( 100 ) );
    xChild.Destroy();
    EXPECT_EQ( xParent.GetLargestFree(), 248u );
    EXPECT_NO_REPORTS();

    xChild.InitialiseFromHeap( &xParent, 512 );
    EXPECT_REPORT( "Couldn't allocate memory for heap" );
    EXPECT_EQ( xChild.GetSize(), 0u );
}

TEST( CriticalSection, KeepsOtherThreadsOutButNotItsHolder )
{
    int iCount = 0;
    const auto CountUp = [&] {
        for ( int iStep = 0; iStep < 200; ++iStep )
        {
            // The second lock would hang if a holder couldn't enter again. The pause between
            // reading and writing would lose counts if both threads got in.
            const Mireo_CriticalSection::Lock xOuter, xInner;
            const int iBefore = iCount;
            std::this_thread::sleep_for( std::chrono::microseconds( 1 ) );
            iCount = iBefore + 1;
        }
    };
    std::thread xOther( CountUp );
    CountUp();
    xOther.join();
    EXPECT_EQ( iCount, 400 );
}
