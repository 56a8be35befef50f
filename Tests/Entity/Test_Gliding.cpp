// The interpolator, and the renderable entity that owns one.

#include "Core/Mireo_Timers.h"
#include "Dynamics/Mireo_Dynamic_Extents.h"
#include "Support/Test_EntityWorld.h"
#include "Support/Test_Support.h"
#include "Support/Test_World.h"

namespace
{
constexpr float TOLERANCE = 1e-3f;

Mireo_Quat Heading( float fAngle )
{
    return Mireo_Quat::FromAxisAngle( fAngle, { 0, 1, 0 } );
}

// Feeds a bare interpolator and reads it at chosen moments. The interpolator takes the time from
// the network clock, so the helpers set that clock before they ask. Clock and Internet setting are
// shared by the whole process and are put back at the end.
class Interpolator : public testing::Test
{
protected:
    struct Sample
    {
        float m_fTime, m_fX;
    };

    ~Interpolator() override
    {
        Mireo_Network::SetPlayingOnInternet( false );
        Mireo_Timers::Initialise();
    }

    void Add( const std::vector<Sample>& axSamples )
    {
        for ( const Sample& xSample : axSamples )
            m_xTrack.AddSample( { xSample.m_fX, 0, 0 }, MIREO_IDENTITY_QUAT, xSample.m_fTime );
    }

    // Asking isn't neutral: it moves the clock, and with a spline the place shown here is where
    // the next bend begins.
    void ExpectAt( float fNow, float fX, float fSpeed, float fTolerance = TOLERANCE )
    {
        Mireo_Timers::SetNetworkTime( fNow, true );
        Mireo_Vector_3 xPosition = {}, xVelocity = {};
        m_xTrack.GetPositionAndVelocity( xPosition, xVelocity );
        EXPECT_NEAR( xPosition.x, fX, fTolerance ) << "at " << fNow;
        EXPECT_NEAR( xVelocity.x, fSpeed, fTolerance ) << "at " << fNow;
    }

    float GetHeadingAt( float fNow ) const
    {
        Mireo_Timers::SetNetworkTime( fNow, true );
        Mireo_Matrix_3x3 xOrientation = {};
        m_xTrack.GetOrientation( xOrientation );
        return Mireo_Euler_3::FromMatrix( xOrientation ).y;
    }

    Mireo_PosAndOriInterpolator m_xTrack;
};

// A renderable that draws nothing and notes each time it is told that it moves or rests. It sets
// the moving flag itself, as its override takes the place of the base method.
struct Glider : Mireo_Entity_Renderable
{
    void Render() override {}
    // Leaves it without an interpolator, like an object that can't glide.
    void GiveUpInterpolator() { m_xPosAndOriInterpolator.reset(); }
    void SetEntityCurrentlyMoving( bool bMoving ) override
    {
        m_abChanges.push_back( bMoving );
        SetRenderableFlag( RENDERABLE_MOVING, bMoving );
    }

    std::vector<bool> m_abChanges;
};
}

