/*
 * Leads the men of a squad through a manoeuvre by moving each along his own m_iElementStep: new,
 * moving, firing, done. Start resets the steps and gives the first orders, and each later Continue
 * calls LeadElement for every man, who goes on when he has arrived or fired enough. Movement is
 * done under team orders; LetFight ends those and hands him back to his own alerted behaviour. The
 * kinds of manoeuvre differ in when they are called for and in how they lead an element, often by
 * whether his index is even or odd.
 */
#include "Ai/Tovak_AI_Team_Manoeuvre.h"

#include "Ai/Mireo_AI_Navigation_System.h"
#include "Ai/Tovak_AI_Mind.h"
#include "Entity/Tovak_EntityClass.h"

namespace
{
namespace Ground = Tovak_AI_Ground;
namespace Tuning = Tovak_AI_Tuning;
using Navigation = Mireo_AI_Navigation_System;

constexpr uint32_t MANOEUVRE_RECORD_VERSION = 0;
constexpr float MANOEUVRE_SECONDS_PER_BURST = 1.2f; // one who can't fire is done after as long
constexpr float MANOEUVRE_COVER_TOLERANCE = 0.5f;
constexpr int MANOEUVRE_LEAST_TO_RUSH = 3;
constexpr int MANOEUVRE_ROUTE_WAYPOINTS = 32;

int CountBursts( const Tovak_ServerEntity_BadGuy& xElement )
{
    // A running total, so it means something only as a difference from the count that LetFight has
    // noted.
    return xElement.GetAISystem()->GetMind()->m_xFiring.GetBurstsFired();
}

const Mireo_Vector_3& GetWaypointPosition( int iWaypoint )
{
    return Navigation::GetWaypoint( iWaypoint )->m_xPosition;
}
}

// ---- The squad ----

void Tovak_AI_Squad::Add( uint32_t uGuid )
{
    // A full squad ignores the newcomer, and so does one that has him already.
    if ( m_iSize < std::ssize( m_auGuids ) && std::count( m_auGuids, m_auGuids + m_iSize, uGuid ) == 0 )
        m_auGuids[m_iSize++] = uGuid;
}

void Tovak_AI_Squad::Remove( int iElement )
{
    // The last takes the free place, so an index is no lasting name for a man. His progress is
    // kept in the soldier himself and moves with him. The element must exist, as nothing is
    // checked here.
    m_auGuids[iElement] = m_auGuids[--m_iSize];
}

Tovak_ServerEntity_BadGuy* Tovak_AI_Squad::Find( int iElement ) const
{
    // Null when the soldier no longer exists; the team removes such elements before it lets a
    // manoeuvre continue.
    return Tovak_ServerEntity_BadGuy::FindByGuid( m_auGuids[iElement] );
}

// ---- What all manoeuvres share ----

Tovak_AI_Team_Manoeuvre::Tovak_AI_Team_Manoeuvre( uint32_t uGuid, uint16_t usClassification ) : Mireo_ServerEntity( uGuid )
{
    m_usClassification = usClassification;
    RemoveFromUpdateList();
    s_xManoeuvreList.Add( this );
}

Tovak_AI_Team_Manoeuvre::~Tovak_AI_Team_Manoeuvre()
{
    s_xManoeuvreList.Remove( this );
}

void Tovak_AI_Team_Manoeuvre::Fields( Mireo_RecordCursor& xRecord )
{
    if ( !MIREO_VERIFY( xRecord.Version( MANOEUVRE_RECORD_VERSION ) <= MANOEUVRE_RECORD_VERSION, "Unrecognised chunk version" ) )
        return xRecord.Fail();

    xRecord.Field( m_xPosition, m_fRadius );
    m_aasRoutes.resize( xRecord.Count( m_aasRoutes.size(), sizeof( uint32_t ) ) );
    for ( std::vector<int16_t>& asRoute : m_aasRoutes )
    {
        xRecord.CountedArray( asRoute );
        // Steps over the padding that rounds a route up to four bytes: 3 waypoints take 6 bytes
        // and 2 are skipped, 4 take 8 and none are.
        xRecord.Skip( asRoute.size() % 2 * sizeof( int16_t ) );
    }
}

bool Tovak_AI_Team_Manoeuvre::Suits( const Tovak_AI_Squad& xSquad ) const
{
    // Regrouping is open to a single man and does not depend on where the enemy is; the others
    // need two men and, if they have a radius, an enemy inside it.
    if ( m_usClassification == TovakEntityClass_ManoeuvreRegroup )
        return IsCalledFor( xSquad );
    return xSquad.GetSize() >= 2 && IsCalledFor( xSquad ) &&
           ( m_fRadius <= 0.0f || xSquad.m_xTarget.m_xPosition.IsWithinDistanceSquared( m_xPosition, m_fRadius * m_fRadius ) );
}

