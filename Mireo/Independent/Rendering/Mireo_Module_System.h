#pragma once

// The level's static geometry, cut into modules: each a collision mesh at a position, never rotated. It answers which module
// holds a point, which modules a camera sees, and where a ray meets the level. Module B is linked to A when it can be seen from
// inside A; in a level without any links all modules count as linked.
//
// Loading: AllocateModules and the meshes, then CreateModules, then the links. Before CreateModules every query finds nothing.
// Each frame: for every camera Mireo_Camera::SetCurrentCamera, then UpdateVisibleModules. Main thread only.

#include "Core/Mireo_AABB_Tree.h"
#include "Mesh/Mireo_CollisionMesh.h"

#include <memory>
#include <span>
#include <vector>

inline constexpr int MIREO_NO_MODULE = -1;
inline constexpr int MIREO_MAX_NO_OF_MODULES = 32767; // lists of modules are 16-bit

struct Mireo_Module
{
    std::unique_ptr<Mireo_CollisionMesh> m_pxCollisionMesh; // null in a broken level
    Mireo_Vector_3 m_xPosition = {};

    // The rest is the module system's to write. All in world axes.
    Mireo_Vector_3 m_xCentre = {};
    Mireo_AABB m_xWorldBox = MIREO_EMPTY_AABB;
    Mireo_AABB_Tree m_xPolygonTree;
    std::vector<uint16_t> m_ausLinks;

    // Bit i is camera i's.
    uint8_t m_ucVisible = 0;
    uint8_t m_ucPotentiallyVisible = 0; // holds the camera or is linked to a module that does, in front of it or not
    uint8_t m_ucLastGoodVisible = 0;    // before culling, when the camera was last inside the level
};

class Mireo_Module_System
{
public:
    static constexpr int MAX_CONTAINING_MODULES_FOR_LOS = 16;
    static constexpr int FIXED_LENGTH_CLIPPING_COUNT = 4;
    static constexpr int MAX_VARIABLE_LENGTH_CLIPPING_COUNT = 16;

    // ---- Life

    static bool AllocateModules( int iNumModules );
    static void CreateModules();                                               // once a level; later calls do nothing
    static void RebuildTrees();                                                // forgets the links
    static void SetModuleLinks( int iModule, std::vector<uint16_t> ausLinks ); // indices of no module are dropped
    static void MarkLinksLoaded() { s_xLevel.m_bLinksLoaded = true; }
    static void LoadModuleFile( const char* szFileName = nullptr ); // for a level that keeps its links in a file of their own
    static void Shutdown();                                         // between levels too

    static bool IsInitialised() { return s_xLevel.m_bInitialised; }
    static bool AreLinksLoaded() { return s_xLevel.m_bLinksLoaded; }

    // ---- Modules. An index out of bounds is reported, and gives a module that holds nothing.

    static int GetNumberOfModules() { return static_cast<int>( s_xLevel.m_axModules.size() ); }
    static Mireo_Module& GetModule( int iModule );
    static const Mireo_CollisionMesh* GetCollisionMesh( int iModule ) { return GetModule( iModule ).m_pxCollisionMesh.get(); }
    static const Mireo_Vector_3& GetModulePosition( int iModule ) { return GetModule( iModule ).m_xPosition; }
    static const Mireo_Vector_3& GetModuleCentre( int iModule ) { return GetModule( iModule ).m_xCentre; }
    static float GetModuleRadius( int iModule );
    static bool IsModuleLinked( int iFrom, int iTo );
    static bool IsModuleExcluded( int iModule ); // by the environment, if there is one

    // ---- Where things are. Touching counts everywhere. A module passed in is a hint, tried first.

    // Of several modules the last that the tree finds; MIREO_NO_MODULE outside the level.
    static int GetModuleOfPoint( const Mireo_Vector_3& xPoint, int iHint = MIREO_NO_MODULE );

    // Among the modules that IsModuleVisibleToAnyCamera accepts.
    static bool FindModuleOfPoint( const Mireo_Vector_3& xPoint, int* piModule = nullptr );
    static bool IsBoxInsideModules( const Mireo_AABB& xBox );
    static bool IsBoxInsideModulesFromHint( const Mireo_AABB& xBox, const int* piModule );

    // Among the modules that the current camera sees. When there is none, *pbTouched tells hidden modules from none at all.
    static bool FindModuleOfBox( const Mireo_AABB& xBox, int* piModule = nullptr, bool* pbTouched = nullptr );

    static bool BoxOverlapsModule( const Mireo_AABB& xBox, int iModule );

