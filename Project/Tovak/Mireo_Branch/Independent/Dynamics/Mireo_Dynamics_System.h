#pragma once

// Moves the physical things of the world, and keeps them out of each other and out of the level. It is no rigid-body solver:
// nothing turns by itself. A block sweeps its world box through the triangles around it, slides along what it meets and climbs
// low ledges. Remember that +y is down.
//
// All moves and queries share one query box, one list of triangles and two lists of obstacles: one at a time, on the main thread,
// and never from inside a callback. What a full list can't hold is reported and not seen. Only the pools allocate.

#include "Core/Mireo_AABB_Tree.h"
#include "Core/Mireo_Mempool.h"
#include "Dynamics/Mireo_Collision_Object.h"
#include "Dynamics/Mireo_Dynamic_Object.h"
#include "Dynamics/Mireo_Dynamics_CollisionInfo.h"

#include <span>
#include <vector>

struct Mireo_Module;

inline constexpr int MIREO_MAX_NUMBER_OF_COLLISION_OBJECTS = 128; // static ones near one query; external ones likewise
inline constexpr int MIREO_MAX_NUMBER_OF_COLLISION_POLYS = 2000;
inline constexpr int MIREO_MAX_NUMBER_OF_INTERFERENCE_POLYS = 1000;

enum MIREO_TRIANGLE_BOX_CLASS
{
    MIREO_TRIANGLE_OUTSIDE_BOX,
    MIREO_TRIANGLE_VERTEX_IN_BOX,
    MIREO_TRIANGLE_MAY_CROSS_BOX
};

class Mireo_Dynamics_System
{
public:
    static constexpr float DEFAULT_GRAVITY = 10.0f;
    static constexpr float USE_FRAME_TIME = Mireo_Maths::LargeFloat;

    static inline float s_fGravity = DEFAULT_GRAVITY; // units a second squared, along +y

    // ---- Life and blocks: Mireo_Dynamics_System.cpp

    static void Initialise();
    static void Shutdown();
    static void Reset(); // frees every block; their owners must be gone

    // A block of that type is kept. One of another is destroyed, and hands on m_bIgnore, m_bCanStep, m_bNoDynamicCollision and
    // m_bKeepFlag400. Null on failure. No static block can be added once an Update has seen one.
    static void CreateBlock( Mireo_Dynamic_Object*& pxBlock, MIREO_DYNAMIC_BLOCK_TYPE eType );
    static void DestroyBlock( Mireo_Dynamic_Object*& pxBlock );
    static void ClearBlocks();
    static void DestroyStaticObjectTree(); // static blocks may be added again
    static int GetNumberOfUsedBlocks( MIREO_DYNAMIC_BLOCK_TYPE eType );

    // Call bool fnVisit( Mireo_Dynamic_Object& xOther ) for each block that can be in this one's way, until it returns false.
    template <class Visit> static bool ForEachMover( const Mireo_Dynamic_Object& xBlock, Visit&& fnVisit );
    template <class Visit> static bool ForEachExternal( const Mireo_Dynamic_Object& xBlock, Visit&& fnVisit );
    template <class Visit> static bool ForEachDynamic( const Mireo_Dynamic_Object& xBlock, Visit&& fnVisit );

    // ---- The frame: Mireo_Dynamics_System_Update.cpp

    static void Update(); // after the players have set their velocities
    static void UpdateMovers();
    static void UpdateDynamicObject( Mireo_Dynamic_Object& xDynamic, float fSeconds );  // gravity, rest, friction, then the move
    static void UpdateInternetPlayer( Mireo_Dynamic_Object& xDynamic, float fSeconds ); // when his movement arrives

    // ---- Moving: Mireo_Dynamics_System_Move.cpp. For blocks of the dynamic type only.

    static void MoveDynamicObject( Mireo_Dynamic_Object& xDynamic ); // by its displacement
    static void MoveDynamicObjectBy( Mireo_Dynamic_Object& xDynamic, const Mireo_Vector_3& xDisplacement );

