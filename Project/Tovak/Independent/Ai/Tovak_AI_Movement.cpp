/*
 * Turns a request to move into a velocity for the body, frame by frame. StartMove puts the request
 * into the planning phase, GetReady holds him back until a route search is granted, and PlanRoute
 * sets him walking. Walk then follows the route until OnRouteEnded plans the next stretch or ends
 * the move. Step moves the body whenever he stands or waits. A move can end deep inside these
 * calls, through EndMove, so m_ePhase has to be looked at again after them.
 */
#include "Ai/Tovak_AI_Movement.h"

#include "Ai/Mireo_AI_Navigation_System.h"
#include "Ai/Tovak_AI_Mind.h"
#include "Ai/Tovak_AI_Navigation.h"
#include "Ai/Tovak_AI_VehiclesInWay.h"
#include "Animation/Tovak_Animation_Table.h"
#include "Dynamics/Mireo_Dynamic_Object.h"

namespace
{
namespace Ground = Tovak_AI_Ground;
namespace Tuning = Tovak_AI_Tuning;
using Navigation = Mireo_AI_Navigation_System;

// Metres.
constexpr float MOVEMENT_SAME_GOAL_RANGE = 0.5f;
constexpr float MOVEMENT_SHUFFLE_RANGE = 0.08f;
constexpr float MOVEMENT_ARRIVAL_HEIGHT = 1.5f;

constexpr float MOVEMENT_SHUFFLE_SECONDS = 2.0f;    // at the most; he may have to end a lean first
constexpr float MOVEMENT_GETTING_UP_SECONDS = 1.0f; // so long he is shown to
constexpr float MOVEMENT_SLOWEST_SHARE = 0.4f;      // of his speed, at the very end of the way
constexpr float MOVEMENT_FALLING_BACK_SHARE = 0.6f;

// One budget for all soldiers: who gets no search in this frame stays in the planning phase and
// asks again in the next.
Tovak_AI_FrameBudget s_xRouteSearches( Tuning::ROUTE_SEARCHES_PER_FRAME );

// Towards a point, but not past it within this frame.
Mireo_Vector_3 GetVelocityTo( const Mireo_Vector_3& xDirection, float fDistance, float fSpeed )
{
    // At 3 m/s and 0.02 s a frame he would go 0.06 m; with 0.05 m left he gets 2.5 m/s and stops
    // on the point. A frame of no length takes the other branch, so nothing is divided by zero.
    const float fSeconds = Mireo_Timers::GetGameFrameTime();
    return xDirection * ( fSpeed * fSeconds > fDistance ? fDistance / fSeconds : fSpeed );
}
}

// ---- Life ----

void Tovak_AI_Movement::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_xRequest, m_ePhase, m_eOutcome, m_xPause, m_eWantedPosture );
    xRecord.Flag( m_bSqueezing );

    // Only the vias still ahead are kept; those he has passed are dropped.
    uint32_t uVias = m_iNumVias - m_iNextVia;
    xRecord.Field( uVias );
    // When reading, the count comes from the record, so it is tested before it sizes a span over
    // m_asVias.
    if ( uVias > MAX_VIAS )
        return xRecord.Fail();
    if ( xRecord.IsReading() )
    {
        // Has to come before the array is read: the span starts at m_iNextVia, and what was
        // written from the middle is read back to the front.
        m_iNextVia = 0;
        m_iNumVias = static_cast<int>( uVias );
    }
    xRecord.Array( std::span( m_asVias ).subspan( m_iNextVia, uVias ) );
    // Fills up to four bytes: 3 vias take 6 bytes, and 2 skipped make 8.
    xRecord.Skip( uVias % 2 * sizeof( int16_t ) );

    if ( !xRecord.IsReading() )
        return;
    // The route is not in the record, so one who was walking has to search again. A value outside
    // the enum ends up here too.
    if ( m_ePhase != Phase::STANDING && m_ePhase != Phase::WAITING )
        m_ePhase = Phase::PLANNING;
    if ( m_eWantedPosture < TOVAK_HUMAN_POSTURE_NONE || m_eWantedPosture >= TOVAK_NUM_HUMAN_POSTURES )
        m_eWantedPosture = TOVAK_HUMAN_POSTURE_NONE;
}

