// What a soldier does on the way, and at its end.

#include "Ai/Tovak_AI_Movement.h"

#include "Ai/Mireo_AI_Navigation_System.h"
#include "Ai/Tovak_AI_Mind.h"
#include "Ai/Tovak_AI_Vision.h"

namespace
{
namespace Ground = Tovak_AI_Ground;
namespace Tuning = Tovak_AI_Tuning;

constexpr float CALLBACK_FIRE_AHEAD_DEGREES = 60.0f; // a running man fires only at what is before him
constexpr float CALLBACK_GUN_UP_RANGE = 5.0f;        // metres: it takes him half a second
constexpr float CALLBACK_KNEES = 0.5f;
constexpr float CALLBACK_BEHIND_HIM = 0.3f;
constexpr float CALLBACK_BESIDE_HIM = 1.9f;
constexpr float CALLBACK_TOO_CLOSE = 1.5f;         // a kneeling man's rifle reaches as far as this one's knee
constexpr float CALLBACK_NEARLY_BESIDE_HIM = 1.0f; // from that place
constexpr float CALLBACK_STANDING_SPEED = 0.3f;    // metres a second

// Where a follower stands whose leader has stopped before him: on the nearer side, if there is room. Behind him he would be in
// the way of a player's camera. From one who has walked up to him he steps back, out of the way of his rifle.
std::optional<Mireo_Vector_3> FindPlaceBeside( uint32_t uLeaderGuid, const Mireo_Vector_3& xFollower )
{
    const Tovak_ServerEntity_Human* const pxLeader = Tovak_ServerEntity_Human::FindByGuid( uLeaderGuid );
    // No place is offered beside a leader who is unknown or walking: at 0.4 m/s the answer is
    // empty, and KeepUpWithActor makes for the leader's own position.
    if ( !pxLeader || pxLeader->GetVelocity().Horizontal().Magnitude() > CALLBACK_STANDING_SPEED )
        return std::nullopt;

    const Mireo_Vector_3 xLeader = pxLeader->GetPosition(), xHeight = Ground::UP * CALLBACK_KNEES;
    const Mireo_Vector_3 xOffset = ( xFollower - xLeader ).Horizontal();
    const Mireo_Vector_3 xLook = pxLeader->GetOrientation().GetColumn( 2 ).Horizontal().Normalised(),
                         xRight = Ground::GetRight( xLook );
    // One who is 1 m straight behind gives -1 and has to move; at 0.2 m behind he still counts as
    // beside.
    const bool bBehind = Mireo_Vector_3::DotProduct( xLook, xOffset ) <= -CALLBACK_BEHIND_HIM;
    if ( !bBehind && xOffset.Magnitude() >= CALLBACK_TOO_CLOSE )
        return std::nullopt;

    const Mireo_Vector_3 xNearer = Mireo_Vector_3::DotProduct( xRight, xOffset ) < 0.0f ? -xRight : xRight;
    const Mireo_Vector_3 xAway = xOffset.Normalised(); // from a door he gets only back through it
    // From behind he tries the nearer side, then the other. From too close he tries half aside and
    // half back, then straight back: 1 m before the leader's face, that is first 1.34 m ahead of
    // the leader and 1.34 m to the right, then 1.9 m straight ahead.
    for ( const Mireo_Vector_3& xWay :
          bBehind ? std::array{ xNearer, -xNearer } : std::array{ ( xNearer + xAway ).Normalised(), xAway } )
    {
        const Mireo_Vector_3 xPlace = xLeader + xWay * CALLBACK_BESIDE_HIM;
        // Ground alone is not enough: the line at knee height also refuses a place with a wall or
        // something low between him and the leader.
        if ( Mireo_AI_Navigation_System::IsInsideWaypoint( xPlace ) &&
             Tovak_AI_Vision::IsLineClear( xLeader + xHeight, xPlace + xHeight, uLeaderGuid, MIREO_GUID_UNREGISTERED ) )
            return xPlace;
    }
    return std::nullopt;
}
}

