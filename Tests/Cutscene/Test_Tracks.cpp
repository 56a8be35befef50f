// The paths of cutscene actors.

#include "Core/Mireo_RecordCursor.h"
#include "Cutscene/Mireo_Cutscene_Track.h"
#include "Support/Test_Support.h"

namespace
{
constexpr float NEAR = 1e-3f;

// Three points on a bend; a second apart.
Mireo_Cutscene_Track MakeBend()
{
    Mireo_Cutscene_Track xTrack;
    xTrack.SetPoints( std::array<Mireo_Vector_3, 3>{ { { 0, 0, 0 }, { 10, 0, 0 }, { 10, 0, 10 } } } );
    return xTrack;
}

void ExpectNear( const Mireo_Vector_3& xActual, const Mireo_Vector_3& xExpected, const char* szWhat )
{
    EXPECT_LT( ( xActual - xExpected ).Magnitude(), NEAR )
        << szWhat << ": " << xActual.x << ", " << xActual.y << ", " << xActual.z;
}

Mireo_Quat TurnAbout( const Mireo_Vector_3& xAxis, float fAngle )
{
    return Mireo_Quat::FromAxisAngle( fAngle, xAxis );
}
}

TEST( CutsceneTracks, WhereTheyAreAtATime )
{
    struct Case
    {
        const char* m_szWhat;
        void ( *m_pfnChange )( Mireo_Cutscene_Track& );
        float m_fTime;
        Mireo_Vector_3 m_xPosition;
        float m_fSpeed;
    };
    constexpr auto NOTHING = []( Mireo_Cutscene_Track& ) {};
    constexpr auto STRAIGHT = []( Mireo_Cutscene_Track& x ) { x.m_auPointFlags = { 1, 1, 0 }; };
    constexpr auto HOLDS = []( Mireo_Cutscene_Track& x ) {
        x.m_auPointFlags = { 1, 1, 0 };
        x.m_afHoldTimes = { 0.5f, 0.0f, 3.0f };
    };
    constexpr auto LOOPS = []( Mireo_Cutscene_Track& x ) {
        x.m_auPointFlags = { 1, 1, 0 };
        x.m_uFlags = MIREO_CUTSCENE_TRACK_LOOP;
    };
    const Case axCases[] = {
        { "before the first point", STRAIGHT, -1.0f, { 0, 0, 0 }, 10.0f },
        { "a straight line", STRAIGHT, 0.25f, { 2.5f, 0, 0 }, 10.0f },
        { "a curve leaves the line", NOTHING, 0.5f, { 5.625f, 0, -0.625f }, -1.0f },
        { "after the last point", STRAIGHT, 9.0f, { 10, 0, 10 }, 10.0f },
        { "at rest", HOLDS, 0.4f, { 0, 0, 0 }, 0.0f },
        { "after the rest, in what is left of the second", HOLDS, 0.75f, { 5, 0, 0 }, 20.0f },
        { "the last rest", HOLDS, 4.0f, { 10, 0, 10 }, 0.0f },
        { "the second round", LOOPS, 5.5f, { 10, 0, 5 }, 10.0f },
    };
    for ( const Case& xCase : axCases )
    {
        Mireo_Cutscene_Track xTrack = MakeBend();
        xCase.m_pfnChange( xTrack );
        xTrack.UpdateLengths();
        ExpectNear( xTrack.GetPositionBlended( xCase.m_fTime, nullptr ), xCase.m_xPosition, xCase.m_szWhat );
        if ( xCase.m_fSpeed >= 0.0f )
        {
            EXPECT_NEAR( xTrack.GetSpeed( xCase.m_fTime ), xCase.m_fSpeed, NEAR ) << xCase.m_szWhat;
        }
    }
}

