/*
 * Seeks places for a soldier to fight from, watch from or shelter in, and looks after the one he
 * has chosen. The searches change nothing in the soldier: they write a place to the caller's
 * reference, and Hold() then makes a spot his, which the searches of others reckon with from that
 * moment. Once he is near it, SetInCover( true ) lets Hide(), Expose() and LeanOut() move him
 * about it; until then those three do nothing. He is not in cover without holding it, and
 * Release() ends both.
 */
#include "Ai/Tovak_AI_Cover.h"

#include "Ai/Mireo_AI_Navigation_System.h"
#include "Ai/Tovak_AI_Mind.h"
#include "Ai/Tovak_AI_Navigation.h"
#include "Ai/Tovak_AI_Vision.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Firepoint.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_Event_ShadowVolume.h"

namespace
{
namespace Ground = Tovak_AI_Ground;
namespace Tuning = Tovak_AI_Tuning;
using Navigation = Mireo_AI_Navigation_System;

// Metres.
constexpr float COVER_HIDDEN_HEIGHT = 0.8f; // a crouched man's chest
constexpr float COVER_HIDDEN_WIDTH = 0.3f;  // a trunk that is thinner hides nobody
constexpr float COVER_ELBOW_ROOM = 1.5f;
constexpr float COVER_ARRIVAL_RANGE = 2.0f;
constexpr float COVER_VIEW_MARGIN = 0.013f; // to either side of what he looks at, for each that it is away

constexpr float COVER_DARKNESS = 0.5f; // of the shadow in which a man is hard to make out
constexpr int COVER_MOST_WAYPOINTS = 64;

// Shared by all soldiers, so the limit is on their searches together and not on those of one man.
Tovak_AI_FrameBudget s_xCoverSearches( Tuning::COVER_SEARCHES_PER_FRAME );

// Not just past an edge, for he won't stand quite there.
bool HasCoverView( const Mireo_Vector_3& xEye, const Mireo_Vector_3& xPoint )
{
    // The whole line goes in, not a unit direction, so the margin grows with the distance: 0.13 m
    // to either side at 10 m, 0.26 m at 20 m.
    const Mireo_Vector_3 xAside = Ground::GetRight( xPoint - xEye ) * COVER_VIEW_MARGIN;
    return Tovak_AI_Vision::IsLineClear( xEye, xPoint ) && Tovak_AI_Vision::IsLineClear( xEye, xPoint + xAside ) &&
           Tovak_AI_Vision::IsLineClear( xEye, xPoint - xAside );
}

bool HasViewLeaningOut( const Tovak_AI_CoverSpot& xSpot, const Mireo_Vector_3& xThreat )
{
    // Away from a corner GetWayOut() is zero, and this becomes the view of a man who stands up
    // where he is.
    const Mireo_Vector_3 xLeanedOut =
        xSpot.m_xPosition + xSpot.GetWayOut( xThreat ) * ( Tuning::COVER_SIDE_STEP + Tuning::COVER_LEAN_REACH );
    return HasCoverView( xLeanedOut + Ground::TO_EYES, xThreat + Ground::TO_EYES );
}

bool IsHiddenFrom( const Mireo_Vector_3& xPlace, const Mireo_Vector_3& xThreat )
{
    return !Tovak_AI_Vision::IsLineClear( xPlace + Ground::UP * COVER_HIDDEN_HEIGHT, xThreat + Ground::TO_EYES );
}

bool HidesWholeMan( const Mireo_Vector_3& xPlace, const Mireo_Vector_3& xThreat )
{
    // Here a unit direction goes in, so the two lines start a fixed 0.15 m to either side of the
    // middle. Both must be blocked, or part of him shows.
    const Mireo_Vector_3 xAside = Ground::GetRight( Ground::GetDirection( xPlace, xThreat ) ) * ( COVER_HIDDEN_WIDTH / 2 );
    return IsHiddenFrom( xPlace + xAside, xThreat ) && IsHiddenFrom( xPlace - xAside, xThreat );
}

bool AreCoverNeighbours( const Mireo_Vector_3& xA, const Mireo_Vector_3& xB )
{
    return xA.IsWithinDistanceSquared( xB, COVER_ELBOW_ROOM * COVER_ELBOW_ROOM );
}
}

bool Tovak_AI_CoverSpot::IsCorner() const
{
    return ( m_ucKinds & MIREO_AI_COVER_STAND ) && ( m_ucKinds & ( MIREO_AI_COVER_LEFT | MIREO_AI_COVER_RIGHT ) );
}

