/*
 * Searches the waypoint graph with one shared frontier: take the cheapest waypoint, settle it,
 * offer its neighbours, and repeat. Find orders the heap by cost so far plus the straight distance
 * to the goal (A*), FindInRange by cost alone (Dijkstra). Each search gets a number, and a node's
 * contents count only if they bear it, which spares clearing between searches. SetCapacity must
 * have made room for every waypoint first.
 */
#include "Ai/Mireo_AI_Path_Search.h"

#include "Ai/Mireo_AI_Navigation_System.h"

#include <vector>

namespace
{
using Navigation = Mireo_AI_Navigation_System;

// The waypoints that a search has met, and a binary heap of those that it has still to go on from.
class PathFrontier
{
public:
    void SetCapacity( int iWaypoints )
    {
        m_axNodes = std::vector<Node>( iWaypoints );
        // A waypoint stands in the heap at most once, so one place for each is enough.
        m_asHeap = std::vector<int16_t>( iWaypoints );
    }

    void Begin( int iFrom )
    {
        ++m_uSearch;
        m_iWaiting = 0;
        Offer( iFrom, MIREO_AI_NO_WAYPOINT, 0.0f, 0.0f );
    }

    // Kept when it is the first way there, or a cheaper one.
    void Offer( int iWaypoint, int iParent, float fCost, float fCostLeft )
    {
        Node& xNode = m_axNodes[iWaypoint];
        const bool bNew = xNode.m_uSearch != m_uSearch;
        // With penalties of 0 or more the straight distance never overestimates, so a settled
        // waypoint already has its cheapest way.
        if ( !bNew && ( xNode.m_sPlace == SETTLED || fCost >= xNode.m_fCost ) )
            return;

        // A new one starts at the end of the heap, a known one where it stands. Its cost can only
        // have dropped, so it only ever moves up.
        int iPlace = bNew ? m_iWaiting++ : xNode.m_sPlace;
        xNode = { fCost, fCost + fCostLeft, m_uSearch, static_cast<int16_t>( iParent ), 0 };
        for ( ; iPlace > 0 && GetEstimateAt( ( iPlace - 1 ) / 2 ) > xNode.m_fEstimate; iPlace = ( iPlace - 1 ) / 2 )
            Put( iPlace, m_asHeap[( iPlace - 1 ) / 2] );
        Put( iPlace, iWaypoint );
    }

    int TakeCheapest()
    {
        const int iCheapest = m_asHeap[0];
        // The last entry fills the gap at the top and sinks until neither child is cheaper.
        const int iLast = m_asHeap[--m_iWaiting];

        int iPlace = 0;
        for ( int iChild = 1; iChild < m_iWaiting; iChild = 2 * iPlace + 1 )
        {
            iChild += iChild + 1 < m_iWaiting && GetEstimateAt( iChild + 1 ) < GetEstimateAt( iChild );
            if ( GetEstimateAt( iChild ) >= m_axNodes[iLast].m_fEstimate )
                break;
            Put( iPlace, m_asHeap[iChild] );
            iPlace = iChild;
        }
        Put( iPlace, iLast );

        // Has to follow the Put above: when only one was waiting, iLast is iCheapest, and Put
        // would overwrite the mark with place 0.
        m_axNodes[iCheapest].m_sPlace = SETTLED;
        return iCheapest;
    }

    bool IsEmpty() const { return m_iWaiting == 0; }
    bool IsSettled( int iWaypoint ) const
    {
        // The number is checked as well, because a place of SETTLED may be left from an earlier
        // search.
        return m_axNodes[iWaypoint].m_uSearch == m_uSearch && m_axNodes[iWaypoint].m_sPlace == SETTLED;
    }
    float GetCost( int iWaypoint ) const { return m_axNodes[iWaypoint].m_fCost; }
    int GetParent( int iWaypoint ) const { return m_axNodes[iWaypoint].m_sParent; }

private:
    static constexpr int16_t SETTLED = -1;

    struct Node
    {
        float m_fCost;      // from the start
        float m_fEstimate;  // of the whole way
        uint32_t m_uSearch; // the last one that met it: the rest counts only for that
        int16_t m_sParent;
        int16_t m_sPlace; // in the heap, or SETTLED
    };

    float GetEstimateAt( int iPlace ) const { return m_axNodes[m_asHeap[iPlace]].m_fEstimate; }

    void Put( int iPlace, int iWaypoint )
    {
        m_asHeap[iPlace] = static_cast<int16_t>( iWaypoint );
        m_axNodes[iWaypoint].m_sPlace = static_cast<int16_t>( iPlace );
    }

