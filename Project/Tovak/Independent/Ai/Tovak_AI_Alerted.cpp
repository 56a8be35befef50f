/*
 * Steers a soldier who knows or suspects that an enemy is about, as a machine of sub-states:
 * deciding, searching, looking around, fighting, covering, cowering. Update runs the handler of
 * the present sub-state, while BreakIn cuts one short when the situation has changed. Both change
 * it through EnterSubState, which drops the old route and sets the step back to 0, so moves have
 * to be asked for after it. Investigate, OnGrenadeSeen and OnBlastNearby bring in events from
 * outside. The sub-states share m_xInterest, the news he is after, as well as m_iStep and
 * m_xStepTimer.
 */
#include "Ai/Tovak_AI_Alerted.h"

#include "Ai/Mireo_AI_Navigation_System.h"
#include "Ai/Tovak_AI_Mind.h"
#include "Ai/Tovak_AI_Navigation.h"

namespace
{
namespace Ground = Tovak_AI_Ground;
namespace Tuning = Tovak_AI_Tuning;
using Navigation = Mireo_AI_Navigation_System;

constexpr float ALERTED_SAME_SEARCH_RANGE = 20.0f; // news from this near to where he is going only bends his way
constexpr float ALERTED_SPREAD_RANGE = 2.0f;       // so that searchers don't all make for one spot
constexpr float ALERTED_TRAIL_SECONDS = 10.0f;     // so long the enemy's own trail comes before other news
constexpr float ALERTED_GRENADE_SECONDS = 8.0f;    // he keeps away from one no longer
constexpr float ALERTED_KNEELING_RANGE = 4.0f, ALERTED_KNEELING_SECONDS = 5.0f; // beside one who lies wounded
// Room for the waypoint lists kept on the stack; FindPlaceFarFrom takes four times as much.
constexpr int ALERTED_NEAR_WAYPOINTS = 32;
constexpr int ALERTED_WAKING_RANGE = 100; // percent, of view and hearing
// So many waypoints are drawn at random, and the one nearest to the supposed marksman wins.
constexpr int ALERTED_HUNTING_CHOICES = 3;

// Of a search.
enum AlertedSearchStep
{
    // Has to be 0, because EnterSubState sets m_iStep to 0 and a search must begin here.
    SEARCH_STEP_SET_OFF,
    SEARCH_STEP_APPROACH,
    SEARCH_STEP_PAUSE,
    // Has to stay last, because Fields clamps a stored step to it.
    SEARCH_STEP_ROAM
};

// What a man who can't fight may still do. EnterSubState turns any other wish into cowering.
bool NeedsNoWeapon( Tovak_AI_Alerted::SubState eState )
{
    return eState == BADGUY_AI_ALIVE_ALERTED_STATE_DECIDE || eState == BADGUY_AI_ALIVE_ALERTED_STATE_LIMP_TO_COVER ||
           eState == BADGUY_AI_ALIVE_ALERTED_STATE_AVOID_PROJECTILE;
}

// In these he keeps the cover he has claimed; entering any other sub-state releases it.
bool KeepsCover( Tovak_AI_Alerted::SubState eState )
{
    return eState == BADGUY_AI_ALIVE_ALERTED_STATE_HEAD_FOR_COVER || eState == BADGUY_AI_ALIVE_ALERTED_STATE_IN_COVER ||
           eState == BADGUY_AI_ALIVE_ALERTED_STATE_FIRE_FROM_COVER;
}

// From one exchange of fire to the next.
bool KeepsGunUp( Tovak_AI_Alerted::SubState eState )
{
    return eState == BADGUY_AI_ALIVE_ALERTED_STATE_UNKNOWN_ENEMY || eState == BADGUY_AI_ALIVE_ALERTED_STATE_KNOWN_ENEMY ||
           eState == BADGUY_AI_ALIVE_ALERTED_STATE_FIRE_IN_THE_OPEN;
}
}

// ---- Life ----

void Tovak_AI_Alerted::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_xInterest, m_iStep, m_xStepTimer );
    xRecord.Flag( m_bHasSeenEnemy );
    // The step selects a case in UpdateSearch, so a value out of range from a record is forced
    // into it.
    m_iStep = std::clamp<int>( m_iStep, 0, SEARCH_STEP_ROAM );
    if ( !xRecord.IsReading() )
        return;

    // These are not saved: his steps back into cover, and when he last made use of it.
    if ( IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_IN_COVER ) )
        m_iStep = 0;
    m_xSinceUseOfCover.Restart();
}

void Tovak_AI_Alerted::Enter()
{
    // Has to be read before ChangeState below overwrites it. One who comes from the alerted state
    // or from team orders keeps his news and what he has seen; anyone else starts afresh. No
    // sub-state is chosen here, so callers go on to EnterSubState.
    const Tovak_BadGuyAIAliveState eFormer = GetSoldier().m_eAIAliveState;
    if ( eFormer != BADGUY_AI_ALIVE_STATE_ALERTED && eFormer != BADGUY_AI_ALIVE_STATE_UNDER_TEAM_ORDERS )
    {
        m_xInterest.Reset();
        m_bHasSeenEnemy = false;
    }

    GetMind().ChangeState( BADGUY_AI_ALIVE_STATE_ALERTED );
    m_iStep = 0;
    WakeUp();
}

// From a sleep in which a level's order has closed his eyes.
void Tovak_AI_Alerted::WakeUp() const
{
    // A view range of 0 is the sign of closed eyes, and then both ranges are set. Any other view
    // range leaves the two as they are.
    if ( GetSoldier().m_iViewRange == 0 )
        GetSoldier().m_iViewRange = GetSoldier().m_iHearingRange = ALERTED_WAKING_RANGE;
}