void Tovak_AI_Team_Manoeuvre::Start( const Tovak_AI_Squad& xSquad )
{
    for ( int iElement = 0; iElement < xSquad.GetSize(); ++iElement )
    {
        Tovak_ServerEntity_BadGuy& xElement = *xSquad.Find( iElement );
        xElement.Lock();
        xElement.EnterAlerted(); // ends what he was doing
        xElement.m_iElementStep = STEP_NEW;
    }
    // Gives the first orders at once. One left at STEP_NEW without orders would not count as led,
    // and the team would drop him at its next thought.
    Continue( xSquad );
}

bool Tovak_AI_Team_Manoeuvre::Continue( const Tovak_AI_Squad& xSquad )
{
    bool bAnybodyBusy = false;
    for ( int iElement = 0; iElement < xSquad.GetSize(); ++iElement )
    {
        // There is no early way out of the loop: everybody is led at each call, even when it is
        // already known that somebody is busy.
        LeadElement( xSquad, iElement );
        bAnybodyBusy |= xSquad.Find( iElement )->m_iElementStep != STEP_DONE;
    }
    return bAnybodyBusy;
}

bool Tovak_AI_Team_Manoeuvre::HasLetFight( const Tovak_ServerEntity_BadGuy& xElement )
{
    // Relies on the order of Step: whatever comes after STEP_FIRING counts as let fight too, so a
    // man who is done stays in the squad until the others are.
    return xElement.m_iElementStep >= STEP_FIRING;
}

void Tovak_AI_Team_Manoeuvre::LeadToFire( const Tovak_AI_Squad& xSquad, int iElement ) const
{
    Tovak_ServerEntity_BadGuy& xElement = *xSquad.Find( iElement );
    if ( xElement.m_iElementStep == STEP_NEW )
    {
        PrepareOrder( xSquad, xElement );
        // After PrepareOrder, which sets the wider tolerance for open ground; behind cover he has
        // to stand more exactly.
        xElement.SetOrderTolerance( MANOEUVRE_COVER_TOLERANCE );
        // Without cover he holds, and since he is then not moving, the next call takes him as
        // arrived and lets him fire from where he is.
        if ( !xElement.GotoCoverNearTarget() )
            xElement.HoldPosition();
    }
    else if ( xElement.m_iElementStep == STEP_MOVING && HasArrived( xElement ) )
    {
        LetFight( xElement );
    }
    else if ( xElement.m_iElementStep == STEP_FIRING && HasFiredEnough( xElement ) )
    {
        xElement.m_iElementStep = STEP_DONE;
    }
}

void Tovak_AI_Team_Manoeuvre::LeadToRush( const Tovak_AI_Squad& xSquad, int iElement, bool bFromTheSide ) const
{
    Tovak_ServerEntity_BadGuy& xElement = *xSquad.Find( iElement );
    if ( xElement.m_iElementStep != STEP_NEW )
    {
        // Rushing has no firing step: on arrival he is done as far as the manoeuvre goes, and
        // fights on by himself.
        if ( xElement.m_iElementStep == STEP_MOVING && HasArrived( xElement ) )
            LetFight( xElement, STEP_DONE );
        return;
    }

    PrepareOrder( xSquad, xElement );
    // First a point on the enemy's flank, then the waypoint nearest to the enemy. When he is not
    // to come from the side the first is MIREO_AI_NO_WAYPOINT, which rules this way out below.
    const int16_t asRoundTheSide[] = {
        static_cast<int16_t>(
            bFromTheSide ? xElement.GetAISystem()->GetMind()->m_xAlerted.FindFlankWaypoint( xSquad.m_xTarget.m_xPosition )
                         : MIREO_AI_NO_WAYPOINT ),
        static_cast<int16_t>( Navigation::FindNearestWaypoint( xSquad.m_xTarget.m_xPosition, Tuning::OFF_WAYPOINT_RANGE ) )
    };

    // A route laid down for the manoeuvre comes first, then the way round if both of its waypoints
    // were found, then straight to the enemy. If nothing works he holds, and is done at the next
    // call.
    if ( !GetRoute( iElement ).empty() )
        xElement.FollowRoute( GetRoute( iElement ) );
    else if ( std::ranges::count( asRoundTheSide, MIREO_AI_NO_WAYPOINT ) == 0 )
        xElement.FollowRoute( asRoundTheSide );
    else if ( !xElement.GotoTeamTarget() )
        xElement.HoldPosition();
}

