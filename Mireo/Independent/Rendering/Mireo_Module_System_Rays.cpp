// Where a ray meets the level. Both trees are walked along the ray, which leaves a few dozen boxes and a few polygons to test.

#include "Rendering/Mireo_Module_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LOS.h"

// Serves as limit and result at once: a search starts with the farthest distance allowed and
// replaces it with each hit. While m_iModule is MIREO_NO_MODULE nothing was hit, and m_fDistance
// is still the limit.
struct Mireo_Module_System::RayHit
{
    float m_fDistance;
    int m_iModule = MIREO_NO_MODULE;
    uint32_t m_uPoly = 0;
};

// The distance already in xOutput is the limit, so it has to be set before the call. If it holds
// 50 and the first wall is at 60, the result is false and xOutput stays as it was.
bool Mireo_Module_System::LOSTest( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput )
{
    const RayHit xHit = TraceLevel( xInput, xOutput.m_fDistanceToIntersection );
    if ( xHit.m_iModule == MIREO_NO_MODULE )
        return false;

    const Mireo_CollisionMesh& xMesh = *GetCollisionMesh( xHit.m_iModule );
    xOutput.m_fDistanceToIntersection = xHit.m_fDistance;
    xOutput.m_xHitNormal = xMesh.GetPolyNormal( xHit.m_uPoly );
    xOutput.m_usPolyFlags = xMesh.GetPolyFlags( xHit.m_uPoly );
    xOutput.m_sMaterialID = xMesh.GetPolyMaterial( xHit.m_uPoly );
    return true;
}

void Mireo_Module_System::FindModuleHitByRay( const Mireo_Vector_3& xStart, const Mireo_Vector_3& xDirection, int& iModule,
                                              float* pfDistance )
{
    const RayHit xHit = TraceLevel( { xStart, xDirection }, pfDistance ? *pfDistance : MIREO_LOS_MAX_DISTANCE );
    if ( xHit.m_iModule == MIREO_NO_MODULE )
        return;

    iModule = xHit.m_iModule;
    if ( pfDistance )
        *pfDistance = xHit.m_fDistance;
}

int Mireo_Module_System::FindNearestPolygonModule( const Mireo_Vector_3& xStart, const Mireo_Vector_3& xDirection )
{
    RayHit xHit = { MIREO_LOS_MAX_DISTANCE };
    for ( int iModule = 0; iModule < GetNumberOfModules(); ++iModule )
    {
        const Mireo_CollisionMesh* pxCMesh = GetCollisionMesh( iModule );
        if ( !MIREO_VERIFY( pxCMesh, "Null collision mesh" ) )
            continue;

        // The ray moves into the mesh's axes. Modules don't rotate, so the direction needs no
        // change.
        const Mireo_Vector_3 xLocalStart = xStart - GetModulePosition( iModule );
        float fToSphere;
        // A mesh whose bounding sphere begins beyond the nearest hit can't improve on it. With a
        // hit at 30, a sphere entered at 45 is skipped with all its polygons.
        if ( !Mireo_LOS::IntersectRaySphere( xLocalStart, xDirection, pxCMesh->m_xAABB.GetCentre(), pxCMesh->m_fBoundingRadius,
                                             &fToSphere ) ||
             fToSphere > xHit.m_fDistance )
            continue;

        for ( uint32_t uPoly = 0; uPoly < pxCMesh->GetNumberOfPolys(); ++uPoly )
        {
            if ( pxCMesh->IntersectPoly( uPoly, xLocalStart, xDirection, xHit.m_fDistance ) )
                xHit.m_iModule = iModule;
        }
    }
    return xHit.m_iModule;
}

void Mireo_Module_System::SetLOSModuleFilter( bool ( *pfnLeaveOut )( int iModule ) )
{
    // TraceLevel asks the filter, so it applies to LOSTest and FindModuleHitByRay but not to
    // FindNearestPolygonModule.
    s_pfnLOSModuleFilter = pfnLeaveOut;
}

Mireo_Module_System::RayHit Mireo_Module_System::TraceLevel( const Mireo_LOS_InputData& xRay, float fMaxDistance )
{
    MIREO_ASSERT( xRay.m_xDirection.MagnitudeSquared() != 0.0f, "direction is zero" );

    int aiContaining[MAX_CONTAINING_MODULES_FOR_LOS];
    int iNumContaining = 0;
    if ( s_bUseModuleLinksForLOS )
    {
        // With links in use, a ray that starts outside every module finds nothing to be linked to
        // and hits nothing. Modules beyond the sixteenth are reported and left out, which keeps
        // the array within bounds.
        ForEachModuleAt( xRay.m_xStart, [&]( int iModule ) {
            if ( MIREO_VERIFY( iNumContaining < MAX_CONTAINING_MODULES_FOR_LOS, "point in too many modules" ) )
                aiContaining[iNumContaining++] = iModule;
        } );
    }

    // One hit is carried through all the modules, so the order in which the tree gives them
    // doesn't matter.
    RayHit xHit = { fMaxDistance };
    s_xLevel.m_xModuleTree.TestRay( xRay, xHit.m_fDistance, [&]( int iModule ) {
        if ( s_pfnLOSModuleFilter && s_pfnLOSModuleFilter( iModule ) )
            return;
        const auto fnSeesModule = [&]( int iContaining ) { return IsModuleLinked( iContaining, iModule ); };
        if ( !s_bUseModuleLinksForLOS || std::any_of( aiContaining, aiContaining + iNumContaining, fnSeesModule ) )
            TraceModule( iModule, xRay, xHit );
    } );
    return xHit;
}

void Mireo_Module_System::TraceModule( int iModule, const Mireo_LOS_InputData& xRay, RayHit& xHit )
{
    const Mireo_Module& xModule = GetModule( iModule );
    const Mireo_Vector_3 xLocalStart = xRay.m_xStart - xModule.m_xPosition;
    // The tree's boxes are in world axes and take the ray as it is, while the mesh's polygons need
    // the local start.
    xModule.m_xPolygonTree.TestRay( xRay, xHit.m_fDistance, [&]( uint32_t uPoly ) {
        const Mireo_CollisionMesh& xMesh = *xModule.m_pxCollisionMesh; // only a module with a mesh has polygons in its tree
        const uint16_t usFlags = xMesh.GetPolyFlags( uPoly );
        if ( ( usFlags & MIREO_POLY_INVISIBLE_TO_RAYS ) && !xRay.m_bMeetsUnseen )
            return;

        // IntersectPoly works on a copy, because a hit from behind on a single-sided polygon
        // doesn't count. Written straight to xHit, such a hit at 40 would hide a proper one at 70.
        float fDistance = xHit.m_fDistance;
        bool bFrontFacing = false;
        if ( xMesh.IntersectPoly( uPoly, xLocalStart, xRay.m_xDirection, fDistance, &bFrontFacing ) &&
             ( bFrontFacing || ( usFlags & MIREO_POLY_DOUBLE_SIDED ) ) )
            xHit = { fDistance, iModule, uPoly };
    } );
}