bool Tovak_AI_CoverSpot::CanBeFiredFrom() const
{
    // Low cover is fired over, so it will do as it is. High cover serves only if a side is open.
    return !( m_ucKinds & MIREO_AI_COVER_STAND ) || IsCorner();
}

Mireo_Vector_3 Tovak_AI_CoverSpot::GetWayOut( const Mireo_Vector_3& xThreat ) const
{
    if ( !IsCorner() )
        return {};

    const bool bLeft = m_ucKinds & MIREO_AI_COVER_LEFT;
    const bool bRight = m_ucKinds & MIREO_AI_COVER_RIGHT;
    // With one side open there is no choice. With both, the threat's side decides: a turn above
    // zero from the facing gives the right, zero or less the left.
    const bool bToTheRight = bLeft && bRight ? Ground::GetTurn( m_xFacing, xThreat - m_xPosition ) > 0.0f : bRight;
    return Ground::GetRight( m_xFacing ) * ( bToTheRight ? 1.0f : -1.0f );
}

void Tovak_AI_Cover::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_xSpot.m_xPosition, m_xSpot.m_xFacing, m_xSpot.m_iCoverPoint, m_xSpot.m_uFirepointGuid );
    xRecord.FieldAs<uint16_t>( m_xSpot.m_ucKinds );
    xRecord.ByteFlag( m_bHeld );
    xRecord.ByteFlag( m_bInCover );
    // The two flags are read separately, so this restores the rule that nobody is in cover without
    // holding it.
    m_bInCover &= m_bHeld;
}

void Tovak_AI_Cover::Update()
{
    if ( !m_bHeld )
        return;
    // The reservation is made for FIREPOINT_SECONDS at a time, so it must be renewed by calling
    // this again before it runs out. The fire point is looked up anew by its guid, and if none is
    // found nothing happens.
    if ( auto* const pxFirepoint = Tovak_ServerEntity_Event_Firepoint::s_xFirepointList.FindObject( m_xSpot.m_uFirepointGuid ) )
        pxFirepoint->Reserve( GetSoldier().GetGuid(), Tuning::FIREPOINT_SECONDS );
}

// ---- Searching ----

bool Tovak_AI_Cover::TakeSearchTurn()
{
    return s_xCoverSearches.Take();
}

bool Tovak_AI_Cover::Find( const Mireo_Vector_3& xThreat, bool bToFireFrom, float fRange, Tovak_AI_CoverSpot& xSpot,
                           float fLeastGain ) const
{
    if ( !GetMovement().CanMove() )
        return false;
    // A man who advances skips the fire points and leaves his present shelter without regard to
    // the way across.
    const bool bAdvances = fLeastGain > 0.0f;
    if ( bToFireFrom && !bAdvances && FindFirepoint( xThreat, fRange, xSpot ) )
        return true;

    const bool bHiddenHere = !bAdvances && IsHiddenFrom( GetPosition(), xThreat );
    // With a threat 30 m away and a gain of 5, spots more than 25 m from the threat are passed
    // over. Without a gain nothing is too far.
    const float fFarthest = bAdvances ? Ground::GetDistance( GetPosition(), xThreat ) - fLeastGain : Mireo_Maths::LargeFloat;

    // Only spots that pass the checks below use up a try, for it is the lines of sight that are
    // dear. When the tries are gone the search fails, even if waypoints are left.
    int iTriesLeft = Tuning::COVER_TRIES;
    int16_t asWaypoints[COVER_MOST_WAYPOINTS];
    for ( const int iWaypoint : FindWaypointsInReach( fRange, asWaypoints ) )
    {
        for ( const int iCover : Navigation::GetCoverIndices( iWaypoint ) )
        {
            const Mireo_AI_CoverPoint& xPoint = *Navigation::GetCoverPoint( iCover );
            const Tovak_AI_CoverSpot xCandidate = { xPoint.m_xPosition, xPoint.m_xFacing, xPoint.m_ucKinds, iCover };
            if ( ( bToFireFrom && !xCandidate.CanBeFiredFrom() ) || !IsOfUse( xCandidate, xThreat ) ||
                 Ground::GetDistance( xPoint.m_xPosition, xThreat ) > fFarthest || IsTaken( xPoint.m_xPosition ) )
                continue;

            // If he is hidden where he stands, the point halfway to the new spot must be hidden as
            // well. One who is already in view has nothing to lose by it.
            if ( HidesWholeMan( xPoint.m_xPosition, xThreat ) &&
                 ( !bHiddenHere ||
                   IsHiddenFrom( ( GetPosition() + xPoint.m_xPosition ) / 2, xThreat ) ) && // he won't cross the line of fire
                 ( !bToFireFrom || HasViewLeaningOut( xCandidate, xThreat ) ) )
            {
                xSpot = xCandidate;
                return true;
            }
            if ( --iTriesLeft == 0 )
                return false;
        }
    }
    return false;
}

