#include "Core/Mireo_RecordCursor.h"
#include "Support/Test_Bytes.h"
#include "Support/Test_Support.h"
#include "Support/Test_World.h"
#include "VehicleTracks/Tovak_Vehicle_Track_Dynamics.h"
#include "VehicleTracks/Tovak_Vehicle_Tracks.h"

namespace
{
using Spline = Tovak_Vehicle_Track_Spline;
using Tracks = Tovak_Vehicle_Tracks;
using Vector = Mireo_Vector_3;

constexpr Vector NORTH = { 0, 0, 1 };
constexpr uint32_t OWN = 100001, OTHER = 100002;

Spline MakeRide( std::vector<Vector> axPoints, float fStartSpeed = 0 )
{
    Tovak_VehicleTurn xStart, xEnd;
    Tracks::RouteToControlPoints( axPoints, NORTH, {}, xStart, xEnd );
    Spline xSpline;
    xSpline.SetControlPoints( axPoints );
    xSpline.m_fStartSpeed = fStartSpeed;
    return xSpline;
}

// Gives the seconds until it stops, or 100.
float Ride( Spline& xSpline, float fStep, float fAskToStopAt = 100 )
{
    float fSeconds = 0;
    for ( ; !xSpline.IsStopped() && fSeconds < 100; fSeconds += fStep )
    {
        xSpline.m_bStopAtNextPoint |= fSeconds >= fAskToStopAt;
        xSpline.UpdatePosition( fStep );
    }
    return fSeconds;
}

TEST( Splines, EveryRideEndsOnItsLastPointAtAnyFrameRate )
{
    const struct
    {
        const char* m_szName;
        std::vector<Vector> m_axPoints;
        float m_fStartSpeed, m_fLeastSeconds, m_fMostSeconds;
    } axCases[] = {
        { "straight", { {}, { 0, 0, 50 }, { 0, 0, 100 } }, 0, 11.7f, 12.2f },
        { "already at speed", { {}, { 0, 0, 50 }, { 0, 0, 100 } }, 10, 10.3f, 10.7f },
        { "too short for its speed", { {}, { 0, 0, 5 } }, 0, 1.8f, 2.1f },
        { "there and back", { {}, { 0, 0, 30 }, {} }, 0, 7, 20 },
        { "two equal points", { {}, { 0, 0, 30 }, { 0, 0, 30 }, { 30, 0, 30 } }, 0, 7, 30 },
    };
    for ( const auto& xCase : axCases )
    {
        for ( const float fRate : { 30.0f, 60.0f, 144.0f } )
        {
            SCOPED_TRACE( testing::Message() << xCase.m_szName << " at " << fRate );
            Spline xSpline = MakeRide( xCase.m_axPoints, xCase.m_fStartSpeed );
            EXPECT_THAT( Ride( xSpline, 1 / fRate ),
                         testing::AllOf( testing::Gt( xCase.m_fLeastSeconds ), testing::Lt( xCase.m_fMostSeconds ) ) );
            EXPECT_LT( ( xSpline.GetPosition() - xCase.m_axPoints.back() ).Magnitude(), 0.01f );
        }
    }
}

TEST( Splines, ItStopsAtTheNextPointUnlessThatIsTooCloseAndGoesOnAfterASave )
{
    for ( const auto& [fAskedAt, fStopsAt] : { std::pair{ 0.0f, 50.0f }, { 1.0f, 50.0f }, { 5.0f, 50.0f }, { 5.8f, 100.0f } } )
    {
        Spline xSpline = MakeRide( { {}, { 0, 0, 50 }, { 0, 0, 100 }, { 0, 0, 150 } } );
        Ride( xSpline, 1.0f / 60, fAskedAt );
        EXPECT_NEAR( xSpline.GetPosition().z, fStopsAt, 0.1f ) << fAskedAt;

        const Test_Bytes aucSaved = Test_Pack( xSpline );
        EXPECT_EQ( aucSaved.size(), 28u * 6 + 148 );
        Spline xLoaded = Mireo_RecordCursor::Reader( aucSaved ).Read<Spline>();
        ASSERT_TRUE( xLoaded.Continue() );
        Ride( xLoaded, 1.0f / 60 );
        EXPECT_NEAR( xLoaded.GetPosition().z, 150, 0.01f );
    }
}

TEST( Splines, OnlyOneThatStandsIsSentOnAndThatFromWhereItStands )
{
    constexpr float STEP = 1.0f / 60;
    const struct
    {
        const char* m_szName;
        float m_fAskedAt, m_fSentOnAt;
        bool m_bAtOnce;
        float m_fEndsAt;
    } axCases[] = {
        { "before it brakes", 1, 1.5f, false, 50 },
        { "while it brakes", 4, 5.5f, false, 50 },
        { "halted", 3, 3.5f, true, 150 },
    };
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( xCase.m_szName );
        Spline xSpline = MakeRide( { {}, { 0, 0, 50 }, { 0, 0, 100 }, { 0, 0, 150 } } );
        for ( float fSeconds = 0; fSeconds < xCase.m_fAskedAt; fSeconds += STEP )
            xSpline.UpdatePosition( STEP );
        xSpline.m_bStopAtNextPoint = true;
        if ( xCase.m_bAtOnce )
            xSpline.Halt();
        for ( float fSeconds = xCase.m_fAskedAt; fSeconds < xCase.m_fSentOnAt; fSeconds += STEP )
            xSpline.UpdatePosition( STEP );

        const Vector xPlace = xSpline.GetPosition();
        const float fSpeed = xSpline.GetCurrentSpeed();
        EXPECT_EQ( fSpeed == 0, xCase.m_bAtOnce );
        EXPECT_EQ( xSpline.Continue(), xCase.m_bAtOnce );
        xSpline.UpdatePosition( STEP );
        EXPECT_LT( ( xSpline.GetPosition() - xPlace ).Magnitude(), 0.2f ) << "no jump";
        EXPECT_NEAR( xSpline.GetCurrentSpeed(), fSpeed, 0.2f );
        EXPECT_LT( Ride( xSpline, STEP ), 30 );
        EXPECT_NEAR( xSpline.GetPosition().z, xCase.m_fEndsAt, 0.1f );
    }
}