void Tovak_AI_Alerted::EnterSubState( SubState eState )
{
    Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    Tovak_AI_Mind& xMind = GetMind();
    // The caller may therefore end up in another sub-state than he asked for, and has to check if
    // it matters, as Investigate does.
    if ( !CanFight() && !NeedsNoWeapon( eState ) )
        eState = BADGUY_AI_ALIVE_ALERTED_STATE_COWER;

    // Only a hit sends him for cover when he is in it already: it is no good.
    if ( eState == BADGUY_AI_ALIVE_ALERTED_STATE_HEAD_FOR_COVER && IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_IN_COVER ) &&
         IsThreatFresh() )
        xMind.m_xCover.Abandon();
    else if ( !KeepsCover( eState ) )
        xMind.m_xCover.Release();

    // IsIn still answers for the sub-state he is leaving, here and above, since the new one is
    // written further down. The gun stays up only if he has something to aim at, the new sub-state
    // goes on with the fight, and he hasn't just thrown a grenade.
    const bool bHasAim = GetTarget().IsEnemyInSight() || xMind.m_xFiring.GetHideToFireAt();
    if ( !bHasAim || !KeepsGunUp( eState ) || IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_THROW_GRENADE ) )
        xMind.m_xFiring.Lower();

    if ( eState == BADGUY_AI_ALIVE_ALERTED_STATE_HEAD_FOR_COVER )
        m_xSinceUseOfCover.Restart();

    // This ends any move under way, even when he enters the same sub-state again.
    GetMovement().ClearRoute();
    xMind.LookAhead();
    xSoldier.m_eRequestedAnim = TOVAK_ANIM_NULL;
    // Only ever set here, not cleared, so it outlasts the limping.
    xSoldier.m_bPuppetFlagLatched |= eState == BADGUY_AI_ALIVE_ALERTED_STATE_LIMP_TO_COVER;
    xSoldier.m_eAIAliveAlertedState = eState;
    xSoldier.m_fTimeInState = 0.0f;
    // The step timer isn't touched, so a sub-state that waits on it has to start it in its first
    // step.
    m_iStep = 0;
}

// ---- Frame ----

void Tovak_AI_Alerted::BreakIn()
{
    // At most one branch acts in a call, so he changes sub-state once at the most.
    const Tovak_AI_MemoryRecord& xTarget = GetTarget();
    const float fDistance = GetDistanceTo( xTarget.m_xPosition );

    if ( IsSearching() || IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_UNKNOWN_ENEMY ) )
    {
        // One who limps doesn't take up the fight from here. Entering the search again, in the
        // last branch, is no idle step: it starts over at the first step, which then makes him
        // keep off.
        if ( xTarget.IsEnemyInSight() && !GetSoldier().IsLimping() )
            EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_KNOWN_ENEMY );
        else if ( IsSearching() && HasEnemyKeptToHisHide() && PlanFlank() )
            EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_ADVANCED_MANOEUVRE_FLANK );
        else if ( IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_SEARCH ) && m_iStep != SEARCH_STEP_PAUSE && GetMovement().IsMoving() &&
                  MustKeepOff() )
            EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_SEARCH );
    }
    else if ( IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_CHASE ) && GetMovement().IsMoving() )
    {
        // The chase is begun anew only once the enemy has strayed far enough from the place in
        // m_xInterest. At a distance of 80 that is 20, or CHASE_END_RANGE if that is more, so a
        // far enemy's small movements don't cost a new route each time.
        if ( !xTarget.IsValid() )
            EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_DECIDE );
        else if ( MayStopToFire() && ( IsRushOver() || ( fDistance < GetChaseEndRange() && !MustStepUpToFire() ) ) )
            EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_FIRE_IN_THE_OPEN );
        else if ( ( xTarget.m_xPosition - m_xInterest.m_xPosition ).Magnitude() >
                  std::max( Tuning::CHASE_END_RANGE, fDistance / 4 ) )
            EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_CHASE );
    }
    else if ( IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_ADVANCED_MANOEUVRE_FLANK ) && GetMovement().IsMoving() )
    {
        // The flank has done its work once he is past the first stretch of the way; coming too
        // close ends it earlier. Either way he goes on until he may stop to fire.
        if ( !xTarget.IsValid() )
            EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_DECIDE );
        else if ( MayStopToFire() && ( fDistance < Tuning::FLANK_RANGE.m_fLeast || !GetMovement().IsOnFirstStretch() ) )
            EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_FIRE_IN_THE_OPEN );
    }
    else if ( ( IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_HEAD_FOR_COVER ) || IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_IN_COVER ) ) &&
              IsFaceToFace() )
    {
        // At point-blank range cover is no use, so he fights where he stands.
        EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_FIRE_IN_THE_OPEN );
    }
}

void Tovak_AI_Alerted::Update()
{
    if ( GetSoldier().IsLocked() )
        return;

    switch ( GetSoldier().m_eAIAliveAlertedState )
    {
    case BADGUY_AI_ALIVE_ALERTED_STATE_UNKNOWN_ENEMY: return UpdateUnknownEnemy();
    case BADGUY_AI_ALIVE_ALERTED_STATE_KNOWN_ENEMY: return UpdateKnownEnemy();
    case BADGUY_AI_ALIVE_ALERTED_STATE_HEAD_FOR_COVER: return UpdateHeadForCover();
    case BADGUY_AI_ALIVE_ALERTED_STATE_IN_COVER: return UpdateInCover();
    case BADGUY_AI_ALIVE_ALERTED_STATE_FIRE_IN_THE_OPEN: return UpdateFireInTheOpen();
    case BADGUY_AI_ALIVE_ALERTED_STATE_CHASE: return UpdateChase();
    case BADGUY_AI_ALIVE_ALERTED_STATE_THROW_GRENADE: return UpdateThrowGrenade();
    case BADGUY_AI_ALIVE_ALERTED_STATE_AVOID_PROJECTILE: return UpdateAvoidProjectile();
    case BADGUY_AI_ALIVE_ALERTED_STATE_ADVANCED_MANOEUVRE_FLANK: return UpdateFlank();
    case BADGUY_AI_ALIVE_ALERTED_STATE_LOOK_AROUND: return UpdateLookAround();
    case BADGUY_AI_ALIVE_ALERTED_STATE_SEARCH: return UpdateSearch();
    case BADGUY_AI_ALIVE_ALERTED_STATE_FIRE_FROM_COVER: return UpdateFireFromCover();
    case BADGUY_AI_ALIVE_ALERTED_STATE_LIMP_TO_COVER: return UpdateLimpToCover();
    case BADGUY_AI_ALIVE_ALERTED_STATE_COWER: return UpdateCower();
    // Takes the deciding state, and also any value that has no case of its own.
    default: return UpdateDecide();
    }
}

