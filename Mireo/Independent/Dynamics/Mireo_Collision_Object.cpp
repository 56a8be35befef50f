/*
 * Answers for a box in its owner's frame: GetPolygons places the corners in the world and makes
 * triangles of them, while LOSTest takes the ray into the box's frame instead. TraceToBox rejects
 * rays by the bounding sphere before it tests the box, which relies on a radius that fits; the
 * setters therefore renew it when they change the box.
 */
#include "Dynamics/Mireo_Collision_Object.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LOS.h"

namespace
{
constexpr float COLLISION_MINIMUM_EXTENT = 0.001f;
constexpr float COLLISION_PANEL_HALF_THICKNESS = 0.025f;

// Corners as Mireo_AABB::GetCorner numbers them, wound so that the normals point outwards.
// clang-format off
constexpr int s_aaiBoxTriangleCorners[Mireo_Collision_Object::NUMBER_OF_BOX_TRIANGLES][3] =
{
    { 0, 1, 5 }, { 4, 0, 5 }, // MinY
    { 1, 3, 7 }, { 5, 1, 7 }, // MaxX
    { 0, 2, 3 }, { 1, 0, 3 }, // MinZ
    { 6, 7, 3 }, { 2, 6, 3 }, // MaxY
    { 0, 4, 6 }, { 2, 0, 6 }, // MinX
    { 4, 5, 7 }, { 6, 4, 7 }, // MaxZ
};
// clang-format on
}

int Mireo_Collision_Object::GetPolygons( std::span<Mireo_CollisionTriangle> axOut, const Mireo_Vector_3& xPosition,
                                         const Mireo_Matrix_3x3* pxOrientation ) const
{
    Mireo_Vector_3 axCorners[8];
    for ( int iCorner = 0; iCorner < 8; ++iCorner )
        axCorners[iCorner] = Place( m_xAABB.GetCorner( iCorner ), xPosition, pxOrientation );

    const int iCount = static_cast<int>( std::min<size_t>( axOut.size(), NUMBER_OF_BOX_TRIANGLES ) );
    for ( int iTriangle = 0; iTriangle < iCount; ++iTriangle )
    {
        // The first row, 0, 1, 5, has edges along +x and +x+z, whose cross product points to -y,
        // out of the MinY face. Swapping two corners would turn the normal inwards.
        const auto [iA, iB, iC] = s_aaiBoxTriangleCorners[iTriangle];
        axOut[iTriangle] = Mireo_CollisionTriangle::FromVertices( axCorners[iA], axCorners[iB], axCorners[iC] );
    }
    return iCount;
}

bool Mireo_Collision_Object::LOSTest( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation,
                                      const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput ) const
{
    LocalRay xRay;
    // The distance already in the output is the limit, so shapes tested one after another with the
    // same output leave the nearest hit, and a miss leaves it untouched.
    if ( !TraceToBox( xPosition, xOrientation, xInput, xOutput.m_fDistanceToIntersection, xRay ) )
        return false;

    // The normal is in the box's frame and needs turning; the distance doesn't, as a rotation
    // keeps lengths.
    RecordHit( xOutput, xRay.m_fBoxDistance, xOrientation * xRay.m_xBoxNormal, m_usPolyFlags, m_sMaterialID );
    return true;
}

void Mireo_Collision_Object::SetAABB( const Mireo_AABB& xBox )
{
    m_xAABB = xBox;
    // Before the radius, which has to include the added thickness.
    ApplyMinimumExtent();
    UpdateBoundingRadius();
}

bool Mireo_Collision_Object::SetPanelSize( float fWidth, float fHeight )
{
    if ( fWidth == m_xAABB.MaxX && fHeight == m_xAABB.MaxY )
        return false;

    m_xAABB.MaxX = fWidth;
    m_xAABB.MaxY = fHeight;
    UpdateBoundingRadius();
    return true;
}