TEST_F( Interpolator, FollowsItsLastTwoSamples )
{
    // What is shown lies 0.1 seconds back, on the line through the last two samples. "between": at
    // 10.25 it is the place for 10.15, 0.15 * 10 = 1.5. The line also runs backwards: at 10.05 it
    // is the place for 9.95, -0.5.
    const struct
    {
        const char* m_szName;
        std::vector<Sample> m_axSamples;
        // "overdue": the line is followed for 0.1 seconds past the newest sample and no further,
        // so 2 + 0.1 * 10 = 3, not 4. Samples 0.6 apart are not joined at all: the newest is
        // shown, at rest. Those no later than the newest are dropped, so the 50 and 60 have no
        // effect.
        float m_fNow, m_fX, m_fSpeed;
        // False just for two samples in one place. A single sample counts as moving, and so does a
        // creep too small to have a speed.
        bool m_bMoving;
    } axCases[] = {
        { "one sample", { { 10.0f, 7 } }, 99.0f, 7.0f, 0.0f, true },
        { "between", { { 10.0f, 0 }, { 10.2f, 2 } }, 10.25f, 1.5f, 10.0f, true },
        { "overdue", { { 10.0f, 0 }, { 10.2f, 2 } }, 10.5f, 3.0f, 10.0f, true },
        { "before the older", { { 10.0f, 0 }, { 10.2f, 2 } }, 10.05f, -0.5f, 10.0f, true },
        { "a third", { { 10.0f, 0 }, { 10.2f, 2 }, { 10.3f, 1 } }, 10.35f, 1.5f, -10.0f, true },
        { "a long gap", { { 10.0f, 0 }, { 10.6f, 2 } }, 10.65f, 2.0f, 0.0f, true },
        { "late and doubled", { { 10.0f, 0 }, { 10.2f, 2 }, { 10.1f, 50 }, { 10.2f, 60 } }, 10.25f, 1.5f, 10.0f, true },
        { "come to rest", { { 10.0f, 0 }, { 10.2f, 2 }, { 10.3f, 2 } }, 10.25f, 2.0f, 0.0f, false },
        { "hit on the run", { { 10.0f, 0 }, { 10.1f, 1 }, { 10.15f, 1.5f }, { 10.17f, 1.5f } }, 10.17f, 0.7f, 8.0f, true },
        { "setting off again", { { 10.0f, 2 }, { 10.1f, 2 }, { 10.2f, 3 } }, 10.25f, 2.5f, 10.0f, true },
        { "setting off between two beats", { { 10.0f, 0 }, { 10.02f, 1 } }, 10.02f, 0.0f, 10.0f, true },
        { "creeping", { { 10.0f, 2 }, { 10.1f, 2.0005f } }, 10.15f, 2.0005f, 0.0f, true },
    };
    // Stopping or starting within 0.1 seconds is stretched to that length. "hit on the run": at
    // 10.17 it is shown at 0.7 and has to reach 1.5, so the speed is 0.8 / 0.1 = 8. "setting off
    // between two beats": one unit in 0.02 seconds is shown as 10 a second from 0, not as 50.
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( xCase.m_szName );
        m_xTrack = {};
        Add( xCase.m_axSamples );
        ExpectAt( xCase.m_fNow, xCase.m_fX, xCase.m_fSpeed );
        EXPECT_EQ( m_xTrack.IsMoving(), xCase.m_bMoving );
    }

    m_xTrack = {};
    // An empty track gives zeros and reports it.
    ExpectAt( 10.0f, 0.0f, 0.0f );
    EXPECT_REPORT( "no positions stored" );

    m_xTrack.ResetMoving( { 5, 0, 0 }, MIREO_IDENTITY_QUAT, { 20, 0, 0 }, 10.0f );
    // One sample with a speed is enough for a line: at 9.95 it was at 5 - 0.05 * 20 = 4.
    ExpectAt( 10.05f, 4.0f, 20.0f );
}

TEST_F( Interpolator, RunsOnLongerOnTheInternetButNotThroughWalls )
{
    Test_World xWorld;
    xWorld.AddFloor( -10, 10, -10, 10, 0.05f ).AddWall( 4.0f, -10, 10, 5 ).Build();
    Add( { { 10.0f, 0 }, { 10.2f, 2 } } );

    // The long lag has an effect only together with the Internet: 3 is 0.1 seconds past the newest
    // sample, 7 is 0.5 past it. Either one alone leaves it at 3.
    m_xTrack.SetTimeLagType( MIREO_TIME_LAG_LONG );
    ExpectAt( 11.0f, 3.0f, 10.0f );
    Mireo_Network::SetPlayingOnInternet( true );
    ExpectAt( 11.0f, 7.0f, 10.0f );
    m_xTrack.SetTimeLagType( MIREO_TIME_LAG_NORMAL );
    ExpectAt( 11.0f, 3.0f, 10.0f );

    // With something to collide it runs on past 3 even at the normal lag, and stops 0.35 short of
    // the wall at x = 4.
    m_xTrack.SetCollisionObject( Mireo_Dynamic_Extents::GetDefault(), MIREO_NO_DYNAMIC_ID );
    ExpectAt( 11.0f, 3.65f, 10.0f, 0.05f );
}