// ---- Frame ----

void Tovak_AI_Movement::Update()
{
    if ( !IsMoving() )
        return;
    if ( !RunUpdateCallback() )
        return EndMove( Outcome::STOPPED );

    if ( m_ePhase == Phase::WAITING )
    {
        // Even in the frame in which the wait ends he goes through Step, so his posture and
        // turning go on without a gap.
        if ( m_xPause.IsOver() )
            m_ePhase = Phase::STANDING;
        return Step();
    }

    if ( IsWithinOrderTolerance() )
        Arrive();
    else if ( GetReady() )
        Walk();
    else
        Step();
}

void Tovak_AI_Movement::Step()
{
    Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    // One who waits at the end of a move still counts as moving, and so goes on even when locked.
    if ( xSoldier.IsLocked() && !IsMoving() )
        return;

    // While he stands, a posture once taken is held for a drawn time, so that he doesn't bob up
    // and down. A move overrides that.
    if ( IsMoving() || m_xPostureHeld.IsOver() )
        UpdatePosture();
    if ( m_xFacePoint )
        TurnTo( Ground::GetDirection( GetPosition(), *m_xFacePoint ) );

    GetOutOfVehiclesWay();
    Mireo_Vector_3 xVelocity = {};
    if ( m_xShuffleGoal && m_xGettingUp.IsOver() )
    {
        const float fDistance = Ground::GetDistance( GetPosition(), *m_xShuffleGoal );
        // Given up at the time limit too, or one who is held by something would push against it
        // for good.
        if ( fDistance < MOVEMENT_SHUFFLE_RANGE || m_xShuffleLimit.IsOver() )
            m_xShuffleGoal.reset();
        else
            xVelocity = GetVelocityTo( Ground::GetDirection( GetPosition(), *m_xShuffleGoal ), fDistance, Tuning::SHUFFLE_SPEED );
    }
    else if ( m_bSqueezing || IsLeaderUponHim() )
    {
        const Crowd xCrowd = SurveyCrowd( GetForward() );
        xVelocity = xCrowd.m_xApart.Normalised() * Tuning::SHUFFLE_SPEED;
        // Ends by itself as soon as he overlaps nobody and no leader is upon him.
        m_bSqueezing = xCrowd.m_bOverlapping || IsLeaderUponHim();
    }
    xSoldier.ApplyToDynamicObject( xVelocity );
}

// False while he has to stand: for the pause, for his turn to search, for getting up, or on a detour.
bool Tovak_AI_Movement::GetReady()
{
    // Needs no return: EndMove leaves him standing, and the IsMoving test below then answers
    // false.
    if ( !CanMove() )
        EndMove( Outcome::FAILED );
    GetOutOfVehiclesWay();
    if ( !IsMoving() || !m_xPause.IsOver() || m_xShuffleGoal )
        return false;

    // The phase is tested first, so that a soldier who has his route doesn't use up a search.
    if ( m_ePhase == Phase::PLANNING && s_xRouteSearches.Take() )
        PlanRoute();
    UpdatePosture();
    if ( m_ePhase != Phase::WALKING )
        return false;

    // One who has no room to get up is stuck like any other.
    const bool bLying = GetSoldier().GetPosture() == TOVAK_HUMAN_POSTURE_PRONE;
    if ( bLying )
        WatchProgress();
    return !bLying && m_xGettingUp.IsOver();
}

void Tovak_AI_Movement::PlanRoute()
{
    // Passes over vias that don't exist and those in which he already stands. If none is left, the
    // route goes straight to the target.
    while ( m_iNextVia < m_iNumVias && ( !Navigation::GetWaypoint( m_asVias[m_iNextVia] ) ||
                                         Navigation::IsPointInWaypoint( GetPosition(), m_asVias[m_iNextVia] ) ) )
        ++m_iNextVia;

    Mireo_AI_Path_Search::Penalty* const pfnCalm = []( int iFrom, int iTo ) {
        return Tovak_AI_Navigation::GetPenalty( iFrom, iTo ) + GetVehiclePenalty( iFrom, iTo );
    };
    Mireo_AI_Path_Search::Penalty* const pfnUnderFire = []( int iFrom, int iTo ) {
        return Tovak_AI_Navigation::GetPenaltyUnderFire( iFrom, iTo ) + GetVehiclePenalty( iFrom, iTo );
    };
    Tovak_AI_VehiclesInWay::Note();

    // The waypoint exists here, since the loop above stops only at one that does, or at the end of
    // the list.
    const Mireo_Vector_3& xTo =
        IsOnFirstStretch() ? Navigation::GetWaypoint( m_asVias[m_iNextVia] )->m_xPosition : m_xRequest.m_xTarget;
    if ( !m_xRoute.Plan( GetPosition(), xTo, m_xRequest.m_bRoughPlace, GetMind().IsCalm() ? pfnCalm : pfnUnderFire ) )
        return EndMove( Outcome::FAILED );

    m_ePhase = Phase::WALKING;
}

