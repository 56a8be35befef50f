// What is in a walker's way that the waypoints know nothing of: people, vehicles, and whatever else holds him.

#include "Ai/Tovak_AI_Movement.h"

#include "Ai/Mireo_AI_Navigation_System.h"
#include "Ai/Tovak_AI_Mind.h"
#include "Ai/Tovak_AI_Navigation.h"
#include "Ai/Tovak_AI_VehiclesInWay.h"
#include "Dynamics/Mireo_Collision_Object.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_Vehicle.h"

namespace
{
namespace Ground = Tovak_AI_Ground;
namespace Tuning = Tovak_AI_Tuning;
using Navigation = Mireo_AI_Navigation_System;

// Metres. Bodies are upright boxes that don't turn, so across the corners they are wider.
constexpr float OBSTACLE_LANE_WIDTH = 0.95f; // to each side
constexpr float OBSTACLE_TOUCH_GAP = 0.25f;  // the dynamics stop them 0.1 apart
constexpr float OBSTACLE_HEAD_ON_OFFSET = 0.1f;
constexpr float OBSTACLE_BODY_HEIGHT = 1.8f;
constexpr float OBSTACLE_SWERVE_PROBE = 0.4f;
constexpr float OBSTACLE_BLOCKED_GOAL_RANGE = 0.8f;
constexpr float OBSTACLE_SAME_PLACE_RANGE = 3.0f;

constexpr float OBSTACLE_SWERVE_DEGREES = 55.0f;
constexpr float OBSTACLE_SAME_WAY_DEGREES = 60.0f;
constexpr float OBSTACLE_HELD_UP_SHARE = 0.5f;      // of the speed that he wants
constexpr float OBSTACLE_STANDING_SPEED = 0.3f;     // metres a second
constexpr float OBSTACLE_ROLLING_SPEED = 1.0f;      // the same, of a vehicle
constexpr float OBSTACLE_WHEELS_SECONDS = 2.5f;     // before it is where he stands
constexpr float OBSTACLE_WHEELS_STEP = 1.0f;        // metres of its way
constexpr float OBSTACLE_GETTING_UP_SECONDS = 2.5f; // a posture is kept for 2 s

float GetGapBetweenBodies( const Mireo_Vector_3& xOffset )
{
    return std::max( std::abs( xOffset.x ), std::abs( xOffset.z ) ) - Tuning::BODY_WIDTH;
}

// Where a vehicle will come nearest to somebody in its way.
struct Wheels
{
    Mireo_Vector_3 m_xRight = {};               // of its way there
    float m_fBeside = Mireo_Maths::LargeFloat;  // he is so far to the right of its middle
    float m_fSeconds = Mireo_Maths::LargeFloat; // before it reaches him
    float m_fLane = 0.0f;                       // to each side
};

std::optional<Wheels> FindWheelsAhead( const Tovak_ServerEntity_Vehicle& xVehicle, const Mireo_Vector_3& xPlace )
{
    const float fSpeed = xVehicle.GetVelocity().Horizontal().Magnitude();
    const Mireo_Dynamic_Object* const pxBody = xVehicle.GetDynamicObject();
    if ( fSpeed < OBSTACLE_ROLLING_SPEED || !pxBody || !pxBody->GetCollisionObject() )
        return std::nullopt;

    const Mireo_AABB xBox = pxBody->GetCollisionObject()->m_xAABB.Grown( Tuning::BODY_WIDTH );
    const float fReach = fSpeed * OBSTACLE_WHEELS_SECONDS;
    if ( Ground::GetDistance( xPlace, xVehicle.GetPosition() ) > fReach + xBox.MaxZ + xBox.MaxX )
        return std::nullopt;

    // The whole body at each step: in a bend its corners reach farther out than its sides.
    Wheels xWheels = { .m_fLane = xBox.MaxX };
    Mireo_Vector_3 xNext = xVehicle.GetPositionAhead( 0.0f );
    for ( float fDriven = 0.0f; fDriven < fReach; fDriven += OBSTACLE_WHEELS_STEP )
    {
        const Mireo_Vector_3 xThere = std::exchange( xNext, xVehicle.GetPositionAhead( fDriven + OBSTACLE_WHEELS_STEP ) );
        const Mireo_Vector_3 xWay = Ground::GetDirection( xThere, xNext ), xOffset = xPlace - xThere;
        if ( xWay == Mireo_Vector_3{} )
            break; // it stops there

        const float fAhead = Mireo_Vector_3::DotProduct( xOffset, xWay );
        const float fBeside = Mireo_Vector_3::DotProduct( xOffset, Ground::GetRight( xWay ) );
        if ( fAhead < xBox.MinZ || fAhead > xBox.MaxZ || std::abs( fBeside ) > xBox.MaxX ||
             std::abs( xOffset.y ) > OBSTACLE_BODY_HEIGHT )
            continue;

        xWheels.m_fSeconds = std::min( xWheels.m_fSeconds, fDriven / fSpeed );
        if ( std::abs( fBeside ) < std::abs( xWheels.m_fBeside ) )
        {
            xWheels.m_fBeside = fBeside;
            xWheels.m_xRight = Ground::GetRight( xWay );
        }
    }
    return xWheels.m_xRight != Mireo_Vector_3{} ? std::optional( xWheels ) : std::nullopt;
}
}

