#include "Animation/Test_AnimationFixture.h"
#include "Core/Mireo_Timers.h"

namespace
{
using Playback = AnimationTest;

constexpr uint32_t LOOP = MireoAnimationFlag_Loop;
constexpr uint32_t BACKWARDS = MireoAnimationFlag_Backwards;
constexpr uint32_t TWEEN = MireoAnimationFlag_Tween;
constexpr uint32_t TWEEN_OUT = MireoAnimationFlag_TweenOut;

// The slot after each step: its time, what state it is in, and the letters of the markers that it reports.
std::string Describe( const Mireo_AnimationStatus& xStatus )
{
    char szText[64];
    std::snprintf( szText, sizeof( szText ), "%.2f%s%s%s", xStatus.m_fTime, xStatus.m_uWrappedOnce ? " wrap" : "",
                   xStatus.m_uWrappedMore ? " wraps" : "", xStatus.m_uFinished ? " done" : "" );
    std::string xText = szText;
    if ( xStatus.IsTweening() )
        xText += ( xStatus.m_uTweenIn ? " in" : " out" ) + std::to_string( std::lround( xStatus.m_fTweenProgress * 100 ) );

    const uint32_t uBits = Mireo_Animation::GetStatusMarkerFlags( xStatus );
    for ( int iBit = 0; iBit < 4; ++iBit )
    {
        if ( uBits >> iBit & 1 )
            xText += { ' ', "SMER"[iBit] };
    }
    return xText;
}

TEST( Slot, Advances )
{
    struct Case
    {
        const char* m_szWhat;
        uint32_t m_uFlags;
        float m_fStart, m_fEnd, m_fLoopStart, m_fDuration, m_fDelay, m_fStep;
        std::vector<std::string> m_axExpected;
    };
    // Point markers at the Start, Middle and End; a Range from 0.72 to 0.78. Tweens take 0.2 seconds.
    // clang-format off
    const Case axCases[] =
    {   //                           flags             start  end   loop  seconds delay step
        { "to the end",              0,                0.9f,  1,    0,    1,      0,    0.25f,  { "1.00 done E", "1.00 done" } },
        { "exactly to the end",      0,                0,     1,    0,    1,      0,    0.25f,  { "0.25 S", "0.50", "0.75 M R", "1.00 done E" } },
        { "to a fixed end",          0,                0.3f,  0.5f, 0,    2,      0,    0.3f,   { "0.45", "0.50 done M" } },
        { "backwards",               BACKWARDS,        1,     0,    0,    1,      0,    0.6f,   { "0.40 M E", "0.00 done S" } },
        { "back past a loop start",  BACKWARDS,        0.6f,  0,    0.5f, 1,      0,    0.4f,   { "0.20 M", "0.00 done S" } },
        { "loop",                    LOOP,             0.9f,  1,    0,    1,      0,    0.3f,   { "0.20 wrap S E" } },
        { "loop start",              LOOP,             0.9f,  1,    0.5f, 1,      0,    0.3f,   { "0.70 wrap M E" } },
        { "several loops",           LOOP,             0.9f,  1,    0.2f, 1,      0,    1.0f,   { "0.30 wraps M E" } },
        { "loop of no length",       LOOP,             0.9f,  1,    1,    1,      0,    0.3f,   { "1.00 wraps E" } },
        { "loop backwards",          LOOP | BACKWARDS, 0.1f,  0,    0,    1,      0,    0.3f,   { "0.80 wrap S E" } },
        { "end in a later cycle",    0,                0.9f,  1.4f, 0.5f, 1,      0,    0.2f,   { "0.60 wrap M E", "0.80", "0.90 done" } },
        { "no duration",             0,                0,     1,    0,    0,      0,    0.01f,  { "1.00 done S M E" } },
        { "no duration, looped",     LOOP,             0.3f,  1,    0,    0,      0,    0.01f,  { "0.30 wrap S M E" } },
        { "next to no duration",     LOOP,             0,     1,    0,    1e-44f, 0,    0.01f,  { "0.00 wraps S M E" } },
        { "delay",                   0,                0,     1,    0,    1,      0.5f, 0.2f,   { "0.00", "0.00", "0.10 S" } },
        { "tween in",                TWEEN,            0,     1,    0,    1,      0,    0.15f,  { "0.00 in75", "0.10 S" } },
        { "tween out",               TWEEN_OUT,        0.95f, 1,    0,    1,      0,    0.1f,   { "1.00 out75 E", "1.00 out25", "1.00 done" } },
    };
    // clang-format on

    for ( const Case& xCase : axCases )
    {
        Mireo_HierarchyAnim xRecord;
        xRecord.m_fDuration = xCase.m_fDuration;
        xRecord.m_fLoopStart = xCase.m_fLoopStart;
        xRecord.m_pxMarkers = { { 1, 0, 0 }, { 2, 0.5f, 0.5f }, { 4, 1, 1 }, { 8, 0.72f, 0.78f } };

        Mireo_AnimationStatus xStatus;
        Mireo_Animation::SetupStatus( xStatus, &xRecord, xCase.m_uFlags, 0.2f );
        xStatus.m_fTime = xCase.m_fStart;
        xStatus.m_fEndTime = xCase.m_fEnd;
        xStatus.m_fDelay = xCase.m_fDelay;

        std::vector<std::string> axSeen;
        while ( axSeen.size() < xCase.m_axExpected.size() )
        {
            Mireo_Animation::AdvanceStatus( xStatus, xCase.m_fStep, {} );
            axSeen.push_back( Describe( xStatus ) );
        }
        EXPECT_EQ( axSeen, xCase.m_axExpected ) << xCase.m_szWhat;
    }
}

TEST_F( Playback, AdvancesOnceAFrameByTheGameTime )
{
    Mireo_Animation xObject( "chain" );
    xObject.PlayPrimaryByName( "bend", true, false );
    xObject.m_afPhaseRate[0] = 5;
    xObject.m_afPhaseRate[1] = -1;
    xObject.AdvanceTime( 0.25f );
    xObject.AdvanceTime( 0.25f );
    EXPECT_EQ( xObject.GetAnimationTime(), 0.25f );
    EXPECT_THAT( xObject.m_afPhase, testing::ElementsAre( 0.25f, 0.75f ) );

    Mireo_Timers::SetTimeScale( 0 );
    Test_NextFrame();
    xObject.AdvanceTime();
    Mireo_Timers::SetTimeScale( 1 );
    EXPECT_EQ( xObject.GetAnimationTime(), 0.25f );
}

TEST_F( Playback, ThePrimaryPlaysOnWhenItsSuccessorDoesNotFit )
{
    Test_AddRestAnim( "short", Test_AddChainSkin( "stub", 2 ) );
    Mireo_Animation xObject( "chain" );
    xObject.PlayPrimaryByName( "bend", true, false );

    xObject.PlayPrimaryByName( "short", true, false );
    EXPECT_REPORT( "skin chain (3 bones) and anim short (2 bones) do not match" );
    xObject.PlayPrimaryByName( "dance", true, false );
    EXPECT_REPORT( "Anim 'dance' not found" );
    EXPECT_EQ( xObject.GetPrimaryAnimationHash(), Mireo_CalculateHashID( "bend" ) );
}

TEST_F( Playback, StretchesTakeTheirDirectionFromTheirEnds )
{
    Mireo_Animation xObject( "chain" );
    xObject.PlayPrimaryFromTimeByName( "bend", 0.75f, 0.25f, 0, 0 );
    const int iForwards = xObject.AddAnimationByName( "bend", 1, 0.25f, 0.75f, BACKWARDS | TWEEN );
    Step( xObject, 0.125f );
    EXPECT_EQ( xObject.GetAnimationTime(), 0.625f );
    EXPECT_EQ( xObject.GetAnimationTime( iForwards ), 0.375f );

    xObject.PlayPrimaryUntilByName( "bend", 0.5f, 0 );
    Step( xObject, 2 );
    EXPECT_EQ( xObject.GetAnimationTime(), 0.5f );
    xObject.SetLooped( true );
    Step( xObject, 0.25f );
    EXPECT_EQ( xObject.GetAnimationTime(), 0.75f );
}

TEST_F( Playback, NoSlotIsLostOrGivenOutTwice )
{
    Mireo_Animation xObject( "chain" );
    EXPECT_EQ( xObject.AddAnimationByName( "dance", 1, 0, 1, 0 ), MIREO_INVALID_HANDLE );
    EXPECT_REPORT( "Anim not found" );

    const int iGone = xObject.AddAnimationRecordWithFlags( "bend", 1, false, true );
    Step( xObject, 2 );
    EXPECT_EQ( xObject.GetStatus( iGone )->m_pxAnimation, nullptr );

    for ( int iExpected = 0; iExpected < MIREO_MAX_SECONDARY_ANIMS; ++iExpected )
        EXPECT_EQ( xObject.AddAnimationRecord( &m_xBend, 1, 0 ), iExpected );
    EXPECT_EQ( xObject.AddAnimationRecord( &m_xBend, 1, 0 ), MIREO_INVALID_HANDLE );

    xObject.RemoveAnimation( 3 );
    xObject.RemoveAnimation( 3 );
    Mireo_Animation xCopy( "chain" );
    xCopy.CopyFrom( xObject, false, true, false );
    for ( Mireo_Animation* pxEach : { &xObject, &xCopy } )
    {
        EXPECT_EQ( pxEach->AddAnimationRecord( &m_xBend, 1, 0 ), 3 );
        EXPECT_EQ( pxEach->AddAnimationRecord( &m_xBend, 1, 0 ), MIREO_INVALID_HANDLE );
    }

    for ( const int iBad : { -1, 8, 999 } )
    {
        xObject.SetWeight( iBad, 1 );
        EXPECT_REPORT( "invalid handle" );
        xObject.RemoveAnimation( iBad );
        EXPECT_REPORT( "invalid handle" );
    }
}

TEST_F( Playback, ASyncedSlotKeepsThePaceOfThePrimary )
{
    m_xRest.m_fMovementSpeed = 1.5f;
    m_xBend.m_pxMarkers = { { 0x40, 0.125f, 0.125f } };
    Mireo_Animation xObject( "chain" );
    xObject.PlayPrimaryFromTimeByName( "rest", 0.75f, 0, LOOP | BACKWARDS, 0 );
    xObject.SetMovementSpeed( 3 );
    Mireo_Vector_3 xVelocity;
    ASSERT_TRUE( Mireo_Animation::GetVelocity( xObject.m_xPrimary, &xVelocity ) );
    EXPECT_THAT( xVelocity, IsAt( 0, 0, -3 ) );

    const int iSynced = xObject.AddAnimationRecord( &m_xBend, 1, MireoAnimationFlag_SyncWithPrimary | BACKWARDS );
    EXPECT_EQ( xObject.GetAnimationTime( iSynced ), 0.75f );
    Step( xObject, 0.25f );
    EXPECT_EQ( xObject.GetAnimationTime( iSynced ), 0.25f );
    EXPECT_EQ( xObject.GetAllMarkerFlags(), 0u );
    Step( xObject, 0.25f );
    EXPECT_EQ( xObject.GetAnimationTime( iSynced ), 0.75f );
    EXPECT_EQ( xObject.GetAllMarkerFlags(), 0x40u );
}
}