void Tovak_AI_Alerted::UpdateDecide()
{
    // The order is the ranking: a wound comes before an enemy in sight, that before fresh fire,
    // and that before a search. Mere news is searched for only if he hasn't seen an enemy and it
    // is younger than m_fAITuneN. Every branch leaves this sub-state, so it lasts for one call.
    if ( GetSoldier().IsLimping() )
        EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_LIMP_TO_COVER );
    else if ( GetTarget().IsEnemyInSight() )
        EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_KNOWN_ENEMY );
    else if ( IsThreatFresh() )
        EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_UNKNOWN_ENEMY );
    else if ( GetTarget().IsValid() ||
              ( m_xInterest.IsValid() && !m_bHasSeenEnemy && m_xInterest.GetAge() < GetSoldier().m_fAITuneN ) )
        EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_SEARCH );
    else
        EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_LOOK_AROUND );
}

void Tovak_AI_Alerted::UpdateUnknownEnemy()
{
    // He stays low for as long as he would in cover.
    const float fPatience = GetMind().MayGoTo( GetThreatPosition() ) ? Tuning::COVER_UNSEEN_SECONDS : Tuning::COVER_LOST_SECONDS;
    // If the threat has gone stale before his first step, he decides anew instead of being
    // startled by something old.
    if ( m_iStep == 0 && m_xSystem.GetThreatAge() > fPatience )
        return EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_DECIDE );

    // Comes before the checks of the step timer below, because BeStartled is what starts it.
    if ( TakeFirstStep() )
        BeStartled();

    if ( GetMind().m_xFiring.GetHideToFireAt() || MustStand() )
        GetMind().m_xFiring.Watch( GetPlaceToWatch() );
    else
        GetMovement().Face( GetThreatPosition() );
    // While startled he neither fires nor runs. After that, firing at a known hide comes before
    // cover, and cover is tried only if the last attempt isn't too recent; otherwise he stays low
    // here.
    if ( m_xStepTimer.IsOver() && FiresAtHide() )
        return EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_FIRE_IN_THE_OPEN );
    if ( m_xStepTimer.IsOver() && m_xNoCover.IsOver() )
        return EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_HEAD_FOR_COVER );

    GetMovement().WantPosture( LiesDownBefore( GetPlaceToWatch() ) ? TOVAK_HUMAN_POSTURE_PRONE : TOVAK_HUMAN_POSTURE_CROUCH );
    // Counts his enemies' fire at him as well as the last shot he knows of, so either one keeps
    // him down.
    if ( GetSecondsSinceFire() > fPatience )
        EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_SEARCH );
}

void Tovak_AI_Alerted::BeStartled()
{
    // A fresh sighting is better than a guess along the line of fire. If he has neither, the old
    // news stays as it is.
    const bool bKnowsBetter = GetTarget().IsValid() && GetTarget().GetAge() < Tuning::THREAT_FRESH_SECONDS;
    const Mireo_Vector_3 xGuess =
        GetPosition() + m_xSystem.GetThreatDirection().Horizontal().Normalised() * Tuning::THREAT_GUESS_RANGE;
    if ( bKnowsBetter || IsThreatFresh() )
        m_xInterest = bKnowsBetter ? GetTarget()
                                   : Tovak_AI_MemoryRecord::Now( MIREO_GUID_UNREGISTERED, xGuess, TOVAK_AI_RECORD_LINE_OF_FIRE );
    // The share scales the delay: with a draw of 0.8 seconds and a delay scale of 1.5 he needs 1.2
    // seconds at full share. At share 0 the timer is over at once.
    const float fShare = !m_xNoCover.IsOver()         ? 0.0f // he has just run from it
                         : GetMemory().GetKnownHide() ? Tuning::EXPECTED_STARTLE_SHARE
                                                      : 1.0f;
    m_xStepTimer.Start( Tuning::STARTLE_SECONDS.Draw() * GetSoldier().m_fDelayScale * fShare );
    GetMind().BeOnGuard();
}

