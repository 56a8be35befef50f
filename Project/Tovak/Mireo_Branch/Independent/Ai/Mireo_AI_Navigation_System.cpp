/*
 * Keeps the level's navigation data in one static state and answers questions about it. SetData
 * checks the data, builds a tree with one box per waypoint, takes the data over and sizes the path
 * search to match. Questions about a place ask the tree for candidates and then measure the real
 * shape; questions about an index go through a range check first. Pointers and spans handed out
 * point into this state, so they end with the next SetData or FreeWaypointStorage.
 */
#include "Ai/Mireo_AI_Navigation_System.h"

#include "Ai/Mireo_AI_Path_Search.h"
#include "Core/Mireo_AABB_Tree.h"

namespace
{
// A metre above or below a waypoint's own height counts as this many to the side.
constexpr float NAVIGATION_OTHER_FLOOR_WEIGHT = 4.0f;

struct NavigationState
{
    Mireo_AI_Navigation_Data m_xData;
    Mireo_AABB_Tree m_xTree;
};
NavigationState s_xNavigation;

// Zero inside. With radius 1 and height 1, a point 3 to the side and 2 up gives ( 3 - 1 ) + ( 2 -
// 1 ) * 4 = 6.
float GetDistanceToWaypointEdge( const Mireo_Vector_3& xPoint, const Mireo_AI_Waypoint& xWaypoint )
{
    const Mireo_Vector_3 xOffset = xPoint - xWaypoint.m_xPosition;
    return std::max( xOffset.Horizontal().Magnitude() - xWaypoint.m_fRadius, 0.0f ) +
           std::max( std::abs( xOffset.y ) - xWaypoint.m_fHeight, 0.0f ) * NAVIGATION_OTHER_FLOOR_WEIGHT;
}
}

void Mireo_AI_Navigation_System::Initialise()
{
    FreeWaypointStorage();
}

void Mireo_AI_Navigation_System::Shutdown()
{
    FreeWaypointStorage();
}

void Mireo_AI_Navigation_System::FreeWaypointStorage()
{
    s_xNavigation = {};
    Mireo_AI_Path_Search::SetCapacity( 0 );
}

bool Mireo_AI_Navigation_System::SetData( Mireo_AI_Navigation_Data&& xData )
{
    // Comes before the check, so that refused data leaves nothing of the old level behind.
    FreeWaypointStorage();
    if ( !xData.IsSound() )
        return false;

    std::vector<Mireo_AABB> axBoxes;
    // One box per waypoint in the same order, because the tree's answers are used as waypoint
    // indices.
    for ( const Mireo_AI_Waypoint& xWaypoint : xData.m_axWaypoints )
        axBoxes.push_back(
            Mireo_AABB::FromCentre( xWaypoint.m_xPosition, { xWaypoint.m_fRadius, xWaypoint.m_fHeight, xWaypoint.m_fRadius } ) );
    // Data without waypoints is accepted, and then no tree is built.
    if ( !axBoxes.empty() && !s_xNavigation.m_xTree.Create( axBoxes ) )
        return false;

    s_xNavigation.m_xData = std::move( xData );
    // After the move, as GetNumWaypoints reads the stored data.
    Mireo_AI_Path_Search::SetCapacity( GetNumWaypoints() );
    return true;
}

int Mireo_AI_Navigation_System::GetNumWaypoints()
{
    return static_cast<int>( s_xNavigation.m_xData.m_axWaypoints.size() );
}

const Mireo_AI_Waypoint* Mireo_AI_Navigation_System::GetWaypoint( int iWaypoint )
{
    return iWaypoint >= 0 && iWaypoint < GetNumWaypoints() ? &s_xNavigation.m_xData.m_axWaypoints[iWaypoint] : nullptr;
}

std::span<const Mireo_AI_Connection> Mireo_AI_Navigation_System::GetConnections( int iWaypoint )
{
    const Mireo_AI_Waypoint* const pxWaypoint = GetWaypoint( iWaypoint );
    if ( !pxWaypoint )
        return {};
    return std::span( s_xNavigation.m_xData.m_axConnections )
        .subspan( pxWaypoint->m_uFirstConnection, pxWaypoint->m_usNumConnections );
}

int Mireo_AI_Navigation_System::FindWaypoint( const Mireo_Vector_3& xPoint )
{
    // Pairs compare by distance first and index second, so of two equally near centres the lower
    // index wins, in whatever order the tree visits them.
    std::pair<float, int> xBest = { Mireo_Maths::LargeFloat, MIREO_AI_NO_WAYPOINT };
    s_xNavigation.m_xTree.TestTouchingBox( Mireo_AABB::FromMinMax( xPoint, xPoint ), [&]( int iWaypoint ) {
        const Mireo_AI_Waypoint& xWaypoint = s_xNavigation.m_xData.m_axWaypoints[iWaypoint];
        // The box is only a first sieve: its corners lie outside the circle.
        if ( xWaypoint.Contains( xPoint ) )
            xBest = std::min( xBest, { ( xPoint - xWaypoint.m_xPosition ).MagnitudeSquared(), iWaypoint } );
        return true;
    } );
    return xBest.second;
}

