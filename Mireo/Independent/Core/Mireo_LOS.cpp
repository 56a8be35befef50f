/*
 * Finds where rays meet simple shapes and answers line-of-sight queries for the engine. The three
 * intersection routines depend on nothing but their arguments, while the queries write to the one
 * static record and return a reference to it. TestStaticLOS clears that record and lets the level
 * fill it. TestLOS runs it first and then hands the same record to the entities, and FindGround
 * runs it with a vertical ray, so a reference kept from an earlier query shows the newest answer.
 */
#include "Core/Mireo_LOS.h"

#include "Core/Mireo_Assert.h"
#include "Entity/Mireo_Entity_System.h"
#include "Rendering/Mireo_Module_System.h"

namespace
{
constexpr float LOS_PARALLEL_DETERMINANT = 0.00001f; // below it the ray counts as lying in the triangle's plane

Mireo_LOS_OutputData s_xLOSResult;

// Makes an output optional: a caller passes null for what it does not need.
template <class T> void LOS_Store( T* pxOut, const T& xValue )
{
    if ( pxOut )
        *pxOut = xValue;
}
}

// Projects the centre onto the ray and compares its distance from the ray with the radius. From
// the origin along z, with a centre at (0, 3, 10) and radius 5, the centre lies 10 along and 3 off
// the ray. Half the chord is sqrt(25 - 9) = 4, so the entry is at 6. A direction that is not a
// unit vector spoils both the projection and the subtraction below.
bool Mireo_LOS::IntersectRaySphere( const Mireo_Vector_3& xOrigin, const Mireo_Vector_3& xDirection,
                                    const Mireo_Vector_3& xCentre, float fRadius, float* pfEntryDistance )
{
    const Mireo_Vector_3 xToCentre = xCentre - xOrigin;
    const float fAlongRay = Mireo_Vector_3::DotProduct( xToCentre, xDirection );
    const float fDistanceSquared = xToCentre.MagnitudeSquared();
    const float fRadiusSquared = fRadius * fRadius;
    const bool bStartsOutside = fDistanceSquared > fRadiusSquared;
    // A centre behind the origin means a miss only from outside; from inside, the ray hits in
    // whatever direction it points.
    if ( fAlongRay < 0.0f && bStartsOutside )
        return false;

    const float fOffRaySquared = fDistanceSquared - fAlongRay * fAlongRay;
    if ( fOffRaySquared > fRadiusSquared )
        return false;

    if ( pfEntryDistance )
        *pfEntryDistance = bStartsOutside ? fAlongRay - std::sqrt( fRadiusSquared - fOffRaySquared ) : 0.0f;
    return true;
}

// Solves origin + t * direction = A + U * edge1 + V * edge2 for t, U and V by Cramer's rule, and
// leaves as soon as one of them rules the hit out.
float Mireo_LOS::IntersectRayTriangle( const Mireo_Vector_3& xOrigin, const Mireo_Vector_3& xDirection, const Mireo_Vector_3& xA,
                                       const Mireo_Vector_3& xB, const Mireo_Vector_3& xC, bool* pbFrontFacing )
{
    const Mireo_Vector_3 xEdge1 = xB - xA;
    const Mireo_Vector_3 xEdge2 = xC - xA;
    const Mireo_Vector_3 xP = Mireo_Vector_3::CrossProduct( xDirection, xEdge2 );
    const float fDeterminant = Mireo_Vector_3::DotProduct( xEdge1, xP );
    // Only the size is compared, not the sign, so triangles are hit from behind as well. The test
    // also keeps the division below away from zero.
    if ( std::abs( fDeterminant ) < LOS_PARALLEL_DETERMINANT )
        return MIREO_LOS_MAX_DISTANCE;

    // U and V are the hit's coordinates along the two edges. The tests are written so that "not a number" misses.
    const float fInverse = 1.0f / fDeterminant;
    const Mireo_Vector_3 xFromA = xOrigin - xA;
    const float fU = Mireo_Vector_3::DotProduct( xFromA, xP ) * fInverse;
    if ( !( fU >= 0.0f && fU <= 1.0f ) )
        return MIREO_LOS_MAX_DISTANCE;

    const Mireo_Vector_3 xQ = Mireo_Vector_3::CrossProduct( xFromA, xEdge1 );
    const float fV = Mireo_Vector_3::DotProduct( xDirection, xQ ) * fInverse;
    // The sum cuts the parallelogram of the two edges down to the triangle: U = 0.7 and V = 0.6
    // are each in range, but 1.3 lies beyond the edge from B to C.
    if ( !( fV >= 0.0f && fU + fV <= 1.0f ) )
        return MIREO_LOS_MAX_DISTANCE;

    // The determinant is positive when the ray runs against the front normal. The flag is written
    // on a hit only.
    LOS_Store( pbFrontFacing, fDeterminant > 0.0f );
    return Mireo_Vector_3::DotProduct( xEdge2, xQ ) * fInverse;
}

