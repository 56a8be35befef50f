/*
 * Turns a chain of waypoint circles into legs and follows them. Plan joins both ends to the
 * circles, asks the path search for the chain between them, lays the legs and lastly bends them
 * round vehicles. Advance then moves two indexes along: m_iLeg, to whose end he walks, and
 * m_iLegHere, in whose circle he stands, which is never ahead of m_iLeg. IsWayInside decides which
 * corners may be cut.
 */
#include "Ai/Tovak_AI_Route.h"

#include "Ai/Mireo_AI_Navigation_System.h"
#include "Ai/Tovak_AI_Ground.h"
#include "Ai/Tovak_AI_Tuning.h"
#include "Ai/Tovak_AI_VehiclesInWay.h"
#include "Ai/Tovak_AI_Vision.h"

namespace
{
namespace Ground = Tovak_AI_Ground;
using Navigation = Mireo_AI_Navigation_System;

// Metres.
constexpr float ROUTE_EDGE_MARGIN = 0.05f;     // points keep inside their circles by this
constexpr float ROUTE_POINT_RANGE = 0.12f;     // nearer to a point than this he has passed it
constexpr float ROUTE_POINT_HEIGHT = 1.5f;     // unless he is on another floor
constexpr float ROUTE_LEVEL_HEIGHT = 0.5f;     // circles that differ by less are on one floor
constexpr float ROUTE_KNEE_HEIGHT = 0.55f;     // above all that he can step on
constexpr float ROUTE_LONGEST_LAST_LEG = 3.0f; // outside the waypoints, where he might walk over an edge

constexpr int ROUTE_LEGS_AHEAD = 5;
constexpr int ROUTE_JOIN_CANDIDATES = 4;

// The point of the circle that is nearest to it.
Mireo_Vector_3 PullIntoWaypoint( const Mireo_Vector_3& xPoint, const Mireo_AI_Waypoint& xWaypoint )
{
    if ( xWaypoint.Contains( xPoint ) )
        return xPoint;
    // With a radius of 1.0 the point lands 0.95 from the centre, so that rounding can't put it
    // outside again. A circle smaller than the margin yields its centre, not a negative radius.
    Mireo_Vector_3 xInside =
        Ground::PullWithin( xPoint, xWaypoint.m_xPosition, std::max( xWaypoint.m_fRadius - ROUTE_EDGE_MARGIN, 0.0f ) );
    xInside.y = xWaypoint.m_xPosition.y;
    return xInside;
}

struct RouteJoin
{
    int m_iWaypoint;
    bool m_bOpen; // nothing stands between the point and the waypoint
};

// Where a place joins the waypoints: not through a wall, if that can be helped.
RouteJoin FindRouteJoin( const Mireo_Vector_3& xPoint, float fRange )
{
    if ( const int iWaypoint = Navigation::FindWaypoint( xPoint ); iWaypoint != MIREO_AI_NO_WAYPOINT )
        return { iWaypoint, true };

    // The first entry is preset because it is also the answer when nothing is found: Plan compares
    // it with MIREO_AI_NO_WAYPOINT. When candidates exist but a wall hides them all, the first is
    // still used, marked as not open.
    int aiNearest[ROUTE_JOIN_CANDIDATES] = { MIREO_AI_NO_WAYPOINT };
    const int iFound = Navigation::FindNearestWaypoints( xPoint, fRange, aiNearest );
    for ( const int iWaypoint : std::span( aiNearest, iFound ) )
    {
        const Mireo_Vector_3 xInside = PullIntoWaypoint( xPoint, *Navigation::GetWaypoint( iWaypoint ) );
        const Mireo_Vector_3 xKnee = Ground::UP * ROUTE_KNEE_HEIGHT;
        if ( std::abs( xInside.y - xPoint.y ) < ROUTE_POINT_HEIGHT &&
             Tovak_AI_Vision::IsLineClear( xPoint + xKnee, xInside + xKnee ) )
            return { iWaypoint, true };
    }
    return { aiNearest[0], false };
}

// From where to where a line runs inside a circle; the first is the greater when it misses.
std::pair<float, float> CrossWaypoint( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xDirection,
                                       const Mireo_AI_Waypoint& xWaypoint )
{
    // Works in the plane, and xDirection must have length 1 for the squares to agree. For a radius
    // of 2 and a centre 5 ahead and 1 to the side, half the chord squared is 4 - (26 - 25) = 3, so
    // the line is inside from about 3.27 to 6.73.
    const Mireo_Vector_3 xToCentre = ( xWaypoint.m_xPosition - xFrom ).Horizontal();
    const float fAlong = Mireo_Vector_3::DotProduct( xToCentre, xDirection );
    const float fHalfSquared = xWaypoint.m_fRadius * xWaypoint.m_fRadius - ( xToCentre.MagnitudeSquared() - fAlong * fAlong );
    if ( fHalfSquared < 0.0f )
        return { Mireo_Maths::LargeFloat, -Mireo_Maths::LargeFloat };
    return { fAlong - std::sqrt( fHalfSquared ), fAlong + std::sqrt( fHalfSquared ) };
}
}

