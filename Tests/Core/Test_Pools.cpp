/*
 * Checks handle lists, a pool that grows by blocks, and a list hashed by GUID. Many expected
 * values are exact orders, since these show which slot is reused next and how a walk copes with
 * elements freed, removed or added on the way. AllocateHandles and WalkGuids turn such an order
 * into a vector to compare.
 */
#include "Core/Mireo_HandleList.h"
#include "Core/Mireo_HashedList.h"
#include "Core/Mireo_Mempool.h"
#include "Support/Test_Support.h"

using testing::ElementsAre;

namespace
{
std::vector<int> AllocateHandles( Mireo_HandleList& xList, int iCount )
{
    std::vector<int> aiHandles( iCount );
    for ( int& iHandle : aiHandles )
    {
        const bool bAllocated = xList.AllocateHandle( iHandle );
        EXPECT_EQ( bAllocated, iHandle != MIREO_INVALID_HANDLE );
    }
    return aiHandles;
}

struct Test_Listed
{
    uint32_t GetGuid() const { return m_uGuid; }
    bool IsMarkedForDeletion() const { return m_bMarked; }

    uint32_t m_uGuid;
    bool m_bMarked = false;
};

using Test_List = Mireo_HashedList<Test_Listed, 4>;

std::vector<uint32_t> WalkGuids(
    Test_List& xList, const std::function<void( Test_Listed& )>& fnOnTheWay = []( Test_Listed& ) {} )
{
    std::vector<uint32_t> auGuids;
    xList.ForEach( [&]( Test_Listed& xObject ) {
        auGuids.push_back( xObject.m_uGuid );
        fnOnTheWay( xObject );
    } );
    return auGuids;
}
}

TEST( HandleList, TheHandleReleasedLastIsGivenOutNext )
{
    Mireo_HandleList xPlain( 3 );
    Mireo_TrackingHandleList xTracking( 3 );
    for ( Mireo_HandleList* pxList : { &xPlain, static_cast<Mireo_HandleList*>( &xTracking ) } )
    {
        EXPECT_THAT( AllocateHandles( *pxList, 4 ), ElementsAre( 0, 1, 2, -1 ) );
        for ( const int iHandle : { 0, MIREO_INVALID_HANDLE, 1 } )
            pxList->ReleaseHandle( iHandle );
        EXPECT_THAT( AllocateHandles( *pxList, 3 ), ElementsAre( 1, 0, -1 ) );
    }
}

TEST( HandleList, TrackingRefusesAFreeHandleAndWalksTheRest )
{
    Mireo_TrackingHandleList xList( 5 );
    AllocateHandles( xList, 4 );
    xList.ReleaseHandle( 1 );
    xList.ReleaseHandle( 1 );
    EXPECT_REPORT( "Handle not found in active list" );

    std::vector<int> aiMet;
    // Releasing 1 put the last handle, 3, in its place: 0, 3, 2. Walked from the back this gives
    // 2, 3, 0, and releasing the current handle moves none that is still to come. The result is
    // that of the last call, 0 + 100.
    const int iLastResult = xList.ForEachActive( [&]( int iHandle ) {
        aiMet.push_back( iHandle );
        xList.ReleaseHandle( iHandle );
        return iHandle + 100;
    } );
    EXPECT_THAT( aiMet, ElementsAre( 2, 3, 0 ) );
    EXPECT_EQ( iLastResult, 100 );
    EXPECT_EQ( xList.GetIteratedHandle( 0 ), MIREO_INVALID_HANDLE );
    EXPECT_REPORT( "Bad iteration handle" );
}

TEST( Mempool, GrowsByBlocksAndReusesWithoutMovingOrClearing )
{
    Mireo_Mempool<std::string> xPool( 4 );
    std::string* const pxFirst = xPool.Get( xPool.Allocate() );
    *pxFirst = "too long for a string's own bytes";
    // Blocks of four: handles 0 to 10 need three blocks, and 11 is still free in the newest.
    for ( int iExpected = 1; iExpected < 11; ++iExpected )
        EXPECT_EQ( xPool.Allocate(), iExpected );

    xPool.Free( 0 );
    EXPECT_FALSE( xPool.IsInUse( 0 ) );
    const uint64_t uAllocations = Test_CountAllocations();
    EXPECT_EQ( xPool.Allocate(), 11 ); // the newest block first
    EXPECT_EQ( xPool.Allocate(), 0 );
    // Both handles came from existing blocks, so no memory was needed.
    EXPECT_EQ( Test_CountAllocations(), uAllocations );
    EXPECT_EQ( xPool.Get( 0 ), pxFirst );
    EXPECT_FALSE( pxFirst->empty() );

    xPool.Clear();
    EXPECT_EQ( xPool.Allocate(), 0 );
    EXPECT_TRUE( xPool.Get( 0 )->empty() );
}

