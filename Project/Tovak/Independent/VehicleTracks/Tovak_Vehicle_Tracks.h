#pragma once

// The level's network of roads: nodes, joined by connections that go both ways, in groups that hang together. A tank asks it for
// a ride to some place. Vehicles may lock nodes and sections, which then close them to all others. There is one network; it is
// filled from the level's chunk, and freed with the level. A node's address holds until the next change of the nodes.

#include "VehicleTracks/Tovak_Vehicle_Track_Spline.h"

#include <memory>

inline constexpr int TOVAK_TRACK_ANY_GROUP = -1;
inline constexpr float TOVAK_TRACK_FREE_ANGLE = Mireo_Maths::Pi / 6; // so far off its heading a vehicle can just drive away

struct Tovak_Vehicle_Track_Node
{
    struct Connection
    {
        int m_iNode;
        uint32_t m_uLockingGuid = MIREO_GUID_UNREGISTERED;
        float m_fLength = 0.0f; // metres; known from the first search on
    };

    Connection* FindConnection( int iNode );
    bool IsOpenTo( uint32_t uGuid ) const { return m_uLockingGuid == MIREO_GUID_UNREGISTERED || m_uLockingGuid == uGuid; }
    bool IsInGroup( int iGroup ) const { return iGroup == TOVAK_TRACK_ANY_GROUP || iGroup == m_iNodeGroupID; }

    Mireo_Vector_3 m_xPosition = {};
    uint32_t m_auValues[2] = {}; // the level's; only kept
    int m_iIndex = 0;
    int m_iNodeGroupID = TOVAK_TRACK_ANY_GROUP; // from 1 on
    uint32_t m_uLockingGuid = MIREO_GUID_UNREGISTERED;
    std::vector<Connection> m_axConnections = {};
};

struct Tovak_VehicleRouteRequest
{
    Mireo_Vector_3 m_xStart = {};
    Mireo_Vector_3 m_xEnd = {};
    Mireo_Vector_3 m_xStartHeading = {};
    Mireo_Vector_3 m_xEndHeading = {}; // zero: as it arrives
    float m_fStartSpeed = 0.0f;
    uint32_t m_uGuid = MIREO_GUID_UNREGISTERED;
    float m_fMaxTurnRate = Mireo_Maths::Deg90;
    float m_fCruisingSpeed = 10.0f;
    int m_iGroup = TOVAK_TRACK_ANY_GROUP; // that of the node nearest to the start
};

class Tovak_Vehicle_Tracks
{
public:
    using Node = Tovak_Vehicle_Track_Node;

    // ---- Life ----

    // From a level's chunk, in this order. A connection may name a later node, which a damaged chunk never delivers.
    static bool AllocateTrackData( int iNodes ); // false, with a report, when it has some already
    static int AddNode( const Mireo_Vector_3& xPosition, uint32_t uValue1, uint32_t uValue2 );
    static void AddNodeConnection( int iNode, int iTarget ); // one way
    static void CreateNetworks();                            // numbers the connected groups, and drops what leads to no node

    static void FreeTrackData();

    // ---- Nodes. Each may be null ----

    static int GetNodeCount();
    static Node* GetNode( int iNode );
    static float GetNodeDistance( const Node& xA, const Node& xB ) { return ( xA.m_xPosition - xB.m_xPosition ).Magnitude(); }

    static Node* FindNearestNode( const Mireo_Vector_3& xPosition, uint32_t uGuid, float fMinDistance = -1.0f,
                                  int iGroup = TOVAK_TRACK_ANY_GROUP ); // that no other has locked
    static Node* FindNearestNodeInGroup( const Mireo_Vector_3& xPosition, int iGroup = TOVAK_TRACK_ANY_GROUP );
    static Node* PickRandomNode( const Node* pxFrom, int iGroup ); // rather one that is far from it

    // ---- Routes (Tovak_Vehicle_Tracks_Route.cpp). None begins backwards, or turns back on its way ----

    static std::unique_ptr<Tovak_Vehicle_Track_Spline> FindRoute( const Tovak_VehicleRouteRequest& xRequest ); // or null

    // The number of nodes on the cheapest route, or 0. The heading is a unit vector.
    static int TestAStar( int iStart, int iGoal, uint32_t uGuid, const Mireo_Vector_3& xHeading, float fMaxTurnRate,
                          float fCruisingSpeed );
    static std::span<const int> GetAStarRoute(); // of the last search, the start first

    // Two or more places get the points before and behind them that make a curve leave and arrive as wanted.
    static bool RouteToControlPoints( std::vector<Mireo_Vector_3>& axPoints, const Mireo_Vector_3& xStartHeading,
                                      const Mireo_Vector_3& xEndHeading, Tovak_VehicleTurn& xStartTurn,
                                      Tovak_VehicleTurn& xEndTurn );

    // ---- Locks (Tovak_Vehicle_Tracks_Locks.cpp). A section is locked in both directions or in none ----

    static bool NodeIsLocked( int iNode );
    static uint32_t NodeGetLockingGuid( int iNode );
    static bool NodeRequestLock( int iNode, uint32_t uGuid );
    static bool NodeRemoveLock( int iNode, uint32_t uGuid ); // true when it is free afterwards

    static bool TrackSectionIsLocked( int iA, int iB );
    static uint32_t TrackSectionGetLockingGuid( int iA, int iB );
    static bool TrackSectionRequestLock( int iA, int iB, uint32_t uGuid );
    static bool TrackSectionRemoveLock( int iA, int iB, uint32_t uGuid );

    static bool LockNodesNearPoint( const Mireo_Vector_3& xPoint, float fRadius, uint32_t uGuid ); // true: another holds one
    static void UnlockAllNodes();

    static uint32_t GetLockBlockSize();                        // of the body; 0 without a network
    static void WriteLockBlock( Mireo_RecordCursor& xRecord ); // a whole chunk
    static bool ReadLockBlock( Mireo_RecordCursor& xBody );    // that of another network changes nothing

    // ---- For tools ----

    static void AddConnection( int iA, int iB );
    static void RemoveConnection( int iA, int iB );
    static void RemoveNode( int iNode ); // the last takes its number
    static void RemoveSparseNodes( int iLeastConnections );
    static int PruneDeadEnds(); // gives how many connections went
    static void FreeAllConnections();

private:
    static bool IsNode( int iNode ) { return iNode >= 0 && iNode < GetNodeCount(); }
    static void BuildSearchData();
    static void FreeSearchData();

    static inline std::vector<Node> s_axNodes;
    static inline bool s_bSearchDataStale = true;
};
