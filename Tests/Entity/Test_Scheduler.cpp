/*
 * Runs the entity scheduler frame by frame and checks who is updated when. Each test entity notes
 * the clock at its updates and can run one action from within an update, so the tests can count
 * the updates, time them and disturb the walk. A cycle is a tenth of a second and its work is
 * spread over the frames that fall into it. Entities that are listed for a countdown drop out
 * afterwards, or go on with a slow heartbeat in a network game.
 */
#include "Core/Mireo_Timers.h"
#include "Support/Test_EntityWorld.h"
#include "Support/Test_Support.h"

#include <set>
#include <utility>

namespace
{
struct Scheduled : virtual Mireo_ServerEntity
{
    explicit Scheduled( uint32_t uGuid = MIREO_GUID_UNREGISTERED ) : Mireo_ServerEntity( uGuid ) {}

    void Update() override
    {
        m_aiUpdateMSecs.push_back( Mireo_Timers::GetMSecsSinceStart() );
        // The action is moved to the stack and its slot emptied before it runs, so it runs once
        // and may even delete this entity, which is not touched afterwards.
        if ( const auto fnOnce = std::exchange( m_fnInNextUpdate, nullptr ) )
            fnOnce();
    }
    int CountUpdates() const { return static_cast<int>( m_aiUpdateMSecs.size() ); }

    std::vector<int> m_aiUpdateMSecs;
    std::function<void()> m_fnInNextUpdate;
};
}

TEST( Scheduler, EachCycleUpdatesEveryEntityOnceAndIsSpreadOverItsFrames )
{
    const struct
    {
        // A frame takes its share of the cycle: at 25 frames a second it lasts 40 of 100 ms, so 36
        // of 90 entities are due, then 36, then the last 18. With 4 entities in six frames the
        // share of 0.67 becomes 1, with 2 the share of 0.33 becomes 0 and the last frame takes
        // both. At 8 frames a second one frame outlasts the cycle and updates all.
        int m_iEntities, m_iFramesPerSecond;
        std::vector<int> m_aiUpdatesByFrame;
    } axCases[] = { { 90, 30, { 30, 30, 30 } }, { 90, 20, { 45, 45 } },          { 90, 25, { 36, 36, 18 } },
                    { 90, 8, { 90 } },          { 2, 60, { 0, 0, 0, 0, 0, 2 } }, { 4, 60, { 1, 1, 1, 1, 0, 0 } } };
    for ( const auto& xCase : axCases )
    {
        Test_EntityWorld xWorld;
        std::vector<Scheduled> axEntities( xCase.m_iEntities );
        for ( int iCycle = 1; iCycle <= 3; ++iCycle )
        {
            for ( int iExpected : xCase.m_aiUpdatesByFrame )
            {
                xWorld.RunFrames( 1, xCase.m_iFramesPerSecond );
                const auto fnIsJustUpdated = []( const Scheduled& xEntity ) {
                    return xEntity.CountUpdates() > 0 && xEntity.m_aiUpdateMSecs.back() == Mireo_Timers::GetMSecsSinceStart();
                };
                EXPECT_EQ( std::ranges::count_if( axEntities, fnIsJustUpdated ), iExpected ) << xCase.m_iFramesPerSecond;
            }
            // After each cycle the counts must be equal, so nobody was skipped or updated twice.
            EXPECT_EQ( std::ranges::count( axEntities, iCycle, &Scheduled::CountUpdates ), xCase.m_iEntities );
        }
    }
}

TEST( Scheduler, InSinglePlayerACountdownIsOneUpdate )
{
    Test_EntityWorld xWorld;
    Scheduled xOnce, xAsksAgain, xAlways;
    xOnce.AddToUpdateList( false );
    // Asking while an update is still due adds none, but asking from within the update, as
    // xAsksAgain does, gives one more.
    xOnce.RequestUpdate();
    xAsksAgain.AddToUpdateList( false );
    xAsksAgain.m_fnInNextUpdate = [&] { xAsksAgain.RequestUpdate(); };
    xAlways.RequestUpdate();
    xWorld.RunFrames( 60 );
    EXPECT_EQ( xOnce.CountUpdates(), 1 );
    EXPECT_EQ( xAsksAgain.CountUpdates(), 2 );
    // An entity that is listed for good stays so when it asks, and gets its ten updates in a
    // second.
    EXPECT_EQ( xAlways.CountUpdates(), 10 );

    xOnce.RequestUpdate(); // it has left the list, so this is for good
    xWorld.RunFrames( 60 );
    EXPECT_EQ( xOnce.CountUpdates(), 11 );
}

