// What events do to the picture, and when they do it again.

#include "Camera/Mireo_Camera.h"
#include "Cutscene/Mireo_Cutscene.h"
#include "Cutscene/Mireo_Cutscene_System.h"
#include "Entity/Test_Wiring.h"
#include "SpecialFX/Mireo_Beam_System.h"
#include "SpecialFX/Mireo_FullScreenSFX_System.h"

namespace
{
using Sfx = Mireo_FullScreenSFX_System;

class CutsceneEvents : public Test_Wiring
{
protected:
    // Speed and fade are static, so they are put back here even when a check has ended a test
    // early.
    ~CutsceneEvents() override
    {
        Mireo_Timers::SetTimeScale( 1.0f );
        Sfx::CancelFade();
    }

    // The cast is unchecked: T has to be the class that AddEvent makes for eType.
    template <class T>
    static T& Add( Mireo_Cutscene& xCutscene, Mireo_CutsceneEventType eType, float fTime, const char* szActor = "" )
    {
        return static_cast<T&>( *xCutscene.AddEvent( eType, fTime, szActor ) );
    }

    static void Say( Mireo_Cutscene& xCutscene, uint32_t uProbe, float fTime, const char* szActor = "" )
    {
        Add<Mireo_Cutscene_StaticMessageEvent>( xCutscene, MCET_StaticMessage, fTime, szActor ).m_usBlock = ProbeBlock( uProbe );
    }

    // The camera keeps half of the angle, in radians.
    static float GetFieldOfView() { return Mireo_Maths::RadToDeg( 2 * Mireo_Camera::GetCamera( 0 ).m_fHalfFieldOfView ); }
};
}

TEST_F( CutsceneEvents, ALoopBackRepeatsWhatItsActorDoes )
{
    constexpr int BY_LENGTH = Mireo_Cutscene_LoopBackEvent::NO_TARGET_EVENT;
    // A loop at 4 s with length 2 goes back to 2 s, so the 2 from 3 s is heard again at 5, 7 and 9
    // s. Going back to event 0, at 1 s, makes the loop 3 s long: 1 at 4 and 7, 2 at 6 and 9. A
    // length of 0 or less repeats nothing. Event 17 doesn't exist, which is reported once, and the
    // length counts instead.
    constexpr struct
    {
        float m_fLength;
        int m_iTargetEvent;
        const char* m_szHeard;
        size_t m_uReports = 0;
    } axCases[] = { { 0, BY_LENGTH, "1 2 9" },
                    { 2, BY_LENGTH, "1 2 9 2 2 2" },
                    { 0, 0, "1 2 9 1 2 1 2" },
                    { -1, BY_LENGTH, "1 2 9" },
                    { 2, 17, "1 2 9 2 2 2", 1 } };
    for ( const auto& xCase : axCases )
    {
        Mireo_Cutscene xCutscene( "loop" );
        xCutscene.AddActor( MIREO_CUTSCENE_ACTOR_TARGET, "other" );
        Say( xCutscene, 1, 1 );
        Say( xCutscene, 2, 3 );
        Say( xCutscene, 9, 3.5f, "other" );
        // The loop has no actor, like 1 and 2, and repeats those. The 9 belongs to "other" and is
        // heard once.
        auto& xLoop = Add<Mireo_Cutscene_LoopBackEvent>( xCutscene, MCET_LoopBack, 4 );
        xLoop.m_fLoopLength = xCase.m_fLength;
        xLoop.m_iTargetEvent = xCase.m_iTargetEvent;
        TakeProbes();

        xCutscene.Start();
        // 37 steps of 0.25 s end at 9.25 s, just past the last repeat at 9 s.
        for ( int i = 0; i < 37; ++i )
            xCutscene.Update( 0.25f );
        EXPECT_EQ( TakeProbes(), xCase.m_szHeard ) << xCase.m_fLength << ", event " << xCase.m_iTargetEvent;
        EXPECT_THAT( Test_TakeReports(), testing::SizeIs( xCase.m_uReports ) );
    }
}

TEST_F( CutsceneEvents, TheFieldOfViewChangesOverTime )
{
    // From 60 to 40 degrees in 2 s gives 50 after 1 s, and 40 once the time is over. Angles of 0
    // and 500 are brought into the range from 1 to 179.
    constexpr struct
    {
        float m_fDuration, m_fDegrees, m_fAfter, m_fSeen;
    } axCases[] = { { 0, 40, 0, 40 }, { 2, 40, 1, 50 }, { 2, 40, 3, 40 }, { 0, 0, 0, 1 }, { 0, 500, 0, 179 } };
    for ( const auto& xCase : axCases )
    {
        Mireo_Camera::SetCurrentCamera( 0 );
        Mireo_Camera::SetFieldOfView( Mireo_Maths::DegToRad( 60 ) );
        Mireo_Cutscene xCutscene( "zoom" );
        auto& xZoom = Add<Mireo_Cutscene_FieldOfViewEvent>( xCutscene, MCET_FieldOfView, 1 );
        xZoom.m_fDuration = xCase.m_fDuration;
        xZoom.m_fFieldOfView = xCase.m_fDegrees;
        xCutscene.Start();
        // The first step just reaches the event; the change is then measured by the second.
        xCutscene.Update( 1 );
        xCutscene.Update( xCase.m_fAfter );
        EXPECT_NEAR( GetFieldOfView(), xCase.m_fSeen, 0.01f ) << xCase.m_fDegrees << " after " << xCase.m_fAfter;
    }
}

