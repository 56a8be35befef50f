/*
 * Gives a soldier without a target something to do: a walk from patrol point to patrol point, or a
 * post where he looks about. Enter drops the target and marks the way back to the post as due;
 * Update then tries WalkPatrol first, and turns to KeepPost only when there is no patrol to walk.
 * The errand links these calls, since it tells each one what the one before has begun.
 */
#include "Ai/Tovak_AI_Idle.h"

#include "Ai/Tovak_AI_Mind.h"

namespace
{
namespace Ground = Tovak_AI_Ground;
namespace Tuning = Tovak_AI_Tuning;

constexpr float IDLE_POST_RANGE = 2.0f; // metres; one who is put down farther away has a new post
constexpr float IDLE_GAZE_RANGE = 20.0f;
constexpr float IDLE_LEAST_LEG = 0.5f; // a patrol point nearer than this is where he stands
}

void Tovak_AI_Idle::Fields( Mireo_RecordCursor& xRecord )
{
    // The look timer is not stored. An errand outside the enum becomes NONE, so that a bad value
    // neither skips a patrol point nor sends him to his post.
    xRecord.Field( m_xPost, m_xPostFacing, m_eErrand );
    if ( m_eErrand < Errand::NONE || m_eErrand > Errand::PATROLLING )
        m_eErrand = Errand::NONE;
}

void Tovak_AI_Idle::Enter()
{
    GetMind().ChangeState( BADGUY_AI_ALIVE_STATE_IDLE );
    // ChangeState has cleared the route, so an errand under way is void. As neither value is
    // PATROLLING, WalkPatrol won't advance the index, and he makes for the same point again.
    m_eErrand = m_xPostFacing != Mireo_Vector_3{} ? Errand::RETURN_DUE : Errand::NONE;
    m_xSystem.SetTargetRecord( {} );
    GetSoldier().WidenSphereToPatrolPoints();
}

void Tovak_AI_Idle::Update()
{
    Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    if ( xSoldier.IsLocked() )
        return ForgetPost();

    const bool bOnGuard = GetMind().IsOnGuard();
    xSoldier.m_abBehaviourFlag[TOVAK_BEHAVIOUR_SENTRY] = !bOnGuard;
    xSoldier.m_abBehaviourFlag[TOVAK_BEHAVIOUR_WEAPON_RAISED] = bOnGuard && GetMind().m_xWeaponSelection.IsFiringAllowed();
    if ( !WalkPatrol( TOVAK_CALLBACK_NONE ) )
        KeepPost();
}

void Tovak_AI_Idle::NotePost()
{
    // The mind calls this in every frame; it has an effect only while he has no post.
    if ( m_xPostFacing != Mireo_Vector_3{} )
        return;
    m_xPost = GetPosition();
    m_xPostFacing = GetForward();
}

void Tovak_AI_Idle::ForgetPost()
{
    m_xPostFacing = {};
    m_eErrand = Errand::NONE;
}