// The answer is whether the move goes on. Changes to m_xRequest outlast the frame, so a gait set
// here stays until something sets another.
bool Tovak_AI_Movement::RunUpdateCallback()
{
    Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    Tovak_AI_Firing& xFiring = GetMind().m_xFiring;

    switch ( m_xRequest.m_eUpdate )
    {
    // For a soldier who is not locked the move ends without the puppet's update being called.
    case TOVAK_UPDATE_PUPPET: return xSoldier.IsLocked() && Tovak_ServerEntity_Human::UpdateGenericGotoFollowGoal( &xSoldier );

    case TOVAK_UPDATE_SEARCH:
        IsEnemyKnownClose() ? xFiring.Watch( GetTarget().m_xPosition ) : xFiring.Lower();
        if ( GetDistanceTo( m_xRequest.m_xTarget ) < Tuning::SEARCH_WALK_RANGE )
        {
            m_xRequest.m_eGait = TOVAK_GAIT_WALK;
            xSoldier.m_abBehaviourFlag[TOVAK_BEHAVIOUR_WEAPON_RAISED] = true;
        }
        return true;

    case TOVAK_UPDATE_FIGHT: {
        const bool bRunning = m_xRequest.m_bRun || m_xRequest.m_eGait == TOVAK_GAIT_RUN;
        // Measured to the next steering point, not to the goal, so that the 60 degrees turn with
        // the route at a corner.
        const Mireo_Vector_3 xWay = m_xRoute.GetSteeringPoint() - GetPosition();
        const bool bAhead = Ground::IsWithinDegrees( xWay, GetTarget().m_xPosition - GetPosition(), CALLBACK_FIRE_AHEAD_DEGREES );
        const bool bInRange = GetDistanceTo( GetTarget().m_xPosition ) < GetMind().m_xWeaponSelection.GetUsefulRange();
        // Update() stands last because it is to run only when the other tests have passed. An
        // enemy at 90 degrees to the way is left alone by a running man, but not by a walking one.
        // Whichever test fails, the gun goes down.
        if ( !GetTarget().IsEnemyInSight() || !bInRange || ( bRunning && !bAhead ) ||
             xFiring.Update() == Tovak_AI_Firing::Result::NOTHING_TO_SHOOT )
            xFiring.Lower();
        return true;
    }

    case TOVAK_UPDATE_TAKE_AIM:
        // Without a remembered shot there is nothing to aim at, and the move ends.
        if ( !GetMemory().GetLastShot().IsValid() )
            return false;
        if ( GetDistanceTo( m_xRequest.m_xTarget ) < CALLBACK_GUN_UP_RANGE )
        {
            m_xRequest.m_eGait = TOVAK_GAIT_JOG;
            xFiring.Watch( GetMemory().GetLastShot().m_xPosition );
        }
        // Either chance to fire ends the move: the enemy in view, or a hiding place that he can
        // fire at.
        return !GetTarget().IsEnemyInView() && !xFiring.CanFireAtHide();

    case TOVAK_UPDATE_FOLLOW: return KeepUpWithActor();
    case TOVAK_UPDATE_LIMP: xSoldier.m_bPuppetFlagLatched = true; return true;
    default: return true;
    }
}

// His way there may lead past the place, or round the house.
bool Tovak_AI_Movement::IsEnemyKnownClose() const
{
    const Tovak_AI_MemoryRecord& xEnemy = GetTarget();
    // The line ends as high above the enemy's position as his own eyes are above his: with eyes at
    // 1.7 m and an enemy on a floor 1 m higher, at 2.7 m.
    const Mireo_Vector_3 xEyes = GetSoldier().GetHeadPosition();
    return xEnemy.IsValid() && xEnemy.GetAge() < Tuning::THREAT_FRESH_SECONDS &&
           GetDistanceTo( xEnemy.m_xPosition ) < Tuning::POINT_BLANK_RANGE &&
           Tovak_AI_Vision::IsLineClear( xEyes, xEyes + xEnemy.m_xPosition - GetPosition(), GetSoldier().GetGuid(),
                                         xEnemy.m_uGuid );
}

// No posture value above TOVAK_HUMAN_POSTURE_CROUCH is taken over from the leader. If the GUID
// belongs to no human, the wanted posture stays as it was.
void Tovak_AI_Movement::DuckWith( uint32_t uLeaderGuid )
{
    if ( const Tovak_ServerEntity_Human* const pxLeader = Tovak_ServerEntity_Human::FindByGuid( uLeaderGuid ) )
        WantPosture( std::min( pxLeader->GetPosture(), TOVAK_HUMAN_POSTURE_CROUCH ) );
}

// Gets him to the place from FindPlaceBeside by a shuffle, where KeepUpWithActor makes it the
// target of a route.
void Tovak_AI_Movement::KeepClearOf( uint32_t uLeaderGuid )
{
    if ( !m_xShuffleLimit.IsOver() )
        return; // the leader may only look round
    const std::optional<Mireo_Vector_3> xPlace = FindPlaceBeside( uLeaderGuid, GetPosition() );
    // The place turns with the leader. A turn of 30 degrees shifts it by about 0.98 m, which
    // leaves a man who stands there in peace; a larger one moves him.
    if ( xPlace && GetDistanceTo( *xPlace ) > CALLBACK_NEARLY_BESIDE_HIM )
        ShuffleTo( *xPlace );
}

