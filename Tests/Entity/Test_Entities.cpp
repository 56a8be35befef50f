// The two halves, their GUIDs and lists, delivery and deletion.

#include "Support/Test_EntityWorld.h"
#include "Support/Test_Support.h"

namespace
{
using System = Mireo_Entity_System;

int CountServerHalves()
{
    return System::s_xServerEntities.GetCount();
}

int CountClientHalves()
{
    return System::s_xClientEntities.GetCount();
}

struct CrateWithLastWill : Test_ServerCrate
{
    // The most derived class builds a virtual base, so Mireo_ServerEntity has to be named here;
    // what Test_ServerCrate would pass to it is not used.
    explicit CrateWithLastWill( std::function<void( CrateWithLastWill& )> fnWill )
        : Mireo_ServerEntity( MIREO_GUID_UNREGISTERED ), m_fnWill( std::move( fnWill ) )
    {
    }
    // Runs before the destructors of the bases, so the will still gets a whole crate to update,
    // mark or destroy.
    ~CrateWithLastWill() override { m_fnWill( *this ); }

    std::function<void( CrateWithLastWill& )> m_fnWill;
};

// Tells whom messages, frames and rays reach.
struct Witness : Mireo_Entity_Renderable
{
    static Witness* Make( uint32_t uGuid )
    {
        // The guid goes to a client half made while this object lives, so the new must stay in its
        // scope. A Witness made outside one is unregistered.
        const System::PendingClientGuid xPending( uGuid );
        return new Witness;
    }

    void Process() override { ++m_iFrames; }
    void Render() override { ++m_iPictures; }
    // The count is at least 1 once raised, so every ray is claimed as a hit, and every message
    // below as handled.
    bool LineCheck( const Mireo_LOS_InputData&, Mireo_LOS_OutputData& ) override { return ++m_iRays; }
    bool HandleMessage( const Mireo_Message* ) override { return ++m_iMessages; }

    int m_iFrames = 0, m_iPictures = 0, m_iRays = 0, m_iMessages = 0;
};
}

TEST( Entities, AClientHalfComesWithTheFirstUpdateAndGoesForGoodWithItsServerHalf )
{
    // On every frame of the scheduler's cycle, and after the entity pass: the marked crate is still there when its turn comes.
    for ( int iFrames = 6; iFrames < 13; ++iFrames )
    {
        Test_EntityWorld xWorld;
        auto* pxCrate = new Test_ServerCrate;
        pxCrate->m_xState.m_fHealth = 42.0f;
        xWorld.RunFrames( iFrames );
        ASSERT_TRUE( Test_ClientCrate::Find( 200000 ) );
        EXPECT_EQ( Test_ClientCrate::Find( 200000 )->m_xState.m_fHealth, 42.0f );

        xWorld.Send( MIREO_MSG_DESTRUCT, 200000 );
        // From the mark on neither half can be found, though both exist until the next frame, as
        // the count of 2 shows. Until then no update may go out.
        EXPECT_FALSE( System::FindEntity( 200000 ) || System::FindClientEntity( 200000 ) );
        const int iUpdates = pxCrate->m_iUpdatesSent;
        System::RunScheduler( true );
        System::RunScheduler( true );
        EXPECT_EQ( pxCrate->m_iUpdatesSent, iUpdates );
        pxCrate->Update();
        EXPECT_EQ( CountServerHalves() + CountClientHalves(), 2 );

        xWorld.RunFrames( 1 );
        EXPECT_EQ( CountServerHalves() + CountClientHalves(), 0 );
    }
}