TEST( Splines, ADamagedRecordIsRefusedOrStaysANumber )
{
    Spline xSpline = MakeRide( { {}, { 0, 0, 20 }, { 20, 0, 30 }, { 40, 0, 30 } } );
    xSpline.UpdatePosition( 1 );
    const Test_Bytes aucSaved = Test_Pack( xSpline );
    Test_Fuzz( aucSaved, 1000, []( std::span<const uint8_t> aucBytes ) {
        Spline xLoaded = Mireo_RecordCursor::Reader( aucBytes ).Read<Spline>();
        for ( int iFrame = 0; iFrame < 100; ++iFrame )
            xLoaded.UpdatePosition( 0.1f );
        EXPECT_TRUE( xLoaded.GetPosition().IsFinite() );
    } );
}

// A square, clockwise from its south-western corner, and a node that stands apart.
struct Routes : testing::Test
{
    Routes()
    {
        Tracks::AllocateTrackData( 5 );
        for ( const Vector& xAt : { Vector{}, { 0, 0, 20 }, { 20, 0, 20 }, { 20, 0, 0 }, { 30, 0, 30 } } )
            Tracks::AddNode( xAt, 0, 0 );
        for ( int iNode = 0; iNode < 4; ++iNode )
            Tracks::AddConnection( iNode, ( iNode + 1 ) % 4 );
        Tracks::CreateNetworks();
    }
    ~Routes() override { Tracks::FreeTrackData(); }

    static std::vector<int> Search( int iGoal, const Vector& xHeading = NORTH )
    {
        if ( Tracks::TestAStar( 0, iGoal, OWN, xHeading, 1, 3 ) == 0 )
            return {};
        return { Tracks::GetAStarRoute().begin(), Tracks::GetAStarRoute().end() };
    }
};

TEST_F( Routes, TheyGoByHeadingAndRoundTheLocksOfOthers )
{
    using testing::ElementsAre;
    EXPECT_THAT( Search( 2 ), ElementsAre( 0, 1, 2 ) );
    EXPECT_THAT( Search( 2, { 1, 0, 0 } ), ElementsAre( 0, 3, 2 ) );
    EXPECT_THAT( Search( 1, -NORTH ), ElementsAre( 0, 3, 2, 1 ) ) << "no first step backwards";
    EXPECT_THAT( Search( 4 ), ElementsAre() );

    Tracks::NodeRequestLock( 1, OWN );
    EXPECT_THAT( Search( 2 ), ElementsAre( 0, 1, 2 ) );
    Tracks::TrackSectionRequestLock( 2, 1, OTHER );
    EXPECT_THAT( Search( 2 ), ElementsAre( 0, 3, 2 ) );
    Tracks::RemoveNode( 3 );
    EXPECT_THAT( Search( 2 ), ElementsAre() );
}

TEST_F( Routes, ARideStaysInItsGroupAndTurnsOnTheSpotAtBothEnds )
{
    const Vector xWest = { -1, 0, 0 };
    const auto pxRide =
        Tracks::FindRoute( { .m_xEnd = { 29, 0, 29 }, .m_xStartHeading = { -0.7f, 0, 0.7f }, .m_xEndHeading = xWest } );
    ASSERT_TRUE( pxRide );
    pxRide->UpdatePosition( 0.01f );
    EXPECT_EQ( pxRide->GetPosition(), Vector{} );
    EXPECT_NEAR( pxRide->GetOrientation().GetColumn( 2 ).x, -0.696f, 0.002f ) << "on its way to the north";

    Vector xHeading = {};
    for ( int iFrame = 0; iFrame < 6000 && !pxRide->IsStopped(); ++iFrame )
    {
        xHeading = pxRide->GetOrientation().GetColumn( 2 );
        pxRide->UpdatePosition( 0.01f );
    }
    EXPECT_LT( ( pxRide->GetPosition() - Vector{ 20, 0, 20 } ).Magnitude(), 0.01f );
    EXPECT_LT( ( xHeading - xWest ).Magnitude(), 0.03f );
}

TEST( Wheels, TheyLieOnASlopeAndKeepTheirPlaceOverAHole )
{
    Test_World xWorld;
    xWorld.AddRamp( { 0, 40, -8, 0, -10, 10 } ).Build();
    for ( const int iWheels : { 4, 6 } )
    {
        for ( float fEast = 5; fEast < 45; fEast += fEast < 35 ? 0.13f : 4 )
        {
            Tovak_Vehicle_Track_Dynamics xWheels( iWheels );
            xWheels.SetDimensions( 2.5f, 2.5f, 1.4f, 1.4f );
            xWheels.SetHeading( { 1, 0, 0 } );
            xWheels.SetPosition( { fEast, 1 - fEast / 5, 0.3f } );
            xWheels.Update();

            const bool bOnRamp = fEast < 37.5f;
            ASSERT_NEAR( xWheels.GetPosition().y, ( bOnRamp ? 0 : 1 ) - fEast / 5, 0.01f ) << fEast;
            ASSERT_NEAR( xWheels.GetOrientation().GetColumn( 2 ).y, bOnRamp ? -0.196f : 0, 0.002f ) << fEast;
        }
    }
}
}