void Tovak_AI_Alerted::UpdateSearch()
{
    // The soldier's one counter holds the places still to visit here, while UpdateLookAround
    // counts glances up in it.
    int32_t& iPlacesLeft = GetSoldier().m_iLookAroundCounter;
    // A search sets off, approaches the place, pauses for a glance, and then roams and pauses by
    // turns until no places are left. Then he looks around.
    switch ( m_iStep )
    {
    case SEARCH_STEP_SET_OFF:
        if ( m_bHasSeenEnemy && GetTarget().IsValid() )
            GetMind().Say( TOVAK_SPEECH_LOST_HIM );
        // The record is taken over first and its position replaced after, since a known hide may
        // be a better place than the one in the record.
        if ( IsTargetLatestNews() )
            m_xInterest = GetTarget();
        m_xInterest.m_xPosition = GetThreatPosition();
        // Too far to walk there, so he only looks around.
        if ( GetDistanceTo( m_xInterest.m_xPosition ) > Tuning::HUNTING_RANGE )
            return EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_LOOK_AROUND );
        return MustKeepOff() ? KeepOff() : StartSearch( 0.0f );

    case SEARCH_STEP_PAUSE:
        if ( !GetMovement().IsMoving() && !GetMovement().HasFacePoint() ) // he has just come there, and looks the way he went
            GetMovement().Face( m_xInterest.m_xPosition );
        if ( !m_xStepTimer.IsOver() )
            return;
        // Asked again after each pause, because comrades may have fallen there or fresh news may
        // have come in meanwhile.
        if ( MustKeepOff() )
            return KeepOff();
        return iPlacesLeft > 0 ? SearchFurther() : EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_LOOK_AROUND );

    // For approaching and roaming the call itself counts as having arrived.
    default: m_iStep = SEARCH_STEP_PAUSE; return Glance();
    }
}

// Who has a grenade goes where he can throw it in there. Where there is no cover he first gets out of the way, and looks again.
// Then he stays low, and keeps his gun on the place; by turns he looks out at it, if a wall hides it from him.
void Tovak_AI_Alerted::KeepOff()
{
    if ( MayThrowGrenade() )
        return EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_THROW_GRENADE );

    // Set before the ways out below, so that after a move or a wait he comes back through the
    // pause and judges the place again.
    m_iStep = SEARCH_STEP_PAUSE;
    if ( const std::optional<Mireo_Vector_3> xPlace = FindPlaceToThrowFrom() )
    {
        m_xStepTimer.Start( Tuning::GLANCE_SECONDS );
        return Move( *xPlace, TOVAK_GAIT_RUN, TOVAK_UPDATE_FIGHT );
    }
    if ( m_xNoCover.IsOver() )
        return EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_HEAD_FOR_COVER );

    const Mireo_Vector_3 xAway = GetMind().KeepWithinBounds( FindPlaceFarFrom( m_xInterest.m_xPosition ) );
    // He moves off only if he is close to the place and the way is worth it. Without the second
    // test he might set off again and again for the spot he stands on.
    if ( GetDistanceTo( m_xInterest.m_xPosition ) < Tuning::SEARCH_RANGE && GetDistanceTo( xAway ) > ALERTED_SPREAD_RANGE )
    {
        // With both timers cleared, he may act and look for cover again as soon as he is there.
        m_xStepTimer = m_xNoCover = {};
        return Move( xAway, TOVAK_GAIT_RUN, TOVAK_UPDATE_FIGHT );
    }

    m_xStepTimer.Start( Tuning::COVER_RETRY_SECONDS );
    // Outlasts the step timer started above, so at his next turn he isn't sent for cover again but
    // changes his posture.
    m_xNoCover.Start( 2 * Tuning::COVER_RETRY_SECONDS );
    // True only if he isn't standing yet, which gives the change between looking out and ducking.
    // Before a death trap he stays down.
    const bool bLooksOut =
        GetSoldier().GetPosture() != TOVAK_HUMAN_POSTURE_STAND && !IsBeforeDeathTrap() &&
        !Tovak_AI_Cover::IsHideInReach( GetSoldier().GetHeadPosition(), m_xInterest.m_xPosition + Ground::TO_EYES );
    GetMovement().WantPosture( bLooksOut ? TOVAK_HUMAN_POSTURE_STAND : TOVAK_HUMAN_POSTURE_CROUCH );
    if ( GetMind().m_xFiring.CanFireAtHide() )
        return EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_FIRE_IN_THE_OPEN );
    if ( bLooksOut )
        KeepItInSight();
    // Comes last because KeepItInSight lowers the gun, and this has him watch the place again.
    GetMind().m_xFiring.Watch( m_xInterest.m_xPosition );
}

void Tovak_AI_Alerted::StartSearch( float fPauseSeconds )
{
    Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    // The goal is scattered a little round the place, and needn't be reached exactly.
    Tovak_AI_MovementRequest xRequest( Ground::Scatter( m_xInterest.m_xPosition, ALERTED_SPREAD_RANGE ), TOVAK_MOVE_INVESTIGATE,
                                       TOVAK_UPDATE_SEARCH );
    xRequest.m_bInvestigate = xRequest.m_bRoughPlace = true;
    xRequest.m_fPauseSeconds = fPauseSeconds;
    if ( m_xInterest.m_eKind == TOVAK_AI_RECORD_HEARD_SHOT || m_xInterest.m_eKind == TOVAK_AI_RECORD_LINE_OF_FIRE )
        xRequest.m_eGait = TOVAK_GAIT_RUN; // a slow man is soon hit
    // Anything from half to full speed, drawn once for the whole way.
    if ( xSoldier.m_abAIFlag[TOVAK_AIFLAG_VARIED_PACE] )
        xRequest.m_fSpeedFactor = Mireo_Maths::RandomFloatInRange( 0.5f, 1.0f );

    GetMind().m_xFiring.Lower();
    GetMovement().StartMove( xRequest );
    // How many places he looks at depends on whether he is on guard and has no order waiting; a
    // mere noise gets the shorter search.
    const bool bThorough = GetMind().IsOnGuard() && !xSoldier.m_xGenericGoalData.m_bValid; // an order doesn't wait so long
    const auto [iLeast, iMost] = bThorough ? Tuning::SEARCH_PLACES : Tuning::SEARCH_PLACES_FOR_NOISE;
    xSoldier.m_iLookAroundCounter = Mireo_Maths::RandomIntInRange( iLeast, iMost );
    // Written directly, not through EnterSubState, which would clear the route just asked for.
    m_iStep = SEARCH_STEP_APPROACH;
}