bool Tovak_AI_Route::Plan( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo, bool bStayInside,
                           Mireo_AI_Path_Search::Penalty* pfnPenalty )
{
    RouteJoin xGoal = FindRouteJoin( xTo, Tovak_AI_Tuning::OFF_WAYPOINT_RANGE );
    const bool bGoalIsFarOut = xGoal.m_iWaypoint == MIREO_AI_NO_WAYPOINT;
    if ( bGoalIsFarOut )
        xGoal.m_iWaypoint = Navigation::FindNearestWaypoint( xTo, Tovak_AI_Tuning::FAR_GOAL_RANGE );

    int16_t asWaypoints[MAX_WAYPOINTS];
    const int iStart = FindRouteJoin( xFrom, Tovak_AI_Tuning::OFF_WAYPOINT_RANGE ).m_iWaypoint;
    // Until a path is found no member is touched, so after a failed Plan the former route still
    // stands.
    const Mireo_AI_Path xPath = Mireo_AI_Path_Search::Find( iStart, xGoal.m_iWaypoint, pfnPenalty, asWaypoints );
    if ( xPath.m_iLength == 0 )
        return false;

    m_iNumLegs = m_iLeg = m_iLegHere = 0;
    m_eEnd = xPath.m_bCut ? End::CUT : xPath.m_bPartial || bGoalIsFarOut ? End::NEAREST : End::GOAL;

    if ( !Navigation::IsPointInWaypoint( xFrom, iStart ) )
        AddLeg( PullIntoWaypoint( xFrom, *Navigation::GetWaypoint( iStart ) ), iStart, true );
    for ( int iStep = 1; iStep < xPath.m_iLength; ++iStep )
        AddLink( asWaypoints[iStep - 1], asWaypoints[iStep] );

    const int iLast = asWaypoints[xPath.m_iLength - 1];
    const Mireo_AI_Waypoint& xLast = *Navigation::GetWaypoint( iLast );
    // PullIntoWaypoint gives xTo back unchanged when the circle holds it, and then the test below
    // adds no further leg. A cut route ends at the centre, since its last circle is only a stage
    // on the way.
    const Mireo_Vector_3 xInside = m_eEnd == End::CUT ? xLast.m_xPosition : PullIntoWaypoint( xTo, xLast );
    AddLeg( xInside, iLast, false );
    if ( m_eEnd == End::GOAL && !bStayInside && xInside != xTo && xGoal.m_bOpen &&
         Ground::GetDistance( xInside, xTo ) < ROUTE_LONGEST_LAST_LEG )
        AddLeg( xTo, iLast, true );
    GoRoundVehicles( xFrom );
    return true;
}