    // Where a shape would get to, climbing ledges and passing through dynamic blocks.
    static void TestMove( const Mireo_Collision_Object& xShape, const Mireo_Vector_3& xStart, const Mireo_Vector_3& xDisplacement,
                          Mireo_Vector_3& xEnd, int iIgnoreId = MIREO_NO_DYNAMIC_ID );

    // Whether a shape can walk straight to within a radius of the goal, and how deep its longest fall on the way is.
    static bool SimulateWalk( const Mireo_Vector_3& xStart, const Mireo_Vector_3& xGoal, float fRadius, float fTimeStep,
                              float& fFallHeight, const Mireo_Collision_Object& xShape );

    // The single steps of a move. Whoever drives them sets the displacement and the move length, and then calls SetCurrentObject,
    // SetMoveQueryBox, FillStaticList and FillExternalList once, and GatherForMove and MoveObject while any length is left.
    static void SetMoveQueryBox( const Mireo_Dynamic_Object& xDynamic );
    static void GatherForMove( Mireo_Dynamic_Object& xDynamic );
    static bool MoveObject( Mireo_Dynamic_Object& xDynamic, bool bRespond ); // one sweep; true when it met something
    static int TestInterference( float fFraction, const Mireo_Dynamic_Object& xDynamic );
    static Mireo_Vector_3 GetLeadingPoint( const Mireo_Dynamic_Object& xDynamic );
    static float GetSweepStep( const Mireo_Dynamic_Object& xDynamic );

    // ---- Climbing: Mireo_Dynamics_System_Step.cpp. Each gathers triangles anew.

    static bool TryInstantStep( Mireo_DynamicBlock_Dynamic& xBody );
    static void StartStepUp( Mireo_DynamicBlock_Dynamic& xBody );
    static bool ContinueStepUp( Mireo_Dynamic_Object& xDynamic );

    // ---- Questions: Mireo_Dynamics_System_Queries.cpp. Shapes stand unrotated, and to touch is to collide.

    static bool CanPlaceCollisionObjectAt( const Mireo_Vector_3& xPosition, const Mireo_Collision_Object& xShape,
                                           int iIgnoreId = MIREO_NO_DYNAMIC_ID );
    static bool CanPlaceDynamicObjectAt( const Mireo_Dynamic_Object& xDynamic, const Mireo_Vector_3& xPosition,
                                         const Mireo_Collision_Object& xShape );

    // TRUE WHEN THE PLACE IS FREE of the level and of static and external blocks. With an info only what that collects counts.
    static bool GetCollisionsAt( const Mireo_Vector_3& xPosition, const Mireo_Collision_Object& xShape, bool bSkipFlaggedPolys,
                                 Mireo_Dynamics_CollisionInfo* pxInfo = nullptr );

    // Out of the level and of static blocks, in steps of 0.1.
    static bool RaiseToFreePlace( Mireo_Vector_3& xPosition, float fHeight, const Mireo_Collision_Object& xShape );

    // True when the body is clear of the obstacle afterwards. Otherwise it is where it was, and the push is zero.
    static bool PushObjectOutOf( Mireo_Dynamic_Object& xBody, const Mireo_Dynamic_Object& xObstacle, Mireo_Vector_3& xPush );

    // A point flies through the level and rebounds from it; true when it did. MovePointWithBounce, for particles, rebounds a
    // hundredth more, so that even without bounce they leave the surface; it takes USE_FRAME_TIME.
    static bool MovePoint( Mireo_Vector_3& xPoint, Mireo_Vector_3& xVelocity, float fSeconds, float fBounce );
    static bool MovePointWithBounce( Mireo_Vector_3& xPoint, Mireo_Vector_3& xVelocity, float fSeconds, float fBounce );
    static bool MovePointThisFrame( Mireo_Vector_3& xPoint, Mireo_Vector_3& xVelocity, float fBounce );

