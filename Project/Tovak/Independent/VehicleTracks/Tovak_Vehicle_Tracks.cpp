/*
 * Keeps the level's nodes in one vector, where a node's number is its place, and fills, searches
 * and edits that vector. Loading runs AllocateTrackData, AddNode, AddNodeConnection and then
 * CreateNetworks, which gives out the group numbers that the searches filter by. Adding or
 * removing nodes or connections sets s_bSearchDataStale. CreateNetworks and PruneDeadEnds call
 * BuildSearchData first, because they use the targets of connections as indices.
 */
#include "VehicleTracks/Tovak_Vehicle_Tracks.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Platform_Maths.h"

namespace
{
using TrackNode = Tovak_Vehicle_Track_Node;

constexpr size_t TRACKS_MANY_CONNECTIONS = 10;

// The first of those that are equally near.
TrackNode* Tracks_FindNearest( std::span<TrackNode> axNodes, const Mireo_Vector_3& xPosition, auto fnAdmits )
{
    TrackNode* pxBest = nullptr;
    float fBestSquared = Mireo_Maths::LargeFloat;
    for ( TrackNode& xNode : axNodes )
    {
        const float fSquared = ( xNode.m_xPosition - xPosition ).MagnitudeSquared();
        // The distance is tested first, so fnAdmits is asked only about nodes that would win. If
        // it admits none, the result stays null.
        if ( fSquared < fBestSquared && fnAdmits( xNode, fSquared ) )
        {
            pxBest = &xNode;
            fBestSquared = fSquared;
        }
    }
    return pxBest;
}

// The last connection fills the gap, so the order changes and pointers into the list no longer
// hold. A target that is not in the list changes nothing, which lets RemoveConnection clear up
// half a connection.
void Tracks_DropConnection( TrackNode& xNode, int iTarget )
{
    if ( TrackNode::Connection* const pxConnection = xNode.FindConnection( iTarget ) )
    {
        *pxConnection = xNode.m_axConnections.back();
        xNode.m_axConnections.pop_back();
    }
}
}

TrackNode::Connection* Tovak_Vehicle_Track_Node::FindConnection( int iNode )
{
    const auto xFound = std::ranges::find( m_axConnections, iNode, &Connection::m_iNode );
    return xFound != m_axConnections.end() ? &*xFound : nullptr;
}

// ---- Life ----

bool Tovak_Vehicle_Tracks::AllocateTrackData( int iNodes )
{
    // Capacity, not size, tells whether there is data: it is above zero as soon as room is
    // reserved, before the first node is added.
    if ( !MIREO_VERIFY( s_axNodes.capacity() == 0, "Error: Tried to allocate Vehicle track data twice" ) )
        return false;
    s_axNodes.reserve( std::max( iNodes, 0 ) );
    return true;
}

int Tovak_Vehicle_Tracks::AddNode( const Mireo_Vector_3& xPosition, uint32_t uValue1, uint32_t uValue2 )
{
    MIREO_ASSERT( s_axNodes.size() < s_axNodes.capacity(),
                  "AddNode should never be called except from tools, because of memory fragmentation" );
    s_bSearchDataStale = true;
    // The count is taken before the node goes in, so it is the place the node will have. Growth
    // past the reserved room would move all nodes and end the pointers to them.
    s_axNodes.push_back( { xPosition, { uValue1, uValue2 }, GetNodeCount() } );
    return s_axNodes.back().m_iIndex;
}

void Tovak_Vehicle_Tracks::AddNodeConnection( int iNode, int iTarget )
{
    Node* const pxNode = GetNode( iNode );
    if ( !pxNode )
        return;
    MIREO_ASSERT( pxNode->m_axConnections.size() < TRACKS_MANY_CONNECTIONS,
                  "Warning: 10 connections or more pass through this node" );
    // The target is not checked here, since it may be a node that is still to be added.
    if ( MIREO_VERIFY( !pxNode->FindConnection( iTarget ), "Error: Node already connected to this node!" ) )
        pxNode->m_axConnections.push_back( { iTarget } );
    s_bSearchDataStale = true;
}

