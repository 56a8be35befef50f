/*
 * Finds a way for a vehicle over the track nodes by A* search and makes a spline of it. FindRoute
 * picks the nodes nearest to both ends, TestAStar searches between them and leaves the node
 * indices in a shared buffer, GetAStarRoute lends that buffer out, and RouteToControlPoints adds a
 * point at either end to set the directions there. The buffers are static, so only one search at a
 * time may use them, and the next overwrites the last route. They must fit the present nodes:
 * TestAStar rebuilds them when they are marked stale.
 */
#include "VehicleTracks/Tovak_Vehicle_Tracks.h"

#include "Core/Mireo_Assert.h"

#include <algorithm>

namespace
{
using Vector = Mireo_Vector_3;

// After the start, a node is opened only at a cost below the one it has, so no route that costs
// this much is ever taken.
constexpr float ROUTE_IMPASSABLE = 1e7f;
// About 143 degrees: a sharper turn between arriving at a node and leaving it is refused.
constexpr float ROUTE_REVERSAL_COSINE = -0.8f;
// Squared, so about 0.45 along the ground: a start 0.4 away (0.16) is on the node, one 0.5 away
// (0.25) is not.
constexpr float ROUTE_ON_NODE_SQUARED = 0.2f;
// Squared: a heading shorter than 0.01 counts as none.
constexpr float ROUTE_NO_HEADING_SQUARED = 0.0001f;

struct RouteRecord
{
    float m_fCost = ROUTE_IMPASSABLE; // from the start; so much until it is reached
    float m_fEstimate = 0.0f;         // of the whole route through it
    int m_iParent = TOVAK_TRACK_NO_NODE;
    bool m_bOpen = false;
};

// Each has room for all nodes.
struct RouteSearch
{
    // Searches the whole list, which is unsorted, so the last entry can simply fill the gap. The
    // list must not be empty.
    int PopCheapest()
    {
        const auto xCheapest = std::ranges::min_element( m_aiOpen, {}, [&]( int i ) { return m_axRecords[i].m_fEstimate; } );
        const int iNode = *xCheapest;
        *xCheapest = m_aiOpen.back();
        m_aiOpen.pop_back();
        m_axRecords[iNode].m_bOpen = false;
        return iNode;
    }

    // Also gives an open node a cheaper way, or reopens one already taken out. The flag must be
    // tested before the record is overwritten; it keeps a node from being listed twice, so room
    // for all nodes is enough.
    void Open( int iNode, int iParent, float fCost, float fStillToGo )
    {
        if ( !m_axRecords[iNode].m_bOpen )
            m_aiOpen.push_back( iNode );
        m_axRecords[iNode] = { fCost, fCost + fStillToGo, iParent, true };
    }

    std::vector<RouteRecord> m_axRecords;
    std::vector<int> m_aiOpen;
    std::vector<int> m_aiRoute;
    std::vector<Vector> m_axPoints;
};
RouteSearch s_xRouteSearch;

Vector Route_GetDirection( const Tovak_Vehicle_Track_Node& xFrom, const Tovak_Vehicle_Track_Node& xTo )
{
    return ( xTo.m_xPosition - xFrom.m_xPosition ).Normalised();
}
}

void Tovak_Vehicle_Tracks::BuildSearchData()
{
    // The start when it lies off the track, and the two that RouteToControlPoints adds.
    constexpr size_t EXTRA_POINTS = 3;
    for ( Node& xNode : s_axNodes )
    {
        // Must come before the lengths, which index the nodes by these connections without a
        // check.
        std::erase_if( xNode.m_axConnections, []( const Node::Connection& x ) { return !IsNode( x.m_iNode ); } );
        for ( Node::Connection& xConnection : xNode.m_axConnections )
            xConnection.m_fLength = GetNodeDistance( xNode, s_axNodes[xConnection.m_iNode] );
    }
    // Resized and not just reserved, as TestAStar resets the records and indexes them by node.
    s_xRouteSearch.m_axRecords.resize( s_axNodes.size() );
    s_xRouteSearch.m_aiOpen.reserve( s_axNodes.size() );
    s_xRouteSearch.m_aiRoute.reserve( s_axNodes.size() );
    s_xRouteSearch.m_axPoints.reserve( s_axNodes.size() + EXTRA_POINTS );
    s_bSearchDataStale = false;
}

