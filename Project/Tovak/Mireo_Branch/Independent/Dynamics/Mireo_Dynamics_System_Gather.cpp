// Collects the obstacles and the triangles around the query box.

#include "Dynamics/Mireo_Dynamics_System.h"

#include "Core/Mireo_Assert.h"
#include "Rendering/Mireo_Module_System.h"

Mireo_CollisionTriangle Mireo_Dynamics_System::s_axCollisionPolys[MIREO_MAX_NUMBER_OF_COLLISION_POLYS];

int Mireo_Dynamics_System::GetLevelTrianglesInBox( const Mireo_AABB& xBox )
{
    s_xQueryBox = xBox;
    StartTriangleList();
    GatherLevelTriangles();
    return s_iNumberOfCollisionPolys;
}

int Mireo_Dynamics_System::GetLevelTrianglesForDecal( const Mireo_AABB& xBox )
{
    s_xQueryBox = xBox;
    StartTriangleList();
    GatherLevelPolygons( MIREO_POLY_NO_DYNAMICS | MIREO_POLY_BARRIER );
    GatherLevelPolygons( MIREO_POLY_BARRIER, MIREO_POLY_NO_DYNAMICS | MIREO_POLY_MARKED );
    return s_iNumberOfCollisionPolys;
}

int Mireo_Dynamics_System::GetObjectTriangles( const Mireo_Dynamic_Object& xBlock )
{
    StartTriangleList();
    AddShapeTriangles( xBlock, &xBlock.GetOrientation() );
    return s_iNumberOfCollisionPolys;
}

void Mireo_Dynamics_System::FillStaticList( const Mireo_Dynamic_Object& xBlock )
{
    BuildStaticObjectTree();
    s_xStaticList.m_iCount = 0;
    s_xStaticTree.TestTouchingBox( s_xQueryBox, [&]( uint16_t usEntry ) {
        const Mireo_Dynamic_Object& xOther = *s_apxStaticTreeBlocks[usEntry];
        return !IsSolidTo( xOther, xBlock ) || !SharesLayer( xOther, xBlock ) ||
               MIREO_VERIFY( s_xStaticList.Add( xOther ),
                             "Static object collision list is full. Increase MIREO_MAX_NUMBER_OF_COLLISION_OBJECTS." );
    } );
}

void Mireo_Dynamics_System::FillStaticListAll()
{
    FillStaticList( Mireo_Dynamic_Object() );
}

void Mireo_Dynamics_System::FillExternalList( const Mireo_Dynamic_Object& xBlock )
{
    s_xExternalList.m_iCount = 0;
    ForEachExternal( xBlock, []( const Mireo_Dynamic_Object& xOther ) {
        return !xOther.GetWorldBox().Overlaps( s_xQueryBox ) ||
               MIREO_VERIFY( s_xExternalList.Add( xOther ), "External control object collision list is full!" );
    } );
}

void Mireo_Dynamics_System::FillExternalListAll()
{
    FillExternalList( Mireo_Dynamic_Object() );
}

void Mireo_Dynamics_System::EmptyObjectLists()
{
    s_xStaticList.m_iCount = 0;
    s_xExternalList.m_iCount = 0;
}

void Mireo_Dynamics_System::StartTriangleList()
{
    s_iNumberOfCollisionPolys = 0;
    s_uFirstBodyTriangle = MIREO_MAX_NUMBER_OF_COLLISION_POLYS;
}

void Mireo_Dynamics_System::GatherLevelTriangles()
{
    const bool bPassesBarriers = s_pxCurrentObject && s_pxCurrentObject->m_bSkipFlaggedPolys;
    GatherLevelPolygons( bPassesBarriers ? MIREO_POLY_NO_DYNAMICS | MIREO_POLY_BARRIER : MIREO_POLY_NO_DYNAMICS );
}

void Mireo_Dynamics_System::GatherStaticListTriangles()
{
    GatherListTriangles( s_xStaticList );
}

void Mireo_Dynamics_System::GatherExternalListTriangles()
{
    GatherListTriangles( s_xExternalList );
}

void Mireo_Dynamics_System::GatherMoverTriangles()
{
    s_xMoverPool.ForEach( []( const Mireo_DynamicBlock_Mover& xMover ) {
        if ( !xMover.m_bIgnore && xMover.GetWorldBox().Overlaps( s_xQueryBox ) )
            AddShapeTriangles( xMover, nullptr );
    } );
}