void Tovak_AI_Alerted::SearchFurther()
{
    Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    // The cap deals with a count larger than a search would draw. With a cap of 5, a count of 9
    // becomes 4 and a count of 3 becomes 2.
    xSoldier.m_iLookAroundCounter = std::min( xSoldier.m_iLookAroundCounter, Tuning::SEARCH_PLACES.second ) - 1;
    // Set before a place is found, so if he finds none he still gets a glance and a pause at the
    // next call.
    m_iStep = SEARCH_STEP_ROAM;

    int16_t asRoom[ALERTED_NEAR_WAYPOINTS];
    const std::span<const int16_t> asNear = FindWaypointsInReach( Tuning::SEARCH_RANGE, asRoom );
    // An empty list has to leave here, since the draw below would run from 0 to -1. Far from the
    // news, waypoints near him wouldn't bring him to it, so he only tries to see it.
    if ( asNear.empty() || GetDistanceTo( m_xInterest.m_xPosition ) > 2 * Tuning::SEARCH_RANGE )
        return KeepItInSight();

    // Of an unseen marksman he knows the line of fire, and no end of it.
    const auto fnDraw = [&] { return asNear[Mireo_Maths::RandomIntInRange( 0, static_cast<int>( asNear.size() ) - 1 )]; };
    int iWaypoint = fnDraw();
    if ( m_xInterest.m_eKind == TOVAK_AI_RECORD_LINE_OF_FIRE )
    {
        // Each round pushes the supposed place further along the line of fire, and the nearest of
        // the drawn waypoints leads him after it step by step.
        m_xInterest.m_xPosition += m_xSystem.GetThreatDirection().Horizontal().Normalised() * Tuning::SEARCH_RANGE;
        for ( int i = 1; i < ALERTED_HUNTING_CHOICES; ++i )
            iWaypoint = std::min<int>( iWaypoint, fnDraw(), [&]( int iA, int iB ) {
                return Ground::GetDistance( Navigation::GetWaypoint( iA )->m_xPosition, m_xInterest.m_xPosition ) <
                       Ground::GetDistance( Navigation::GetWaypoint( iB )->m_xPosition, m_xInterest.m_xPosition );
            } );
    }
    const Mireo_Vector_3& xPlace = Navigation::GetWaypoint( iWaypoint )->m_xPosition;
    // If the waypoint won't do, he stays where he is and uses up this place with a glance.
    if ( !( Tovak_AI_Navigation::GetFlags( iWaypoint ) & TOVAK_WAYPOINT_NO_PATROL ) && GetMind().MayGoTo( xPlace ) )
        Move( xPlace, TOVAK_GAIT_WALK, TOVAK_UPDATE_SEARCH );
}

// One who can't get near it keeps his eyes on it, and comes out from behind the wall that has hidden him.
void Tovak_AI_Alerted::KeepItInSight()
{
    const Mireo_Vector_3 xPoint = m_xInterest.m_xPosition + Ground::TO_EYES;
    GetMind().m_xFiring.Lower();
    // The tests go from cheap to costly. A search turn is taken only if the view is really
    // blocked, and FindView runs only if he got one; without it he stays and can try again later.
    if ( Mireo_Vector_3 xView; !Tovak_AI_Cover::IsHideInReach( GetPosition() + Ground::TO_EYES, xPoint ) &&
                               Tovak_AI_Cover::TakeSearchTurn() &&
                               GetMind().m_xCover.FindView( xPoint, Tuning::SEARCH_RANGE, xView ) )
        Move( xView, TOVAK_GAIT_WALK, TOVAK_UPDATE_SEARCH );
}

void Tovak_AI_Alerted::Glance()
{
    m_xStepTimer.Start( Tuning::GLANCE_SECONDS );
    // Too far off to be among the hiding places, he looks roughly towards the news, and for twice
    // as long.
    if ( m_xInterest.IsValid() && GetDistanceTo( m_xInterest.m_xPosition ) > 2 * Tuning::SEARCH_RANGE )
    {
        m_xStepTimer.Start( 2 * Tuning::GLANCE_SECONDS );
        TakePostureToLook();
        return GetMovement().Face( Ground::Scatter( m_xInterest.m_xPosition, Tuning::SEARCH_RANGE ) );
    }

    // A wounded comrade close by comes before a look around: he kneels, gun down, and turns to
    // him.
    const auto fnNeedsHim = [&]( const Tovak_ServerEntity_BadGuy& xOther ) {
        return xOther.IsWounded() && m_xSystem.IsComrade( xOther ) &&
               GetDistanceTo( xOther.GetPosition() ) < ALERTED_KNEELING_RANGE;
    };
    if ( const Tovak_ServerEntity_BadGuy* const pxWounded = Tovak_ServerEntity_BadGuy::s_xBadGuyList.FindIf( fnNeedsHim ) )
    {
        m_xStepTimer.Start( ALERTED_KNEELING_SECONDS );
        GetMind().m_xFiring.Lower();
        GetMovement().WantPosture( TOVAK_HUMAN_POSTURE_CROUCH );
        return GetMovement().Face( pxWounded->GetPosition() );
    }
    GetMovement().FaceSomeWay();
}

void Tovak_AI_Alerted::UpdateLookAround()
{
    Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    if ( TakeFirstStep() )
    {
        // The search leaves its remaining places in this counter, so it has to be cleared before
        // glances are counted.
        xSoldier.m_iLookAroundCounter = 0;
        TakePostureToLook();
    }
    else if ( !m_xStepTimer.IsOver() )
    {
        return;
    }

    // The count is tested before it goes up, so with 3 glances he looks three times and goes idle
    // at the fourth turn. A negative count ends it too.
    if ( xSoldier.m_iLookAroundCounter < 0 || xSoldier.m_iLookAroundCounter >= Tuning::GLANCES )
    {
        if ( !GetMind().IsOnGuard() )
            GetMind().Say( TOVAK_SPEECH_ALL_CLEAR );
        return xSoldier.EnterIdle();
    }
    ++xSoldier.m_iLookAroundCounter;
    Glance();
}