void Tovak_Vehicle_Tracks::FreeSearchData()
{
    // Gives the vectors' memory back too, so a span from GetAStarRoute is dead after this.
    s_xRouteSearch = {};
    s_bSearchDataStale = true;
}

int Tovak_Vehicle_Tracks::TestAStar( int iStart, int iGoal, uint32_t uGuid, const Vector& xHeading, float fMaxTurnRate,
                                     float fCruisingSpeed )
{
    RouteSearch& xSearch = s_xRouteSearch;
    // Cleared before anything can fail, so that no older route is left to be taken for this one.
    xSearch.m_aiRoute.clear();
    if ( !MIREO_VERIFY( !s_axNodes.empty(), "No Vehicle Track points exist for A* search." ) || !GetNode( iStart ) ||
         !GetNode( iGoal ) )
        return 0;
    if ( s_bSearchDataStale )
        BuildSearchData();

    std::ranges::fill( xSearch.m_axRecords, RouteRecord{} );
    xSearch.m_aiOpen.clear();
    xSearch.Open( iStart, TOVAK_TRACK_NO_NODE, 0.0f, 0.0f );
    // Ends when the goal is taken out, not when it is first reached, since a cheaper way to it may
    // still turn up. If both nodes are the same, the loop doesn't run and the route has one node.
    for ( int iNode = xSearch.PopCheapest(); iNode != iGoal; iNode = xSearch.PopCheapest() )
    {
        const Node& xNode = s_axNodes[iNode];
        const RouteRecord xHere = xSearch.m_axRecords[iNode];
        // The start has no parent to come from, so the vehicle's own heading stands in.
        const Vector xArrival = iNode == iStart ? xHeading : Route_GetDirection( s_axNodes[xHere.m_iParent], xNode );
        for ( const auto& [iNext, uSectionLock, fLength] : xNode.m_axConnections )
        {
            const float fCosine = Vector::DotProduct( xArrival, Route_GetDirection( xNode, s_axNodes[iNext] ) );
            // The node's own lock is tested on leaving it, the section's for the connection; an
            // unregistered guid there means free for all.
            if ( fCosine < ROUTE_REVERSAL_COSINE || !xNode.IsOpenTo( uGuid ) ||
                 ( uSectionLock != MIREO_GUID_UNREGISTERED && uSectionLock != uGuid ) )
                continue;

            // A turn on the spot costs what it could drive meanwhile.
            const float fTurn = iNode == iStart ? std::acos( std::min( fCosine, 1.0f ) ) - TOVAK_TRACK_FREE_ANGLE : 0.0f;
            // Excess angle over turn rate is time, and times speed a distance that adds to the
            // length: 1 radian too many at 0.5 per second and speed 10 costs 20. Within the free
            // angle it would be negative, hence the 0.
            const float fCost = xHere.m_fCost + fLength + std::max( fCruisingSpeed * fTurn / fMaxTurnRate, 0.0f );
            if ( fCost < xSearch.m_axRecords[iNext].m_fCost )
                xSearch.Open( iNext, iNode, fCost, GetNodeDistance( s_axNodes[iNext], s_axNodes[iGoal] ) );
        }
        // PopCheapest needs an entry, so an exhausted search must leave before the loop's next
        // step.
        if ( xSearch.m_aiOpen.empty() )
            return 0;
    }

    // The parents lead from the goal back to the start, whose parent is no node, so the list must
    // be reversed.
    for ( int iNode = iGoal; iNode != TOVAK_TRACK_NO_NODE; iNode = xSearch.m_axRecords[iNode].m_iParent )
        xSearch.m_aiRoute.push_back( iNode );
    std::ranges::reverse( xSearch.m_aiRoute );
    return static_cast<int>( xSearch.m_aiRoute.size() );
}

std::span<const int> Tovak_Vehicle_Tracks::GetAStarRoute()
{
    MIREO_ASSERT( !s_axNodes.empty(), "No Vehicle Track points exist for A* search" );
    MIREO_ASSERT( !s_xRouteSearch.m_aiRoute.empty(), "Call TestAStar and test return value before calling GetAStarRoute" );
    return s_xRouteSearch.m_aiRoute;
}