void Tovak_AI_Movement::Walk()
{
    m_xRoute.Advance( GetPosition() );
    const float fDistance = Ground::GetDistance( GetPosition(), m_xRoute.GetSteeringPoint() );
    const Mireo_Vector_3 xWay = Ground::GetDirection( GetPosition(), m_xRoute.GetSteeringPoint() );
    const Crowd xCrowd = SurveyCrowd( xWay );
    // Tested before the queue, so that one who is already there doesn't wait behind somebody.
    if ( HasReachedEnd( xCrowd ) )
        return OnRouteEnded();
    if ( MustQueue( xCrowd ) )
        return Queue( xCrowd );
    // He may have crouched in the queue. IsQueueing holds for a moment after the last Queue call,
    // which is when he is told to stand up again.
    if ( IsQueueing() )
        WantPosture( TOVAK_HUMAN_POSTURE_STAND );

    const Mireo_Vector_3 xDirection = Swerve( xWay, xCrowd );
    const bool bAiming = IsAiming();
    TurnTo( bAiming ? Ground::GetDirection( GetPosition(), *m_xFacePoint ) : xDirection );
    // With his way too far to the side he turns on the spot first. One who aims walks sideways or
    // backwards instead, and close to the point turning isn't worth a stop.
    if ( !bAiming && !Ground::IsWithinDegrees( GetForward(), xDirection, Tuning::TURN_FIRST_DEGREES ) &&
         fDistance > Tuning::ARRIVAL_RANGE )
        return GetSoldier().ApplyToDynamicObject( {} );

    float fSpeed = GetSpeed();
    // At half of SLOWING_RANGE he goes at half his speed; from 0.4 of it inwards he stays at 0.4,
    // or he would creep and hardly get there.
    if ( m_xRoute.IsOnLastLeg() && !IsOnFirstStretch() && m_xRequest.m_eArrival != TOVAK_ARRIVAL_PASS_THROUGH )
        fSpeed *= std::clamp( fDistance / Tuning::SLOWING_RANGE, MOVEMENT_SLOWEST_SHARE, 1.0f );
    if ( xCrowd.m_bFallsBack )
        fSpeed *= MOVEMENT_FALLING_BACK_SHARE;

    GetSoldier().ApplyToDynamicObject( GetVelocityTo( xDirection, fDistance, fSpeed ) );
    UpdateSqueeze( xCrowd, fSpeed );
    WatchProgress();
}

void Tovak_AI_Movement::Queue( const Crowd& xCrowd )
{
    // His patience starts when he joins, not in each frame. When it runs out the move ends as an
    // arrival, with wait and callback, though he may be far from the goal.
    if ( !IsQueueing() )
        m_xPatience.Start( Tuning::QUEUE_SECONDS );
    else if ( m_xPatience.IsOver() )
        return Arrive();
    // He crouches only once he has queued for half of RETRY_SECONDS, so a short stop doesn't send
    // him down.
    if ( m_xPatience.GetSecondsLeft() < Tuning::QUEUE_SECONDS - Tuning::RETRY_SECONDS / 2 )
        WantPosture( TOVAK_HUMAN_POSTURE_CROUCH );
    // Renewed in each frame of queueing; a gap shorter than this doesn't give him fresh patience.
    m_xQueueing.Start( Tuning::RETRY_SECONDS );
    m_bSqueezing = xCrowd.m_bOverlapping;
    // Waiting his turn must not count as being stuck.
    m_fHeldUpSeconds = m_fProgressSeconds = 0.0f;
    GetSoldier().ApplyToDynamicObject( {} );
}