// Looks for the one face by which the ray can enter, then checks that the point on its plane lies
// in the box. For a box from 0 to 10 on each axis, an origin of (-5, -2, 5) and a direction of (1,
// 1, 0), the x plane is reached at 5 and the y plane at 2, so x decides and the hit is (0, 3, 5).
// No maximum length enters the test.
bool Mireo_LOS::IntersectSegmentBox( const Mireo_AABB& xBox, const Mireo_Vector_3& xOrigin, const Mireo_Vector_3& xDirection,
                                     float* pfDistance, Mireo_Vector_3* pxHitPoint, bool* pbInside, Mireo_Vector_3* pxNormal )
{
    const Mireo_Vector_3 xMin = xBox.GetMin();
    const Mireo_Vector_3 xMax = xBox.GetMax();

    // Of the planes that face the origin, the ray can enter only through the one that it reaches last.
    int iEntryAxis = -1;
    float fDistance = 0.0f;
    float fEntryPlane = 0.0f;
    for ( int iAxis = 0; iAxis < 3; ++iAxis )
    {
        const bool bBelow = xOrigin[iAxis] < xMin[iAxis];
        if ( !bBelow && xOrigin[iAxis] <= xMax[iAxis] )
            continue;
        // Outside on this axis and moving away or parallel, the ray never gets to the box. This
        // also leaves no zero divisor for the division below.
        if ( bBelow ? xDirection[iAxis] <= 0.0f : xDirection[iAxis] >= 0.0f )
            return false;

        const float fPlane = bBelow ? xMin[iAxis] : xMax[iAxis];
        const float fToPlane = ( fPlane - xOrigin[iAxis] ) / xDirection[iAxis];
        if ( iEntryAxis < 0 || fToPlane > fDistance )
        {
            iEntryAxis = iAxis;
            fDistance = fToPlane;
            fEntryPlane = fPlane;
        }
    }

    const bool bInside = iEntryAxis < 0;
    Mireo_Vector_3 xHitPoint = xOrigin;
    Mireo_Vector_3 xNormal = {};
    if ( !bInside )
    {
        MIREO_ASSERT( fDistance > 0.0f, "Impossible value" );
        xHitPoint += xDirection * fDistance;
        // Multiplying may round to a point just off the plane, which ContainsPoint would then
        // reject, so the exact plane is put in.
        xHitPoint[iEntryAxis] = fEntryPlane;
        if ( !xBox.ContainsPoint( xHitPoint ) )
            return false;
        xNormal[iEntryAxis] = xDirection[iEntryAxis] > 0.0f ? -1.0f : 1.0f;
    }

    // Reached on a hit only: after a miss the caller's variables keep what they held.
    LOS_Store( pfDistance, fDistance );
    LOS_Store( pxHitPoint, xHitPoint );
    LOS_Store( pbInside, bInside );
    LOS_Store( pxNormal, xNormal );
    return true;
}

const Mireo_LOS_OutputData& Mireo_LOS::TestLOS( const Mireo_LOS_InputData& xInput )
{
    TestStaticLOS( xInput );
    Mireo_Entity_System::LineCheckAllEntities( xInput, s_xLOSResult );
    // The entities are tested against the level's distance, so an entity in the record is nearer
    // than the level and the flag from the first test no longer holds.
    if ( s_xLOSResult.m_uHitEntity != 0 )
        s_xLOSResult.m_bHitWorld = false;
    return s_xLOSResult;
}

const Mireo_LOS_OutputData& Mireo_LOS::TestStaticLOS( const Mireo_LOS_InputData& xInput )
{
    // Only the distance is given; the other fields return to their defaults, so no entity or bone
    // of the last query is left over.
    s_xLOSResult = { xInput.m_fMaxLength };
    s_xLOSResult.m_bHitWorld = Mireo_Module_System::IsInitialised() && Mireo_Module_System::LOSTest( xInput, s_xLOSResult );
    return s_xLOSResult;
}

const Mireo_LOS_OutputData& Mireo_LOS::FindGround( const Mireo_Vector_3& xPoint, float fLift, float fLength )
{
    constexpr Mireo_Vector_3 DOWN = { 0.0f, 1.0f, 0.0f };
    TestStaticLOS( { .m_xStart = xPoint - DOWN * fLift, .m_xDirection = DOWN, .m_fMaxLength = fLength } );
    // Measures from the point again instead of from the lifted start. With the point at y = 10, a
    // lift of 2 and ground at y = 13, the ray starts at 8 and finds 5, which becomes 3. Ground
    // above the point gives a negative distance. The length also counts from the lifted start, so
    // the ray reaches fLength - fLift below the point.
    s_xLOSResult.m_fDistanceToIntersection -= fLift;
    return s_xLOSResult;
}