bool Mireo_AI_Navigation_System::IsPointInWaypoint( const Mireo_Vector_3& xPoint, int iWaypoint )
{
    const Mireo_AI_Waypoint* const pxWaypoint = GetWaypoint( iWaypoint );
    return pxWaypoint && pxWaypoint->Contains( xPoint );
}

int Mireo_AI_Navigation_System::FindNearestWaypoints( const Mireo_Vector_3& xPoint, float fRange, std::span<int> aiFound )
{
    const auto fnDistance = [&]( int iWaypoint ) {
        return GetDistanceToWaypointEdge( xPoint, s_xNavigation.m_xData.m_axWaypoints[iWaypoint] );
    };

    int iFound = 0;
    // The weighted distance is never less than the gap along any one axis, so the grown box misses
    // no waypoint within the range.
    s_xNavigation.m_xTree.TestTouchingBox( Mireo_AABB::FromMinMax( xPoint, xPoint ).Grown( fRange ), [&]( int iWaypoint ) {
        const float fDistance = fnDistance( iWaypoint );
        if ( fDistance > fRange )
            return true;

        // Insertion into a sorted list of fixed room. With room for 2 and distances 1 and 3 held,
        // a newcomer at 2 pushes the 3 off the end and takes place 1. An empty span stays
        // untouched and gives 0.
        int iPlace = iFound;
        for ( ; iPlace > 0 && fnDistance( aiFound[iPlace - 1] ) > fDistance; --iPlace )
        {
            if ( iPlace < std::ssize( aiFound ) )
                aiFound[iPlace] = aiFound[iPlace - 1];
        }
        if ( iPlace < std::ssize( aiFound ) )
            aiFound[iPlace] = iWaypoint;
        iFound += iFound < std::ssize( aiFound );
        return true;
    } );
    return iFound;
}

int Mireo_AI_Navigation_System::FindNearestWaypoint( const Mireo_Vector_3& xPoint, float fRange )
{
    int iWaypoint = FindWaypoint( xPoint );
    // Writes nothing if none is in range, so iWaypoint then keeps MIREO_AI_NO_WAYPOINT.
    if ( iWaypoint == MIREO_AI_NO_WAYPOINT )
        FindNearestWaypoints( xPoint, fRange, { &iWaypoint, 1 } );
    return iWaypoint;
}

void Mireo_AI_Navigation_System::SetCorpseMark( int iWaypoint, bool bMarked )
{
    if ( !GetWaypoint( iWaypoint ) )
        return;
    // The mark is one bit within the waypoint's own flags; the other bits are kept, and new data
    // brings its own.
    uint8_t& ucFlags = s_xNavigation.m_xData.m_axWaypoints[iWaypoint].m_aucFlags[1];
    ucFlags = bMarked ? ucFlags | Mireo_AI_Waypoint::SECOND_FLAG_CORPSE : ucFlags & ~Mireo_AI_Waypoint::SECOND_FLAG_CORPSE;
}

bool Mireo_AI_Navigation_System::HasCorpseMark( int iWaypoint )
{
    const Mireo_AI_Waypoint* const pxWaypoint = GetWaypoint( iWaypoint );
    return pxWaypoint && ( pxWaypoint->m_aucFlags[1] & Mireo_AI_Waypoint::SECOND_FLAG_CORPSE );
}

void Mireo_AI_Navigation_System::ClearCorpseMarks()
{
    for ( int iWaypoint = 0; iWaypoint < GetNumWaypoints(); ++iWaypoint )
        SetCorpseMark( iWaypoint, false );
}

int Mireo_AI_Navigation_System::GetNumCoverPoints()
{
    return static_cast<int>( s_xNavigation.m_xData.m_axCoverPoints.size() );
}

const Mireo_AI_CoverPoint* Mireo_AI_Navigation_System::GetCoverPoint( int iCover )
{
    return iCover >= 0 && iCover < GetNumCoverPoints() ? &s_xNavigation.m_xData.m_axCoverPoints[iCover] : nullptr;
}

std::span<const uint16_t> Mireo_AI_Navigation_System::GetCoverIndices( int iWaypoint )
{
    const Mireo_AI_Waypoint* const pxWaypoint = GetWaypoint( iWaypoint );
    if ( !pxWaypoint )
        return {};
    // These are indices for GetCoverPoint, not cover points. IsSound has made sure that the
    // stretch lies within the pool.
    return std::span( s_xNavigation.m_xData.m_ausCoverIndices ).subspan( pxWaypoint->m_uFirstCover, pxWaypoint->m_usNumCovers );
}