bool Tovak_AI_Movement::HasReachedEnd( const Crowd& xCrowd ) const
{
    if ( IsOnFirstStretch() && Navigation::IsPointInWaypoint( GetPosition(), m_asVias[m_iNextVia] ) )
        return true;

    const Mireo_Vector_3& xEnd = m_xRoute.GetDestination();
    const float fDistance = Ground::GetDistance( GetPosition(), xEnd );
    // Height is tested by itself: one who stands 3 m below the end hasn't arrived, however near he
    // is otherwise. If somebody has taken the goal, a wider range will do.
    return std::abs( xEnd.y - GetPosition().y ) < MOVEMENT_ARRIVAL_HEIGHT &&
           ( ( m_xRoute.IsOnLastLeg() && fDistance < Tuning::ARRIVAL_RANGE ) ||
             ( xCrowd.m_bGoalTaken && fDistance < Tuning::CROWDED_GOAL_RANGE ) );
}

void Tovak_AI_Movement::OnRouteEnded()
{
    const Tovak_AI_Route::End eEnd = m_xRoute.GetEnd();
    if ( eEnd == Tovak_AI_Route::End::CUT )
    {
        // The route stopped short of its destination, so he plans on from where he is, with the
        // same via or target.
        m_ePhase = Phase::PLANNING;
    }
    else if ( IsOnFirstStretch() )
    {
        ++m_iNextVia;
        m_ePhase = Phase::PLANNING;
    }
    else
    {
        // Only a route that ends at the goal itself counts as an arrival; any other end is a
        // failure.
        eEnd == Tovak_AI_Route::End::GOAL ? Arrive() : EndMove( Outcome::FAILED );
    }
}

void Tovak_AI_Movement::Arrive()
{
    // EndMove comes first, as it sets the phase to standing, which the wait then replaces. The
    // callback comes last, so that a move begun from it isn't overwritten here.
    EndMove( Outcome::ARRIVED );
    if ( m_xRequest.m_fWaitSeconds > 0.0f && m_xRequest.m_eArrival != TOVAK_ARRIVAL_PASS_THROUGH )
    {
        m_ePhase = Phase::WAITING;
        m_xPause.Start( m_xRequest.m_fWaitSeconds );
    }
    RunArrivalCallback();
}

void Tovak_AI_Movement::EndMove( Outcome eOutcome )
{
    // StartMove reads this to delay another try at the same goal.
    if ( eOutcome == Outcome::FAILED )
        m_xSinceFailure.Restart();
    m_eOutcome = eOutcome;
    m_ePhase = Phase::STANDING;
    m_xShuffleGoal.reset();
    // One who aims keeps his point, so the end of a move doesn't turn him from his target. The
    // request is kept as well: goal and mode can still be asked for.
    if ( !IsAiming() )
        m_xFacePoint.reset();
    GetSoldier().ApplyToDynamicObject( {} );
}

void Tovak_AI_Movement::UpdatePosture()
{
    Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    // A value in the range of the postures fixes his posture, whatever he wants; outside it his
    // wish counts.
    const bool bFixed = xSoldier.m_iAITuneD >= 0 && xSoldier.m_iAITuneD < TOVAK_NUM_HUMAN_POSTURES;
    const int ePosture = bFixed ? xSoldier.m_iAITuneD : m_eWantedPosture;
    if ( ePosture == TOVAK_HUMAN_POSTURE_NONE || ePosture == xSoldier.GetPosture() )
        return;
    const bool bLay = xSoldier.GetPosture() == TOVAK_HUMAN_POSTURE_PRONE;
    xSoldier.SetPosture( ePosture, true );
    // The change may be refused. Then no timer starts, his wish stays, and he tries again at the
    // next call.
    if ( xSoldier.GetPosture() != ePosture )
        return;
    m_xPostureHeld.Start( Tuning::POSTURE_SECONDS.Draw() );
    if ( bLay )
        m_xGettingUp.Start( MOVEMENT_GETTING_UP_SECONDS );
}