    // Call bool fnHit( uint16_t ) with each module or polygon whose box the world box touches, until it returns false.
    template <class Hit> static bool QueryModuleTree( const Mireo_AABB& xBox, Hit&& fnHit )
    {
        return s_xLevel.m_xModuleTree.TestTouchingBox( xBox, fnHit );
    }
    template <class Hit> static bool QueryModulePolygonTree( int iModule, const Mireo_AABB& xBox, Hit&& fnHit )
    {
        return GetPolygonTree( iModule ).TestTouchingBox( xBox, fnHit );
    }

    // Callbacks for QueryModuleTree, and what they found; fetching a list empties it. A list that isn't full ends with
    // MIREO_NO_MODULE. One that begins with it is either empty or could not hold all.
    static bool GatherModules( uint16_t usModule );
    static void GetGatheredModules( std::span<int16_t, FIXED_LENGTH_CLIPPING_COUNT> asModules );
    static void SetVariableListLength( int iListLength );
    static bool GatherModulesVariable( uint16_t usModule );
    static void GetGatheredModulesVariable( std::span<int16_t, MAX_VARIABLE_LENGTH_CLIPPING_COUNT> asModules );

    // ---- Visibility

    // For the current camera, from its own position unless another or its module is given. Outside the level it sees what it
    // last saw from inside, or everything.
    static void UpdateVisibleModules( const Mireo_Vector_3* pxPosition = nullptr, const int* piModuleIndex = nullptr );

    // For a host without cameras for the other players: with their positions, IsModuleVisibleToAnyCamera answers for them too.
    // The game itself doesn't call it.
    static void UpdateNetworkVisibleModules( std::span<const Mireo_Vector_3> axPlayerPositions );
    static void MarkModuleNetworkVisible( int iModule );

    static void RenderModules();

    static bool IsModuleVisible( int iModule, uint8_t ucCameraMask ) { return GetModule( iModule ).m_ucVisible & ucCameraMask; }
    static bool IsModuleInCurrentView( int iModule );      // in front of the camera or not
    static bool IsModuleVisibleToAnyCamera( int iModule ); // likewise
    static bool IsSphereInCameraFrustum( const Mireo_Vector_3& xCentre, float fRadius );
    static bool IsModuleInCameraFrustum( int iModule );

    // ---- Rays

    // True for a hit nearer than the one that the output holds; writes its distance, normal, flags and material.
    static bool LOSTest( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput );

    // The same ray. *pfDistance limits it and receives the hit's distance; a miss writes nothing.
    static void FindModuleHitByRay( const Mireo_Vector_3& xStart, const Mireo_Vector_3& xDirection, int& iModule,
                                    float* pfDistance = nullptr );

    // Whatever the links, and the flags and sides of the polygons. Needs no trees, and is slow.
    static int FindNearestPolygonModule( const Mireo_Vector_3& xStart, const Mireo_Vector_3& xDirection );

    // Rays pass through the modules for which the filter returns true. Null: no filter.
    static void SetLOSModuleFilter( bool ( *pfnLeaveOut )( int iModule ) );

    static inline bool s_bUseModuleLinksForVisibility = true; // off: a camera may see any module
    static inline bool s_bUseModuleLinksForLOS = true;        // on: a ray meets only what is linked to where it starts

private:
    struct Level
    {
        std::vector<Mireo_Module> m_axModules;
        Mireo_AABB_Tree m_xModuleTree;
        bool m_bInitialised = false;
        bool m_bLinksLoaded = false;
        bool m_bHasLinks = false;
        bool m_bHostsNetworkGame = false;
    };
    struct RayHit;

    static void BuildModuleTree();
    static void BuildPolygonTrees();
    static const Mireo_AABB_Tree& GetPolygonTree( int iModule );
    static bool CheckModuleIndex( int iModule );

    // Those that hold the point and aren't excluded.
    template <class Visit> static void ForEachModuleAt( const Mireo_Vector_3& xPoint, Visit&& fnVisit )
    {
        QueryModuleTree( Mireo_AABB::FromMinMax( xPoint, xPoint ), [&]( uint16_t usModule ) {
            if ( !IsModuleExcluded( usModule ) )
                fnVisit( usModule );
            return true;
        } );
    }

    template <class Visit> static void ForEachLink( int iModule, Visit&& fnVisit );
    static void ShowFromModule( int iModule, uint8_t ucCamera );
    static void ShowFromPoint( const Mireo_Vector_3& xPoint, uint8_t ucCamera );
    static void KeepOrRestoreLastGoodView( uint8_t ucCamera );

    static RayHit TraceLevel( const Mireo_LOS_InputData& xRay, float fMaxDistance );
    static void TraceModule( int iModule, const Mireo_LOS_InputData& xRay, RayHit& xHit );

    static Level s_xLevel;
    static inline bool ( *s_pfnLOSModuleFilter )( int iModule ) = nullptr;
};
