// The modules' life, and which of them holds a point or a box.

#include "Rendering/Mireo_Module_System.h"

#include "Camera/Mireo_Camera.h"
#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Core/Mireo_Assert.h"
#include "Rendering/Mireo_Env_System.h"

// The modules, their tree and the state of their links. Being one struct, it is emptied by
// Shutdown in a single assignment.
Mireo_Module_System::Level Mireo_Module_System::s_xLevel;

namespace
{
// Collects module numbers during a query, to be fetched afterwards. The result of Add tells the
// query whether to go on. Only Fetch empties the list, so numbers that nobody fetched are still
// there when the next query adds its own.
struct Module_GatherList
{
    bool Add( uint16_t usModule )
    {
        // An excluded module is left out, but the query goes on to the others.
        if ( Mireo_Module_System::IsModuleExcluded( usModule ) )
            return true;
        if ( m_iCount >= m_iCapacity )
        {
            // With no room left the first entry is overwritten, so a reader that stops at
            // MIREO_NO_MODULE sees an empty list and not one cut short. The count stays, so Fetch
            // still copies the entries behind it.
            m_asModules[0] = MIREO_NO_MODULE;
            return false;
        }
        m_asModules[m_iCount++] = static_cast<int16_t>( usModule );
        return true;
    }

    void Fetch( std::span<int16_t> asOut )
    {
        std::ranges::fill( asOut, MIREO_NO_MODULE );
        // The count goes back to 0 as it is read. The capacity stays for the next query.
        std::copy_n( m_asModules, std::exchange( m_iCount, 0 ), asOut.begin() );
    }

    // Has to stay the first member, since the two lists below set it by position.
    int m_iCapacity;
    int m_iCount = 0;
    int16_t m_asModules[Mireo_Module_System::MAX_VARIABLE_LENGTH_CLIPPING_COUNT] = {};
};

Module_GatherList s_xFixedModuleList = { Mireo_Module_System::FIXED_LENGTH_CLIPPING_COUNT };
Module_GatherList s_xVariableModuleList = { Mireo_Module_System::MAX_VARIABLE_LENGTH_CLIPPING_COUNT };

bool Module_IsHint( const int* piModule )
{
    return piModule && *piModule != MIREO_NO_MODULE;
}

// Boxes and centres are in world space, as the module's position is added to each vertex. A module
// that moves afterwards would no longer match its tree.
void Module_BuildPolygonTree( Mireo_Module& xModule )
{
    const Mireo_CollisionMesh& xMesh = *xModule.m_pxCollisionMesh;
    std::vector<Mireo_AABB> axBoxes( xMesh.GetNumberOfPolys(), MIREO_EMPTY_AABB );
    std::vector<Mireo_Vector_3> axCentres( xMesh.GetNumberOfPolys() );
    for ( uint32_t uPoly = 0; uPoly < xMesh.GetNumberOfPolys(); ++uPoly )
    {
        std::array<Mireo_Vector_3, 4> axVertices;
        const int iNumVertices = xMesh.GetPolyVertices( uPoly, axVertices );
        // A polygon may have fewer than four vertices, so just those that were counted go into the
        // box and the mean.
        for ( const Mireo_Vector_3& xVertex : std::span( axVertices ).first( iNumVertices ) )
        {
            axBoxes[uPoly].AddPoint( xVertex + xModule.m_xPosition );
            axCentres[uPoly] += xVertex + xModule.m_xPosition;
        }
        axCentres[uPoly] /= static_cast<float>( iNumVertices );
    }
    xModule.m_xPolygonTree.Create( axBoxes, axCentres );
}
}

bool Mireo_Module_System::AllocateModules( int iNumModules )
{
    // Modules that exist already are kept with all they hold, provided the count is the same. That
    // lets CreateModules follow an earlier allocation without losing meshes or positions.
    if ( !s_xLevel.m_axModules.empty() )
        return MIREO_VERIFY( iNumModules == GetNumberOfModules(), "Module count changed." );
    if ( !MIREO_VERIFY( iNumModules > 0 && iNumModules <= MIREO_MAX_NO_OF_MODULES, "Invalid number of modules" ) )
        return false;

    s_xLevel.m_axModules.resize( iNumModules );
    return true;
}

void Mireo_Module_System::CreateModules()
{
    const Mireo_Env* pxEnvironment = Mireo_Env_System::GetEnvironment();
    if ( IsInitialised() || !pxEnvironment || !AllocateModules( pxEnvironment->GetNumberOfModules() ) )
        return;

    s_xLevel.m_bInitialised = true;
    s_xLevel.m_bLinksLoaded = false;
    RebuildTrees();
    s_bUseModuleLinksForVisibility = true;
}

// Drops all links, so SetModuleLinks has to come after this and after CreateModules, which calls
// it. Until then IsModuleLinked takes any two valid modules as linked.
void Mireo_Module_System::RebuildTrees()
{
    for ( Mireo_Module& xModule : s_xLevel.m_axModules )
        xModule.m_ausLinks.clear();
    s_xLevel.m_bHasLinks = false;

    BuildModuleTree();
    BuildPolygonTrees();
}