void Tovak_AI_Team_Manoeuvre::PrepareOrder( const Tovak_AI_Squad& xSquad, Tovak_ServerEntity_BadGuy& xElement )
{
    // Must come first, as it would wipe out the settings that follow. The caller then says where
    // to go.
    xElement.ResetOrders();
    xElement.SetOrderTarget( xSquad.m_xTarget.m_uGuid );
    xElement.SetRun( true );
    xElement.SetOrderTolerance( Tuning::MANOEUVRE_TOLERANCE );
    xElement.m_iElementStep = STEP_MOVING;
}

void Tovak_AI_Team_Manoeuvre::LetFight( Tovak_ServerEntity_BadGuy& xElement, Step eStep )
{
    // From the cover to which his order has led him.
    Tovak_AI_Cover& xCover = *xElement.GetAISystem()->GetCover();
    // Noted before ReleaseToAlerted, which ends the order that led him there; the spot is copied
    // so that it can be taken again afterwards.
    const bool bHasCover = xCover.IsHeld();
    const Tovak_AI_CoverSpot xSpot = xCover.GetSpot();
    xElement.ReleaseToAlerted();
    if ( bHasCover )
    {
        xCover.Hold( xSpot );
        xElement.EnterAlertedState( BADGUY_AI_ALIVE_ALERTED_STATE_HEAD_FOR_COVER );
    }

    xElement.m_iElementStep = eStep;
    // The starting point for HasFiredEnough: bursts and seconds from before this moment don't
    // count. Advance times the pause between bounds by the same stopwatch.
    xElement.m_iElementBurstsDone = CountBursts( xElement );
    xElement.m_xSinceElementStep.Restart();
}

bool Tovak_AI_Team_Manoeuvre::HasArrived( const Tovak_ServerEntity_BadGuy& xElement )
{
    // Standing still is enough, so one whose way was blocked or who was told to hold does not keep
    // the others waiting. It is asked at the earliest in the call after the one that gave the
    // order.
    return xElement.IsOrderReached() || !xElement.GetAISystem()->IsMoving();
}

bool Tovak_AI_Team_Manoeuvre::HasFiredEnough( Tovak_ServerEntity_BadGuy& xElement )
{
    // Either the bursts or the time will do. With a count of 3 and a factor of 1.5 he is done
    // after 3 bursts, or after 3 * 1.2 * 1.5 = 5.4 seconds.
    return CountBursts( xElement ) - xElement.m_iElementBurstsDone >= xElement.m_iElementRandomCount ||
           xElement.m_xSinceElementStep.GetSeconds() >
               xElement.m_iElementRandomCount * MANOEUVRE_SECONDS_PER_BURST * xElement.m_fElementRandomFactor;
}

std::span<const int16_t> Tovak_AI_Team_Manoeuvre::GetRoute( int iElement ) const
{
    // Also keeps the remainder below from dividing by zero.
    if ( m_aasRoutes.empty() )
        return {};
    // The routes are dealt out in turn: with two of them, element 3 gets the second. One missing
    // waypoint makes the whole route count as none, so that callers may look up each of its
    // waypoints unchecked.
    const std::span<const int16_t> asRoute = m_aasRoutes[iElement % m_aasRoutes.size()];
    return std::ranges::all_of( asRoute, Navigation::GetWaypoint ) ? asRoute : std::span<const int16_t>();
}

// ---- Fire ----

Tovak_AI_Team_Manoeuvre_Fire::Tovak_AI_Team_Manoeuvre_Fire( uint32_t uGuid )
    : Tovak_AI_Team_Manoeuvre( uGuid, TovakEntityClass_ManoeuvreFire )
{
}

bool Tovak_AI_Team_Manoeuvre_Fire::IsCalledFor( const Tovak_AI_Squad& xSquad ) const
{
    // Never at point-blank range. Beyond that an enemy in sight will do at any distance; one out
    // of sight must be near and seen not long ago.
    return xSquad.m_fRange > Tuning::POINT_BLANK_RANGE &&
           ( xSquad.m_bTargetInSight ||
             ( xSquad.m_fRange < Tuning::MANOEUVRE_FIRE_RANGE && xSquad.m_xTarget.GetAge() < Tuning::MANOEUVRE_LOST_SECONDS ) );
}

// ---- Advance ----