TEST_F( Interpolator, ASplineBendsThePathOntoANewSampleWithoutAJolt )
{
    Mireo_Network::SetPlayingOnInternet( true );
    m_xTrack.EnableSpline();
    Add( { { 10.0f, 0 } } );
    // This look is needed. It sets the clock to 10.1 and leaves a shown place, at rest at 0, from
    // which the spline can start.
    ExpectAt( 10.1f, 0.0f, 0.0f );

    // Without the spline it would be at 0.5 at once.
    Add( { { 10.1f, 1 } } );
    ExpectAt( 10.1f, 0.0f, 0.0f );
    // The bend takes 0.2 seconds, from 0 at rest to 2 at speed 10. Halfway along such a cubic is
    // (0 + 2) / 2 - 0.2 * 10 / 8 = 0.75, with a speed of 1.5 * 2 / 0.2 - 10 / 4 = 12.5.
    ExpectAt( 10.2f, 0.75f, 12.5f );
    ExpectAt( 10.3f, 2.0f, 10.0f );

    // Nobody has looked for a while, so there is no path to bend.
    Mireo_Timers::SetNetworkTime( 10.6f, true );
    Add( { { 10.5f, 9 } } );
    ExpectAt( 10.6f, 9.0f, 0.0f );
}

TEST_F( Interpolator, TurnsTheShorterWayAndNeverBeyondTheNewestSample )
{
    m_xTrack.AddSample( {}, Heading( 3.0f ), 10.0f );
    m_xTrack.AddSample( {}, Heading( -3.0f ), 10.1f );
    // From 3 to -3 through pi is 2 * pi - 6 = 0.2832, not 6, and it takes 0.1 seconds.
    EXPECT_THAT( m_xTrack.GetAngularVelocity(), Test_IsNear( { 0, 2.832f, 0 }, 0.01f ) );
    EXPECT_NEAR( GetHeadingAt( 10.0f ), 3.0f, TOLERANCE );
    // A quarter of the turn: 3 + 0.2832 / 4 = 3.0708. Unlike positions, headings are held at both
    // ends, as the checks before and after this one show.
    EXPECT_NEAR( GetHeadingAt( 10.125f ), 3.0708f, TOLERANCE );
    EXPECT_NEAR( GetHeadingAt( 11.0f ), -3.0f, TOLERANCE );
}

TEST( Renderable, ACrateGlidesATenthOfASecondBehindItsServerHalf )
{
    for ( const int iRate : { 20, 60, 144 } )
    {
        Test_EntityWorld xWorld;
        auto* pxCrate = new Test_ServerCrate;
        pxCrate->m_xVelocity = { 3, 0, 4 };
        // Half a second's start, so that the client half exists and has samples to glide between.
        xWorld.RunFrames( iRate / 2, iRate );

        for ( int iFrame = 0; iFrame < 2 * iRate; ++iFrame )
        {
            xWorld.RunFrames( 1, iRate );
            const Test_ClientCrate& xShown = *Test_ClientCrate::Find( pxCrate->GetGuid() );
            // At speed 5 the crate is shown 0.5 behind its server half, whatever the frame rate.
            ASSERT_THAT( xShown.GetPosition(),
                         Test_IsNear( pxCrate->m_xState.m_xPosition - pxCrate->m_xVelocity * 0.1f, 0.002f ) );
            ASSERT_THAT( xShown.GetVelocity(), Test_IsNear( pxCrate->m_xVelocity, 0.01f ) );
        }
    }
}