// Whatever hides him may stand before him.
bool Tovak_AI_Cover::IsHideInReach( const Mireo_Vector_3& xEye, const Mireo_Vector_3& xHide, uint32_t uOwnGuid )
{
    const Mireo_Vector_3 xToEye = xEye - xHide;
    // The line stops HIDE_SIZE short of the hide, so that what he hides behind doesn't block it.
    // Were that 1 m, a hide 10 m away would give a share of 0.1. Close to the hide the largest
    // share caps it.
    const float fShare = std::min( Tuning::HIDE_SIZE / xToEye.Magnitude(), Tuning::HIDE_LARGEST_SHARE );
    return Tovak_AI_Vision::IsLineClear( xEye, xHide + xToEye * fShare, uOwnGuid );
}

bool Tovak_AI_Cover::FindView( const Mireo_Vector_3& xHide, float fRange, Mireo_Vector_3& xPlace ) const
{
    if ( !GetMovement().CanMove() )
        return false;

    // Where a comrade lies he goes only if there is nothing else.
    bool bFound = false;
    int16_t asWaypoints[COVER_MOST_WAYPOINTS];
    for ( const int iWaypoint : FindWaypointsInReach( fRange, asWaypoints ) )
    {
        const Mireo_Vector_3& xCandidate = Navigation::GetWaypoint( iWaypoint )->m_xPosition;
        const Mireo_Vector_3 xEye = xCandidate + Ground::TO_EYES;
        if ( !MayStayAt( iWaypoint ) || !IsHideInReach( xEye, xHide ) )
            continue;

        const bool bGood =
            !GetMind().HasComradeFallenAt( xCandidate ) && !Navigation::HasCorpseMark( iWaypoint ) && HasCoverView( xEye, xHide );
        // The first poor place is kept as a fallback, and later poor ones don't replace it; a good
        // one does, and ends the search. So poor, poor, good gives the third, and poor, poor gives
        // the first.
        if ( bGood || !std::exchange( bFound, true ) )
            xPlace = xCandidate;
        if ( bGood )
            return true;
    }
    return bFound;
}

bool Tovak_AI_Cover::IsDark( const Mireo_Vector_3& xPlace )
{
    // Measured at a crouched man's chest, so a place where only the ground is dark doesn't count.
    return Tovak_ServerEntity_Event_ShadowVolume::GetAmountAt( xPlace + Ground::UP * COVER_HIDDEN_HEIGHT ) >= COVER_DARKNESS;
}

bool Tovak_AI_Cover::FindRefuge( const Mireo_Vector_3& xThreat, float fRange, bool bDarkWillDo, Mireo_Vector_3& xPlace ) const
{
    if ( !GetMovement().CanMove() )
        return false;

    int16_t asWaypoints[COVER_MOST_WAYPOINTS];
    for ( const int iWaypoint : FindWaypointsInReach( fRange, asWaypoints ) )
    {
        // Written for each place tried, so after a false result it may hold one that was refused.
        // Use it only on true.
        xPlace = Navigation::GetWaypoint( iWaypoint )->m_xPosition;
        // The line of sight comes last, and a dark place that will do is accepted without it.
        if ( Ground::GetDistance( xPlace, xThreat ) > Tuning::COVER_LEAST_THREAT_RANGE && MayStayAt( iWaypoint ) &&
             !GetMind().HasComradeFallenAt( xPlace ) &&
             ( ( bDarkWillDo && IsDark( xPlace ) ) ||
               !Tovak_AI_Vision::IsLineClear( xPlace + Ground::TO_EYES, xThreat + Ground::TO_EYES ) ) )
            return true;
    }
    return false;
}