float Tovak_AI_Movement::GetVehiclePenalty( int iFrom, int iTo )
{
    const bool bInWay = Tovak_AI_VehiclesInWay::IsAnyBetween( Navigation::GetWaypoint( iFrom )->m_xPosition,
                                                              Navigation::GetWaypoint( iTo )->m_xPosition );
    return bInWay ? Tuning::VEHICLE_PENALTY : 0.0f;
}

Tovak_AI_Movement::Crowd Tovak_AI_Movement::SurveyCrowd( const Mireo_Vector_3& xDirection ) const
{
    Crowd xCrowd;
    Tovak_ServerEntity_Human::s_xHumanList.ForEach( [&]( const Tovak_ServerEntity_Human& xOther ) {
        const Mireo_Vector_3 xOffset = xOther.GetPosition() - GetPosition();
        if ( xOffset.Horizontal().MagnitudeSquared() <= Tuning::AVOIDANCE_RANGE * Tuning::AVOIDANCE_RANGE &&
             std::abs( xOffset.y ) <= OBSTACLE_BODY_HEIGHT && &xOther != &GetSoldier() && !xOther.GetDynamicObject()->m_bIgnore &&
             !xOther.IsDestroyed() )
            NoteNeighbour( xOther, xOffset, xDirection, xCrowd );
    } );
    return xCrowd;
}

void Tovak_AI_Movement::NoteNeighbour( const Tovak_ServerEntity_Human& xOther, const Mireo_Vector_3& xOffset,
                                       const Mireo_Vector_3& xDirection, Crowd& xCrowd ) const
{
    const Mireo_Vector_3 xRight = Ground::GetRight( xDirection );
    const bool bStands = xOther.GetVelocity().Horizontal().Magnitude() < OBSTACLE_STANDING_SPEED;
    if ( GetGapBetweenBodies( xOffset ) < 0.0f )
    {
        xCrowd.m_bOverlapping = true;
        xCrowd.m_xApart -= xOffset.Horizontal() == Mireo_Vector_3{} ? xRight : xOffset.Horizontal().Normalised();
        xCrowd.m_bFallsBack |= xOther.GetGuid() < GetSoldier().GetGuid() && !bStands;
    }
    xCrowd.m_bGoalTaken |=
        bStands && Ground::GetDistance( xOther.GetPosition(), m_xRoute.GetDestination() ) < OBSTACLE_LANE_WIDTH;

    const float fAhead = Mireo_Vector_3::DotProduct( xOffset, xDirection );
    const float fBeside = Mireo_Vector_3::DotProduct( xOffset, xRight );
    if ( fAhead <= 0.0f || std::abs( fBeside ) >= OBSTACLE_LANE_WIDTH )
        return;
    if ( GetGapBetweenBodies( xOffset ) < OBSTACLE_TOUCH_GAP && !( xOther.IsPlayer() && m_xSystem.IsEnemy( xOther ) ) )
        NoteComradeAhead( xOther, xDirection, xCrowd );

    // One who keeps ahead of him is in nobody's way. Of two who meet head on, both bear right.
    const float fHisPace = Mireo_Vector_3::DotProduct( xOther.GetVelocity().Horizontal(), xDirection );
    if ( fAhead < xCrowd.m_fNearestAhead && fHisPace < GetSpeed() - OBSTACLE_STANDING_SPEED )
    {
        xCrowd.m_fNearestAhead = fAhead;
        const float fSide = fBeside > OBSTACLE_HEAD_ON_OFFSET ? -1.0f : 1.0f;
        xCrowd.m_fSwerve =
            fSide * std::min( ( OBSTACLE_LANE_WIDTH + fSide * fBeside ) / std::max( fAhead, Tuning::BODY_WIDTH ), 1.0f );
    }
}