    std::vector<Node> m_axNodes;
    std::vector<int16_t> m_asHeap;
    int m_iWaiting = 0;
    uint32_t m_uSearch = 0;
};
PathFrontier s_xPathFrontier;

float GetWaypointDistance( int iA, int iB )
{
    return ( Navigation::GetWaypoint( iA )->m_xPosition - Navigation::GetWaypoint( iB )->m_xPosition ).Magnitude();
}

Mireo_AI_Path TracePathBack( int iEnd, std::span<int16_t> asRoute )
{
    // Parents lead from the end to the start, so the length is counted first and the route filled
    // in backwards. With 5 waypoints and room for 3, the first three are written, m_iLength is 3
    // and m_bCut is set.
    int iLength = 0;
    for ( int iAt = iEnd; iAt != MIREO_AI_NO_WAYPOINT; iAt = s_xPathFrontier.GetParent( iAt ) )
        ++iLength;

    const int iRoom = static_cast<int>( asRoute.size() );
    for ( int iAt = iEnd, iPlace = iLength - 1; iPlace >= 0; iAt = s_xPathFrontier.GetParent( iAt ), --iPlace )
    {
        if ( iPlace < iRoom )
            asRoute[iPlace] = static_cast<int16_t>( iAt );
    }
    return { .m_iLength = std::min( iLength, iRoom ), .m_bCut = iLength > iRoom };
}
}

Mireo_AI_Path Mireo_AI_Path_Search::Find( int iFrom, int iTo, Penalty* pfnPenalty, std::span<int16_t> asRoute )
{
    if ( !Navigation::GetWaypoint( iFrom ) || !Navigation::GetWaypoint( iTo ) )
        return {};

    std::pair<float, int> xNearest = { GetWaypointDistance( iFrom, iTo ), iFrom };
    for ( s_xPathFrontier.Begin( iFrom ); !s_xPathFrontier.IsEmpty(); )
    {
        const int iAt = s_xPathFrontier.TakeCheapest();
        // Only when taken, not when first offered: until then a cheaper way to it may turn up. If
        // start and goal are the same, this gives a route of one.
        if ( iAt == iTo )
            return TracePathBack( iTo, asRoute );
        // Remembers the settled waypoint nearest to the goal in a straight line, in case the goal
        // can't be reached.
        xNearest = std::min( xNearest, { GetWaypointDistance( iAt, iTo ), iAt } );

        for ( const Mireo_AI_Connection& xConnection : Navigation::GetConnections( iAt ) )
        {
            const int iNext = xConnection.m_usWaypoint;
            if ( s_xPathFrontier.IsSettled( iNext ) )
                continue;
            // A length of 5 with a penalty of 0.5 costs 7.5.
            const float fStep = GetWaypointDistance( iAt, iNext ) * ( 1.0f + ( pfnPenalty ? pfnPenalty( iAt, iNext ) : 0.0f ) );
            s_xPathFrontier.Offer( iNext, iAt, s_xPathFrontier.GetCost( iAt ) + fStep, GetWaypointDistance( iNext, iTo ) );
        }
    }

    Mireo_AI_Path xPath = TracePathBack( xNearest.second, asRoute );
    xPath.m_bPartial = true;
    return xPath;
}

int Mireo_AI_Path_Search::FindInRange( int iFrom, float fRange, std::span<int16_t> asFound )
{
    if ( !Navigation::GetWaypoint( iFrom ) )
        return 0;

    int iFound = 0;
    // The room is checked before taking, so a full or empty span is never written past.
    for ( s_xPathFrontier.Begin( iFrom ); !s_xPathFrontier.IsEmpty() && iFound < std::ssize( asFound ); )
    {
        const int iAt = s_xPathFrontier.TakeCheapest();
        // The start comes first, at cost 0, whatever the range.
        asFound[iFound++] = static_cast<int16_t>( iAt );

        for ( const Mireo_AI_Connection& xConnection : Navigation::GetConnections( iAt ) )
        {
            const float fCost = s_xPathFrontier.GetCost( iAt ) + GetWaypointDistance( iAt, xConnection.m_usWaypoint );
            // Offer turns settled waypoints away by itself, so no test for them is needed here.
            if ( fCost <= fRange )
                s_xPathFrontier.Offer( xConnection.m_usWaypoint, iAt, fCost, 0.0f );
        }
    }
    return iFound;
}

void Mireo_AI_Path_Search::SetCapacity( int iWaypoints )
{
    s_xPathFrontier.SetCapacity( iWaypoints );
}
