/*
 * Builds a triangle's normal from its winding, and finds by bisection how far a box has to move to
 * leave the triangle.
 */
#include "Dynamics/Mireo_CollisionTriangle.h"

#include "Dynamics/Mireo_Dynamics_System.h"

Mireo_Vector_3 Mireo_CollisionTriangle::CalculateNormal( const Mireo_Vector_3& xA, const Mireo_Vector_3& xB,
                                                         const Mireo_Vector_3& xC )
{
    return Mireo_Vector_3::CrossProduct( xB - xA, xC - xA ).Normalised();
}

float Mireo_CollisionTriangle::FindExitDistance( const Mireo_Vector_3& xPosition, const Mireo_Collision_Object& xShape,
                                                 const Mireo_Vector_3& xDirection, float fMaxDistance ) const
{
    constexpr int HALVINGS = 8;

    float fStillInside = 0.0f;
    float fClear = fMaxDistance;
    // Takes 0 as inside and fMaxDistance as clear without testing either. For 1 metre and an exit
    // at 0.3 it tries 0.5, 0.25, 0.375 and so on; if no tried place is clear, the result nears
    // fMaxDistance.
    for ( int iHalving = 0; iHalving < HALVINGS; ++iHalving )
    {
        const float fMiddle = ( fStillInside + fClear ) * 0.5f;
        Mireo_AABB xBox = xShape.m_xAABB;
        xBox.Translate( xPosition + xDirection * fMiddle );
        ( Mireo_Dynamics_System::TriangleMeetsBox( *this, xBox ) ? fStillInside : fClear ) = fMiddle;
    }
    return ( fStillInside + fClear ) * 0.5f;
}