void Tovak_AI_Movement::NoteComradeAhead( const Tovak_ServerEntity_Human& xOther, const Mireo_Vector_3& xDirection,
                                          Crowd& xCrowd )
{
    xCrowd.m_bComradeAhead = true;
    if ( !xOther.IsNPC() )
        return;

    const Tovak_AI_System& xTheirs = *xOther.GetAISystem();
    const bool bStands = xOther.GetVelocity().Horizontal().Magnitude() < OBSTACLE_STANDING_SPEED;
    const bool bAims = xOther.m_abBehaviourFlag[TOVAK_BEHAVIOUR_LOOK_AT_TARGET];
    xCrowd.m_bFighterAhead |= bStands && ( bAims || xTheirs.GetTargetRecord().IsEnemyInSight() );
    xCrowd.m_bQueueAhead |=
        xTheirs.GetMovement() && xTheirs.GetMovement()->IsQueueing() &&
        Ground::IsWithinDegrees( xOther.GetOrientation().GetColumn( 2 ), xDirection, OBSTACLE_SAME_WAY_DEGREES );
}

Mireo_Vector_3 Tovak_AI_Movement::Swerve( const Mireo_Vector_3& xDirection, const Crowd& xCrowd ) const
{
    // Not in the last steps to a point: he would circle it.
    if ( xCrowd.m_fSwerve == 0.0f || Ground::GetDistance( GetPosition(), m_xRoute.GetSteeringPoint() ) < Tuning::BODY_WIDTH )
        return xDirection;

    const Mireo_Vector_3 xAside = Ground::Turn( xDirection, xCrowd.m_fSwerve * Mireo_Maths::DegToRad( OBSTACLE_SWERVE_DEGREES ) );
    return m_xRoute.HasRoomAt( GetPosition() + xAside * OBSTACLE_SWERVE_PROBE ) ? xAside : xDirection;
}

void Tovak_AI_Movement::UpdateSqueeze( const Crowd& xCrowd, float fWantedSpeed )
{
    const bool bHeldUp =
        xCrowd.m_bComradeAhead && GetSoldier().GetVelocity().Horizontal().Magnitude() < fWantedSpeed * OBSTACLE_HELD_UP_SHARE;
    m_fHeldUpSeconds = bHeldUp ? m_fHeldUpSeconds + Mireo_Timers::GetGameFrameTime() : 0.0f;
    m_bSqueezing = m_fHeldUpSeconds >= Tuning::SQUEEZE_AFTER_SECONDS ||
                   ( m_bSqueezing && ( xCrowd.m_bOverlapping || xCrowd.m_bComradeAhead ) );
}

// Where one already waits there is no way past.
bool Tovak_AI_Movement::MustQueue( const Crowd& xCrowd ) const
{
    const bool bNoWayPast = xCrowd.m_bQueueAhead || ( xCrowd.m_bFighterAhead && ( m_bSqueezing || IsQueueing() ) );
    return bNoWayPast && GetSoldier().m_eAIAliveState == BADGUY_AI_ALIVE_STATE_ALERTED &&
           m_xRequest.m_eMode != TOVAK_MOVE_TO_COVER && m_xRequest.m_eMode != TOVAK_MOVE_FORCED;
}

// One who stands behind a player, or in a doorway, could lock him in: so he lets him through.
bool Tovak_AI_Movement::IsLeaderUponHim() const
{
    const Tovak_ServerEntity_Human* const pxLeader = Tovak_ServerEntity_Human::FindByGuid( GetSoldier().GetLeaderGuid() );
    const Mireo_Vector_3 xOffset = pxLeader ? pxLeader->GetPosition() - GetPosition() : Mireo_Vector_3{};
    return pxLeader && std::abs( xOffset.y ) < OBSTACLE_BODY_HEIGHT && GetGapBetweenBodies( xOffset ) < OBSTACLE_TOUCH_GAP;
}

