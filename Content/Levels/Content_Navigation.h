#pragma once

// A level's waypoints, links and cover points, worked out from its solids.

#include "Ai/Mireo_AI_Navigation_Data.h"
#include "Levels/Content_Floors.h"

class Content_Land;
class Mireo_ChunkWriter;

class Content_Navigation
{
public:
    explicit Content_Navigation( const Content_Land& xLand );

    // Where a man stands, in the world, on the floor nearest to that height. Nothing where he has no room, or can't get to.
    std::optional<Mireo_Vector_3> FindFooting( Mireo_Vector_2 xPlace, float fHeight ) const;

    // Sees that a waypoint holds the footing, as it must for a post or a point of a patrol.
    void Include( const Mireo_Vector_3& xFooting );

    // A way in from beyond the floors, over open ground. Its last point must be held by a waypoint.
    void AddApproach( std::span<const Mireo_Vector_3> axPoints );

    // Behind a gate, of which the solids don't tell, nobody takes cover or looks for anybody.
    void ShutOff( const Mireo_AABB& xBox );

    void Write( Mireo_ChunkWriter& xFile ) const;

private:
    // The way from a cell to the nearest waypoint's middle.
    struct Way
    {
        float m_fLength = Mireo_Maths::LargeFloat;
        int m_iNextCell = Content_Floors::NONE;
        int m_iWaypoint = MIREO_AI_NO_WAYPOINT;
    };

    // Where the cells of two waypoints meet.
    struct Border
    {
        float m_fLength; // from middle to middle
        int m_iCell, m_iOtherCell;
    };

    Mireo_Vector_3 GetPoint( int iCell ) const;
    int AddWaypoint( int iCell );
    void Link( int iA, int iB );
    void LinkAlong( int iFrom, std::span<const int> aiCells, int iTo );
    void AppendWayHome( int iCell, std::vector<int>& aiCells ) const;
    bool IsRouteWithin( int iFrom, int iTo, float fLength ) const;
    uint16_t GetGameFlags( int iCell ) const;

    void SetWaypoints();
    void FindWays();
    std::vector<Border> FindBorders() const;
    void LinkNeighbours();
    void FindCover();
    uint8_t GetCoverKinds( int iCell, Mireo_Vector_2 xFacing ) const;

    const Content_Land& m_xLand;
    Content_Floors m_xFloors;
    std::vector<Way> m_axWays; // by cell
    std::vector<Mireo_AI_Waypoint> m_axWaypoints;
    std::vector<int> m_aiMiddles;              // the cell of each waypoint; an approach's has none
    std::vector<std::vector<int>> m_aaiLinked; // by waypoint
    std::vector<Mireo_AI_CoverPoint> m_axCover;
    std::vector<Mireo_AABB> m_axShutOff;
};
