/*
 * Builds, lays out and checks the navigation data. Waypoints own no lists: each has a first index
 * and a count that mark its stretch of two shared pools, one of connections and one of cover
 * indices. FromLists fills the pools from loose links, while Fields works the first indices out
 * again from the counts, so both depend on stretches lying in waypoint order without gaps. IsSound
 * then tells whether every stretch and index stays within its array.
 */
#include "Ai/Mireo_AI_Navigation_Data.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"

#include <algorithm>

void Mireo_AI_Waypoint::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_xPosition, m_fRadius, m_fHeight, m_aucFlags, m_usNumConnections, m_usNumCovers );
    // The fields after the position take 4 + 4 + 2 + 2 + 2 = 14 bytes, and these two fill them up
    // to 16. The first indices are left out of the record, as they follow from the counts.
    xRecord.Skip( 2 );
}

bool Mireo_AI_Waypoint::Contains( const Mireo_Vector_3& xPoint ) const
{
    const Mireo_Vector_3 xOffset = xPoint - m_xPosition;
    // An upright cylinder, with m_fHeight reaching both up and down from the centre. Comparing
    // squares saves a root.
    return std::abs( xOffset.y ) <= m_fHeight && xOffset.Horizontal().MagnitudeSquared() <= m_fRadius * m_fRadius;
}

void Mireo_AI_Connection::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_usWaypoint, m_usFlags );
}

void Mireo_AI_CoverPoint::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_xPosition, m_xFacing, m_usWaypoint, m_ucKinds );
    xRecord.Skip( 1 );
}

Mireo_AI_Navigation_Data Mireo_AI_Navigation_Data::FromLists( std::span<const Mireo_AI_Waypoint> axWaypoints,
                                                              std::span<const Mireo_AI_Link> axLinks,
                                                              std::span<const Mireo_AI_CoverPoint> axCoverPoints )
{
    // Both limits fit 16 bits, which the casts to uint16_t below rely on.
    if ( !MIREO_VERIFY( axWaypoints.size() <= MIREO_AI_MAX_WAYPOINTS && axCoverPoints.size() <= MIREO_AI_MAX_COVER_POINTS,
                        "Too many waypoints or cover points" ) )
        return {};

    const auto fnExists = [&]( int iWaypoint ) { return iWaypoint >= 0 && iWaypoint < std::ssize( axWaypoints ); };

    std::vector<std::vector<uint16_t>> aausNeighbours( axWaypoints.size() ), aausCovers( axWaypoints.size() );
    for ( const auto [iA, iB] : axLinks )
    {
        if ( !MIREO_VERIFY( fnExists( iA ) && fnExists( iB ) && iA != iB, "Bad link from waypoint %d to %d", iA, iB ) )
            return {};
        // Both directions are entered together, so one list is enough to spot a repeat: after 0-1,
        // the link 1-0 finds 0 among the neighbours of 1 and adds nothing.
        if ( std::ranges::count( aausNeighbours[iA], iB ) == 0 )
        {
            aausNeighbours[iA].push_back( static_cast<uint16_t>( iB ) );
            aausNeighbours[iB].push_back( static_cast<uint16_t>( iA ) );
        }
    }
    for ( int iCover = 0; iCover < std::ssize( axCoverPoints ); ++iCover )
    {
        if ( !MIREO_VERIFY( fnExists( axCoverPoints[iCover].m_usWaypoint ), "Cover point %d has no waypoint", iCover ) )
            return {};
        aausCovers[axCoverPoints[iCover].m_usWaypoint].push_back( static_cast<uint16_t>( iCover ) );
    }

    Mireo_AI_Navigation_Data xData;
    xData.m_axCoverPoints.assign( axCoverPoints.begin(), axCoverPoints.end() );
    for ( size_t uWaypoint = 0; uWaypoint < axWaypoints.size(); ++uWaypoint )
    {
        Mireo_AI_Waypoint& xWaypoint = xData.m_axWaypoints.emplace_back( axWaypoints[uWaypoint] );
        // The pool's size before this waypoint's entries go in. Neighbour counts of 2, 1 and 3
        // give first indices 0, 2 and 3.
        xWaypoint.m_uFirstConnection = static_cast<uint32_t>( xData.m_axConnections.size() );
        xWaypoint.m_usNumConnections = static_cast<uint16_t>( aausNeighbours[uWaypoint].size() );
        for ( const uint16_t usNeighbour : aausNeighbours[uWaypoint] )
            xData.m_axConnections.push_back( { usNeighbour } );

        xWaypoint.m_uFirstCover = static_cast<uint32_t>( xData.m_ausCoverIndices.size() );
        xWaypoint.m_usNumCovers = static_cast<uint16_t>( aausCovers[uWaypoint].size() );
        xData.m_ausCoverIndices.insert( xData.m_ausCoverIndices.end(), aausCovers[uWaypoint].begin(),
                                        aausCovers[uWaypoint].end() );
    }
    return xData;
}

void Mireo_AI_Navigation_Data::Fields( Mireo_RecordCursor& xRecord, size_t uWaypoints, size_t uCoverPoints )
{
    if ( uWaypoints > MIREO_AI_MAX_WAYPOINTS || uCoverPoints > MIREO_AI_MAX_COVER_POINTS )
        return xRecord.Fail();

    xRecord.Array( m_axWaypoints, uWaypoints );

    // The counts have to be there before the pools can be sized. Even 32767 waypoints with 65535
    // entries each make 2147385345, which fits 32 bits.
    uint32_t uConnections = 0, uCovers = 0;
    for ( Mireo_AI_Waypoint& xWaypoint : m_axWaypoints )
    {
        xWaypoint.m_uFirstConnection = uConnections;
        xWaypoint.m_uFirstCover = uCovers;
        uConnections += xWaypoint.m_usNumConnections;
        uCovers += xWaypoint.m_usNumCovers;
    }

    xRecord.Array( m_axConnections, uConnections );
    xRecord.Array( m_ausCoverIndices, uCovers );
    // An odd number of 16-bit indices leaves half a word: 5 of them take 10 bytes, and 2 more make
    // 12.
    xRecord.Skip( uCovers % 2 * sizeof( uint16_t ) );
    xRecord.Array( m_axCoverPoints, uCoverPoints );
}

bool Mireo_AI_Navigation_Data::IsSound() const
{
    const auto fnWaypointIsSound = [this]( const Mireo_AI_Waypoint& xWaypoint ) {
        return xWaypoint.m_fRadius > 0.0f && xWaypoint.m_fHeight >= 0.0f &&
               size_t{ xWaypoint.m_uFirstConnection } + xWaypoint.m_usNumConnections <= m_axConnections.size() &&
               size_t{ xWaypoint.m_uFirstCover } + xWaypoint.m_usNumCovers <= m_ausCoverIndices.size();
    };
    const auto fnHasWaypoint = [this]( const auto& xEntry ) { return xEntry.m_usWaypoint < m_axWaypoints.size(); };

    return m_axWaypoints.size() <= MIREO_AI_MAX_WAYPOINTS && m_axCoverPoints.size() <= MIREO_AI_MAX_COVER_POINTS &&
           std::ranges::all_of( m_axWaypoints, fnWaypointIsSound ) && std::ranges::all_of( m_axConnections, fnHasWaypoint ) &&
           std::ranges::all_of( m_axCoverPoints, fnHasWaypoint ) &&
           std::ranges::all_of( m_ausCoverIndices, [this]( uint16_t usCover ) { return usCover < m_axCoverPoints.size(); } );
}