TEST( Entities, DestructorsMayMarkAndDeleteOthers )
{
    Test_EntityWorld xWorld;
    auto* pxMarkedEarlier = new Test_ServerCrate;
    auto* pxOwned = new Test_ServerCrate;
    auto* pxMarkedMeanwhile = new Test_ServerCrate;
    // The flush has to cope with an entry deleted directly, one marked twice and then deleted by
    // another's destructor, one that marks itself while dying, and one marked only during the
    // flush. All go in a single flush, and only the unmarked crate 100000 remains.
    pxMarkedEarlier->MarkForDeletion();
    ( new CrateWithLastWill( [=]( CrateWithLastWill& xSelf ) {
        delete pxOwned;
        pxMarkedMeanwhile->MarkForDeletion();
        xSelf.MarkForDeletion();
    } ) )
        ->MarkForDeletion();
    pxOwned->MarkForDeletion();
    pxOwned->MarkForDeletion();
    delete pxMarkedEarlier;
    for ( int iCrate = 0; iCrate < 2000; ++iCrate )
        ( new Test_ServerCrate )->MarkForDeletion();
    new Test_ServerCrate( 100000 );

    System::FlushDeletions();
    EXPECT_EQ( CountServerHalves(), 1 );
    EXPECT_TRUE( System::FindEntity( 100000 ) );
}

TEST( Entities, ResetLeavesNothingWhateverDestructorsDo )
{
    Test_EntityWorld xWorld;
    auto* pxEarlierInTheWalk = new Test_ServerCrate;
    new CrateWithLastWill( []( CrateWithLastWill& xSelf ) {
        // Client halves are gone before this destructor runs, and an update from a dying crate
        // must not bring one back.
        xSelf.Update();
        EXPECT_EQ( CountClientHalves(), 0 );
        new Test_ServerCrate( 200032 ); // into a bucket that is done
    } );
    new CrateWithLastWill( []( CrateWithLastWill& xSelf ) { xSelf.Destroy(); } );
    xWorld.RunFrames( 6 );
    pxEarlierInTheWalk->MarkForDeletion();
    EXPECT_EQ( System::NextToolsGuid(), 100000u );

    System::Reset();
    EXPECT_EQ( CountServerHalves() + CountClientHalves() + System::s_xRenderableEntities.GetCount(), 0 );
    // Messages that were still waiting must return to the pool.
    EXPECT_EQ( Mireo_Network::GetNumFreeMessages(), 1000u );
    // Game guids start again at 200000, while the tools counter goes on: 100000 was handed out
    // before the reset and is not given twice.
    EXPECT_EQ( ( new Test_ServerCrate )->GetGuid(), 200000u );
    EXPECT_EQ( System::NextToolsGuid(), 100001u );
}

TEST( Entities, AClientHalfThatIsMadeOnTheWayToAnotherLeavesItItsGuid )
{
    Test_EntityWorld xWorld;
    System::s_xProjectHooks.m_pfnCreateClientEntity = []( const Mireo_Message* pxMessage ) {
        // Building 200001 first makes the system build 200002 within the same call, and the inner
        // guid must not displace the outer one. Each first Witness takes its message's guid; each
        // second finds it spent and stays unregistered. That makes four.
        if ( pxMessage->m_uFrom == 200001 )
            Test_EntityWorld::Send( MIREO_MSG_CLIENTUPDATE, MIREO_DEST_CLIENT_ENTITY, 200002 );
        EXPECT_EQ( ( new Witness )->GetGuid(), pxMessage->m_uFrom );
        EXPECT_EQ( ( new Witness )->GetGuid(), MIREO_GUID_UNREGISTERED );
        return true;
    };
    xWorld.Send( MIREO_MSG_CLIENTUPDATE, MIREO_DEST_CLIENT_ENTITY, 200001 );
    EXPECT_EQ( CountClientHalves(), 4 );
    EXPECT_FALSE( System::FindClientEntity( MIREO_GUID_UNREGISTERED ) );
}