// The circles know nothing of vehicles, so a leg may lead through one, or end in it.
void Tovak_AI_Route::GoRoundVehicles( const Mireo_Vector_3& xFrom )
{
    constexpr int MOST_CORNERS = 2; // of one leg
    // The legs are rebuilt in place, so the planned ones are copied first. A leg that ends in a
    // vehicle is dropped and the next starts from the last point kept; the final leg always stays,
    // so the route is never empty.
    const auto axPlanned = std::to_array( m_axLegs );
    const int iPlanned = std::exchange( m_iNumLegs, 0 );
    Mireo_Vector_3 xAt = xFrom;
    for ( int i = 0; i < iPlanned; ++i )
    {
        const Leg& xLeg = axPlanned[i];
        const int iLegsLeft = iPlanned - i;
        if ( iLegsLeft > 1 && Tovak_AI_VehiclesInWay::IsAnyAt( xLeg.m_xEnd ) )
            continue;
        // Each planned leg still to come, this one included, keeps its place in the array. With
        // 127 planned, the first leg may gain two corners (0 + 127 and 1 + 127 are below 129), and
        // after that no other may.
        for ( int iCorner = 0; iCorner < MOST_CORNERS && m_iNumLegs + iLegsLeft < int( std::size( m_axLegs ) ); ++iCorner )
        {
            const std::optional<Mireo_Vector_3> xCorner = Tovak_AI_VehiclesInWay::FindCorner( xAt, xLeg.m_xEnd );
            if ( !xCorner )
                break;
            AddLeg( *xCorner, xLeg.m_sWaypoint, false );
            xAt = *xCorner;
        }
        AddLeg( xLeg.m_xEnd, xLeg.m_sWaypoint, xLeg.m_bNarrow );
        xAt = xLeg.m_xEnd;
    }
}

void Tovak_AI_Route::AddLeg( const Mireo_Vector_3& xEnd, int iWaypoint, bool bNarrow )
{
    // There is no check of the bounds, so callers must keep the count. Plan needs at most 1 leg to
    // the start, 2 for each of 63 links, 1 into the last circle and 1 to the goal: 129, the size
    // of m_axLegs.
    m_axLegs[m_iNumLegs++] = { xEnd, static_cast<int16_t>( iWaypoint ), bNarrow };
}

void Tovak_AI_Route::AddLink( int iFrom, int iTo )
{
    const Mireo_AI_Waypoint& xFrom = *Navigation::GetWaypoint( iFrom );
    const Mireo_AI_Waypoint& xTo = *Navigation::GetWaypoint( iTo );
    // The lower limit keeps the divisions below from dividing by zero when two centres coincide.
    const float fLength = std::max( Ground::GetDistance( xFrom.m_xPosition, xTo.m_xPosition ), ROUTE_EDGE_MARGIN );
    const float fLeaves = std::clamp( ( xFrom.m_fRadius - ROUTE_EDGE_MARGIN ) / fLength, 0.0f, 1.0f );
    const float fEnters = std::clamp( 1.0f - ( xTo.m_fRadius - ROUTE_EDGE_MARGIN ) / fLength, 0.0f, 1.0f );
    const auto fnAlong = [&]( float fShare ) { return Mireo_Maths::Lerp( xFrom.m_xPosition, xTo.m_xPosition, fShare ); };

    // The shares run from 0 at one centre to 1 at the other. Radii of 2.05 and 1.05 at 2.5 apart
    // give 0.8 and 0.6: the circles overlap, and one point at 0.7 serves both. At 10 apart they
    // give 0.2 and 0.9, so there is a gap, and the stretch between the two points becomes a narrow
    // leg.
    if ( fEnters <= fLeaves )
        return AddLeg( fnAlong( ( fEnters + fLeaves ) / 2 ), iFrom, false );
    AddLeg( fnAlong( fLeaves ), iFrom, false );
    AddLeg( fnAlong( fEnters ), iTo, true );
}