void Mireo_Collision_Object::SetHeight( float fHeight )
{
    MIREO_ASSERT( fHeight >= 0.0f, "Negative height" );
    SetPanelSize( m_xAABB.MaxX, fHeight );
}

void Mireo_Collision_Object::ApplyMinimumExtent()
{
    Mireo_Vector_3 xMax = m_xAABB.GetMax();
    for ( int iAxis = 0; iAxis < 3; ++iAxis )
    {
        // Exact equality only: a side from 2 to 2 becomes 2 to 2.001, with the minimum in place.
        if ( xMax[iAxis] == m_xAABB.GetMin()[iAxis] )
            xMax[iAxis] += COLLISION_MINIMUM_EXTENT;
    }
    m_xAABB = Mireo_AABB::FromMinMax( m_xAABB.GetMin(), xMax );
}

bool Mireo_Collision_Object::TraceToBox( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation,
                                         const Mireo_LOS_InputData& xInput, float fNearest, LocalRay& xRay ) const
{
    if ( m_usPolyFlags & MIREO_POLY_INVISIBLE_TO_RAYS )
        return false;

    const Mireo_Vector_3 xCentre = Place( m_xAABB.GetCentre(), xPosition, &xOrientation );
    float fToSphere;
    // The sphere encloses the box, so a ray that misses it, or reaches it no sooner than fNearest,
    // can't have a nearer hit in the box.
    if ( !Mireo_LOS::IntersectRaySphere( xInput.m_xStart, xInput.m_xDirection, xCentre, m_fBoundingRadius, &fToSphere ) ||
         fToSphere >= fNearest )
        return false;

    // The start is a point, so it is moved and then turned; the direction is only turned.
    xRay.m_xStart = xOrientation.InverseRotate( xInput.m_xStart - xPosition );
    xRay.m_xDirection = xOrientation.InverseRotate( xInput.m_xDirection );
    return Mireo_LOS::IntersectSegmentBox( m_xAABB, xRay.m_xStart, xRay.m_xDirection, &xRay.m_fBoxDistance, nullptr, nullptr,
                                           &xRay.m_xBoxNormal ) &&
           xRay.m_fBoxDistance < fNearest;
}

void Mireo_Collision_Object::RecordHit( Mireo_LOS_OutputData& xOutput, float fDistance, const Mireo_Vector_3& xNormal,
                                        uint16_t usPolyFlags, int16_t sMaterialID )
{
    xOutput.m_fDistanceToIntersection = fDistance;
    // Clears what an earlier hit with a bone or an attachment may have left in the output.
    xOutput.m_iHitBoneID = -1;
    xOutput.m_pxHitAttachment = nullptr;
    xOutput.m_sMaterialID = sMaterialID;
    xOutput.m_usPolyFlags = usPolyFlags;
    xOutput.m_xHitNormal = xNormal;
}

Mireo_Vector_3 Mireo_Collision_Object::Place( const Mireo_Vector_3& xPoint, const Mireo_Vector_3& xPosition,
                                              const Mireo_Matrix_3x3* pxOrientation )
{
    return ( pxOrientation ? *pxOrientation * xPoint : xPoint ) + xPosition;
}

void Mireo_Collision_Object::UpdateBoundingRadius()
{
    // Half the diagonal: a box of 2 by 4 by 4 gives 3.
    m_fBoundingRadius = ( m_xAABB.GetSize() * 0.5f ).Magnitude();
}

Mireo_Collision_Panel::Mireo_Collision_Panel( float fWidth, float fHeight )
{
    // Sets the origin corner and the thickness of 0.05 first, since SetPanelSize moves only the
    // far x and y sides.
    SetAABB( { 0.0f, 0.0f, 0.0f, 0.0f, -COLLISION_PANEL_HALF_THICKNESS, COLLISION_PANEL_HALF_THICKNESS } );
    SetPanelSize( fWidth, fHeight );
}