// One who has just heard a shot may still be in somebody's sights.
void Tovak_AI_Alerted::TakePostureToLook() const
{
    GetMovement().WantPosture( GetSecondsSinceFire() < Tuning::COVER_FAR_SECONDS ? TOVAK_HUMAN_POSTURE_CROUCH
                                                                                 : TOVAK_HUMAN_POSTURE_STAND );
}

void Tovak_AI_Alerted::UpdateAvoidProjectile()
{
    const Tovak_AI_MemoryRecord& xGrenade = GetMemory().GetLastProjectile();
    if ( TakeFirstStep() )
    {
        // Remembered by guid, so that he waits for this grenade even if another becomes the last
        // one seen.
        GetSoldier().m_uTrackedGuidA = xGrenade.m_uGuid;

        return Move( FindPlaceFarFrom( xGrenade.m_xPosition ), TOVAK_GAIT_RUN, TOVAK_CALLBACK_NONE, TOVAK_MOVE_FORCED );
    }

    GetMovement().WantPosture( TOVAK_HUMAN_POSTURE_CROUCH );
    // He stays down until the grenade no longer exists, or until the time is up if it doesn't go
    // off.
    if ( !Tovak_ServerEntity_PhysicalObject::FindByGuid( GetSoldier().m_uTrackedGuidA ) ||
         GetSoldier().m_fTimeInState > ALERTED_GRENADE_SECONDS )
        EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_DECIDE );
}

// And not by running past it.
Mireo_Vector_3 Tovak_AI_Alerted::FindPlaceFarFrom( const Mireo_Vector_3& xDanger ) const
{
    int16_t asRoom[4 * ALERTED_NEAR_WAYPOINTS]; // on stairs they lie close together
    // Straight away from the danger, for the case that no waypoint has a worth above 0.
    Mireo_Vector_3 xBest = GetPosition() + Ground::GetDirection( xDanger, GetPosition() ) * Tuning::GRENADE_SAFE_RANGE;
    float fBest = 0.0f;
    for ( const int iWaypoint : FindWaypointsInReach( 2 * Tuning::GRENADE_SAFE_RANGE, asRoom ) )
    {
        const Mireo_Vector_3& xPlace = Navigation::GetWaypoint( iWaypoint )->m_xPosition;
        // Distance from the danger counts double, his own way counts against it. With the danger 4
        // ahead, a waypoint 10 behind him is worth 2 * 14 - 10 = 18, and one 10 ahead only 2 * 6 -
        // 10 = 2.
        const float fWorth = 2 * ( xPlace - xDanger ).Magnitude() - GetDistanceTo( xPlace );
        if ( fWorth > fBest )
            std::tie( fBest, xBest ) = std::pair( fWorth, xPlace );
    }
    return xBest;
}

void Tovak_AI_Alerted::UpdateCower()
{
    Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    // Each sight of an enemy and each fresh threat starts the time anew, so it runs out only after
    // a whole stretch of calm.
    if ( TakeFirstStep() || GetTarget().IsEnemyInSight() || IsThreatFresh() )
        m_xStepTimer.Start( Tuning::COWER_SECONDS );

    // Asked for at every call. EnterSubState clears it when he gets up to decide.
    xSoldier.m_eRequestedAnim = TOVAK_ANIM_SPECIAL_STAND_COWER;
    GetMovement().WantPosture( TOVAK_HUMAN_POSTURE_CROUCH );

    if ( CanFight() )
        EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_DECIDE );
    else if ( m_xStepTimer.IsOver() )
        xSoldier.EnterIdle();
}

// ---- Events ----

bool Tovak_AI_Alerted::Investigate( const Tovak_AI_MemoryRecord& xStimulus )
{
    Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    const Tovak_AI_Movement& xMovement = GetMovement();
    // He is already on his way to about the same spot, so the route is bent without a new startle
    // or another call. The sub-state stays as it is.
    if ( xMovement.IsMoving() && xMovement.IsInvestigating() &&
         xMovement.GetGoalPosition().IsWithinDistanceSquared( xStimulus.m_xPosition,
                                                              ALERTED_SAME_SEARCH_RANGE * ALERTED_SAME_SEARCH_RANGE ) )
    {
        m_xInterest = xStimulus;
        StartSearch( 0.0f );
        return true;
    }

    xSoldier.m_eRequestedAnim = TOVAK_ANIM_NULL;
    // From held cover he takes note of the news but doesn't leave for it, and false tells the
    // caller so.
    if ( GetMind().m_xCover.IsHeld() )
    {
        m_xInterest = xStimulus;
        xSoldier.SetInCover( true );
        return false;
    }

    // Has to be asked before Enter, which makes him alerted.
    const bool bStartled = GetMind().IsCalm();
    Enter();
    m_xInterest = xStimulus;
    EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_SEARCH );
    // Without a usable weapon he now cowers, and there is nothing to search.
    if ( !IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_SEARCH ) )
        return true;

    if ( bStartled && xStimulus.m_eKind != TOVAK_AI_RECORD_CORPSE && xStimulus.m_eKind != TOVAK_AI_RECORD_HINT )
        GetMind().Say( TOVAK_SPEECH_NOISE_HEARD );
    if ( IsShotFromAfar( xStimulus ) )
    {
        // The direction has to be set first, because being startled guesses the enemy's place from
        // it. Clearing m_xNoCover lets him run for cover as soon as the startle is over.
        m_xSystem.SetThreatDirection( xStimulus.m_xPosition - GetPosition() );
        m_xNoCover = {};
        EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_UNKNOWN_ENEMY );
        return true;
    }
    // The step is still at setting off, so UpdateSearch will make him keep off.
    if ( MustKeepOff() )
        return true; // his next step sees to it
    StartSearch( bStartled ? Tuning::STARTLE_SECONDS.Draw() * xSoldier.m_fDelayScale : 0.0f );
    // After StartSearch, so that he looks towards the news while he still pauses.
    GetMovement().Face( xStimulus.m_xPosition );
    return true;
}