void Tovak_AI_Movement::TurnTo( const Mireo_Vector_3& xDirection )
{
    const Mireo_Vector_3 xForward = GetForward();
    const float fTurn = Ground::GetTurn( xForward, xDirection );
    // No more than his turn rate allows in a frame: with a rate of 2 and 0.1 s, a turn of 1 gets
    // 0.2 now and the rest in later frames.
    const float fLargest = GetSoldier().GetMaxTurnRate() * Mireo_Timers::GetGameFrameTime();
    if ( std::abs( fTurn ) > 0.001f )
        GetSoldier().GetDynamicObject()->SetOrientationFromDirection(
            Ground::Turn( xForward, std::clamp( fTurn, -fLargest, fLargest ) ).Normalised() );
}

// ---- Events ----

void Tovak_AI_Movement::StartMove( const Tovak_AI_MovementRequest& xRequest )
{
    // Both are read before the request and the vias are replaced, since they tell of the former
    // move.
    const Mireo_Vector_3 xFormerGoal = m_xRequest.m_xTarget;
    const bool bHadVias = IsOnFirstStretch();
    m_xRequest = xRequest;
    m_xRequest.m_asRoute = {};
    SetVias( xRequest.m_asRoute );
    KeepWithinBounds();

    GetSoldier().m_eRequestedAnim = TOVAK_ANIM_NULL;
    if ( xRequest.m_eArrival != TOVAK_ARRIVAL_COVER )
        GetMind().m_xCover.SetInCover( false );
    m_eWantedPosture = TOVAK_HUMAN_POSTURE_STAND;
    m_xShuffleGoal.reset();
    m_xFacePoint.reset();

    const bool bSameGoal =
        m_xRequest.m_xTarget.IsWithinDistanceSquared( xFormerGoal, MOVEMENT_SAME_GOAL_RANGE * MOVEMENT_SAME_GOAL_RANGE );
    // On his way to the same place he keeps his route and only takes over the new gait and the
    // like; so an order repeated often costs no new search.
    if ( m_ePhase == Phase::WALKING && bSameGoal && !xRequest.m_bAfresh && !bHadVias && m_iNumVias == 0 )
        return;

    m_ePhase = Phase::PLANNING;
    // With RETRY_SECONDS at 2 and a failure 0.5 s ago, the same goal has to wait 1.5 s. After a
    // longer time the difference is negative and the pause asked for counts.
    m_xPause.Start(
        std::max( xRequest.m_fPauseSeconds, bSameGoal ? Tuning::RETRY_SECONDS - m_xSinceFailure.GetSeconds() : 0.0f ) );
    if ( xRequest.m_fPauseSeconds > 0.0f )
        Face( xRequest.m_xTarget );

    m_xProgressPlace = GetPosition();
    m_fProgressSeconds = 0.0f;
    m_iTimesStuck = m_iTimesStuckInAll = 0;
    // Fails at once, so that the caller finds the outcome without waiting for a frame.
    if ( !CanMove() )
        EndMove( Outcome::FAILED );
}

void Tovak_AI_Movement::SetVias( std::span<const int16_t> asWaypoints )
{
    // Of too many he takes every so many: the search finds the way between them.
    m_iNextVia = 0;
    m_iNumVias = static_cast<int>( std::min<size_t>( asWaypoints.size(), MAX_VIAS ) );
    // Of 100 waypoints he takes those at 2, 5, 8 and so on up to 99: the last is always among
    // them. Up to 32 are taken as they are, and with none the loop and its division don't run.
    for ( int iVia = 0; iVia < m_iNumVias; ++iVia )
        m_asVias[iVia] = asWaypoints[( iVia + 1 ) * asWaypoints.size() / m_iNumVias - 1];
}

void Tovak_AI_Movement::KeepWithinBounds()
{
    // Bounds hold only for one who goes by his own will, without aggression and not forced; a
    // place within them stays as it was.
    if ( !GetMind().IsOwnMaster() || GetSoldier().m_iAggression > 0 || m_xRequest.m_eMode == TOVAK_MOVE_FORCED ||
         GetMind().MayGoTo( m_xRequest.m_xTarget ) )
        return;

    m_xRequest.m_xTarget = GetMind().KeepWithinBounds( m_xRequest.m_xTarget );
    // The target is now a substitute, so the route need not end exactly there.
    m_xRequest.m_bRoughPlace = true;
}