TEST_F( CutsceneEvents, AFilmWithoutBarsShowsAWideScreenMoreAtItsSides )
{
    Mireo_Camera::SetAspectRatio( Mireo_Camera::fASPECT_WIDE );
    // With bars the 90 degrees stay as they are. Without them the tangent of the half angle grows
    // by the ratio of the two aspects, 4/3: tan 45 = 1 becomes 1.333, whose angle is 53.13, and
    // twice that is 106.26. The cutscene itself must still answer 90.
    for ( const auto& [uFlags, fSeen] : { std::pair( uint32_t{ MIREO_CUTSCENE_FLAG_LETTERBOX }, 90.0f ), { 0u, 106.26f } } )
    {
        Mireo_Cutscene xCutscene( "wide" );
        xCutscene.m_uFlags = uFlags;
        xCutscene.SetFieldOfView( Mireo_Maths::Deg90 );
        EXPECT_NEAR( GetFieldOfView(), fSeen, 0.01f );
        EXPECT_FLOAT_EQ( xCutscene.GetFieldOfView(), Mireo_Maths::Deg90 );
    }
    Mireo_Camera::SetAspectRatio( Mireo_Camera::fASPECT_STANDARD );
}

TEST_F( CutsceneEvents, NoSpeedStopsTheGame )
{
    // A speed is held between 0.05 and 5. At 0 the game's time would stand still.
    for ( const auto& [fAsked, fSet] : { std::pair( 0.25f, 0.25f ), { 0.0f, 0.05f }, { 100.0f, 5.0f } } )
    {
        Mireo_Cutscene xCutscene( "slow" );
        Add<Mireo_Cutscene_TimeScaleEvent>( xCutscene, MCET_TimeScale, 0 ).m_fTimeScale = fAsked;
        xCutscene.Start();
        xCutscene.Update( 0 );
        EXPECT_EQ( Mireo_Timers::GetTimeScale(), fSet );
    }
}

TEST_F( CutsceneEvents, AFadeThatIsReachedByASeekIsAsFarAsItShouldBe )
{
    Mireo_Cutscene xCutscene( "fade" );
    auto& xFade = Add<Mireo_Cutscene_FadeEvent>( xCutscene, MCET_Fade, 5 );
    xFade.m_fDuration = 3;
    xFade.m_fRed = 4; // more than there is, and it must not show in the other channels
    xFade.m_uFadeFlags = Mireo_Cutscene_FadeEvent::FLAG_TO_COLOUR | Mireo_Cutscene_FadeEvent::FLAG_ENDS_WITH_CUTSCENE;
    xCutscene.Start();
    // The seek lands 2 s into a fade of 3 s. Had the fade begun anew, the ten steps of 0.1 s below
    // would bring it to a third and not to the end.
    xCutscene.Seek( 7 );
    EXPECT_EQ( Sfx::GetFadeColour(), 0x00FF0000u );
    for ( int i = 0; i < 10; ++i )
    {
        Test_Clock::Step( 10 );
        Sfx::Update();
    }
    EXPECT_EQ( Sfx::GetFadeColour(), 0xFFFF0000u ) << "a second was left of it";
    xCutscene.Stop();
    EXPECT_EQ( Sfx::GetFadeColour(), 0u );
}

TEST_F( CutsceneEvents, ABeamIsReplacedAndGoesWithTheCutscene )
{
    Mireo_Beam_System::Initialise();
    Mireo_Cutscene xCutscene( "beam" );
    auto& xBeam = Add<Mireo_Cutscene_BeamEvent>( xCutscene, MCET_Beam, 0 );
    xBeam.m_xEnd = { 0, 0, 9 };
    // Far longer than the test runs, so a beam that the loop didn't replace would still be there
    // and raise the count, and one left by Stop would show as well.
    xBeam.m_fDuration = 100;
    Add<Mireo_Cutscene_LoopBackEvent>( xCutscene, MCET_LoopBack, 1 ).m_fLoopLength = 1;
    xCutscene.Start();
    for ( int i = 0; i < 5; ++i )
    {
        xCutscene.Update( 1 );
        EXPECT_EQ( Mireo_Beam_System::GetNumberOfBeams(), 1 );
    }
    xCutscene.Stop();
    EXPECT_EQ( Mireo_Beam_System::GetNumberOfBeams(), 0 );
}