void Tovak_Vehicle_Tracks::CreateNetworks()
{
    BuildSearchData();
    for ( Node& xNode : s_axNodes )
        xNode.m_iNodeGroupID = TOVAK_TRACK_ANY_GROUP;

    int iGroup = 0;
    std::vector<int> aiOpen;
    for ( const Node& xFirst : s_axNodes )
    {
        if ( xFirst.m_iNodeGroupID != TOVAK_TRACK_ANY_GROUP )
            continue;
        // A flood fill with a stack. With connections 0-1 and 1-2 and a lone node 3, the nodes 0,
        // 1 and 2 get group 1 and node 3 gets group 2.
        for ( ++iGroup, aiOpen = { xFirst.m_iIndex }; !aiOpen.empty(); )
        {
            Node& xNode = s_axNodes[aiOpen.back()];
            aiOpen.pop_back();
            // Nodes are numbered when taken off the stack, not when put on, so one can come up
            // twice in its own group. A different group here means that a one-way connection led
            // into a group numbered earlier.
            if ( xNode.m_iNodeGroupID != TOVAK_TRACK_ANY_GROUP )
            {
                MIREO_ASSERT( xNode.m_iNodeGroupID == iGroup, "Node alerady belongs to a group." );
                continue;
            }
            xNode.m_iNodeGroupID = iGroup;
            for ( const Node::Connection& xConnection : xNode.m_axConnections )
                aiOpen.push_back( xConnection.m_iNode );
        }
    }
}

void Tovak_Vehicle_Tracks::FreeTrackData()
{
    // A new vector gives up the storage as well. With clear() the capacity would stay, and the
    // next AllocateTrackData would refuse.
    s_axNodes = std::vector<Node>();
    FreeSearchData();
}

// ---- Nodes ----

int Tovak_Vehicle_Tracks::GetNodeCount()
{
    return static_cast<int>( s_axNodes.size() );
}

TrackNode* Tovak_Vehicle_Tracks::GetNode( int iNode )
{
    return MIREO_VERIFY( IsNode( iNode ), "Call to GetNode with invalid reference" ) ? &s_axNodes[iNode] : nullptr;
}

TrackNode* Tovak_Vehicle_Tracks::FindNearestNode( const Mireo_Vector_3& xPosition, uint32_t uGuid, float fMinDistance,
                                                  int iGroup )
{
    return Tracks_FindNearest( s_axNodes, xPosition, [&]( const Node& xNode, float fSquared ) {
        // The product keeps the sign of fMinDistance. The default -1 gives -1, which admits even a
        // node at distance 0; 5 gives 25, which refuses a node 4 metres away with its 16.
        return xNode.IsInGroup( iGroup ) && xNode.IsOpenTo( uGuid ) && fSquared >= fMinDistance * std::abs( fMinDistance );
    } );
}

TrackNode* Tovak_Vehicle_Tracks::FindNearestNodeInGroup( const Mireo_Vector_3& xPosition, int iGroup )
{
    return Tracks_FindNearest( s_axNodes, xPosition, [&]( const Node& xNode, float ) { return xNode.IsInGroup( iGroup ); } );
}

TrackNode* Tovak_Vehicle_Tracks::PickRandomNode( const Node* pxFrom, int iGroup )
{
    Node* pxBest = nullptr;
    float fBestScore = 0.0f;
    for ( Node& xNode : s_axNodes )
    {
        if ( !xNode.IsInGroup( iGroup ) )
            continue;
        // Each node of the group draws once, and the draw is weighted by distance: 0.5 at 100
        // metres scores 50 and beats 0.9 at 40 metres with 36. The node pxFrom itself scores 0,
        // which never beats the starting score, so it is not picked.
        const float fScore = Mireo_Platform_Maths::RandomUnit() * ( pxFrom ? GetNodeDistance( *pxFrom, xNode ) : 1.0f );
        if ( fScore > fBestScore )
        {
            pxBest = &xNode;
            fBestScore = fScore;
        }
    }
    return pxBest;
}