bool Tovak_AI_Cover::FindFirepoint( const Mireo_Vector_3& xThreat, float fRange, Tovak_AI_CoverSpot& xSpot ) const
{
    const auto* const pxFirepoint = Tovak_ServerEntity_Event_Firepoint::FindFree( GetPosition(), xThreat, fRange );
    if ( !pxFirepoint )
        return false;

    // A fire point counts as low cover without a corner, so he rises over it and doesn't step
    // aside. Its direction is flattened, since facings are compared along the ground.
    const Tovak_AI_CoverSpot xCandidate = { .m_xPosition = pxFirepoint->m_xPosition,
                                            .m_xFacing = pxFirepoint->m_xDirection.Horizontal().Normalised(),
                                            .m_ucKinds = MIREO_AI_COVER_CROUCH,
                                            .m_uFirepointGuid = pxFirepoint->GetGuid() };
    // A comrade may stand here without holding the place as cover, which IsTaken() would not
    // notice; hence IsManned().
    if ( !IsOfUse( xCandidate, xThreat ) || IsManned( xCandidate.m_xPosition ) ||
         !HasCoverView( xCandidate.m_xPosition + Ground::TO_EYES, xThreat + Ground::TO_EYES ) )
        return false;
    xSpot = xCandidate;
    return true;
}

bool Tovak_AI_Cover::IsOfUse( const Tovak_AI_CoverSpot& xSpot, const Mireo_Vector_3& xThreat ) const
{
    // Nor does he run at the enemy to get to it.
    const float fThreatRange = Ground::GetDistance( xSpot.m_xPosition, xThreat );
    // The spot must be at least as far from the threat as from him: one that is 12 m from him but
    // 8 m from the enemy is refused.
    return fThreatRange >=
               std::max( Tuning::COVER_LEAST_THREAT_RANGE, Ground::GetDistance( xSpot.m_xPosition, GetPosition() ) ) &&
           Ground::IsWithinDegrees( xSpot.m_xFacing, xThreat - xSpot.m_xPosition, Tuning::COVER_FACING_DEGREES ) &&
           GetMind().MayGoTo( xSpot.m_xPosition ) && !GetMind().HasComradeFallenAt( xSpot.m_xPosition ) &&
           !( m_xAbandoned && AreCoverNeighbours( *m_xAbandoned, xSpot.m_xPosition ) );
}

// Nobody patrols in a river, nor behind a gate, and nobody stays there.
bool Tovak_AI_Cover::MayStayAt( int iWaypoint ) const
{
    const Mireo_Vector_3& xPlace = Navigation::GetWaypoint( iWaypoint )->m_xPosition;
    return !( Tovak_AI_Navigation::GetFlags( iWaypoint ) & TOVAK_WAYPOINT_NO_PATROL ) && GetMind().MayGoTo( xPlace ) &&
           !IsTaken( xPlace );
}

bool Tovak_AI_Cover::IsTaken( const Mireo_Vector_3& xPosition ) const
{
    return Tovak_ServerEntity_BadGuy::s_xBadGuyList.FindIf( [&]( const Tovak_ServerEntity_BadGuy& xOther ) {
        // A spot counts as taken from Hold() on, while its owner is still on his way. The dying
        // and the inactive keep nobody out, and nor does his own spot.
        const Tovak_AI_Cover& xCover = *xOther.GetAISystem()->GetCover();
        return xCover.m_bHeld && &xCover != this && AreCoverNeighbours( xCover.m_xSpot.m_xPosition, xPosition ) &&
               !xOther.IsDying() && !xOther.IsInactive();
    } );
}

// By one whose post it is, whether he holds it as cover or not.
bool Tovak_AI_Cover::IsManned( const Mireo_Vector_3& xPosition ) const
{
    // If he is himself within 2 m of the place, it doesn't count as manned, whoever else is near.
    return GetDistanceTo( xPosition ) > COVER_ARRIVAL_RANGE &&
           Tovak_ServerEntity_BadGuy::s_xBadGuyList.FindIf( [&]( const Tovak_ServerEntity_BadGuy& xOther ) {
               return &xOther != &GetSoldier() && AreCoverNeighbours( xOther.GetPosition(), xPosition ) && !xOther.IsDying() &&
                      !xOther.IsInactive();
           } );
}

// ---- Holding ----

void Tovak_AI_Cover::Hold( const Tovak_AI_CoverSpot& xSpot )
{
    // Copied first, because the caller may pass what GetSpot() returned, and Release() empties
    // that very spot.
    const Tovak_AI_CoverSpot xNew = xSpot;
    Release();
    m_xSpot = xNew;
    m_bHeld = true;
    // Reserves a fire point at once, so that nobody else gets it before his next update.
    Update();
}