void Tovak_AI_Route::Advance( const Mireo_Vector_3& xPosition )
{
    while ( !IsOnLastLeg() && Ground::GetDistance( xPosition, GetSteeringPoint() ) < ROUTE_POINT_RANGE &&
            std::abs( xPosition.y - GetSteeringPoint().y ) < ROUTE_POINT_HEIGHT )
        m_iLegHere = ++m_iLeg;

    // A narrow leg is over as soon as he is in the circle that it leads to.
    const Leg& xLeg = m_axLegs[m_iLeg];
    if ( xLeg.m_bNarrow && !IsOnLastLeg() && Navigation::IsPointInWaypoint( xPosition, xLeg.m_sWaypoint ) )
        m_iLegHere = ++m_iLeg;

    // The search runs from the farthest leg back, and a hit ends it, because m_iLegHere then
    // equals iLeg. The loop below stops in the same way, so he heads for the farthest point that
    // he can reach straight.
    for ( int iLeg = m_iLeg; iLeg > m_iLegHere; --iLeg )
    {
        if ( Navigation::IsPointInWaypoint( xPosition, m_axLegs[iLeg].m_sWaypoint ) )
            m_iLegHere = iLeg;
    }

    for ( int iLeg = std::min( m_iLegHere + ROUTE_LEGS_AHEAD, m_iNumLegs - 1 ); iLeg > m_iLeg; --iLeg )
    {
        if ( IsWayInside( xPosition, iLeg ) )
            m_iLeg = iLeg;
    }
}

// The line must run through the circles in their order, for those of a stair lie above each other. It may miss one that is level
// with the last that it ran through.
bool Tovak_AI_Route::IsWayInside( const Mireo_Vector_3& xFrom, int iToLeg ) const
{
    const Mireo_AI_Waypoint* pxIn = Navigation::GetWaypoint( m_axLegs[m_iLegHere].m_sWaypoint );
    if ( !pxIn || m_axLegs[m_iLegHere].m_bNarrow || !pxIn->Contains( xFrom ) )
        return false;

    // The line is measured from xFrom, and fEntered and fCovered are where it enters and leaves
    // the last circle accepted. If the first circle covers 2 m and the next runs from 1.5 to 5,
    // they join and 5 m are covered: an end 4.5 m away passes, one at 5.5 m doesn't.
    const Mireo_Vector_3 xDirection = Ground::GetDirection( xFrom, m_axLegs[iToLeg].m_xEnd );
    float fEntered = 0.0f;
    float fCovered = CrossWaypoint( xFrom, xDirection, *pxIn ).second;
    for ( int iLeg = m_iLegHere + 1; iLeg <= iToLeg; ++iLeg )
    {
        if ( m_axLegs[iLeg].m_bNarrow )
            return false;

        const Mireo_AI_Waypoint& xNext = *Navigation::GetWaypoint( m_axLegs[iLeg].m_sWaypoint );
        const auto [fEnters, fLeaves] = CrossWaypoint( xFrom, xDirection, xNext );
        const bool bJoins = fEnters <= fCovered && fLeaves >= fEntered;
        const bool bLevel = std::abs( xNext.m_xPosition.y - pxIn->m_xPosition.y ) < ROUTE_LEVEL_HEIGHT;
        // A circle on another level is taken even if it ends sooner, so fCovered may shrink.
        // Otherwise a wide circle below could vouch for ground that belongs to the stair above it.
        if ( bJoins && ( fLeaves > fCovered || !bLevel ) )
        {
            pxIn = &xNext;
            fEntered = std::max( fEntered, fEnters );
            fCovered = fLeaves;
        }
        else if ( !bLevel )
        {
            return false;
        }
    }
    return fCovered >= Ground::GetDistance( xFrom, m_axLegs[iToLeg].m_xEnd ) &&
           !Tovak_AI_VehiclesInWay::IsAnyBetween( xFrom, m_axLegs[iToLeg].m_xEnd );
}

std::pair<int, int> Tovak_AI_Route::GetLink() const
{
    // A narrow leg names the waypoint that it leads to, so the link began one leg earlier. The
    // first leg has none before it and counts as being in its own waypoint.
    const bool bOnLink = m_axLegs[m_iLegHere].m_bNarrow && m_iLegHere > 0;
    const int iLeg = bOnLink ? m_iLegHere - 1 : m_iLegHere;
    return { m_axLegs[iLeg].m_sWaypoint, m_axLegs[std::min( iLeg + 1, m_iNumLegs - 1 )].m_sWaypoint };
}
