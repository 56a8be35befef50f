#pragma once

// What the game knows of the level's waypoints beyond their shape: flags from the level, and the links on which somebody has got
// stuck of late. There is one instance, from a level's navigation chunk to the end of the game; the static questions do without
// it.

#include <cstdint>
#include <span>
#include <vector>

class Mireo_RecordCursor;
struct Mireo_Vector_3;

// Stored in files.
enum Tovak_AI_WaypointFlags : uint16_t
{
    TOVAK_WAYPOINT_INDOORS = 0x1,   // sounds pass the walls badly
    TOVAK_WAYPOINT_EXPOSED = 0x2,   // soldiers in a fight go round it
    TOVAK_WAYPOINT_AVOID = 0x4,     // everybody goes round it
    TOVAK_WAYPOINT_NO_PATROL = 0x8, // nobody goes there without a reason
};

class Tovak_AI_Navigation
{
public:
    static void Create(); // unless it exists
    static void Destroy();
    static Tovak_AI_Navigation* GetInstance();

    void ReadChunk( Mireo_RecordCursor& xRecord );
    static void WriteChunk( Mireo_RecordCursor& xRecord, std::span<const uint16_t> ausFlags ); // one for each waypoint

    static uint16_t GetFlags( int iWaypoint ); // of Tovak_AI_WaypointFlags; 0 when unknown
    static bool IsIndoors( const Mireo_Vector_3& xPosition );

    // Routes go round the link for a while, both ways, if they can. Of too many the oldest is forgotten.
    static void BlockConnection( int iFrom, int iTo );
    static void ClearBlockedConnections();

    // For Mireo_AI_Path_Search.
    static float GetPenalty( int iFrom, int iTo );
    static float GetPenaltyUnderFire( int iFrom, int iTo );

private:
    std::vector<uint16_t> m_ausFlags;
};