// ---- For tools ----

void Tovak_Vehicle_Tracks::AddConnection( int iA, int iB )
{
    if ( !MIREO_VERIFY( IsNode( iA ) && IsNode( iB ) && iA != iB, "Invalid nodes in call to AddConnection" ) )
        return;

    // Each direction is looked up by itself, so that a one-way connection gets just the half it
    // lacks.
    const bool bThere = s_axNodes[iA].FindConnection( iB ), bBack = s_axNodes[iB].FindConnection( iA );
    MIREO_ASSERT( !bThere || !bBack, "Connection already exists in call to AddConnection - should be prevented in tools" );
    MIREO_ASSERT( bThere == bBack, "Asymmetrical connection detected in call to AddConnection - fixing" );
    if ( !bThere )
        AddNodeConnection( iA, iB );
    if ( !bBack )
        AddNodeConnection( iB, iA );
}

void Tovak_Vehicle_Tracks::RemoveConnection( int iA, int iB )
{
    if ( !MIREO_VERIFY( IsNode( iA ) && IsNode( iB ), "Invalid nodes in call to RemoveConnection" ) )
        return;

    MIREO_ASSERT( !s_axNodes[iA].FindConnection( iB ) == !s_axNodes[iB].FindConnection( iA ),
                  "Asymmetrical connection detected in call to RemoveConnection - fixing" );
    Tracks_DropConnection( s_axNodes[iA], iB );
    Tracks_DropConnection( s_axNodes[iB], iA );
    s_bSearchDataStale = true;
}

void Tovak_Vehicle_Tracks::RemoveNode( int iNode )
{
    if ( !MIREO_VERIFY( IsNode( iNode ), "Call to RemoveNode with invalid reference" ) )
        return;

    // Swapping with the last node keeps the numbers without gaps, and only one other node has to
    // be renumbered.
    std::swap( s_axNodes[iNode], s_axNodes.back() );
    s_axNodes[iNode].m_iIndex = iNode;
    s_axNodes.pop_back();
    for ( Node& xNode : s_axNodes )
    {
        // The old connections to iNode must go before those to the moved node take that number, or
        // both would be dropped. Removing 1 of 5 nodes: connections to 1 go, then those to 4,
        // which is the count by now, are set to 1.
        Tracks_DropConnection( xNode, iNode );
        if ( Node::Connection* const pxToMoved = xNode.FindConnection( GetNodeCount() ) )
            pxToMoved->m_iNode = iNode;
    }
    s_bSearchDataStale = true;
}

void Tovak_Vehicle_Tracks::RemoveSparseNodes( int iLeastConnections )
{
    for ( int iNode = 0; iNode < GetNodeCount(); )
    {
        if ( std::ssize( s_axNodes[iNode].m_axConnections ) < iLeastConnections )
            RemoveNode( iNode );
        else
            ++iNode;
    }
}

int Tovak_Vehicle_Tracks::PruneDeadEnds()
{
    BuildSearchData(); // every connection leads to a node now
    int iRemoved = 0;
    // Cutting one dead end can make another at a node already passed, so the passes go on until
    // one removes nothing. A chain 0-1-2 that hangs on a ring at 2 loses both its connections; the
    // ring stays, and so do nodes 0 and 1, without connections.
    for ( int iBefore = -1; iBefore != iRemoved; )
    {
        iBefore = iRemoved;
        for ( const Node& xNode : s_axNodes )
        {
            if ( xNode.m_axConnections.size() != 1 )
                continue;
            // This changes lists of connections but not the vector of nodes, so the loop over the
            // nodes stays valid. Both directions go at once, so a connection with two dead ends is
            // counted once.
            RemoveConnection( xNode.m_iIndex, xNode.m_axConnections[0].m_iNode );
            ++iRemoved;
        }
    }
    return iRemoved;
}

void Tovak_Vehicle_Tracks::FreeAllConnections()
{
    for ( Node& xNode : s_axNodes )
        xNode.m_axConnections.clear();
    s_bSearchDataStale = true;
}
