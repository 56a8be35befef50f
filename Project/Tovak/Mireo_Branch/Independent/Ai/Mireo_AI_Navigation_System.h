#pragma once

// The level's waypoints and cover points. Without any, every question has the answer "none". No question allocates. Main thread
// only.
//
//     for ( const Mireo_AI_Connection& xConnection : Mireo_AI_Navigation_System::GetConnections( iWaypoint ) )
//         Visit( *Mireo_AI_Navigation_System::GetWaypoint( xConnection.m_usWaypoint ) );

#include "Ai/Mireo_AI_Navigation_Data.h"

class Mireo_AI_Navigation_System
{
public:
    // Each of these leaves it empty and usable.
    static void Initialise();
    static void Shutdown();
    static void FreeWaypointStorage();

    // In place of what it held. False for data that is not sound, which leaves it empty.
    static bool SetData( Mireo_AI_Navigation_Data&& xData );

    // ---- Waypoints ----

    static int GetNumWaypoints();
    static const Mireo_AI_Waypoint* GetWaypoint( int iWaypoint );                // null when out of range
    static std::span<const Mireo_AI_Connection> GetConnections( int iWaypoint ); // empty when out of range

    // Of those that hold the point, the one with the nearest centre, and of those the first; or MIREO_AI_NO_WAYPOINT.
    static int FindWaypoint( const Mireo_Vector_3& xPoint );
    static bool IsInsideWaypoint( const Mireo_Vector_3& xPoint ) { return FindWaypoint( xPoint ) != MIREO_AI_NO_WAYPOINT; }
    static bool IsPointInWaypoint( const Mireo_Vector_3& xPoint, int iWaypoint );

    // For a point that may lie outside: those whose edges come within the range, nearest first, as many as fit. Another floor
    // counts as farther away. Whether a wall stands between is not asked.
    static int FindNearestWaypoints( const Mireo_Vector_3& xPoint, float fRange, std::span<int> aiFound );
    static int FindNearestWaypoint( const Mireo_Vector_3& xPoint, float fRange ); // one that holds it comes first

    // "A corpse lies here." An index out of range is ignored.
    static void SetCorpseMark( int iWaypoint, bool bMarked );
    static bool HasCorpseMark( int iWaypoint );
    static void ClearCorpseMarks();

    // ---- Cover ----

    static int GetNumCoverPoints();
    static const Mireo_AI_CoverPoint* GetCoverPoint( int iCover ); // null when out of range
    static std::span<const uint16_t> GetCoverIndices( int iWaypoint );
};
