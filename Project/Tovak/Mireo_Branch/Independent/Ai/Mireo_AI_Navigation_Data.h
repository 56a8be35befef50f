#pragma once

// Where a level's people can walk and hide, as it lies in a file and in memory.
//
// A waypoint is a circle on the ground: a man may stand anywhere in it. A link promises that he can walk the straight line
// between the two centres, whether the circles touch or not. A cover point is a place with an obstacle right before it.

#include "Core/Mireo_Maths.h"

#include <cstdint>
#include <span>
#include <vector>

class Mireo_RecordCursor;

inline constexpr int MIREO_AI_NO_WAYPOINT = -1;
inline constexpr int MIREO_AI_MAX_WAYPOINTS = INT16_MAX; // routes and saved games hold signed 16-bit indices
inline constexpr int MIREO_AI_MAX_COVER_POINTS = INT16_MAX;

struct Mireo_AI_Waypoint
{
    static constexpr uint8_t SECOND_FLAG_CORPSE = 0x10;

    void Fields( Mireo_RecordCursor& xRecord );
    bool Contains( const Mireo_Vector_3& xPoint ) const; // its edge belongs to it

    Mireo_Vector_3 m_xPosition = {};
    float m_fRadius = 1.0f;
    float m_fHeight = 1.0f; // how far above or below the centre a point may lie
    uint8_t m_aucFlags[2] = {};

    // Its stretches of the pools; Mireo_AI_Navigation_Data fills them in.
    uint16_t m_usNumConnections = 0;
    uint16_t m_usNumCovers = 0;
    uint32_t m_uFirstConnection = 0;
    uint32_t m_uFirstCover = 0;
};

struct Mireo_AI_Connection
{
    void Fields( Mireo_RecordCursor& xRecord );

    uint16_t m_usWaypoint = 0;
    uint16_t m_usFlags = 0;
};

// Goes both ways.
struct Mireo_AI_Link
{
    int m_iA;
    int m_iB;
};

// Stored in files.
enum Mireo_AI_CoverKind : uint8_t
{
    MIREO_AI_COVER_CROUCH = 0x1, // hides a crouched man; without STAND he fires over its top
    MIREO_AI_COVER_STAND = 0x2,  // hides a standing man
    MIREO_AI_COVER_LEFT = 0x4,   // it ends within a step to his left, as he faces it
    MIREO_AI_COVER_RIGHT = 0x8,
};

struct Mireo_AI_CoverPoint
{
    void Fields( Mireo_RecordCursor& xRecord );

    Mireo_Vector_3 m_xPosition = {}; // of his feet
    Mireo_Vector_3 m_xFacing = {};   // a level unit vector, into the obstacle
    uint16_t m_usWaypoint = 0;       // from whose centre he can walk straight to it; it may lie outside the circle
    uint8_t m_ucKinds = 0;           // of Mireo_AI_CoverKind
};

struct Mireo_AI_Navigation_Data
{
    // From plain lists, for tools. A link that is given twice counts once. An index that leads nowhere is reported, and the
    // result is empty.
    static Mireo_AI_Navigation_Data FromLists( std::span<const Mireo_AI_Waypoint> axWaypoints,
                                               std::span<const Mireo_AI_Link> axLinks,
                                               std::span<const Mireo_AI_CoverPoint> axCoverPoints = {} );

    // The two counts stand in the chunk's header.
    void Fields( Mireo_RecordCursor& xRecord, size_t uWaypoints, size_t uCoverPoints );

    bool IsSound() const; // every count, index and size

    std::vector<Mireo_AI_Waypoint> m_axWaypoints;
    std::vector<Mireo_AI_Connection> m_axConnections;
    std::vector<uint16_t> m_ausCoverIndices;
    std::vector<Mireo_AI_CoverPoint> m_axCoverPoints;
};
