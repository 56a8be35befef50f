#pragma once

// Rays against spheres, triangles and boxes, and the engine's line-of-sight queries. Distances are measured in lengths of the
// direction. The queries answer in one shared record: read it before the next one. Main thread only.

#include "Core/Mireo_LOS_Data.h"
#include "Core/Mireo_Maths.h"

class Mireo_LOS
{
public:
    // The direction is a unit vector. The entry distance is 0 from inside.
    static bool IntersectRaySphere( const Mireo_Vector_3& xOrigin, const Mireo_Vector_3& xDirection,
                                    const Mireo_Vector_3& xCentre, float fRadius, float* pfEntryDistance = nullptr );

    // MIREO_LOS_MAX_DISTANCE for a miss, negative for a triangle behind the origin. The front is where (B - A) x (C - A) points.
    static float IntersectRayTriangle( const Mireo_Vector_3& xOrigin, const Mireo_Vector_3& xDirection, const Mireo_Vector_3& xA,
                                       const Mireo_Vector_3& xB, const Mireo_Vector_3& xC, bool* pbFrontFacing = nullptr );

    // From inside the box the hit is the origin itself, and its normal is zero.
    static bool IntersectSegmentBox( const Mireo_AABB& xBox, const Mireo_Vector_3& xOrigin, const Mireo_Vector_3& xDirection,
                                     float* pfDistance, Mireo_Vector_3* pxHitPoint = nullptr, bool* pbInside = nullptr,
                                     Mireo_Vector_3* pxNormal = nullptr );

    // The level and the entities; m_bHitWorld says that the level was hit nearest.
    static const Mireo_LOS_OutputData& TestLOS( const Mireo_LOS_InputData& xInput );

    // The level alone.
    static const Mireo_LOS_OutputData& TestStaticLOS( const Mireo_LOS_InputData& xInput );

    // The same straight down, over so many metres, from so far above a point. The answer's distance is the point's own.
    static const Mireo_LOS_OutputData& FindGround( const Mireo_Vector_3& xPoint, float fLift = 0.0f,
                                                   float fLength = MIREO_LOS_MAX_DISTANCE );
};