void Tovak_AI_Cover::Release()
{
    SetInCover( false );
    // This needs the guid, so it must come before the spot is emptied.
    if ( auto* const pxFirepoint = Tovak_ServerEntity_Event_Firepoint::s_xFirepointList.FindObject( m_xSpot.m_uFirepointGuid ) )
        pxFirepoint->Release( GetSoldier().GetGuid() );
    m_xSpot = {};
    m_bHeld = false;
}

void Tovak_AI_Cover::Abandon()
{
    // Noted before Release() wipes the position. One place is remembered, until the next is
    // abandoned, and IsOfUse() refuses whatever lies within 1.5 m of it.
    if ( m_bHeld )
        m_xAbandoned = m_xSpot.m_xPosition;
    Release();
}

void Tovak_AI_Cover::SetInCover( bool bInCover )
{
    // May be asked for too early: 1.5 m from his spot he is in cover, at 2.5 m he is not, and the
    // call has to be made again when he is nearer.
    m_bInCover = bInCover && m_bHeld && GetDistanceTo( m_xSpot.m_xPosition ) < COVER_ARRIVAL_RANGE;
    m_bInCover ? Hide() : LeanBack();
}

void Tovak_AI_Cover::LeanBack() const
{
    GetSoldier().m_abBehaviourFlag[TOVAK_BEHAVIOUR_COVER_LEFT] = false;
    GetSoldier().m_abBehaviourFlag[TOVAK_BEHAVIOUR_COVER_RIGHT] = false;
}

void Tovak_AI_Cover::Hide()
{
    if ( !m_bInCover )
        return;
    if ( m_xSpot.IsCorner() )
        LeanBack();
    // Takes back the side step that Expose() made.
    GetMovement().ShuffleTo( m_xSpot.m_xPosition );
    GetMovement().WantPosture( HidesStanding() ? TOVAK_HUMAN_POSTURE_STAND : TOVAK_HUMAN_POSTURE_CROUCH );
}

void Tovak_AI_Cover::Expose( const Mireo_Vector_3& xThreat )
{
    if ( !m_bInCover )
        return;
    GetMovement().WantPosture( TOVAK_HUMAN_POSTURE_STAND );
    // At a corner this is one step along the wall. Elsewhere the way out is zero, so he is sent to
    // the spot itself and merely rises.
    GetMovement().ShuffleTo( m_xSpot.m_xPosition + m_xSpot.GetWayOut( xThreat ) * Tuning::COVER_SIDE_STEP );
}

void Tovak_AI_Cover::LeanOut()
{
    // Expose() has to come first, and this does nothing until that step is done, so it can be
    // called repeatedly meanwhile.
    if ( !m_bInCover || !m_xSpot.IsCorner() || GetMovement().IsShuffling() )
        return;

    // Negative to the left. The side is taken from where he stands and not from the threat, which
    // may have moved since he stepped out. Less than half a step either way sets neither flag.
    const float fToTheRight =
        Mireo_Vector_3::DotProduct( GetPosition() - m_xSpot.m_xPosition, Ground::GetRight( m_xSpot.m_xFacing ) );
    GetSoldier().m_abBehaviourFlag[TOVAK_BEHAVIOUR_COVER_LEFT] = fToTheRight < -Tuning::COVER_SIDE_STEP / 2;
    GetSoldier().m_abBehaviourFlag[TOVAK_BEHAVIOUR_COVER_RIGHT] = fToTheRight > Tuning::COVER_SIDE_STEP / 2;
}

// ---- Questions ----

bool Tovak_AI_Cover::IsFlanked( const Mireo_Vector_3& xThreat ) const
{
    // Ask this only while he holds a spot, for an empty one has neither place nor facing. Too near
    // is as bad as too far round the side.
    return Ground::GetDistance( m_xSpot.m_xPosition, xThreat ) < Tuning::COVER_LEAST_THREAT_RANGE ||
           !Ground::IsWithinDegrees( m_xSpot.m_xFacing, xThreat - m_xSpot.m_xPosition, Tuning::COVER_FLANKED_DEGREES );
}

bool Tovak_AI_Cover::HidesCrouched() const
{
    // What hides a standing man hides a crouched one too, so either kind will do.
    return m_bHeld && ( m_xSpot.m_ucKinds & ( MIREO_AI_COVER_CROUCH | MIREO_AI_COVER_STAND ) );
}

bool Tovak_AI_Cover::HidesStanding() const
{
    return m_bHeld && ( m_xSpot.m_ucKinds & MIREO_AI_COVER_STAND );
}