void Mireo_Module_System::BuildModuleTree()
{
    std::vector<Mireo_AABB> axBoxes;
    for ( int iModule = 0; iModule < GetNumberOfModules(); ++iModule )
    {
        Mireo_Module& xModule = GetModule( iModule );
        if ( MIREO_VERIFY( xModule.m_pxCollisionMesh, "No collision mesh for module %i.", iModule ) )
        {
            xModule.m_xWorldBox = xModule.m_pxCollisionMesh->m_xAABB;
            xModule.m_xWorldBox.Translate( xModule.m_xPosition );
            xModule.m_xCentre = xModule.m_xWorldBox.GetCentre();
        }
        // Added even when the mesh is missing, because a box's place in the tree is its module's
        // number. If module 3 were skipped, module 4 would be found as 3.
        axBoxes.push_back( xModule.m_xWorldBox );
    }
    s_xLevel.m_xModuleTree.Create( axBoxes );
}

void Mireo_Module_System::BuildPolygonTrees()
{
    for ( Mireo_Module& xModule : s_xLevel.m_axModules )
    {
        // A polygon tree that is already there is kept, so this fills in only the missing ones.
        if ( xModule.m_xPolygonTree.IsEmpty() && xModule.m_pxCollisionMesh && xModule.m_pxCollisionMesh->GetNumberOfPolys() > 0 )
            Module_BuildPolygonTree( xModule );
    }
}

void Mireo_Module_System::SetModuleLinks( int iModule, std::vector<uint16_t> ausLinks )
{
    if ( !CheckModuleIndex( iModule ) )
        return;

    // With 5 modules, links to 2 and 9 leave only 2. The flag below is set by what remains, so a
    // list of nothing but bad links does not count as having any.
    std::erase_if( ausLinks, []( uint16_t usLink ) { return usLink >= GetNumberOfModules(); } );
    s_xLevel.m_bHasLinks |= !ausLinks.empty();
    GetModule( iModule ).m_ausLinks = std::move( ausLinks );
}

void Mireo_Module_System::LoadModuleFile( const char* szFileName )
{
    if ( !MIREO_VERIFY( IsInitialised(), "Module system not initialised" ) || AreLinksLoaded() )
        return;

    // Marked before loading, so a further call does nothing, even if it comes while the file is
    // being read. A null name counts as loaded too.
    MarkLinksLoaded();
    if ( szFileName )
        Mireo_Chunk_Loaders::LoadFile( szFileName );
}

void Mireo_Module_System::Shutdown()
{
    s_xLevel = {};
}

Mireo_Module& Mireo_Module_System::GetModule( int iModule )
{
    if ( CheckModuleIndex( iModule ) )
        return s_xLevel.m_axModules[iModule];

    // One blank module serves all bad indices, so a reference to it is overwritten by the next bad
    // call.
    static Mireo_Module s_xNoModule;
    return s_xNoModule = {}; // anew each time: the last caller may have written to it
}

float Mireo_Module_System::GetModuleRadius( int iModule )
{
    const Mireo_CollisionMesh* pxMesh = GetCollisionMesh( iModule );
    return pxMesh ? pxMesh->m_fBoundingRadius : 0.0f;
}

bool Mireo_Module_System::IsModuleLinked( int iFrom, int iTo )
{
    if ( !CheckModuleIndex( iFrom ) || !CheckModuleIndex( iTo ) )
        return false;

    const std::vector<uint16_t>& ausLinks = GetModule( iFrom ).m_ausLinks;
    // A level without any links treats all modules as linked. Once a single module has some, one
    // with an empty list is linked only to itself. Links are looked up in one direction: 2 in the
    // list of 1 says nothing about 1 in the list of 2.
    return iFrom == iTo || !s_xLevel.m_bHasLinks || std::ranges::find( ausLinks, iTo ) != ausLinks.end();
}

bool Mireo_Module_System::IsModuleExcluded( int iModule )
{
    const Mireo_Env* pxEnvironment = Mireo_Env_System::GetEnvironment();
    return pxEnvironment && pxEnvironment->IsModuleExcluded( iModule );
}

int Mireo_Module_System::GetModuleOfPoint( const Mireo_Vector_3& xPoint, int iHint )
{
    // Where boxes overlap, the hint wins over other modules that hold the point, so a caller
    // passing its last result stays in that module. The range is tested first so that a hint of
    // none is not reported.
    if ( iHint >= 0 && iHint < GetNumberOfModules() && GetModule( iHint ).m_xWorldBox.ContainsPoint( xPoint ) )
        return iHint;

    int iLastFound = MIREO_NO_MODULE;
    ForEachModuleAt( xPoint, [&]( int iModule ) { iLastFound = iModule; } );
    return iLastFound;
}

