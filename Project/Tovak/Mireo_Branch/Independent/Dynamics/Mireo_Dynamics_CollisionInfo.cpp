#include "Dynamics/Mireo_Dynamics_CollisionInfo.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LOS.h"

const Mireo_CollisionTriangle& Mireo_Dynamics_CollisionInfo::GetPolygon( int iPoly ) const
{
    static constexpr Mireo_CollisionTriangle s_xNone = {};
    return MIREO_VERIFY( iPoly >= 0 && iPoly < m_iNumPolygons, "Invalid poly index" ) ? m_axPolygons[iPoly] : s_xNone;
}

bool Mireo_Dynamics_CollisionInfo::IsLineClear( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo, float fOffset ) const
{
    Mireo_Vector_3 xOffWall = GetPolygon( 0 ).m_xNormal.Horizontal();
    if ( xOffWall.Normalise() == 0.0f )
        return false;

    const Mireo_Vector_3 xStart = xFrom + xOffWall * fOffset;
    Mireo_Vector_3 xDirection = ( xTo - xStart ).Horizontal();
    if ( xDirection.Normalise() == 0.0f )
        return false;

    return std::ranges::none_of( GetPolygons(), [&]( const Mireo_CollisionTriangle& xTriangle ) {
        const auto& [xA, xB, xC] = xTriangle.m_axVertex;
        const float fDistance = Mireo_LOS::IntersectRayTriangle( xStart, xDirection, xA, xB, xC );
        return fDistance >= 0.0f && fDistance < MIREO_LOS_MAX_DISTANCE;
    } );
}