Tovak_AI_Team_Manoeuvre_Advance::Tovak_AI_Team_Manoeuvre_Advance( uint32_t uGuid )
    : Tovak_AI_Team_Manoeuvre( uGuid, TovakEntityClass_ManoeuvreAdvance )
{
}

bool Tovak_AI_Team_Manoeuvre_Advance::IsCalledFor( const Tovak_AI_Squad& xSquad ) const
{
    return xSquad.m_fRange > Tuning::MANOEUVRE_ADVANCE_RANGE;
}

void Tovak_AI_Team_Manoeuvre_Advance::LeadElement( const Tovak_AI_Squad& xSquad, int iElement )
{
    Tovak_ServerEntity_BadGuy& xElement = *xSquad.Find( iElement );

    // He waits for the whole of the other half. Who has just arrived has not fired yet, and so it is their turn.
    bool bOthersMove = false;
    // Steps through the indices of the other parity: for element 2 these are 1, 3 and so on, for
    // element 3 they are 0, 2 and so on.
    for ( int iOther = 1 - iElement % 2; iOther < xSquad.GetSize(); iOther += 2 )
        bOthersMove |= xSquad.Find( iOther )->m_iElementStep == STEP_MOVING;

    switch ( xElement.m_iElementStep )
    {
    // The even half bounds first while the odd half covers it from where it stands.
    case STEP_NEW: return iElement % 2 == 0 ? Bound( xSquad, iElement ) : LetFight( xElement );
    case STEP_MOVING:
        if ( HasArrived( xElement ) )
            LetFight( xElement );
        return;
    case STEP_FIRING:
        // Half a bound outside the firing range is near enough, and he stays there. Otherwise, as
        // the elements are led in order, when all have waited long enough 0 bounds, 1 sees him
        // moving and stays, and 2, who looks at the odd ones only, goes along with 0.
        if ( ( xSquad.m_xTarget.m_xPosition - xElement.GetPosition() ).Magnitude() <
             Tuning::MANOEUVRE_FIRE_RANGE + Tuning::MANOEUVRE_BOUND / 2 )
            xElement.m_iElementStep = STEP_DONE;
        else if ( !bOthersMove && xElement.m_xSinceElementStep.GetSeconds() > xElement.m_fElementRandomFactor )
            Bound( xSquad, iElement );
    }
}

// To the first waypoint of his way that is a bound nearer to the enemy.
void Tovak_AI_Team_Manoeuvre_Advance::Bound( const Tovak_AI_Squad& xSquad, int iElement ) const
{
    Tovak_ServerEntity_BadGuy& xElement = *xSquad.Find( iElement );
    const Mireo_Vector_3& xEnemy = xSquad.m_xTarget.m_xPosition;

    // Holds the way that is searched for; asWay may point into it, so it has to last to the end of
    // the method.
    int16_t asOwnWay[MANOEUVRE_ROUTE_WAYPOINTS];
    std::span<const int16_t> asWay = GetRoute( iElement );
    if ( asWay.empty() )
    {
        const Mireo_AI_Path xPath =
            Mireo_AI_Path_Search::Find( Navigation::FindNearestWaypoint( xElement.GetPosition(), Tuning::OFF_WAYPOINT_RANGE ),
                                        Navigation::FindNearestWaypoint( xEnemy, Tuning::FAR_GOAL_RANGE ), nullptr, asOwnWay );
        asWay = std::span( asOwnWay, xPath.m_iLength );
    }

    // At 60 from the enemy and with a bound of 15 he wants the first waypoint that is 45 or less
    // away. If he is nearer than one bound the wanted distance is negative, and no waypoint meets
    // it.
    const float fWanted = Ground::GetDistance( xElement.GetPosition(), xEnemy ) - Tuning::MANOEUVRE_BOUND;
    const auto xNearer = std::ranges::find_if(
        asWay, [&]( int iWaypoint ) { return Ground::GetDistance( GetWaypointPosition( iWaypoint ), xEnemy ) <= fWanted; } );
    // Decided before any order is given: with no waypoint near enough he fights from here and
    // takes no more bounds.
    if ( xNearer == asWay.end() )
        return LetFight( xElement, STEP_DONE );
    PrepareOrder( xSquad, xElement );
    xElement.GotoWaypoint( *xNearer );
}

// ---- Rush ----

Tovak_AI_Team_Manoeuvre_Rush::Tovak_AI_Team_Manoeuvre_Rush( uint32_t uGuid )
    : Tovak_AI_Team_Manoeuvre( uGuid, TovakEntityClass_ManoeuvreRush )
{
}