bool Tovak_AI_Idle::WalkPatrol( Tovak_AI_MoveCallback eOnTheWay )
{
    Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    const int iPoints = static_cast<int>( xSoldier.m_axPatrolPoints.size() );
    if ( iPoints == 0 || !GetMovement().CanMove() )
        return false;

    // A point that he was called away from is still to be reached; one that he can't reach he leaves out.
    int& iPoint = xSoldier.m_iCurrentPatrolPoint;
    // Each call starts a leg, so a call while PATROLLING takes the last one as done. With 3
    // points, index 2 becomes 3 and wraps to 0 below; a negative index goes to 0 too.
    if ( m_eErrand == Errand::PATROLLING && GetMovement().GetOutcome() != Tovak_AI_Movement::Outcome::STOPPED )
        ++iPoint;
    if ( iPoint < 0 || iPoint >= iPoints )
        iPoint = 0;

    const Tovak_PatrolPoint& xPoint = xSoldier.m_axPatrolPoints[iPoint];
    // The two times may stand in either order. A setting other than 0 or 1, such as 7 or -1,
    // becomes 2, which keeps the casts below within 0 to 2.
    const auto [fLeast, fMost] = std::minmax( xPoint.fMinTime, xPoint.fMaxTime );
    const auto fnSetting = []( int iSetting ) { return iSetting == 0 || iSetting == 1 ? iSetting : 2; };

    Tovak_AI_MovementRequest xRequest( xPoint.xPosition, static_cast<Tovak_AI_MoveMode>( fnSetting( xPoint.eMoveModeA ) ),
                                       eOnTheWay, xPoint.bPassThrough ? TOVAK_ARRIVAL_PASS_THROUGH : TOVAK_ARRIVAL_IDLE );
    xRequest.m_eGait = static_cast<Tovak_AI_Gait>( fnSetting( xPoint.eMoveModeB ) );
    xRequest.m_fWaitSeconds = Mireo_Maths::RandomFloatInRange( fLeast, fMost );

    // A patrol that leads nowhere must not search for a route in every frame.
    if ( GetDistanceTo( xPoint.xPosition ) < IDLE_LEAST_LEG && ( iPoints == 1 || !xPoint.bPassThrough ) )
    {
        xRequest.m_eArrival = TOVAK_ARRIVAL_IDLE;
        xRequest.m_fWaitSeconds =
            std::max( xRequest.m_fWaitSeconds, iPoints == 1 ? Tuning::IDLE_LOOK_SECONDS.m_fMost : Tuning::RETRY_SECONDS );
    }

    GetMovement().StartMove( xRequest );
    m_eErrand = Errand::PATROLLING;
    return true;
}

void Tovak_AI_Idle::OnPatrolPointReached()
{
    const Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    // As size_t a negative index is huge, and so fails the test against the size.
    const size_t uPoint = xSoldier.m_iCurrentPatrolPoint;
    if ( uPoint < xSoldier.m_axPatrolPoints.size() && xSoldier.m_axPatrolPoints[uPoint].eAnim > 0 && !GetMind().IsOnGuard() )
        GetMind().m_xFidget.Play( xSoldier.m_axPatrolPoints[uPoint].eAnim, GetMovement().GetCountdown() );
}

void Tovak_AI_Idle::KeepPost()
{
    Tovak_AI_Movement& xMovement = GetMovement();
    if ( m_eErrand == Errand::RETURN_DUE )
    {
        Tovak_AI_MovementRequest xRequest( m_xPost );
        xRequest.m_eGait = TOVAK_GAIT_WALK;
        xMovement.StartMove( xRequest );
        m_eErrand = Errand::RETURNING;
        m_xNextLook = {};
        // Set, so that the flip further down makes his first look go straight ahead.
        m_bLookingAside = true;
        return;
    }

    m_eErrand = Errand::NONE;
    if ( GetDistanceTo( m_xPost ) > IDLE_POST_RANGE )
    {
        // He has ended up more than 2 m away, so this place becomes the post. NotePost does
        // nothing while a facing is set; the old one must go first.
        ForgetPost();
        NotePost();
        m_xNextLook = {};
        m_bLookingAside = true;
    }

    // Ahead, and to one side, in turn.
    if ( !m_xNextLook.IsOver() || GetSoldier().m_eRequestedAnim != TOVAK_ANIM_NULL )
        return;
    m_bLookingAside = !m_bLookingAside && GetSoldier().GetPosture() != TOVAK_HUMAN_POSTURE_PRONE;
    const float fAside = GetMind().IsOnGuard() ? Tuning::ON_GUARD_LOOK_DEGREES.Draw() : Tuning::IDLE_LOOK_DEGREES;
    const float fDegrees = m_bLookingAside ? fAside * ( Mireo_Maths::RandomIntInRange( 0, 1 ) ? 1.0f : -1.0f ) : 0.0f;
    xMovement.Face( GetPosition() + Ground::Turn( m_xPostFacing, Mireo_Maths::DegToRad( fDegrees ) ) * IDLE_GAZE_RANGE );
    // A draw of 6 s gives 6 s ahead, but 3 s to the side.
    m_xNextLook.Start( Tuning::IDLE_LOOK_SECONDS.Draw() * ( m_bLookingAside ? 0.5f : 1.0f ) );
}
