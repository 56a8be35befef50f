#pragma once

#include "Core/Mireo_Maths.h"

#include <algorithm>

class Mireo_Collision_Object;

// The unit of every triangle list of the collision code. World axes; the normal has unit length, or is zero when the triangle
// has no area.
struct Mireo_CollisionTriangle
{
    static Mireo_Vector_3 CalculateNormal( const Mireo_Vector_3& xA, const Mireo_Vector_3& xB, const Mireo_Vector_3& xC );
    static Mireo_CollisionTriangle FromVertices( const Mireo_Vector_3& xA, const Mireo_Vector_3& xB, const Mireo_Vector_3& xC )
    {
        return { { xA, xB, xC }, CalculateNormal( xA, xB, xC ) };
    }

    // Of its plane; negative behind it.
    float GetDistanceInFront( const Mireo_Vector_3& xPoint ) const
    {
        return Mireo_Vector_3::DotProduct( xPoint - m_axVertex[0], m_xNormal );
    }
    float GetTopY() const { return std::min( { m_axVertex[0].y, m_axVertex[1].y, m_axVertex[2].y } ); }

    // How far a shape that meets this triangle must move along the direction to be clear of it, to a 256th of fMaxDistance.
    float FindExitDistance( const Mireo_Vector_3& xPosition, const Mireo_Collision_Object& xShape,
                            const Mireo_Vector_3& xDirection, float fMaxDistance ) const;

    Mireo_Vector_3 m_axVertex[3];
    Mireo_Vector_3 m_xNormal;
};
