#include "Ai/Tovak_AI_Goal.h"

#include "Ai/Tovak_AI_Mind.h"
#include "Director/Tovak_Director_Vehicle.h"
#include "Network/Mireo_Network.h"

namespace
{
namespace Tuning = Tovak_AI_Tuning;

constexpr float GOAL_ARRIVAL_RANGE = 3.0f; // metres: the waypoints may end short of the place
}

void Tovak_AI_Goal::Enter()
{
    Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    GetMind().ChangeState( BADGUY_AI_ALIVE_STATE_FOLLOWING_GOAL );
    GetMovement().WantPosture( TOVAK_HUMAN_POSTURE_STAND ); // he may have crouched in a fight
    if ( std::exchange( xSoldier.m_bNewGoal, false ) )
    {
        m_bReported = m_bHasArrived = false;
        m_xPost = GetPosition();
    }
    m_eStep = Step::SET_OFF;
    m_iFailures = 0;
}

void Tovak_AI_Goal::BreakIn()
{
    // A goal is not saved. Its entity gives it again, if it still wants it.
    const GenericGoalData& xGoal = GetGoal();
    if ( !xGoal.m_bValid )
        GetSoldier().EnterIdle();
    else if ( IsHunt() && GetTarget().IsEnemyInView() )
        Finish( true );
    else if ( m_eStep == Step::STAYING && xGoal.m_fSeconds > 0.0f && m_xStay.IsOver() )
        Finish( true );
    else if ( !m_bHasArrived || xGoal.m_eKind == TovakGoalKind_Patrol )
        m_xPost = GetPosition();
}

void Tovak_AI_Goal::Update()
{
    Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    const GenericGoalData& xGoal = GetGoal();
    if ( !xGoal.m_bValid )
        return;

    // He must be let go by whatever he is attached to, unless that is what the goal wants of him.
    if ( xSoldier.IsLocked() && !( xGoal.m_eKind == TovakGoalKind_Use && xGoal.m_uTargetGuid == xSoldier.m_uLockingGuid ) &&
         xGoal.m_eKind != TovakGoalKind_ChangeTeam )
    {
        xSoldier.RequestDetachFromDirector( xSoldier.m_uLockingGuid, 0 );
        return;
    }

    switch ( xGoal.m_eKind )
    {
    case TovakGoalKind_Hold: return UpdateGoTo( m_xPost );

    case TovakGoalKind_Patrol:
        BeginStay();
        if ( !GetMind().m_xIdle.WalkPatrol( GetWayCallback() ) )
            Guard();
        return;

    case TovakGoalKind_Use:
        if ( UpdateUse() )
            return;
        [[fallthrough]];
    case TovakGoalKind_GoTo: return UpdateGoTo( xGoal.m_xPosition );
    case TovakGoalKind_Follow: return UpdateFollow();
    default: return Finish( true );
    }
}

void Tovak_AI_Goal::UpdateGoTo( const Mireo_Vector_3& xPlace )
{
    const bool bHold = GetGoal().m_eKind == TovakGoalKind_Hold;
    if ( ( m_eStep == Step::UNDER_WAY || bHold ) && GetDistanceTo( xPlace ) < GOAL_ARRIVAL_RANGE )
    {
        if ( !bHold )
            Report();
        BeginStay();
    }
    if ( m_eStep == Step::STAYING )
        return Guard();

    if ( m_eStep == Step::UNDER_WAY && GetMovement().GetOutcome() != Tovak_AI_Movement::Outcome::STOPPED &&
         ++m_iFailures >= Tuning::GOAL_ATTEMPTS )
        return Finish( false );

    m_eStep = Step::UNDER_WAY;
    Move( xPlace, GetWayCallback() );
}

bool Tovak_AI_Goal::UpdateUse()
{
    Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    if ( m_eStep == Step::ATTACHED || xSoldier.IsLocked() )
    {
        m_eStep = Step::ATTACHED;
        if ( xSoldier.m_bInVehicle || !xSoldier.IsLocked() )
            Finish( true );
        return true;
    }

    const Tovak_ServerEntity_PhysicalObject* const pxTarget =
        Tovak_ServerEntity_PhysicalObject::FindByGuid( GetGoal().m_uTargetGuid );
    const Tovak_Director* const pxDirector = pxTarget && m_eStep == Step::SET_OFF ? pxTarget->GetSecondaryDirector() : nullptr;
    if ( !pxDirector )
        return false;

    if ( xSoldier.RequestAttachToDirector( pxTarget->GetGuid(),
                                           pxDirector->IsVehicleDirector() ? Tovak_Director_Vehicle::ANY_SEAT : 0 ) )
        m_eStep = Step::ATTACHED;
    else
        Finish( false );
    return true;
}