TEST( Entities, InANetworkGameLateMessagesDontBringAClientHalfBack )
{
    Test_EntityWorld xWorld( Test_EntityWorld::JOINED );
    const auto fnUpdateBuilds = []( uint32_t uGuid ) {
        const Test_CrateUpdate xUpdate;
        Mireo_Message xMessage( MIREO_MSG_CLIENTUPDATE, TestEntityClass_Crate,
                                { reinterpret_cast<const uint8_t*>( &xUpdate ), sizeof( xUpdate ) } );
        xMessage.m_uFrom = uGuid;
        return System::DeliverToClientEntity( &xMessage ) && System::FindClientEntity( uGuid );
    };
    xWorld.RunFrames( 45, 10 );
    ASSERT_TRUE( fnUpdateBuilds( 200000 ) );
    xWorld.Send( MIREO_MSG_DESTRUCT, MIREO_DEST_CLIENT_ENTITY, 200000 );
    xWorld.Send( MIREO_MSG_DESTRUCT, MIREO_DEST_CLIENT_ENTITY, 200001 ); // has overtaken its first update

    // A destruct blocks its guid even if no client half was there yet, as with 200001. After 50
    // frames the block still holds, and after 10 more it has ended. 200002 had no destruct and is
    // built at once.
    EXPECT_FALSE( fnUpdateBuilds( 200000 ) );
    xWorld.RunFrames( 50, 10 );
    EXPECT_FALSE( fnUpdateBuilds( 200000 ) || fnUpdateBuilds( 200001 ) );
    EXPECT_TRUE( fnUpdateBuilds( 200002 ) );
    xWorld.RunFrames( 10, 10 );
    EXPECT_TRUE( fnUpdateBuilds( 200000 ) && fnUpdateBuilds( 200001 ) );
}

TEST( Entities, LoadedGuidsAreNotHandedOutAgain )
{
    const struct
    {
        // The ranges start at 100000, 150000 and 200000, and a loaded guid raises only the counter
        // of its own range, to one past itself. 1000 lies below them all. 0xFFFFFFFF raises
        // nothing; one past it would wrap to 0.
        uint32_t m_uLoaded, m_uNextTools, m_uNextCutscene, m_uNextGame;
    } axCases[] = {
        { 1000, 100000, 150000, 200000 },   { 100000, 100001, 150000, 200000 }, { 150000, 100000, 150001, 200000 },
        { 200000, 100000, 150000, 200001 }, { 300000, 100000, 150000, 300001 }, { 0xFFFFFFFF, 100000, 150000, 200000 }
    };
    for ( const auto& xCase : axCases )
    {
        Test_EntityWorld xWorld;
        System::RaiseGuidCounters( xCase.m_uLoaded );
        EXPECT_EQ( System::NextToolsGuid(), xCase.m_uNextTools );
        EXPECT_EQ( System::NextCutsceneGuid(), xCase.m_uNextCutscene );
        EXPECT_EQ( ( new Test_ServerCrate )->GetGuid(), xCase.m_uNextGame );
    }
}

TEST( Entities, LevelGuidsNeverRunIntoThoseOfCutscenes )
{
    Test_EntityWorld xWorld;
    System::RaiseGuidCounters( 149987 );
    System::RaiseGuidCounters( 120000 ); // lowers nothing
    EXPECT_EQ( System::NextToolsGuid(), 149988u );
    EXPECT_NO_REPORTS();
    // Still handed out, but with a warning. After 149999 would come 150000, the first guid of the
    // cutscenes, so the counter leaps to 200000 instead.
    EXPECT_EQ( System::NextToolsGuid(), 149989u );
    EXPECT_REPORT( "Running out of guids" );
    System::RaiseGuidCounters( 149998 );
    EXPECT_EQ( System::NextToolsGuid(), 149999u );
    EXPECT_EQ( System::NextToolsGuid(), 200000u );
    EXPECT_REPORT( "Running out of guids" );
}

TEST( Entities, AJoinedMachineMayBuildServerHalvesOfTheLevelButDoesNotRunThem )
{
    Test_EntityWorld xWorld( Test_EntityWorld::JOINED );
    // A joined machine may build this half because its guid is given; drawing a new one, as at the
    // end, is reported.
    auto* pxCrate = new Test_ServerCrate( 100000 );
    pxCrate->m_xVelocity.x = 1.0f;
    xWorld.RunFrames( 12 );
    EXPECT_EQ( pxCrate->m_xState.m_xPosition.x, 0.0f );
    EXPECT_NO_REPORTS();

    new Test_ServerCrate;
    EXPECT_REPORT( "creating server entity on non-server machine" );
}

