/*
 * Runs a soldier's doubt after a first stimulus: he turns to the place and wonders, walks some way
 * towards it, then glances about until his patience ends and he goes idle. OnStimulus starts this
 * or begins it again, or hands him to m_xAlerted when a second stimulus comes at the right time.
 * The step is kept in the soldier's m_eAIAliveSuspiciousState, and m_xStep times it.
 */
#include "Ai/Tovak_AI_Suspicious.h"

#include "Ai/Tovak_AI_Mind.h"

namespace
{
namespace Ground = Tovak_AI_Ground;
namespace Tuning = Tovak_AI_Tuning;

constexpr float SUSPICIOUS_LOOK_DEGREES = 70.0f;
constexpr float SUSPICIOUS_KEEP_OFF_RANGE = 1.5f;
constexpr float SUSPICIOUS_TURNED_DEGREES = 5.0f;
}

void Tovak_AI_Suspicious::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_xPlace, m_xStep, m_xPatience );
}

void Tovak_AI_Suspicious::Enter()
{
    GetMind().ChangeState( BADGUY_AI_ALIVE_STATE_SUSPICIOUS );
    GetMind().Say( TOVAK_SPEECH_NOISE_HEARD );
    m_xSinceFirstStimulus.Restart();
    StartWondering();
}

void Tovak_AI_Suspicious::OnStimulus( const Tovak_AI_MemoryRecord& xStimulus )
{
    // Must be set before Enter, because StartWondering looks at m_xPlace.
    m_xPlace = xStimulus.m_xPosition;
    if ( GetSoldier().m_eAIAliveState != BADGUY_AI_ALIVE_STATE_SUSPICIOUS )
        return Enter();

    const float fSeconds = m_xSinceFirstStimulus.GetSeconds();
    if ( Tuning::SECOND_STIMULUS_SECONDS.Holds( fSeconds ) )
    {
        GetMind().m_xAlerted.Investigate( xStimulus );
        return;
    }

    // One that comes before the span opens counts as part of the first, so the clock runs on. One
    // that comes after its end counts as a new first. Either way he wonders afresh.
    if ( fSeconds > Tuning::SECOND_STIMULUS_SECONDS.m_fMost )
        m_xSinceFirstStimulus.Restart();
    StartWondering();
}

void Tovak_AI_Suspicious::StartWondering()
{
    GetMovement().ClearRoute();
    GetMind().LookAt( m_xPlace );
    GetSoldier().m_eAIAliveSuspiciousState = STEP_WONDER;
    m_xStep.Start( Tuning::WONDER_SECONDS );
    // Patience runs through all the steps, not just this one, and is drawn again at each new
    // start.
    m_xPatience.Start( Tuning::SUSPICION_SECONDS.Draw() );
}

void Tovak_AI_Suspicious::Update()
{
    Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    if ( xSoldier.IsLocked() )
        return;

    switch ( xSoldier.m_eAIAliveSuspiciousState )
    {
    case STEP_WONDER:
        GetMovement().Face( m_xPlace );
        if ( !GetMovement().IsFacing( m_xPlace, SUSPICIOUS_TURNED_DEGREES ) ||
             xSoldier.GetPosture() == TOVAK_HUMAN_POSTURE_PRONE )
            xSoldier.m_eRequestedAnim = TOVAK_ANIM_NULL;
        else
            xSoldier.m_eRequestedAnim =
                xSoldier.GetPosture() == TOVAK_HUMAN_POSTURE_STAND ? TOVAK_ANIM_STAND_SUSPICIOUS : TOVAK_ANIM_CROUCH_SUSPICIOUS;
        if ( m_xStep.IsOver() )
            Approach();
        break;

    case STEP_APPROACH:
        xSoldier.m_eAIAliveSuspiciousState = STEP_LOOK_ABOUT;
        m_xStep.Start( Tuning::GLANCE_SECONDS );
        break;

    default:
        if ( !m_xStep.IsOver() )
            break;
        // Patience is asked only between glances, so he always finishes the one that he has begun.
        if ( m_xPatience.IsOver() )
        {
            GetMind().Say( TOVAK_SPEECH_ALL_CLEAR );
            return xSoldier.EnterIdle();
        }
        // The angle is taken from the direction of the place, not from where he looks now, so his
        // glances never drift away from it.
        GetMovement().Face( GetPosition() +
                            Ground::Turn( m_xPlace - GetPosition(), Mireo_Maths::DegToRad( Mireo_Maths::RandomFloatInRange(
                                                                        -SUSPICIOUS_LOOK_DEGREES, SUSPICIOUS_LOOK_DEGREES ) ) ) );
        m_xStep.Start( Tuning::GLANCE_SECONDS );
    }
}

void Tovak_AI_Suspicious::Approach()
{
    // He stops short of the place: from 4 m away he would walk 2.5 m, if WONDER_WALK_RANGE allows
    // it. Nearer than 1.5 m the difference is negative and becomes 0, so that he doesn't back
    // away.
    const float fWalk =
        std::clamp( Ground::GetDistance( GetPosition(), m_xPlace ) - SUSPICIOUS_KEEP_OFF_RANGE, 0.0f, Tuning::WONDER_WALK_RANGE );
    Tovak_AI_MovementRequest xRequest( GetPosition() + Ground::GetDirection( GetPosition(), m_xPlace ) * fWalk );
    xRequest.m_eGait = TOVAK_GAIT_WALK;
    xRequest.m_bRoughPlace = true;

    GetMovement().StartMove( xRequest );
    GetMind().LookAhead();
    GetSoldier().m_eAIAliveSuspiciousState = STEP_APPROACH;
}