void Tovak_AI_Goal::UpdateFollow()
{
    const Tovak_ServerEntity_PhysicalObject* const pxTarget =
        Tovak_ServerEntity_PhysicalObject::FindByGuid( GetGoal().m_uTargetGuid );
    if ( !pxTarget || pxTarget->IsDestroyed() || pxTarget->IsInactive() )
        return Finish( true );

    // On the way to an enemy he knows where that one was when he set off.
    if ( GetDistanceTo( pxTarget->GetPosition() ) > Tuning::FOLLOW_RANGE.m_fMost )
        return Move( pxTarget->GetPosition(), IsHunt() ? TOVAK_CALLBACK_NONE : TOVAK_UPDATE_FOLLOW );
    if ( !IsHunt() )
    {
        GetMovement().DuckWith( pxTarget->GetGuid() );
        GetMovement().KeepClearOf( pxTarget->GetGuid() );
    }
    Guard();
}

void Tovak_AI_Goal::BeginStay()
{
    if ( std::exchange( m_eStep, Step::STAYING ) != Step::STAYING )
        m_xStay.Start( GetGoal().m_fSeconds );
    m_bHasArrived = true;
}

// He stands, and fires if he may. Else he faces the goal's target, or looks about.
void Tovak_AI_Goal::Guard()
{
    const bool bMayFire = GetGoal().m_eMode == TovakGoalMode_FightOnTheWay;
    if ( bMayFire && GetMind().m_xFiring.Update() != Tovak_AI_Firing::Result::NOTHING_TO_SHOOT )
        return;

    GetMind().m_xFiring.Lower();
    if ( bMayFire && m_xSystem.GetThreatAge() < Tuning::THREAT_FRESH_SECONDS )
    {
        GetMovement().Face( GetPosition() + m_xSystem.GetThreatDirection() * Tuning::THREAT_GUESS_RANGE );
    }
    else if ( const Tovak_ServerEntity_PhysicalObject* const pxTarget =
                  Tovak_ServerEntity_PhysicalObject::FindByGuid( GetGoal().m_uTargetGuid ) )
    {
        GetMovement().Face( pxTarget->GetPosition() );
    }
    else if ( m_xNextLook.IsOver() )
    {
        GetMovement().FaceSomeWay();
        m_xNextLook.Start( Tuning::IDLE_LOOK_SECONDS.Draw() );
    }
}

void Tovak_AI_Goal::Move( const Mireo_Vector_3& xTo, Tovak_AI_MoveCallback eOnTheWay )
{
    Tovak_AI_MovementRequest xRequest( xTo, TOVAK_MOVE_DEFAULT, eOnTheWay );
    xRequest.m_uTargetGuid = GetGoal().m_uTargetGuid;
    xRequest.m_eGait = GetMind().IsOnGuard() ? TOVAK_GAIT_RUN : TOVAK_GAIT_JOG;
    GetMind().m_xFiring.Lower();
    GetMovement().StartMove( xRequest );
}

Tovak_AI_MoveCallback Tovak_AI_Goal::GetWayCallback() const
{
    return GetGoal().m_eMode == TovakGoalMode_FightOnTheWay ? TOVAK_UPDATE_FIGHT : TOVAK_CALLBACK_NONE;
}

// The goal may answer at once with the next one.
void Tovak_AI_Goal::Report()
{
    if ( !std::exchange( m_bReported, true ) )
        GetSoldier().SendMessage( Mireo_Network::AllocateMessage( MIREO_MSG_TRIGGERED ), GetGoal().m_uGoalGuid );
}

void Tovak_AI_Goal::Finish( bool bDone )
{
    Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    const uint32_t uGoalGuid = std::exchange( GetGoal(), {} ).m_uGoalGuid;
    const bool bReportDue = !std::exchange( m_bReported, false ) && bDone;

    GetMind().m_xIdle.ForgetPost();
    xSoldier.m_bNewGoal = xSoldier.m_bGoalCanInterrupt = false;
    xSoldier.EnterIdle();
    if ( bReportDue )
        xSoldier.SendMessage( Mireo_Network::AllocateMessage( MIREO_MSG_TRIGGERED ), uGoalGuid );
}

// On the way to a place he doesn't stop for the dead.
bool Tovak_AI_Goal::GoesOnDespite( const Tovak_AI_MemoryRecord& xStimulus ) const
{
    return xStimulus.m_eKind == TOVAK_AI_RECORD_CORPSE && GetGoal().m_bValid && GetGoal().m_eKind == TovakGoalKind_GoTo &&
           !m_bHasArrived;
}

bool Tovak_AI_Goal::IsHunt() const
{
    const Tovak_ServerEntity_PhysicalObject* const pxTarget =
        GetGoal().m_eKind == TovakGoalKind_Follow ? Tovak_ServerEntity_PhysicalObject::FindByGuid( GetGoal().m_uTargetGuid )
                                                  : nullptr;
    return pxTarget && pxTarget->IsHostileToTeam( GetSoldier().m_eTeam );
}

Mireo_Vector_3 Tovak_AI_Goal::KeepWithinLeash( const Mireo_Vector_3& xPlace ) const
{
    const bool bFree = !GetGoal().m_bValid || GetSoldier().m_bNewGoal || GetSoldier().IsFollowingGoal();
    return bFree ? xPlace : Tovak_AI_Ground::PullWithin( xPlace, m_xPost, Tuning::GOAL_LEASH );
}

GenericGoalData& Tovak_AI_Goal::GetGoal() const
{
    return GetSoldier().m_xGenericGoalData;
}