    // The flatter of the two throws that pass so far ahead and so far below; radians, upwards. False when it is out of reach.
    static bool GetLaunchElevation( float& fElevation, float fDistance, float fDrop, float fSpeed );

    // When the moving box meets the other, or -1. Boxes that overlap meet at 0 if they are closing in.
    static float SweptBoxTimeOfImpact( const Mireo_AABB& xMoving, const Mireo_AABB& xOther, const Mireo_Vector_3& xVelocity,
                                       float fMaxTime );

    // Lowers fTime, a fraction of the block's displacement, to 0.1 units before the first dynamic block in its way.
    static bool FindFirstDynamicHit( const Mireo_Dynamic_Object& xDynamic, float& fTime, Mireo_Vector_3& xNormal );

    // ---- Gathering: Mireo_Dynamics_System_Gather.cpp

    // These start the list of triangles anew, and return its length.
    static int GetLevelTrianglesInBox( const Mireo_AABB& xBox );
    static int GetLevelTrianglesForDecal( const Mireo_AABB& xBox ); // without barriers and what bodies pass unmarked
    static int GetObjectTriangles( const Mireo_Dynamic_Object& xBlock );

    // Valid until the next move or query.
    static std::span<const Mireo_CollisionTriangle> GetGatheredTriangles()
    {
        return std::span( s_axCollisionPolys ).first( s_iNumberOfCollisionPolys );
    }

    // The single steps; each works on the query box. The current object's m_bSkipFlaggedPolys filters the level's polygons.
    static void SetCurrentObject( const Mireo_Dynamic_Object* pxBlock )
    {
        s_pxCurrentObject = pxBlock;
        s_xLastContactNormal = {}; // another's would turn its slides aside
    }
    static void SetQueryBox( const Mireo_AABB& xBox ) { s_xQueryBox = xBox; }
    static const Mireo_AABB& GetQueryBox() { return s_xQueryBox; }
    static void FillStaticList( const Mireo_Dynamic_Object& xBlock );
    static void FillStaticListAll();
    static void FillExternalList( const Mireo_Dynamic_Object& xBlock );
    static void FillExternalListAll();
    static void EmptyObjectLists();
    static void StartTriangleList();
    static void GatherLevelTriangles();
    static void GatherStaticListTriangles();
    static void GatherExternalListTriangles();
    static void GatherMoverTriangles();
    static void GatherDynamicTriangles( const Mireo_Dynamic_Object& xBlock );

    // ---- Boxes against triangles: Mireo_Dynamics_System_BoxTests.cpp

    static MIREO_TRIANGLE_BOX_CLASS ClassifyTriangleBox( const Mireo_CollisionTriangle& xTriangle, const Mireo_AABB& xBox );
    static bool TriangleIntersectsBox( const Mireo_CollisionTriangle& xTriangle, const Mireo_AABB& xBox ); // no vertex inside
    static bool TriangleMeetsBox( const Mireo_CollisionTriangle& xTriangle, const Mireo_AABB& xBox );      // the two together
    static bool AnyTriangleInBox( const Mireo_AABB& xBox );
    static bool CollectTrianglesInBox( const Mireo_AABB& xBox, Mireo_Dynamics_CollisionInfo& xInfo );
    static bool ObjectIntersectsBox( const Mireo_AABB& xBox, const Mireo_Dynamic_Object& xBlock );

private:
    using Body = Mireo_DynamicBlock_Dynamic;

    static constexpr float SMALLEST_MOVE = 0.0016f; // sweeps find a contact to within it, and drop a shorter remainder

    struct ObjectList
    {
        // False when that has filled it.
        bool Add( const Mireo_Dynamic_Object& xBlock )
        {
            m_apxBlocks[m_iCount++] = &xBlock;
            return m_iCount < MIREO_MAX_NUMBER_OF_COLLISION_OBJECTS;
        }

