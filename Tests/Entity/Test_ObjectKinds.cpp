// The engine's kinds of physical object, each completed by as little as it needs.

#include "Animation/Mireo_Animation_System.h"
#include "Animation/Mireo_HierarchyAnim.h"
#include "Dynamics/Mireo_Dynamic_Object.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Object/Mireo_ServerEntity_PickupObject.h"
#include "Entity/Object/Mireo_ServerEntity_ProjectileObject.h"
#include "Support/Test_Barrel.h"
#include "Support/Test_Bytes.h"
#include "Support/Test_EntityWorld.h"
#include "Support/Test_Support.h"

namespace
{
// Its counter stands still while a collection plays, which is how the tests see whether the coin
// can be taken.
struct Coin final : Mireo_ServerEntity_PickupObject
{
    Coin() : Mireo_ServerEntity( MIREO_GUID_UNREGISTERED ) { SetHealth( 1 ); }
    void UpdateAvailable() override { ++m_iFramesAvailable; }
    uint32_t GetAnimID() const { return m_uAnimID; }

    int m_iFramesAvailable = 0;
};

struct Firework final : Mireo_ServerEntity_ProjectileObject
{
    Firework() : Mireo_ServerEntity( MIREO_GUID_UNREGISTERED ) { RemoveFromUpdateList(); }
    void OnFuseExpired() override { ++m_iBangs; }

    int m_iBangs = 0;
};

class ObjectKinds : public testing::Test
{
protected:
    static void Ignore( const Mireo_Message* ) {}

    Test_EntityWorld m_xWorld{ Mireo_NetworkSettings{
        .m_pfnServerHandler = Ignore, .m_pfnClientHandler = Ignore, .m_uLocalPlayers = 0 } };
    Test_Barrels m_xDynamics;
};
}

TEST_F( ObjectKinds, ACollectedPickupPlaysItsAnimationAndThenGoesOrComesBack )
{
    constexpr uint32_t SPIN = 7;
    Mireo_Animation_System::Initialise();
    Mireo_HierarchyAnim* pxCollect = nullptr;
    ASSERT_TRUE( Mireo_Animation_System::CreateAnimation( "collect", &pxCollect ) );
    pxCollect->m_fDuration = 0.5f;

    // On the heap, because the second collection ends with the world deleting it.
    Coin& xCoin = *new Coin;
    const uint32_t uGuid = xCoin.GetGuid();
    xCoin.Setup( 1, 0, 2, SPIN, 0, Mireo_CalculateHashID( "collect" ), 0 );
    xCoin.Collect( nullptr, false );
    // By default 60 frames make a second, so 25 frames are 0.42 s, short of the half-second
    // animation, and 35 are 0.58 s, past it.
    Test_EntityWorld::RunFrames( 25 );
    EXPECT_EQ( xCoin.m_iFramesAvailable, 0 );
    Test_EntityWorld::RunFrames( 10 );
    EXPECT_GT( xCoin.m_iFramesAvailable, 0 );
    EXPECT_EQ( xCoin.GetAnimID(), SPIN );

    // With true the coin is deleted after the animation. Its GUID was taken beforehand, because
    // xCoin dangles from then on.
    xCoin.Collect( nullptr, true );
    Test_EntityWorld::RunFrames( 25 );
    EXPECT_TRUE( Mireo_Entity_System::FindEntity( uGuid ) );
    Test_EntityWorld::RunFrames( 10 );
    EXPECT_FALSE( Mireo_Entity_System::FindEntity( uGuid ) );
    Mireo_Animation_System::Shutdown();
}

TEST_F( ObjectKinds, APickupOfTheFirstVersionHasNoAnimationAndGoesAtOnce )
{
    Coin& xCoin = *new Coin;
    xCoin.Setup( 1, 0, 0, 0, 0, 123, 0 );
    // A version 0 record holds the item and no animation, so the 123 from Setup is gone and
    // Collect has nothing to wait for.
    Test_Load( xCoin, Test_Pack( 0, 42 ) );
    EXPECT_EQ( xCoin.GetItem(), 42u );

    xCoin.Collect( nullptr, true );
    EXPECT_TRUE( xCoin.IsMarkedForDeletion() );
}

TEST_F( ObjectKinds, AProjectileSpinsAndItsFuseBurnsOnceAlsoAfterALoad )
{
    Firework &xThrown = *new Firework, &xLoaded = *new Firework;
    xThrown.m_fFuse = 0.5f;
    xThrown.m_xAngularVelocity = { 0, 1, 0 };
    xThrown.GetDynamicObject()->SetVelocity( { 1, 2, 3 } );
    // A third of a second passes, which leaves 0.17 s of fuse and a turn of 0.33 rad for the
    // record to carry.
    Test_EntityWorld::RunFrames( 20 );

    Test_Load( xLoaded, Test_Save( xThrown ) );
    EXPECT_EQ( xLoaded.GetDynamicObject()->GetVelocity(), ( Mireo_Vector_3{ 1, 2, 3 } ) );
    EXPECT_EQ( xLoaded.m_iBangs, 0 ) << "it had no fuse";

    Test_EntityWorld::RunFrames( 40 );
    EXPECT_EQ( xLoaded.m_iBangs, 1 );
    // The 0.33 rad from the record and 40 more frames at 1 rad per second make 1.0. The bang falls
    // early in those frames, so a second one would have been counted.
    EXPECT_NEAR( Mireo_Euler_3::FromMatrix( xLoaded.GetOrientation() ).y, 1.0, 0.03 );
}