bool Tovak_Vehicle_Tracks::RouteToControlPoints( std::vector<Vector>& axPoints, const Vector& xStartHeading,
                                                 const Vector& xEndHeading, Tovak_VehicleTurn& xStartTurn,
                                                 Tovak_VehicleTurn& xEndTurn )
{
    if ( axPoints.size() < 2 ||
         !MIREO_VERIFY( xStartHeading.MagnitudeSquared() >= ROUTE_NO_HEADING_SQUARED, "Given starting orientation was zero!" ) )
        return false;

    // Copies, because the insertion at the front below moves the elements.
    const Vector xSecond = axPoints[1], xLastButOne = axPoints[axPoints.size() - 2];
    Vector xFirstWay = xSecond - axPoints.front(), xLastWay = axPoints.back() - xLastButOne;
    const float fFirstLength = xFirstWay.Normalise(), fLastLength = xLastWay.Normalise();

    const Tovak_VehicleTurn xLeaving = Tovak_VehicleTurn::FromWayToHeading( xFirstWay, xStartHeading.Normalised() );
    // The turn was worked out from the way to the heading; with the angle negated it begins at the
    // heading instead.
    xStartTurn = { xStartHeading.Normalised(), xLeaving.m_xAxis, -xLeaving.m_fAngle };
    xEndTurn = xEndHeading.MagnitudeSquared() < ROUTE_NO_HEADING_SQUARED
                   ? Tovak_VehicleTurn{ xLastWay }
                   : Tovak_VehicleTurn::FromWayToHeading( xLastWay, xEndHeading.Normalised() );

    // Puts the new point two leg lengths behind the second one. With points at 0 and 10 and a
    // straight departure it lies at 10 - 20 = -10, the second mirrored in the first; the far end
    // is done likewise.
    axPoints.insert( axPoints.begin(), xSecond - xLeaving.m_xDirection * ( 2.0f * fFirstLength ) );
    axPoints.push_back( xLastButOne + xEndTurn.m_xDirection * ( 2.0f * fLastLength ) );
    return true;
}

std::unique_ptr<Tovak_Vehicle_Track_Spline> Tovak_Vehicle_Tracks::FindRoute( const Tovak_VehicleRouteRequest& xRequest )
{
    const Node* const pxStart = FindNearestNode( xRequest.m_xStart, xRequest.m_uGuid, -1.0f, xRequest.m_iGroup );
    // Only in the group of the start's node, whichever group that turned out to be.
    const Node* const pxEnd =
        pxStart ? FindNearestNode( xRequest.m_xEnd, xRequest.m_uGuid, -1.0f, pxStart->m_iNodeGroupID ) : nullptr;
    // One node alone, when start and end share the nearest, is no route either.
    if ( !pxEnd || TestAStar( pxStart->m_iIndex, pxEnd->m_iIndex, xRequest.m_uGuid, xRequest.m_xStartHeading,
                              xRequest.m_fMaxTurnRate, xRequest.m_fCruisingSpeed ) < 2 )
        return nullptr;

    const bool bOffTrack = ( xRequest.m_xStart - pxStart->m_xPosition ).Horizontal().MagnitudeSquared() >= ROUTE_ON_NODE_SQUARED;
    std::vector<Vector>& axPoints = s_xRouteSearch.m_axPoints;
    // One copy of the start or none, as the bool is the count; on the node, the node itself serves
    // as the first point.
    axPoints.assign( bOffTrack, xRequest.m_xStart );
    for ( const int iNode : GetAStarRoute() )
        axPoints.push_back( s_axNodes[iNode].m_xPosition );

    Tovak_VehicleTurn xStartTurn, xEndTurn;
    if ( !RouteToControlPoints( axPoints, xRequest.m_xStartHeading, xRequest.m_xEndHeading, xStartTurn, xEndTurn ) )
        return nullptr;

    auto pxSpline = std::make_unique<Tovak_Vehicle_Track_Spline>();
    pxSpline->m_bStartsOffTrack = bOffTrack;
    pxSpline->SetControlPoints( axPoints );
    pxSpline->m_fCruisingSpeed = xRequest.m_fCruisingSpeed;
    pxSpline->m_fStartSpeed = xRequest.m_fStartSpeed;
    pxSpline->m_fMaxTurnRate = xRequest.m_fMaxTurnRate;
    pxSpline->SetStartTurn( xStartTurn );
    pxSpline->SetEndTurn( xEndTurn );
    return pxSpline;
}