bool Mireo_Module_System::FindModuleOfPoint( const Mireo_Vector_3& xPoint, int* piModule )
{
    const auto fnSeenAndHoldsPoint = [&]( int iModule ) {
        return GetModule( iModule ).m_xWorldBox.ContainsPoint( xPoint ) && IsModuleVisibleToAnyCamera( iModule );
    };
    if ( Module_IsHint( piModule ) && fnSeenAndHoldsPoint( *piModule ) )
        return true;

    // The lowest number wins. When no module fits, the caller's value is left as it was, unlike in
    // FindModuleOfBox.
    for ( int iModule = 0; iModule < GetNumberOfModules(); ++iModule )
    {
        if ( !fnSeenAndHoldsPoint( iModule ) || IsModuleExcluded( iModule ) )
            continue;
        if ( piModule )
            *piModule = iModule;
        return true;
    }
    return false;
}

bool Mireo_Module_System::IsBoxInsideModules( const Mireo_AABB& xBox )
{
    // The callback returns true to go on, and the query gives false when it was stopped. It stops
    // at the first module that is neither excluded nor out of every camera's sight, so overlapping
    // one such module is enough; the box need not be wholly inside.
    return !QueryModuleTree(
        xBox, []( uint16_t usModule ) { return IsModuleExcluded( usModule ) || !IsModuleVisibleToAnyCamera( usModule ); } );
}

bool Mireo_Module_System::IsBoxInsideModulesFromHint( const Mireo_AABB& xBox, const int* piModule )
{
    return ( Module_IsHint( piModule ) && IsModuleVisibleToAnyCamera( *piModule ) && BoxOverlapsModule( xBox, *piModule ) ) ||
           IsBoxInsideModules( xBox );
}

// Looks at the current camera only, whereas IsBoxInsideModules accepts any camera. pbTouched tells
// a box that overlaps unseen modules from one outside them all. If it overlaps 4, unseen, and 7,
// seen, the result is 7; with 4 alone it is false, though touched is true.
bool Mireo_Module_System::FindModuleOfBox( const Mireo_AABB& xBox, int* piModule, bool* pbTouched )
{
    const uint8_t ucCamera = Mireo_Camera::GetCurrentCameraBit();
    int iVisibleModule = MIREO_NO_MODULE;
    bool bTouched = false;
    if ( Module_IsHint( piModule ) && IsModuleVisible( *piModule, ucCamera ) && BoxOverlapsModule( xBox, *piModule ) )
    {
        iVisibleModule = *piModule;
        bTouched = true;
    }
    else
    {
        QueryModuleTree( xBox, [&]( uint16_t usModule ) {
            if ( IsModuleExcluded( usModule ) )
                return true;
            // Set before the visibility test, so that an unseen module counts as touched.
            bTouched = true;
            if ( IsModuleVisible( usModule, ucCamera ) )
                iVisibleModule = usModule;
            return iVisibleModule == MIREO_NO_MODULE;
        } );
    }

    // Written on failure too, which clears a hint that no longer holds.
    if ( piModule )
        *piModule = iVisibleModule;
    if ( pbTouched )
        *pbTouched = bTouched;
    return iVisibleModule != MIREO_NO_MODULE;
}

bool Mireo_Module_System::BoxOverlapsModule( const Mireo_AABB& xBox, int iModule )
{
    return GetModule( iModule ).m_xWorldBox.Overlaps( xBox );
}

bool Mireo_Module_System::GatherModules( uint16_t usModule )
{
    return s_xFixedModuleList.Add( usModule );
}

void Mireo_Module_System::GetGatheredModules( std::span<int16_t, FIXED_LENGTH_CLIPPING_COUNT> asModules )
{
    s_xFixedModuleList.Fetch( asModules );
}

void Mireo_Module_System::SetVariableListLength( int iListLength )
{
    MIREO_ASSERT( iListLength <= MAX_VARIABLE_LENGTH_CLIPPING_COUNT, "attempt to set variable length culling list over bounds" );
    // Limits the capacity to the array's size even if execution goes on past the assert. Numbers
    // already gathered are kept.
    s_xVariableModuleList.m_iCapacity = std::min( iListLength, MAX_VARIABLE_LENGTH_CLIPPING_COUNT );
}

bool Mireo_Module_System::GatherModulesVariable( uint16_t usModule )
{
    return s_xVariableModuleList.Add( usModule );
}

void Mireo_Module_System::GetGatheredModulesVariable( std::span<int16_t, MAX_VARIABLE_LENGTH_CLIPPING_COUNT> asModules )
{
    s_xVariableModuleList.Fetch( asModules );
}

const Mireo_AABB_Tree& Mireo_Module_System::GetPolygonTree( int iModule )
{
    const Mireo_AABB_Tree& xTree = GetModule( iModule ).m_xPolygonTree;
    // Also fires for a module without polygons, since BuildPolygonTrees leaves its tree empty.
    MIREO_ASSERT( !xTree.IsEmpty(), "module trees not initialised" );
    return xTree;
}

bool Mireo_Module_System::CheckModuleIndex( int iModule )
{
    return MIREO_VERIFY( iModule >= 0 && iModule < GetNumberOfModules(), "Module number is out of bounds" );
}