bool Tovak_AI_Alerted::IsShotFromAfar( const Tovak_AI_MemoryRecord& xStimulus ) const
{
    const Tovak_ServerEntity_Actor* const pxSource = Tovak_ServerEntity_Actor::FindByGuid( xStimulus.m_uGuid );
    // A line of fire counts at any distance. A heard shot counts only if the shooter still exists,
    // is an enemy and is far enough away.
    return xStimulus.m_eKind == TOVAK_AI_RECORD_LINE_OF_FIRE ||
           ( xStimulus.m_eKind == TOVAK_AI_RECORD_HEARD_SHOT && pxSource && m_xSystem.IsEnemy( *pxSource ) &&
             GetDistanceTo( xStimulus.m_xPosition ) > Tuning::COVER_FIRST_RANGE );
}

void Tovak_AI_Alerted::OnGrenadeSeen( const Tovak_AI_MemoryRecord& xGrenade )
{
    Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    const bool bFree = GetMind().CanBeDistracted() || xSoldier.IsUnderTeamOrders();
    // One who already runs from a grenade isn't sent off again by the next.
    if ( !bFree || xSoldier.IsLimping() || !GetMovement().CanMove() || IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_AVOID_PROJECTILE ) ||
         GetDistanceTo( xGrenade.m_xPosition ) > Tuning::GRENADE_SAFE_RANGE )
        return;

    Enter();
    // Enter may just have cleared his news. The grenade fills the gap but doesn't replace what he
    // was after.
    if ( !m_xInterest.IsValid() )
        m_xInterest = xGrenade;
    EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_AVOID_PROJECTILE );
    GetMind().Say( TOVAK_SPEECH_GRENADE );
}

// In the midst of a fight, too, he ducks and needs a moment.
void Tovak_AI_Alerted::OnBlastNearby()
{
    if ( IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_FIRE_FROM_COVER ) )
        return EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_IN_COVER );
    if ( !IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_FIRE_IN_THE_OPEN ) && !IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_KNOWN_ENEMY ) )
        return;

    // Entered even if he is in it already, which stops his move and sets him back to the first
    // step. The surprise has to be started after it.
    EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_KNOWN_ENEMY );
    m_xSurprise.Start( Tuning::STARTLE_SECONDS.Draw() * GetSoldier().m_fDelayScale );
    // Only one who stands is told to crouch; one who lies stays down.
    if ( GetSoldier().GetPosture() == TOVAK_HUMAN_POSTURE_STAND )
        GetMovement().WantPosture( TOVAK_HUMAN_POSTURE_CROUCH );
}

void Tovak_AI_Alerted::Move( const Mireo_Vector_3& xTo, Tovak_AI_Gait eGait, Tovak_AI_MoveCallback eOnTheWay,
                             Tovak_AI_MoveMode eMode )
{
    Tovak_AI_MovementRequest xRequest( xTo, eMode, eOnTheWay );
    xRequest.m_eGait = eGait;
    // Cover is of use only at the exact spot; elsewhere near is good enough.
    xRequest.m_bRoughPlace = eMode != TOVAK_MOVE_TO_COVER;
    GetMovement().StartMove( xRequest );
}

// ---- Questions ----

bool Tovak_AI_Alerted::IsIn( SubState eState ) const
{
    // Both have to match, because the alerted sub-state keeps its last value while he is in
    // another state.
    return GetSoldier().m_eAIAliveState == BADGUY_AI_ALIVE_STATE_ALERTED && GetSoldier().m_eAIAliveAlertedState == eState;
}

bool Tovak_AI_Alerted::WantsToAnswer( const Tovak_AI_MemoryRecord& xStimulus ) const
{
    // While he cowers only a shot he hears can stir him.
    if ( IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_COWER ) )
        return xStimulus.m_eKind == TOVAK_AI_RECORD_HEARD_SHOT;

    // In a fight he only takes note.
    const Tovak_AI_MemoryRecord& xTarget = GetTarget();
    // A noise close by may be the enemy himself, so it counts even against a fresh trail.
    const bool bGlimpse =
        xStimulus.m_eKind == TOVAK_AI_RECORD_NOISE && GetDistanceTo( xStimulus.m_xPosition ) < Tuning::SEARCH_WALK_RANGE;
    if ( !IsSearching() ||
         ( xTarget.IsValid() && xTarget.m_uGuid != xStimulus.m_uGuid && xTarget.GetAge() < ALERTED_TRAIL_SECONDS && !bGlimpse ) )
        return false;

    // The nearer the stimulus, the finer he tells places apart: at 3 away, spots more than 1.5
    // apart are different ones, as long as SAME_PLACE_RANGE isn't less.
    const float fSamePlace = std::min( Tuning::SAME_PLACE_RANGE, GetDistanceTo( xStimulus.m_xPosition ) / 2 );
    const bool bAnswersOne = m_iStep == SEARCH_STEP_APPROACH || IsBeforeDeathTrap() || IsAsNearAsHeMay( m_xInterest.m_xPosition );
    // He ignores news only if he is busy with that very spot. On a pause or while roaming he
    // answers even that, unless he has to hold off from it.
    return !IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_SEARCH ) || !bAnswersOne ||
           !m_xInterest.m_xPosition.IsWithinDistanceSquared( xStimulus.m_xPosition, fSamePlace * fSamePlace );
}