bool Tovak_AI_Team_Manoeuvre_Rush::IsCalledFor( const Tovak_AI_Squad& xSquad ) const
{
    // The age of the last sighting divides this from Rush_Fire: from MANOEUVRE_LOST_SECONDS on the
    // enemy counts as lost and the squad goes for his last known place.
    return xSquad.GetSize() >= MANOEUVRE_LEAST_TO_RUSH && !xSquad.m_bTargetInSight &&
           xSquad.m_fRange > Tuning::MANOEUVRE_FIRE_RANGE && xSquad.m_xTarget.GetAge() >= Tuning::MANOEUVRE_LOST_SECONDS;
}

Tovak_AI_Team_Manoeuvre_Rush_Fire::Tovak_AI_Team_Manoeuvre_Rush_Fire( uint32_t uGuid )
    : Tovak_AI_Team_Manoeuvre( uGuid, TovakEntityClass_ManoeuvreRushFire )
{
}

bool Tovak_AI_Team_Manoeuvre_Rush_Fire::IsCalledFor( const Tovak_AI_Squad& xSquad ) const
{
    return !xSquad.m_bTargetInSight && xSquad.m_fRange > Tuning::POINT_BLANK_RANGE &&
           xSquad.m_xTarget.GetAge() < Tuning::MANOEUVRE_LOST_SECONDS;
}

void Tovak_AI_Team_Manoeuvre_Rush_Fire::LeadElement( const Tovak_AI_Squad& xSquad, int iElement )
{
    // Of five men 0, 2 and 4 fire from cover while 1 and 3 go round the side; of two there is one
    // for each task.
    iElement % 2 == 0 ? LeadToFire( xSquad, iElement ) : LeadToRush( xSquad, iElement, true );
}

// ---- Regroup ----

Tovak_AI_Team_Manoeuvre_Regroup::Tovak_AI_Team_Manoeuvre_Regroup( uint32_t uGuid )
    : Tovak_AI_Team_Manoeuvre( uGuid, TovakEntityClass_ManoeuvreRegroup )
{
}

void Tovak_AI_Team_Manoeuvre_Regroup::LeadElement( const Tovak_AI_Squad& xSquad, int iElement )
{
    Tovak_ServerEntity_BadGuy& xElement = *xSquad.Find( iElement );
    if ( xElement.m_iElementStep == STEP_NEW )
    {
        PrepareOrder( xSquad, xElement );
        // Start leads all of them in one pass, so each works out the place from the same positions
        // and gets the same answer.
        xElement.GotoPosition( FindMeetingPlace( xSquad ) );
    }
    else if ( xElement.m_iElementStep == STEP_MOVING && HasArrived( xElement ) )
    {
        LetFight( xElement, STEP_DONE );
    }
}

// Without a place of its own: with the one who is farthest from the enemy. One who is alone goes to the nearest of his side.
Mireo_Vector_3 Tovak_AI_Team_Manoeuvre_Regroup::FindMeetingPlace( const Tovak_AI_Squad& xSquad ) const
{
    // A radius marks a manoeuvre that has a place of its own.
    if ( m_fRadius > 0.0f )
        return m_xPosition;

    // There is a first element, since the team starts no manoeuvre with an empty squad.
    const Tovak_ServerEntity_BadGuy& xFirst = *xSquad.Find( 0 );
    Mireo_Vector_3 xPlace = xFirst.GetPosition();
    for ( int iElement = 1; iElement < xSquad.GetSize(); ++iElement )
    {
        const Mireo_Vector_3& xPosition = xSquad.Find( iElement )->GetPosition();
        if ( Ground::GetDistance( xPosition, xSquad.m_xTarget.m_xPosition ) >
             Ground::GetDistance( xPlace, xSquad.m_xTarget.m_xPosition ) )
            xPlace = xPosition;
    }

    // For more than one man this is 0, and as no distance is below that, the comrades change
    // nothing. One who is alone takes the nearest within FAR_GOAL_RANGE, and stays where he is if
    // there is none.
    float fNearest = xSquad.GetSize() == 1 ? Tuning::FAR_GOAL_RANGE : 0.0f;
    xFirst.GetAISystem()->GetMind()->ForEachComrade( [&]( const Tovak_ServerEntity_BadGuy& xComrade ) {
        if ( const float fDistance = ( xComrade.GetPosition() - xFirst.GetPosition() ).Magnitude(); fDistance < fNearest )
            std::tie( fNearest, xPlace ) = std::pair( fDistance, xComrade.GetPosition() );
    } );
    return xPlace;
}