// To the nearer side, if there is ground. To the other only if he gets there in time.
void Tovak_AI_Movement::GetOutOfVehiclesWay()
{
    if ( m_xShuffleGoal || !CanMove() )
        return;
    Tovak_ServerEntity_Vehicle::s_xVehicleList.ForEach( [&]( const Tovak_ServerEntity_Vehicle& xVehicle ) {
        const std::optional<Wheels> xWheels = FindWheelsAhead( xVehicle, GetPosition() );
        if ( !xWheels )
            return;

        const float fNearer = xWheels->m_fBeside < 0.0f ? -1.0f : 1.0f;
        for ( const float fSide : { fNearer, -fNearer } )
        {
            const float fStep = fSide * ( xWheels->m_fLane + OBSTACLE_TOUCH_GAP ) - xWheels->m_fBeside;
            const Mireo_Vector_3 xPlace = GetPosition() + xWheels->m_xRight * fStep;
            if ( !Navigation::IsInsideWaypoint( xPlace ) ||
                 ( fSide != fNearer && std::abs( fStep ) > xWheels->m_fSeconds * Tuning::SHUFFLE_SPEED ) )
                continue;
            m_bSqueezing = true; // no comrade keeps him there
            return ShuffleTo( xPlace );
        }
    } );
}

void Tovak_AI_Movement::WatchProgress()
{
    // On the ground plan: one who fails at a step goes up and down a good deal.
    if ( Ground::GetDistance( GetPosition(), m_xProgressPlace ) > Tuning::STUCK_PROGRESS )
    {
        m_xProgressPlace = GetPosition();
        m_fProgressSeconds = 0.0f;
    }

    const bool bLying = GetSoldier().GetPosture() == TOVAK_HUMAN_POSTURE_PRONE;
    m_fProgressSeconds += Mireo_Timers::GetGameFrameTime();
    if ( m_fProgressSeconds < ( bLying ? OBSTACLE_GETTING_UP_SECONDS : Tuning::STUCK_SECONDS ) )
        return;

    m_fProgressSeconds = 0.0f;
    if ( !bLying && IsBesideBlockedGoal() )
        return Arrive();
    if ( !GetPosition().IsWithinDistanceSquared( m_xStuckPlace, OBSTACLE_SAME_PLACE_RANGE * OBSTACLE_SAME_PLACE_RANGE ) )
        m_iTimesStuck = 0;
    m_xStuckPlace = GetPosition();
    if ( ++m_iTimesStuck >= Tuning::STUCK_TIMES_TO_GIVE_UP || ++m_iTimesStuckInAll >= Tuning::STUCK_TIMES_IN_ALL || bLying )
        return EndMove( Outcome::FAILED );

    const auto [iFrom, iTo] = m_xRoute.GetLink();
    Tovak_AI_Navigation::BlockConnection( iFrom, iTo );
    StartDetour();
    m_ePhase = Phase::PLANNING;
}

// A vehicle may stand on the very place. To cover he has to get.
bool Tovak_AI_Movement::IsBesideBlockedGoal() const
{
    const Mireo_Vector_3& xGoal = m_xRoute.GetDestination();
    return m_xRoute.IsOnLastLeg() && !IsOnFirstStretch() && m_xRequest.m_eArrival != TOVAK_ARRIVAL_COVER &&
           xGoal.IsWithinDistanceSquared( GetPosition(), OBSTACLE_BLOCKED_GOAL_RANGE * OBSTACLE_BLOCKED_GOAL_RANGE );
}

// To the side on which he gets farthest without leaving the waypoints.
void Tovak_AI_Movement::StartDetour()
{
    const Mireo_Dynamic_Object& xBody = *GetSoldier().GetDynamicObject();
    const Mireo_Vector_3 xWay = Ground::GetDirection( GetPosition(), m_xRoute.GetSteeringPoint() );
    const float fSide = m_iTimesStuck % 2 ? 1.0f : -1.0f;

    float fFarthest = Tuning::STUCK_PROGRESS;
    for ( const float fDegrees : { 70.0f, -70.0f, 110.0f, -110.0f, 180.0f } )
    {
        const Mireo_Vector_3 xStep = Ground::Turn( xWay, fSide * Mireo_Maths::DegToRad( fDegrees ) ) * Tuning::DETOUR_LENGTH;
        Mireo_Vector_3 xEnd;
        Mireo_Dynamics_System::TestMove( *xBody.GetCollisionObject(), GetPosition(), xStep, xEnd, xBody.GetId() );

        const float fGain = Ground::GetDistance( GetPosition(), xEnd );
        if ( fGain > fFarthest && Navigation::IsInsideWaypoint( xEnd ) )
        {
            fFarthest = fGain + Tuning::STUCK_PROGRESS; // the later ones lead farther back
            ShuffleTo( xEnd );
        }
    }
}