bool Tovak_AI_Alerted::IsSearching() const
{
    return IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_DECIDE ) || IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_SEARCH ) ||
           IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_LOOK_AROUND );
}

// Who has a grenade doesn't wait for a second comrade to fall: he throws it in before he goes himself.
bool Tovak_AI_Alerted::IsDeathTrap( const Mireo_Vector_3& xPlace ) const
{
    int iFallen = 0;
    Tovak_ServerEntity_BadGuy::s_xBadGuyList.ForEach( [&]( const Tovak_ServerEntity_BadGuy& xOther ) {
        // Only comrades who fell lately and near the place count, so a trap is forgotten with
        // time.
        iFallen += xOther.IsDying() && xOther.m_fDeadTime < Tuning::DEATH_TRAP_SECONDS && m_xSystem.IsComrade( xOther ) &&
                   xOther.GetPosition().IsWithinDistanceSquared( xPlace, Tuning::DEATH_TRAP_RANGE * Tuning::DEATH_TRAP_RANGE );
    } );
    return iFallen >= ( GetMind().m_xWeaponSelection.FindGrenade() != TOVAK_ITEM_NULL ? 1 : Tuning::DEATH_TRAP_BODIES );
}

bool Tovak_AI_Alerted::IsBeforeDeathTrap() const
{
    // Asked only near the place, so a far one doesn't stop him from setting out.
    return GetDistanceTo( m_xInterest.m_xPosition ) < 2 * Tuning::SEARCH_RANGE && IsDeathTrap( m_xInterest.m_xPosition );
}

bool Tovak_AI_Alerted::IsAsNearAsHeMay( const Mireo_Vector_3& xPlace ) const
{
    const Mireo_Vector_3 xNearest = GetMind().KeepWithinBounds( xPlace );
    // A place within his bounds comes back unchanged, so a difference means that he may not go
    // there. He is as near as he may be once he has reached the closest point allowed.
    return xNearest != xPlace && GetDistanceTo( xNearest ) < Tuning::SAME_PLACE_RANGE;
}

bool Tovak_AI_Alerted::MustKeepOff() const
{
    // Judges by the kind and age of the newer news, but by the place in m_xInterest.
    const Tovak_AI_MemoryRecord& xNews = IsTargetLatestNews() ? GetTarget() : m_xInterest;
    const bool bMayBeHarmless = xNews.m_eKind == TOVAK_AI_RECORD_NOISE || xNews.m_eKind == TOVAK_AI_RECORD_HEARD_MOVEMENT ||
                                xNews.m_eKind == TOVAK_AI_RECORD_CORPSE;
    // A death trap holds him off whatever the news. At his bounds only fresh news of a likely
    // enemy does, not a noise, a footstep or a corpse.
    return IsBeforeDeathTrap() ||
           ( !bMayBeHarmless && xNews.GetAge() < Tuning::COVER_LOST_SECONDS && IsAsNearAsHeMay( m_xInterest.m_xPosition ) );
}

float Tovak_AI_Alerted::GetSecondsSinceFire() const
{
    return std::min( m_xSystem.GetThreatAge(), GetMemory().GetLastShot().GetAge() );
}

bool Tovak_AI_Alerted::MustStand() const
{
    return GetSoldier().m_iAITuneD == TOVAK_HUMAN_POSTURE_STAND;
}

bool Tovak_AI_Alerted::IsThreatFresh() const
{
    return m_xSystem.GetThreatAge() < Tuning::THREAT_FRESH_SECONDS;
}

bool Tovak_AI_Alerted::IsFaceToFace() const
{
    return GetTarget().IsEnemyInView() && GetDistanceTo( GetTarget().m_xPosition ) < Tuning::POINT_BLANK_RANGE;
}

bool Tovak_AI_Alerted::CanFight() const
{
    return !GetSoldier().IsDefaultVariant() && GetMind().m_xWeaponSelection.IsFiringAllowed();
}

bool Tovak_AI_Alerted::IsTargetLatestNews() const
{
    const Tovak_AI_MemoryRecord& xTarget = GetTarget();
    // An enemy in sight beats any other news. Otherwise the later record wins, and at equal times
    // the target does.
    return xTarget.IsEnemyInSight() ||
           ( xTarget.IsValid() && ( !m_xInterest.IsValid() || xTarget.m_fTime >= m_xInterest.m_fTime ) );
}

Mireo_Vector_3 Tovak_AI_Alerted::GetPlaceToWatch() const
{
    // With no enemy in sight a recent shot is the best hint; once it is too old he watches the
    // supposed place of the threat.
    const Tovak_AI_MemoryRecord xShot = GetMemory().GetLastShot();
    return !GetTarget().IsEnemyInSight() && xShot.IsValid() && xShot.GetAge() < Tuning::HIDE_FIRE_SECONDS ? xShot.m_xPosition
                                                                                                          : GetThreatPosition();
}

Mireo_Vector_3 Tovak_AI_Alerted::GetThreatPosition() const
{
    // The place itself, when it is known, and not where he took the last shot to come from.
    const Tovak_AI_MemoryRecord* const pxHide = GetMemory().GetKnownHide();
    if ( pxHide && !GetTarget().IsEnemyInSight() && pxHide->GetAge() < Tuning::HIDE_FIRE_SECONDS )
        return pxHide->m_xPosition;
    // Falls back in steps: the newer of target and interest, and without either a point at
    // guessing range along the threat's direction. So callers get a place even when nothing is
    // known.
    if ( IsTargetLatestNews() )
        return GetTarget().m_xPosition;
    return m_xInterest.IsValid() ? m_xInterest.m_xPosition
                                 : GetPosition() + m_xSystem.GetThreatDirection() * Tuning::THREAT_GUESS_RANGE;
}