        const Mireo_Dynamic_Object* m_apxBlocks[MIREO_MAX_NUMBER_OF_COLLISION_OBJECTS];
        int m_iCount;
    };

    // Blocks
    template <class Use> static void WithPool( MIREO_DYNAMIC_BLOCK_TYPE eType, Use&& fnUse );
    template <class Pool, class Visit>
    static bool ForEachSolid( Pool& xPool, const Mireo_Dynamic_Object& xBlock, Visit&& fnVisit );
    template <class Pool> static Mireo_Dynamic_Object* AllocateBlock( Pool& xPool );
    static bool IsSolidTo( const Mireo_Dynamic_Object& xOther, const Mireo_Dynamic_Object& xBlock );
    static bool SharesLayer( const Mireo_Dynamic_Object& xObstacle, const Mireo_Dynamic_Object& xBlock );
    static void BuildStaticObjectTree();
    static Body MakeProbe( const Mireo_Vector_3& xPosition, const Mireo_Collision_Object& xShape,
                           int iIgnoreId = MIREO_NO_DYNAMIC_ID );
    static Body* AsBody( Mireo_Dynamic_Object& xDynamic );

    // The frame
    static void UpdateMover( Mireo_DynamicBlock_Mover& xMover );
    static void CarryBlock( Mireo_Dynamic_Object& xRider, const Mireo_Dynamic_Object& xMover, const Mireo_AABB& xSweptBox );
    static bool IsSupported( const Body& xBody );

    // Moving
    static void BeginMove( Body& xBody );
    static void SweepAlongDisplacement( Body& xBody );
    static void PressToGround( Body& xBody );
    static void StepDown( Body& xBody );
    static void GatherAround( const Body& xBody );
    static bool Sweep( Body& xBody );
    static bool IsSmallestMoveBlocked( float fFraction, const Body& xBody );
    static float FindLastFreeFraction( float fFree, float fBlocked, const Body& xBody );
    static const Mireo_CollisionTriangle& FindContact( Body& xBody );
    static void RespondToContact( Body& xBody, const Mireo_Vector_3& xNormal );
    static std::span<const Mireo_CollisionTriangle> GetInterference();
    static void ZeroUnlessFinite( Mireo_Vector_3& xMotion );

    // Climbing
    static bool IsClimbing( const Body& xBody ) { return xBody.m_bSteppingUp && xBody.m_bWalker; }
    static bool TryToClimb( Body& xBody );
    static float FindHighestLedge( Body& xBody );
    static bool SweepBy( Body& xBody, const Mireo_Vector_3& xOffset );
    static Mireo_Vector_3 GetStepTarget( const Body& xBody, const Mireo_Vector_3& xAdvance );
    static bool IsStepPlaceFree( const Body& xBody, const Mireo_AABB& xBox );

    // Questions
    static bool OverlapsMover( const Mireo_Dynamic_Object& xBlock, const Mireo_AABB& xBox );
    static bool OverlapsBody( const Mireo_Dynamic_Object& xBlock, const Mireo_AABB& xBox );
    static bool MeetsObstacles( const Body& xProbe );
    static void GatherFixedTrianglesAt( const Body& xProbe );

    // Gathering
    static void GatherFixedTriangles();
    static void GatherLevelPolygons( uint16_t usSkippedFlags, uint16_t usNeededFlags = 0 );
    static bool AddModulePolygon( const Mireo_Module& xModule, uint32_t uPoly );
    static void GatherListTriangles( const ObjectList& xList );
    static void AddShapeTriangles( const Mireo_Dynamic_Object& xBlock, const Mireo_Matrix_3x3* pxOrientation );
    static bool AddTriangle( const Mireo_CollisionTriangle& xTriangle );
    static bool CheckRoomForTriangles();