TEST( Entities, MistakesAreReportedAndHarmless )
{
    Test_EntityWorld xWorld;
    auto* pxCrate = new Test_ServerCrate( 100000 );
    // Without a destination the message comes back to its sender, as To and From in the report
    // show.
    pxCrate->SendMessage( Mireo_Network::AllocateMessage( MIREO_MSG_ACTIVATE ), MIREO_GUID_UNREGISTERED );
    EXPECT_REPORT( "Unhandled message (To: 100000 From: 100000 ID:3)" );
    xWorld.Send( MIREO_MSG_CLIENTUPDATE, MIREO_DEST_CLIENT_ENTITY, 100000, MireoEntityClass_TimeTrigger );
    EXPECT_REPORT( "Message not handled" );
    xWorld.Send( MIREO_MSG_ACTIVATE, MIREO_DEST_LOCAL_PLAYER, 1000 );
    EXPECT_REPORT( "No player with that ID" );

    // Deleting the second crate with this guid must not take the first one out of the list.
    delete new Test_ServerCrate( 100000 );
    EXPECT_REPORT( "entity already exists in entity list" );
    EXPECT_EQ( System::FindEntity( 100000 ), pxCrate );
}

TEST( Entities, MarkedClientHalvesAreNeitherDrawnNorHitNorTold )
{
    Test_EntityWorld xWorld;
    Witness* const apxAll[] = { Witness::Make( 1000 ), Witness::Make( 1001 ), Witness::Make( 1002 ), new Witness };
    const auto fnCounts = [&]( int Witness::*piCount ) {
        return std::array{ apxAll[0]->*piCount, apxAll[1]->*piCount, apxAll[2]->*piCount, apxAll[3]->*piCount };
    };
    System::AddEntity( System::s_xClientProcessList, apxAll[1] );
    xWorld.RunFrames( 2 );
    System::RemoveEntity( System::s_xClientProcessList, apxAll[1] );
    EXPECT_THAT( fnCounts( &Witness::m_iFrames ), testing::ElementsAre( 0, 2, 0, 0 ) );

    // No frame may run after this, for it would delete the witness, which the counts and the last
    // loop still read.
    apxAll[2]->MarkForDeletion();
    System::RenderAll();
    EXPECT_THAT( fnCounts( &Witness::m_iPictures ), testing::ElementsAre( 1, 1, 0, 1 ) );

    Mireo_LOS_OutputData xOutput;
    System::LineCheckAllEntities( {}, xOutput );
    // The first ray reached all three unmarked witnesses although each claimed a hit, so a hit
    // does not end the walk. This one passes over 1000.
    System::LineCheckAllEntities( { .m_uIgnoreEntity = 1000 }, xOutput );
    EXPECT_THAT( fnCounts( &Witness::m_iRays ), testing::ElementsAre( 1, 2, 0, 2 ) );

    for ( Witness* pxWitness : apxAll )
        System::AddEntity( System::s_xNetworkedObjects, pxWitness );
    // The first message reaches 1000, 1001 and the unregistered witness, the second all of these
    // but its sender 1000, and the third only 1001, hence 1, 3, 0, 2.
    xWorld.Send( MIREO_MSG_CHAT_ALL, MIREO_DEST_ALL_PLAYERS, 1000 );
    xWorld.Send( MIREO_MSG_CHAT_ALL, MIREO_DEST_OTHER_PLAYERS, 1000 );
    xWorld.Send( MIREO_MSG_CHAT_ALL, MIREO_DEST_LOCAL_PLAYER, 1001 );
    EXPECT_THAT( fnCounts( &Witness::m_iMessages ), testing::ElementsAre( 1, 3, 0, 2 ) );
    for ( Witness* pxWitness : apxAll )
        System::RemoveEntity( System::s_xNetworkedObjects, pxWitness );
}