TEST( CutsceneTracks, WhereTheyLook )
{
    // Uphill to the north-east, with a key that rolls and looks west.
    Mireo_Cutscene_Track xTrack;
    xTrack.SetPoints( std::array<Mireo_Vector_3, 2>{ { { 0, 0, 0 }, { 10, -10, 10 } } } );
    const Mireo_Quat xKey = TurnAbout( { 0, 1, 0 }, -Mireo_Maths::Deg90 ) * TurnAbout( { 0, 0, 1 }, 0.5f );
    xTrack.m_axRotationKeys = { xKey, xKey };

    const float fThird = 1.0f / std::sqrt( 3.0f ), fHalf = 1.0f / std::sqrt( 2.0f );
    struct Case
    {
        uint32_t m_uFlags;
        Mireo_Vector_3 m_xForward;
        float m_fRoll;
    };
    for ( const Case& xCase :
          { Case{ 0, { fHalf, 0, fHalf }, 0.0f }, Case{ MIREO_CUTSCENE_TRACK_PITCH, { fThird, -fThird, fThird }, 0.0f },
            Case{ MIREO_CUTSCENE_TRACK_ROLL, { fHalf, 0, fHalf }, 0.5f },
            Case{ MIREO_CUTSCENE_TRACK_ROTATION_KEYS, { -1, 0, 0 }, 0.5f } } )
    {
        xTrack.m_uFlags = xCase.m_uFlags;
        const Mireo_Matrix_3x3 xLook = xTrack.GetOrientation( 0.5f );
        ExpectNear( xLook.GetColumn( 2 ), xCase.m_xForward, "forward" );
        EXPECT_NEAR( Mireo_Euler_3::FromMatrix( xLook ).z, xCase.m_fRoll, NEAR ) << xCase.m_uFlags;
    }

    // Straight up has no heading.
    xTrack.SetPoints( std::array<Mireo_Vector_3, 2>{ { { 0, 0, 0 }, { 0, -10, 0 } } } );
    xTrack.m_uFlags = 0;
    ExpectNear( xTrack.GetOrientation( 0.5f ).GetColumn( 2 ), { 1, 0, 0 }, "a vertical path" );
}

// It rests at its first point while it turns on, and runs east for ten metres, then north.
TEST( CutsceneTracks, TheRawKeysKnowNeitherRestsNorTimes )
{
    Mireo_Cutscene_Track xTrack = MakeBend(), xCopy;
    xTrack.m_auPointFlags = { MIREO_CUTSCENE_POINT_LINEAR, MIREO_CUTSCENE_POINT_LINEAR, 0 };
    xTrack.m_afHoldTimes = { 0.5f, 0.0f, 3.0f };
    for ( int iPoint = 0; iPoint < 3; ++iPoint )
        xTrack.SetRotationKeyMatrix( iPoint, TurnAbout( { 0, 1, 0 }, static_cast<float>( iPoint ) ).ToMatrix() );

    xCopy.m_uFlags = MIREO_CUTSCENE_TRACK_ROTATION_KEYS;
    xCopy.CopyFrom( xTrack );
    const auto fnGetHeading = []( const Mireo_Matrix_3x3& xLook ) {
        return std::atan2( xLook.GetColumn( 2 ).x, xLook.GetColumn( 2 ).z );
    };
    struct Case
    {
        float m_fTime, m_fHeading, m_fRawHeading, m_fRawWay;
    };
    for ( const Case& xCase : { Case{ -1, 0, 0, Mireo_Maths::Deg90 }, Case{ 0.4f, 0, 0.4f, Mireo_Maths::Deg90 },
                                Case{ 1.5f, 1.5f, 1.5f, Mireo_Maths::Deg90 }, Case{ 15, 2, 2, 0 } } )
    {
        EXPECT_NEAR( fnGetHeading( xCopy.GetOrientation( xCase.m_fTime ) ), xCase.m_fHeading, NEAR ) << xCase.m_fTime;
        EXPECT_NEAR( fnGetHeading( xCopy.GetOrientationRaw( xCase.m_fTime ) ), xCase.m_fRawHeading, NEAR ) << xCase.m_fTime;
        EXPECT_NEAR( fnGetHeading( xTrack.GetOrientationRaw( xCase.m_fTime ) ), xCase.m_fRawWay, NEAR ) << xCase.m_fTime;
    }
    EXPECT_EQ( xTrack.GetRotationKeyMatrix( 3 ), MIREO_IDENTITY_3X3 );
    EXPECT_REPORT( "Track point index out of range" );
}

