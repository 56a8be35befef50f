#pragma once

// Maths beyond the value types: distances to boxes, orientations from directions, random numbers and directions.
// Whatever is random draws from the main generator of Mireo_Random. Angles are radians; the larger bound of a pair comes first.

#include "Core/Mireo_Maths.h"

#include <algorithm>

class Mireo_Platform_Maths
{
public:
    static float RandomUnit();     // from 0 to below 1
    static float RandomGaussian(); // mean 0, deviation 1; made in pairs, so every second call draws nothing

    static Mireo_Vector_2 RandomVectorInSegment( const Mireo_Vector_2& xDirection, float fMaxAngle, float fMinAngle,
                                                 float fMaxLength, float fMinLength );

    // 0 for boxes that overlap, and for a point inside.
    static constexpr float BoxDistanceSquared( const Mireo_AABB& xA, const Mireo_AABB& xB )
    {
        const Mireo_Vector_3 xGap = { std::max( std::max( xA.MinX - xB.MaxX, xB.MinX - xA.MaxX ), 0.0f ),
                                      std::max( std::max( xA.MinY - xB.MaxY, xB.MinY - xA.MaxY ), 0.0f ),
                                      std::max( std::max( xA.MinZ - xB.MaxZ, xB.MinZ - xA.MaxZ ), 0.0f ) };
        return xGap.MagnitudeSquared();
    }
    static constexpr float DistanceSquaredToBox( const Mireo_AABB& xBox, const Mireo_Vector_3& xPoint )
    {
        return BoxDistanceSquared( xBox, Mireo_AABB::FromMinMax( xPoint, xPoint ) );
    }

    // The box around xBox when that is turned about the origin.
    static Mireo_AABB TransformBoundingBox( const Mireo_AABB& xBox, const Mireo_Matrix_3x3& xMatrix );

    // Looks along the direction, of any length, without roll. No direction gives the identity.
    static Mireo_Matrix_3x3 MatrixFromDirection( const Mireo_Vector_3& xDirection );

    static constexpr Mireo_Matrix_3x3 MatrixFromValues( float f00, float f01, float f02, float f10, float f11, float f12,
                                                        float f20, float f21, float f22 )
    {
        return { { { f00, f01, f02 }, { f10, f11, f12 }, { f20, f21, f22 } } };
    }
};

// A unit vector, turned from xDirection to either side by an angle between the two.
Mireo_Vector_2 ChooseRandomDirectionInSegment( const Mireo_Vector_2& xDirection, float fMaxAngle, float fMinAngle );

// A unit vector, evenly spread over the band of the sphere between the two angles from xDirection.
Mireo_Vector_3 ChooseRandomDirectionInCone( const Mireo_Vector_3& xDirection, float fMaxAngle, float fMinAngle );
Mireo_Vector_3 ChooseRandomVectorInCone( const Mireo_Vector_3& xDirection, float fMaxAngle, float fMinAngle, float fMaxLength,
                                         float fMinLength );