TEST( Scheduler, InANetworkGameACountdownIsFiveUpdatesAndThenAHeartbeat )
{
    Test_EntityWorld xWorld( Test_EntityWorld::HOST );
    std::vector<Scheduled> axEntities( 20 );
    for ( Scheduled& xEntity : axEntities )
        xEntity.AddToUpdateList( false );
    // That is 16 s, enough for the countdown, a first beat up to 5.1 s later and two more beats 5
    // s apart.
    xWorld.RunFrames( 16 * 20, 20 );

    std::set<int> xFirstBeats;
    for ( const Scheduled& xEntity : axEntities )
    {
        const std::vector<int>& aiTimes = xEntity.m_aiUpdateMSecs;
        ASSERT_GE( aiTimes.size(), 8u );
        EXPECT_NEAR( aiTimes[4] - aiTimes[0], 400, 1 );
        EXPECT_THAT( aiTimes[5] - aiTimes[4], testing::AllOf( testing::Ge( 100 ), testing::Le( 5100 ) ) );
        EXPECT_NEAR( aiTimes[7] - aiTimes[5], 10000, 1 );
        xFirstBeats.insert( aiTimes[5] );
    }
    // The first beats must fall at different times, or all entities would send in the same frame.
    EXPECT_GT( xFirstBeats.size(), 10u );

    const int iBefore = axEntities[0].CountUpdates();
    axEntities[0].RequestUpdate();
    xWorld.RunFrames( 10, 20 );
    EXPECT_EQ( axEntities[0].CountUpdates(), iBefore + 5 );
}

TEST( Scheduler, AnUpdateMayDeleteTheNextEntityAndItself )
{
    Test_EntityWorld xWorld;
    Scheduled xOtherBucket( 100001 ), xLast( 100000 ); // one bucket, which is walked from the newest
    auto* pxVictim = new Scheduled( 100032 );
    auto* pxKiller = new Scheduled( 100064 );
    pxKiller->AddToUpdateList( false );
    // The killer was made last and so comes first, with the victim next. The walk has to get from
    // there to xLast, though both entries are gone.
    pxKiller->m_fnInNextUpdate = [=] {
        delete pxVictim;
        delete pxKiller;
    };
    Mireo_Entity_System::RunScheduler( true );
    EXPECT_EQ( xLast.CountUpdates(), 1 );
    EXPECT_EQ( xOtherBucket.CountUpdates(), 1 );
}

TEST( Scheduler, RemovingTheEntryThatWaitsForTheNextFrameRepeatsNobody )
{
    Test_EntityWorld xWorld;
    Scheduled xSecond( 100000 ), xFirst( 100032 );
    xWorld.RunFrames( 1, 20 );
    ASSERT_EQ( xFirst.CountUpdates(), 1 );
    // At 20 frames a second each frame updates one of the two, so the walk now waits at xSecond.
    // If it lost its place it would start over and update xFirst again.
    xSecond.RemoveFromUpdateList();
    xWorld.RunFrames( 1, 20 );
    EXPECT_EQ( xFirst.CountUpdates(), 1 );
    EXPECT_EQ( xSecond.CountUpdates(), 0 );
}

TEST( Scheduler, FifteenHundredCratesGetTenUpdatesASecondAndAllocateNothing )
{
    Test_EntityWorld xWorld;
    for ( int iCrate = 0; iCrate < 1500; ++iCrate )
        ( new Test_ServerCrate )->m_xVelocity.x = 1.0f;
    xWorld.RunFrames( 6 );
    // One crate is destroyed before the counting starts, so that whatever is allocated the first
    // time is there already.
    Test_ServerCrate::Find( 201499 )->Destroy();
    xWorld.RunFrames( 6 );

    const uint64_t uAllocations = Test_CountAllocations();
    Test_ServerCrate::Find( 201498 )->Destroy();
    xWorld.RunFrames( 588 );
    Mireo_Entity_System::RenderAll();
    EXPECT_EQ( Test_CountAllocations(), uAllocations );

    for ( uint32_t uGuid = 200000; uGuid < 201498; ++uGuid )
        ASSERT_EQ( Test_ClientCrate::Find( uGuid )->m_iUpdatesReceived, 100 );
    EXPECT_EQ( Mireo_Network::GetNumFreeMessages(), 1000u );
}