    static inline Mireo_Mempool<Mireo_DynamicBlock_Dynamic> s_xDynamicPool{ 64 };
    static inline Mireo_Mempool<Mireo_DynamicBlock_Static> s_xStaticPool{ 64 };
    static inline Mireo_Mempool<Mireo_DynamicBlock_Mover> s_xMoverPool{ 4 };
    static inline Mireo_Mempool<Mireo_DynamicBlock_External> s_xExternalPool{ 64 };

    // Over the static blocks that exist; built again at its next use when one comes, goes or changes its box.
    static inline Mireo_AABB_Tree s_xStaticTree;
    static inline std::vector<const Mireo_Dynamic_Object*> s_apxStaticTreeBlocks;
    static inline bool s_bStaticTreeStale = false;
    static inline bool s_bStaticBlocksClosed = false;

    static inline Mireo_AABB s_xQueryBox = {};
    static inline const Mireo_Dynamic_Object* s_pxCurrentObject = nullptr;
    static inline ObjectList s_xStaticList = {};
    static inline ObjectList s_xExternalList = {};
    static Mireo_CollisionTriangle s_axCollisionPolys[MIREO_MAX_NUMBER_OF_COLLISION_POLYS];
    static inline int s_iNumberOfCollisionPolys = 0;
    static inline size_t s_uFirstBodyTriangle = 0; // those of dynamic blocks are gathered last

    // Of the running move.
    static inline Mireo_Vector_3 s_xMoveDirection = {};
    static inline Mireo_Vector_3 s_xLastContactNormal = {};
    static inline float s_fStepHeight = 0.0f;
};

inline bool Mireo_Dynamics_System::IsSolidTo( const Mireo_Dynamic_Object& xOther, const Mireo_Dynamic_Object& xBlock )
{
    // By id, so that a copy of a block is that block too.
    return !xOther.m_bIgnore && !xOther.m_bNoDynamicCollision && xOther.GetId() != xBlock.GetId() &&
           xOther.GetId() != xBlock.GetIgnoreId();
}

inline bool Mireo_Dynamics_System::SharesLayer( const Mireo_Dynamic_Object& xObstacle, const Mireo_Dynamic_Object& xBlock )
{
    return !xObstacle.m_bCollisionLayer || xBlock.m_bCollisionLayer;
}

template <class Pool, class Visit>
bool Mireo_Dynamics_System::ForEachSolid( Pool& xPool, const Mireo_Dynamic_Object& xBlock, Visit&& fnVisit )
{
    for ( auto xAt = xPool.Begin(); !xAt.IsDone(); xPool.Next( xAt ) )
    {
        if ( IsSolidTo( *xAt.m_pxElement, xBlock ) && !fnVisit( *xAt.m_pxElement ) )
            return false;
    }
    return true;
}

template <class Visit> bool Mireo_Dynamics_System::ForEachMover( const Mireo_Dynamic_Object& xBlock, Visit&& fnVisit )
{
    return ForEachSolid( s_xMoverPool, xBlock, fnVisit );
}

template <class Visit> bool Mireo_Dynamics_System::ForEachExternal( const Mireo_Dynamic_Object& xBlock, Visit&& fnVisit )
{
    return ForEachSolid( s_xExternalPool, xBlock,
                         [&]( Mireo_Dynamic_Object& xOther ) { return !SharesLayer( xOther, xBlock ) || fnVisit( xOther ); } );
}

template <class Visit> bool Mireo_Dynamics_System::ForEachDynamic( const Mireo_Dynamic_Object& xBlock, Visit&& fnVisit )
{
    return ForEachSolid( s_xDynamicPool, xBlock, [&]( Body& xOther ) {
        const bool bIgnoresBlock = xBlock.GetId() != MIREO_NO_DYNAMIC_ID && xOther.m_iIgnoreId == xBlock.GetId();
        return bIgnoresBlock || fnVisit( xOther );
    } );
}