TEST( Mempool, AWalkGoesFromNewToOldAndMayFreeAsItGoes )
{
    Mireo_Mempool<int> xPool( 3 );
    for ( int iCount = 0; iCount < 8; ++iCount )
        *xPool.Get( xPool.Allocate() ) = iCount;
    // Empties the middle block, 3 to 5, which the walk has to cross, and by freeing 0 reorders the
    // first, so 1 comes before 2. Values equal handles, so the walk can free by value.
    for ( const int iHandle : { 3, 4, 5, 0 } )
        xPool.Free( iHandle );

    std::vector<int> aiMet;
    xPool.ForEach( [&]( int iValue ) {
        aiMet.push_back( iValue );
        xPool.Free( iValue );
    } );
    EXPECT_THAT( aiMet, ElementsAre( 7, 6, 1, 2 ) );
    EXPECT_TRUE( xPool.Begin().IsDone() );
}

TEST( Mempool, BadHandlesAreReported )
{
    Mireo_Mempool<int> xPool( 4 );
    xPool.Allocate();
    // -1 is the invalid handle and has its own message; the only block holds 0 to 3, so -2 and 4
    // lie outside.
    const std::pair<int, const char*> axCases[] = { { -1, "Invalid handle" },
                                                    { -2, "does not correspond" },
                                                    { 4, "does not correspond" } };
    for ( const auto& [iHandle, szReport] : axCases )
    {
        EXPECT_EQ( xPool.Get( iHandle ), nullptr );
        EXPECT_REPORT( szReport );
        xPool.Free( iHandle );
        EXPECT_REPORT( szReport );
    }
    EXPECT_TRUE( xPool.IsInUse( 0 ) );
}

TEST( Mempool, StaysUsableWhenMemoryRunsOut )
{
    // Static, because a local class can't use the function's ordinary variables.
    static bool s_bOutOfMemory;
    struct Element
    {
        Element()
        {
            if ( s_bOutOfMemory )
                throw std::bad_alloc();
        }
    };
    Mireo_Mempool<Element> xPool( 1 );
    s_bOutOfMemory = true;
    EXPECT_EQ( xPool.Allocate(), MIREO_INVALID_HANDLE );
    EXPECT_REPORT( "Out of memory!" );
    s_bOutOfMemory = false;
    // The failed attempt has used up no handle.
    EXPECT_EQ( xPool.Allocate(), 0 );
}

TEST( HashedList, FindsTheNewestThatIsNotMarked )
{
    Test_List xList;
    Test_Listed xOld = { 7 }, xNew = { 7 }, xUnregistered = { MIREO_GUID_UNREGISTERED };
    xList.Add( &xUnregistered );
    xList.Add( &xOld );
    xList.Add( &xNew );
    // The second object with GUID 7 is reported, yet it is added and found first.
    EXPECT_REPORT( "object already exists in list" );
    EXPECT_EQ( xList.FindObject( MIREO_GUID_UNREGISTERED ), nullptr );
    EXPECT_EQ( xList.FindObject( 7 ), &xNew );

    xNew.m_bMarked = true;
    EXPECT_EQ( xList.FindObject( 7 ), &xOld );
    EXPECT_EQ( xList.FindObject( 7, false ), &xNew );

    xList.Remove( &xOld );
    xList.Remove( &xOld );
    EXPECT_REPORT( "Node not found" );
    EXPECT_EQ( xList.FindObject( 7 ), nullptr );
    // xNew and xUnregistered are left; the latter counts though it can't be found.
    EXPECT_EQ( xList.GetCount(), 2 );
}

TEST( HashedList, AnythingMayChangeDuringAWalk )
{
    Test_List xList;
    // With four buckets, 1, 5, 9 and 13 share one, 3 and 7 another. A bucket holds the newest
    // first and buckets go in order, hence 9, 5, 1, 2, 3.
    Test_Listed axObjects[] = { { 1 }, { 5 }, { 9 }, { 3 }, { 2 } }, xSameBucket = { 13 }, xLaterBucket = { 7 };
    for ( Test_Listed& xObject : axObjects )
        xList.Add( &xObject );
    EXPECT_THAT( WalkGuids( xList ), ElementsAre( 9, 5, 1, 2, 3 ) );

    const auto ChangeAtNine = [&]( Test_Listed& xObject ) {
        if ( xObject.m_uGuid != 9 )
            return;
        for ( const uint32_t uGuid : { 9, 5, 2 } )
            xList.Remove( xList.FindObject( uGuid ) );
        // 13 goes in front, where the outer walk has already been, so only the inner one meets it;
        // 7 lands in a later bucket and is met by both. The outer walk goes on from 9 to 1, past
        // the removed 5.
        xList.Add( &xSameBucket );
        xList.Add( &xLaterBucket );
        EXPECT_THAT( WalkGuids( xList ), ElementsAre( 13, 1, 7, 3 ) );
    };
    EXPECT_THAT( WalkGuids( xList, ChangeAtNine ), ElementsAre( 9, 1, 7, 3 ) );

    // The object that a walk has already moved on to.
    Test_List::Iterator xAt( xList );
    // The walk now stands on 1. Removing that object moves it on to 7, and later removing 3, the
    // last, ends it.
    xAt.Next();
    xList.Remove( &axObjects[0] );
    EXPECT_EQ( xAt.GetCurrent(), &xLaterBucket );
    xAt.Next();
    xList.Remove( &axObjects[3] );
    EXPECT_TRUE( xAt.IsDone() );
}