// False ends the move, through RunUpdateCallback: the leader is gone, or he is close enough
// already.
bool Tovak_AI_Movement::KeepUpWithActor()
{
    const Tovak_ServerEntity_PhysicalObject* const pxLeader =
        Tovak_ServerEntity_PhysicalObject::FindByGuid( m_xRequest.m_uTargetGuid );
    if ( !pxLeader || pxLeader->IsDestroyed() || pxLeader->IsInactive() )
        return false;

    const float fDistance = GetDistanceTo( pxLeader->GetPosition() );
    if ( fDistance < Tuning::FOLLOW_RANGE.m_fLeast )
        return false;

    // Who has fallen far behind runs upright until he has nearly caught up: a player is as fast crouched as he is then.
    if ( fDistance > 3 * Tuning::FOLLOW_RANGE.m_fMost )
    {
        m_xRequest.m_eGait = TOVAK_GAIT_RUN;
        WantPosture( TOVAK_HUMAN_POSTURE_STAND );
    }
    else if ( fDistance < 2 * Tuning::FOLLOW_RANGE.m_fMost )
    {
        // Between two and three times m_fMost neither branch acts, and he keeps his gait and
        // posture, so that he does not waver at a single limit. Were m_fMost 5 m, he would start
        // to run beyond 15 m and drop to a jog below 10 m.
        m_xRequest.m_eGait = TOVAK_GAIT_JOG;
        DuckWith( pxLeader->GetGuid() );
    }

    // The leader need not be a human. For another object FindPlaceBeside finds nobody, and the
    // object's own position is taken.
    const Mireo_Vector_3 xPlace = FindPlaceBeside( pxLeader->GetGuid(), GetPosition() ).value_or( pxLeader->GetPosition() );
    if ( !xPlace.IsWithinDistanceSquared( m_xRequest.m_xTarget, Tuning::FOLLOW_REPLAN_RANGE * Tuning::FOLLOW_REPLAN_RANGE ) )
    {
        // The comparison is with the target last planned for, so small steps of the leader add up
        // until they call for a new route. Target and phase change together: without the phase he
        // would keep to the old route.
        m_xRequest.m_xTarget = xPlace;
        m_ePhase = Phase::PLANNING;
    }
    return true;
}

// Answers for the two arrival callbacks that are asked along the way; with others it is false, and
// the move runs to its end.
bool Tovak_AI_Movement::IsWithinOrderTolerance() const
{
    const Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    Mireo_Vector_3 xPlace = xSoldier.m_xTeamOrders.m_xPosition;

    if ( m_xRequest.m_eArrival == TOVAK_ARRIVAL_TEAM_TARGET )
    {
        Tovak_AI_MemoryRecord xRecord;
        // A team target without a GUID counts as reached, which keeps him from walking on after
        // nobody.
        if ( !MIREO_VERIFY( m_xRequest.m_uTargetGuid != MIREO_GUID_UNREGISTERED, "Where the hell did the target go?" ) )
            return true;
        // Goes by what he remembers, not by where the target is now. If he has no record of it,
        // the position in the team's orders stands.
        if ( GetMemory().GetActorRecord( m_xRequest.m_uTargetGuid, xRecord ) )
            xPlace = xRecord.m_xPosition;
    }
    else if ( m_xRequest.m_eArrival != TOVAK_ARRIVAL_WITHIN_TOLERANCE )
    {
        return false;
    }
    return GetDistanceTo( xPlace ) <= xSoldier.m_fOrderTolerance;
}

void Tovak_AI_Movement::RunArrivalCallback()
{
    Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    switch ( m_xRequest.m_eArrival )
    {
    case TOVAK_ARRIVAL_PUPPET: Tovak_ServerEntity_Human::OnPuppetRouteEnded( &xSoldier ); break;
    case TOVAK_ARRIVAL_IDLE: GetMind().m_xIdle.OnPatrolPointReached(); break;
    case TOVAK_ARRIVAL_COVER: xSoldier.SetInCover( true ); break;

    case TOVAK_ARRIVAL_LINE_OF_SIGHT: {
        const Tovak_ServerEntity_PhysicalObject* const pxTarget =
            Tovak_ServerEntity_PhysicalObject::FindByGuid( m_xRequest.m_uTargetGuid );
        // Written either way, so that no earlier answer remains. A target that no longer exists
        // counts as blocked.
        xSoldier.m_bOrderTargetBlocked =
            !pxTarget || !Tovak_AI_Vision::IsLineClear( xSoldier.GetHeadPosition(), pxTarget->GetTargetPosition(),
                                                        xSoldier.GetGuid(), pxTarget->GetGuid() );
        break;
    }

    // The tolerance callbacks land here too, since IsWithinOrderTolerance has done their work by
    // its answer.
    default: break;
    }
}
