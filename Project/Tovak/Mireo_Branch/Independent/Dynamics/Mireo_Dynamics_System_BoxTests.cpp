// Axis-aligned boxes against triangles: every decision of the dynamics comes down to this. Touching counts.

#include "Dynamics/Mireo_Dynamics_System.h"

#include "Core/Mireo_LOS.h"

namespace
{
// The hit takes the plane's own coordinate, so that rounding can't put it outside.
template <int iAXIS>
bool Dynamics_EdgeCrossesFaces( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xEdge, const Mireo_AABB& xBox )
{
    if ( xEdge[iAXIS] == 0.0f )
        return false;

    for ( const float fPlane : { xBox.GetMin()[iAXIS], xBox.GetMax()[iAXIS] } )
    {
        const float fFraction = ( fPlane - xFrom[iAXIS] ) / xEdge[iAXIS];
        if ( !( fFraction >= 0.0f && fFraction <= 1.0f ) )
            continue;

        Mireo_Vector_3 xHit = xFrom + xEdge * fFraction;
        xHit[iAXIS] = fPlane;
        if ( xBox.ContainsPoint( xHit ) )
            return true;
    }
    return false;
}

bool Dynamics_EdgeCrossesBox( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo, const Mireo_AABB& xBox )
{
    const Mireo_Vector_3 xEdge = xTo - xFrom;
    return Dynamics_EdgeCrossesFaces<1>( xFrom, xEdge, xBox ) || Dynamics_EdgeCrossesFaces<0>( xFrom, xEdge, xBox ) ||
           Dynamics_EdgeCrossesFaces<2>( xFrom, xEdge, xBox );
}

// For a box that stands in the middle of a triangle: the diagonal from the corner furthest behind it to the one furthest in
// front.
bool Dynamics_DiagonalCrossesTriangle( const Mireo_CollisionTriangle& xTriangle, const Mireo_AABB& xBox )
{
    const Mireo_Vector_3& xNormal = xTriangle.m_xNormal;
    const int iFrontCorner = ( xNormal.x > 0.0f ) | ( xNormal.y > 0.0f ) << 1 | ( xNormal.z > 0.0f ) << 2;
    const Mireo_Vector_3 xBehind = xBox.GetCorner( ~iFrontCorner );
    const auto& [xA, xB, xC] = xTriangle.m_axVertex;
    const float fFraction = Mireo_LOS::IntersectRayTriangle( xBehind, xBox.GetCorner( iFrontCorner ) - xBehind, xA, xB, xC );
    return fFraction >= 0.0f && fFraction <= 1.0f;
}
}

MIREO_TRIANGLE_BOX_CLASS Mireo_Dynamics_System::ClassifyTriangleBox( const Mireo_CollisionTriangle& xTriangle,
                                                                     const Mireo_AABB& xBox )
{
    const auto& [xA, xB, xC] = xTriangle.m_axVertex;
    const auto fnBeyond = []( float fA, float fB, float fC, float fMin, float fMax ) {
        return std::max( { fA, fB, fC } ) < fMin || std::min( { fA, fB, fC } ) > fMax;
    };
    if ( fnBeyond( xA.x, xB.x, xC.x, xBox.MinX, xBox.MaxX ) || fnBeyond( xA.z, xB.z, xC.z, xBox.MinZ, xBox.MaxZ ) ||
         fnBeyond( xA.y, xB.y, xC.y, xBox.MinY, xBox.MaxY ) )
        return MIREO_TRIANGLE_OUTSIDE_BOX;

    const bool bVertexInside = xBox.ContainsPoint( xA ) || xBox.ContainsPoint( xB ) || xBox.ContainsPoint( xC );
    return bVertexInside ? MIREO_TRIANGLE_VERTEX_IN_BOX : MIREO_TRIANGLE_MAY_CROSS_BOX;
}

bool Mireo_Dynamics_System::TriangleIntersectsBox( const Mireo_CollisionTriangle& xTriangle, const Mireo_AABB& xBox )
{
    const auto& [xA, xB, xC] = xTriangle.m_axVertex;
    return Dynamics_DiagonalCrossesTriangle( xTriangle, xBox ) || Dynamics_EdgeCrossesBox( xC, xA, xBox ) ||
           Dynamics_EdgeCrossesBox( xB, xC, xBox ) || Dynamics_EdgeCrossesBox( xA, xB, xBox );
}

bool Mireo_Dynamics_System::TriangleMeetsBox( const Mireo_CollisionTriangle& xTriangle, const Mireo_AABB& xBox )
{
    const MIREO_TRIANGLE_BOX_CLASS eClass = ClassifyTriangleBox( xTriangle, xBox );
    return eClass == MIREO_TRIANGLE_VERTEX_IN_BOX ||
           ( eClass == MIREO_TRIANGLE_MAY_CROSS_BOX && TriangleIntersectsBox( xTriangle, xBox ) );
}

bool Mireo_Dynamics_System::AnyTriangleInBox( const Mireo_AABB& xBox )
{
    return std::ranges::any_of( GetGatheredTriangles(),
                                [&]( const Mireo_CollisionTriangle& xTriangle ) { return TriangleMeetsBox( xTriangle, xBox ); } );
}

bool Mireo_Dynamics_System::CollectTrianglesInBox( const Mireo_AABB& xBox, Mireo_Dynamics_CollisionInfo& xInfo )
{
    for ( const Mireo_CollisionTriangle& xTriangle : GetGatheredTriangles() )
    {
        if ( xInfo.m_iNumPolygons >= Mireo_Dynamics_CollisionInfo::MAX_POLYGONS )
            break;
        if ( std::abs( xTriangle.m_xNormal.y ) <= xInfo.m_fSteepnessLimit && TriangleMeetsBox( xTriangle, xBox ) )
            xInfo.m_axPolygons[xInfo.m_iNumPolygons++] = xTriangle;
    }
    return xInfo.m_iNumPolygons > 0;
}

bool Mireo_Dynamics_System::ObjectIntersectsBox( const Mireo_AABB& xBox, const Mireo_Dynamic_Object& xBlock )
{
    if ( !xBlock.GetWorldBox().Overlaps( xBox ) )
        return false;

    GetObjectTriangles( xBlock );
    return AnyTriangleInBox( xBox );
}