TEST( CutsceneTracks, OneGoesOverIntoTheNext )
{
    Mireo_Cutscene_Track xFirst = MakeBend();
    xFirst.m_uFlags = MIREO_CUTSCENE_TRACK_BLEND | MIREO_CUTSCENE_TRACK_ROTATION_KEYS;
    Mireo_Cutscene_Track xNext;
    xNext.SetPoints( std::array<Mireo_Vector_3, 1>{ { { 20, 0, 10 } } } );
    xNext.m_uFlags = MIREO_CUTSCENE_TRACK_ROTATION_KEYS;
    xNext.m_afKeyTimes = { 4.0f };
    xNext.m_axRotationKeys = { TurnAbout( { 0, 1, 0 }, Mireo_Maths::Deg90 ) };

    const float fHalf = 1.0f / std::sqrt( 2.0f );
    ExpectNear( xFirst.GetPositionBlended( 3.0f, &xNext ), { 15, 0, 10 }, "half way" );
    ExpectNear( xFirst.GetOrientationBlended( 3.0f, &xNext ).GetColumn( 2 ), { fHalf, 0, fHalf }, "half turned" );
    ExpectNear( xFirst.GetDirectionBlended( 3.0f, &xNext ), { fHalf, 0, fHalf }, "half way round" );
    ExpectNear( xFirst.GetPositionBlended( 3.0f, nullptr ), { 10, 0, 10 }, "without a next" );
    xFirst.m_uFlags = 0;
    ExpectNear( xFirst.GetPositionBlended( 3.0f, &xNext ), { 10, 0, 10 }, "without the flag" );
}

TEST( CutsceneTracks, AClosedPathHasNoCornerWhereItMeets )
{
    Mireo_Cutscene_Track xRound;
    xRound.SetPoints(
        std::array<Mireo_Vector_3, 5>{ { { 10, 0, 0 }, { 0, 0, 10 }, { -10, 0, 0 }, { 0, 0, -10 }, { 10, 0, 0 } } } );
    xRound.m_uFlags = MIREO_CUTSCENE_TRACK_CLOSED | MIREO_CUTSCENE_TRACK_LOOP;
    xRound.UpdateLengths();
    const auto fnGetVelocity = [&]( float fTime ) {
        return ( xRound.GetPositionBlended( fTime + 0.01f, nullptr ) - xRound.GetPositionBlended( fTime, nullptr ) ) / 0.01f;
    };
    EXPECT_LT( ( fnGetVelocity( 3.985f ) - fnGetVelocity( 0.005f ) ).Magnitude(), 1.0f );
}

TEST( CutsceneTracks, BadRecordsAreRefused )
{
    struct Case
    {
        const char* m_szWhat;
        void ( *m_pfnSpoil )( Mireo_Cutscene_Track& );
        bool m_bGood;
    };
    const Case axCases[] = {
        { "as it is", []( Mireo_Cutscene_Track& ) {}, true },
        { "falling times",
          []( Mireo_Cutscene_Track& x ) {
              x.m_afKeyTimes = { 0.0f, 2.0f, 1.0f };
          },
          false },
        { "a negative rest",
          []( Mireo_Cutscene_Track& x ) {
              x.m_afHoldTimes = { 0.0f, -1.0f, 0.0f };
          },
          false },
        { "too far to measure",
          []( Mireo_Cutscene_Track& x ) {
              x.SetPoints( std::array<Mireo_Vector_3, 3>{ { {}, { 3e38f, 0, 0 }, {} } } );
          },
          false },
    };
    for ( const Case& xCase : axCases )
    {
        Mireo_Cutscene_Track xTrack = MakeBend(), xRead;
        xTrack.m_afHoldTimes = { 0.0f, 1.0f, 0.0f };
        xCase.m_pfnSpoil( xTrack );

        std::vector<uint8_t> aucBytes;
        Mireo_RecordCursor xWriter = Mireo_RecordCursor::Writer( aucBytes );
        xTrack.Fields( xWriter, 6, 3, xTrack.HasHoldTimes() );
        Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( aucBytes );
        xRead.Fields( xReader, 6, 3, xTrack.HasHoldTimes() );
        EXPECT_EQ( !xReader.HasFailed(), xCase.m_bGood ) << xCase.m_szWhat;
    }
}