void Mireo_Dynamics_System::GatherDynamicTriangles( const Mireo_Dynamic_Object& xBlock )
{
    s_uFirstBodyTriangle = s_iNumberOfCollisionPolys;
    ForEachDynamic( xBlock, []( const Mireo_Dynamic_Object& xOther ) {
        if ( xOther.GetWorldBox().Overlaps( s_xQueryBox ) )
            AddShapeTriangles( xOther, nullptr );
        return true;
    } );
}

// Starts the list with all that the dynamics never move.
void Mireo_Dynamics_System::GatherFixedTriangles()
{
    StartTriangleList();
    GatherLevelTriangles();
    GatherStaticListTriangles();
    GatherExternalListTriangles();
}

void Mireo_Dynamics_System::GatherLevelPolygons( uint16_t usSkippedFlags, uint16_t usNeededFlags )
{
    Mireo_Module_System::QueryModuleTree( s_xQueryBox, [&]( uint16_t usModule ) {
        const Mireo_Module& xModule = Mireo_Module_System::GetModule( usModule );
        const Mireo_CollisionMesh* pxCMesh = xModule.m_pxCollisionMesh.get();
        if ( !MIREO_VERIFY( pxCMesh, "Null collision mesh" ) || pxCMesh->GetNumberOfPolys() == 0 )
            return true;

        return Mireo_Module_System::QueryModulePolygonTree( usModule, s_xQueryBox, [&]( uint16_t usPoly ) {
            const uint16_t usFlags = pxCMesh->GetPolyFlags( usPoly );
            return ( usFlags & usSkippedFlags ) || ( ~usFlags & usNeededFlags ) || AddModulePolygon( xModule, usPoly );
        } );
    } );
}

// False when the list is full.
bool Mireo_Dynamics_System::AddModulePolygon( const Mireo_Module& xModule, uint32_t uPoly )
{
    const Mireo_CollisionMesh& xMesh = *xModule.m_pxCollisionMesh;
    std::array<Mireo_Vector_3, 4> axVertices = {};
    const bool bQuad = xMesh.GetPolyVertices( uPoly, axVertices ) == 4;
    for ( Mireo_Vector_3& xVertex : axVertices )
        xVertex += xModule.m_xPosition;

    const bool bDoubleSided = xMesh.GetPolyFlags( uPoly ) & MIREO_POLY_DOUBLE_SIDED;
    const auto fnAddSides = [&]( Mireo_CollisionTriangle xTriangle ) {
        if ( !AddTriangle( xTriangle ) )
            return false;
        xTriangle.m_xNormal = -xTriangle.m_xNormal;
        return !bDoubleSided || AddTriangle( xTriangle );
    };
    const auto& [xA, xB, xC, xD] = axVertices;
    return fnAddSides( { { xA, xB, xC }, xMesh.GetPolyNormal( uPoly ) } ) &&
           ( !bQuad || fnAddSides( Mireo_CollisionTriangle::FromVertices( xC, xD, xA ) ) );
}

void Mireo_Dynamics_System::GatherListTriangles( const ObjectList& xList )
{
    for ( const Mireo_Dynamic_Object* pxBlock : std::span( xList.m_apxBlocks ).first( xList.m_iCount ) )
    {
        if ( pxBlock->GetWorldBox().Overlaps( s_xQueryBox ) )
            AddShapeTriangles( *pxBlock, pxBlock->m_bRotatedBounds ? &pxBlock->GetOrientation() : nullptr );
    }
}

void Mireo_Dynamics_System::AddShapeTriangles( const Mireo_Dynamic_Object& xBlock, const Mireo_Matrix_3x3* pxOrientation )
{
    const Mireo_Collision_Object* pxShape = xBlock.GetCollisionObject();
    if ( !pxShape )
        return;

    const std::span<Mireo_CollisionTriangle> axRoom = std::span( s_axCollisionPolys ).subspan( s_iNumberOfCollisionPolys );
    s_iNumberOfCollisionPolys +=
        xBlock.m_bOwnPolygons ? pxShape->GetPolygons( axRoom, xBlock.GetPosition(), pxOrientation )
                              : pxShape->Mireo_Collision_Object::GetPolygons( axRoom, xBlock.GetPosition(), pxOrientation );
    CheckRoomForTriangles();
}

bool Mireo_Dynamics_System::AddTriangle( const Mireo_CollisionTriangle& xTriangle )
{
    if ( !CheckRoomForTriangles() )
        return false;

    s_axCollisionPolys[s_iNumberOfCollisionPolys++] = xTriangle;
    return true;
}

bool Mireo_Dynamics_System::CheckRoomForTriangles()
{
    return MIREO_VERIFY( s_iNumberOfCollisionPolys < MIREO_MAX_NUMBER_OF_COLLISION_POLYS, "Collision triangle list is full" );
}