void Tovak_AI_Movement::ClearRoute()
{
    // A shuffle is ended too, though one who only shuffles doesn't count as moving.
    if ( IsMoving() || m_xShuffleGoal )
        EndMove( Outcome::STOPPED );
}

void Tovak_AI_Movement::Face( const Mireo_Vector_3& xPoint )
{
    m_xFacePoint = xPoint;
}

void Tovak_AI_Movement::FaceSomeWay()
{
    const auto axWays = Navigation::GetConnections( GetSoldier().GetNavigationNode() );
    // Without a connection to choose from, the random index would have no valid range.
    if ( axWays.empty() )
        return Face( Ground::Scatter( GetPosition(), Tuning::SEARCH_RANGE ) );
    Face(
        Navigation::GetWaypoint( axWays[Mireo_Maths::RandomIntInRange( 0, static_cast<int>( axWays.size() ) - 1 )].m_usWaypoint )
            ->m_xPosition );
}

void Tovak_AI_Movement::ShuffleTo( const Mireo_Vector_3& xPoint )
{
    // Lying down he can't step aside, so the wish is dropped, not kept for later.
    if ( GetSoldier().GetPosture() == TOVAK_HUMAN_POSTURE_PRONE )
        return;
    m_xShuffleGoal = xPoint;
    m_xShuffleLimit.Start( MOVEMENT_SHUFFLE_SECONDS );
}

// ---- Questions ----

bool Tovak_AI_Movement::FindCoverPoint( const Mireo_Vector_3& xThreat, Tovak_ServerEntity_Actor& xActor, bool bToFireFrom,
                                        float fRange, Tovak_AI_CoverSpot& xSpot )
{
    const Tovak_AI_Cover* const pxCover = xActor.GetAISystem() ? xActor.GetAISystem()->GetCover() : nullptr;
    return pxCover && pxCover->Find( xThreat, bToFireFrom, fRange, xSpot );
}

float Tovak_AI_Movement::GetCountdown() const
{
    return m_ePhase == Phase::WAITING ? m_xPause.GetSecondsLeft() : 0.0f;
}

bool Tovak_AI_Movement::CanMove() const
{
    const Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    // A posture fixed to prone rules out walking just as the lock does, since a walk has to begin
    // with getting up.
    return Navigation::GetNumWaypoints() > 0 && !xSoldier.m_abAIFlag[TOVAK_AIFLAG_PRONE_LOCK] &&
           xSoldier.m_iAITuneD != TOVAK_HUMAN_POSTURE_PRONE && !xSoldier.IsCarried();
}

bool Tovak_AI_Movement::IsFacing( const Mireo_Vector_3& xPoint, float fDegrees ) const
{
    return Ground::IsWithinDegrees( GetForward(), xPoint - GetPosition(), fDegrees );
}

bool Tovak_AI_Movement::IsAiming() const
{
    return m_xFacePoint && GetSoldier().m_abBehaviourFlag[TOVAK_BEHAVIOUR_LOOK_AT_TARGET];
}

float Tovak_AI_Movement::GetSpeed() const
{
    const Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    Tovak_AI_Gait eGait = m_xRequest.m_bRun ? TOVAK_GAIT_RUN : m_xRequest.m_eGait;
    // Relies on the gaits being ordered from slow to fast.
    if ( IsAiming() )
        eGait = std::min( eGait, TOVAK_GAIT_JOG );

    float fSpeed = Tuning::GAIT_SPEED[eGait];
    // A follower runs at a speed of his own, whatever the difficulty. For others the difficulty
    // gives a percentage: 80 makes 0.8 of the table's speed, but not less than a walk.
    if ( eGait == TOVAK_GAIT_RUN && m_xRequest.m_eUpdate == TOVAK_UPDATE_FOLLOW )
        fSpeed = Tuning::FOLLOW_RUN_SPEED;
    else if ( eGait == TOVAK_GAIT_RUN )
        fSpeed = std::max( fSpeed * xSoldier.GetRunSpeedForDifficulty() * 0.01f, Tuning::GAIT_SPEED[TOVAK_GAIT_WALK] );
    // Applied after that lower limit, so a small factor or a low posture can still bring him below
    // walking speed.
    return fSpeed * m_xRequest.m_fSpeedFactor * Tovak_Animation_Table::GetPostureSpeedScale( xSoldier.GetPosture() );
}