TEST( Renderable, StaysTheSameThroughAFrameAndWhileTheWorldStandsStill )
{
    Test_EntityWorld xWorld;
    Glider xFrozen, xFalling, xNewcomer;
    xFalling.SetRenderableFlag( Glider::RENDERABLE_NEVER_FROZEN, true );
    // With a speed of 10 and the lag of 0.1, each is shown at 1 - 10 * 0.1 = 0 now.
    for ( Glider* pxGlider : { &xFrozen, &xFalling, &xNewcomer } )
        pxGlider->AddInterpolationSample( { 1, 0, 0 }, MIREO_IDENTITY_QUAT, { 10, 0, 0 }, Mireo_Timers::GetNetworkTime() );
    // Reading settles the place for this frame. xNewcomer is left unread on purpose, to see what
    // the first reading during the standstill gives.
    EXPECT_THAT( xFrozen.GetPosition(), Test_IsNear( {} ) );
    EXPECT_THAT( xFalling.GetPosition(), Test_IsNear( {} ) );
    EXPECT_EQ( xFrozen.GetOrientation(), MIREO_IDENTITY_3X3 );

    // The new place is known as the last reported one at once, but what has been read in this
    // frame stays as it was.
    xFrozen.SetNewPositionAndOrientation( { 9, 0, 0 }, Heading( 1.0f ), 0.01f );
    EXPECT_THAT( xFrozen.GetPosition(), Test_IsNear( {} ) );
    EXPECT_EQ( xFrozen.GetLastReportedPosition().x, 9.0f );

    Glider::s_bWorldStandsStill = true;
    xWorld.RunFrames( 1, 20 );
    // One frame of 0.05 seconds on, read for the first time: 1 - 10 * 0.05 = 0.5. From then on it
    // is held like the others.
    EXPECT_THAT( xNewcomer.GetPosition(), Test_IsNear( { 0.5f, 0, 0 } ) );
    xWorld.RunFrames( 2, 20 );
    EXPECT_THAT( xNewcomer.GetPosition(), Test_IsNear( { 0.5f, 0, 0 } ) );
    EXPECT_THAT( xFrozen.GetPosition(), Test_IsNear( {} ) );
    EXPECT_EQ( xFrozen.GetOrientation(), MIREO_IDENTITY_3X3 );
    // This one went on through all three frames: 1 + 10 * 0.05 = 1.5.
    EXPECT_THAT( xFalling.GetPosition(), Test_IsNear( { 1.5f, 0, 0 } ) );
    // The flag is static, so it would hold for later tests as well. Once it is off, the new
    // heading shows without waiting for another frame.
    Glider::s_bWorldStandsStill = false;
    EXPECT_EQ( xFrozen.GetOrientation(), Heading( 1.0f ).ToMatrix() );

    // Setting the place outright drops the glide: no lag and no speed, in this frame or the next.
    xFalling.SetPositionAndOrientation( { 0, 7, 0 }, MIREO_IDENTITY_3X3 );
    for ( int iFrame = 0; iFrame < 2; ++iFrame, xWorld.RunFrames( 1 ) )
    {
        EXPECT_THAT( xFalling.GetPosition(), Test_IsNear( { 0, 7, 0 } ) );
        EXPECT_THAT( xFalling.GetVelocity(), Test_IsNear( {} ) );
    }
}

TEST( Renderable, IsToldOnceWhenItComesToRestAndWhenItSetsOff )
{
    Test_EntityWorld xWorld;
    Glider xPlain, xRestless, xFixed;
    xRestless.SetRenderableFlag( Glider::RENDERABLE_ALWAYS_MOVING, true );
    xFixed.GiveUpInterpolator();

    float fTime = 0.0f;
    // It starts out as moving, so the step from 0 to 1 is no news. The second 1 brings false, the
    // third nothing, and the 2 brings true.
    for ( const float fX : { 0, 1, 1, 1, 2, 3 } )
    {
        fTime += 0.1f;
        for ( Glider* pxGlider : { &xPlain, &xRestless, &xFixed } )
            pxGlider->SetNewPositionAndOrientation( { fX, 0, 0 }, Heading( 0.7f ), fTime );
        // Without an interpolator there is no lag: the place is the newest one at once and the
        // speed stays zero.
        EXPECT_EQ( xFixed.GetPosition().x, fX );
    }
    EXPECT_THAT( xPlain.m_abChanges, testing::ElementsAre( false, true ) );
    EXPECT_TRUE( xRestless.m_abChanges.empty() && xFixed.m_abChanges.empty() );
    EXPECT_THAT( xFixed.GetVelocity(), Test_IsNear( {} ) );

    xFixed.AddInterpolationSample( {}, MIREO_IDENTITY_QUAT, {}, fTime );
    EXPECT_REPORT( "object can't move" );
}
