#pragma once

// The shape of a physical thing: a box in its owner's frame. It gives its triangles to the dynamics and answers rays, wherever
// the caller places it, so many things can share one.

#include "Core/Mireo_LOS_Data.h"
#include "Core/Mireo_Maths.h"
#include "Dynamics/Mireo_CollisionTriangle.h"

#include <cstdint>
#include <span>

// Stored in files.
enum MIREO_POLY_FLAG : uint16_t
{
    MIREO_POLY_NO_DYNAMICS = 0x20,   // bodies pass through
    MIREO_POLY_NO_LOS = 0x40,        // rays pass through
    MIREO_POLY_BARRIER = 0x200,      // rays pass through, and so do bodies with m_bSkipFlaggedPolys; takes no decals
    MIREO_POLY_DOUBLE_SIDED = 0x400, // of the level: its back is as solid as its front
    MIREO_POLY_MARKED = 0x2000       // of the level: takes decals though bodies pass through
};
inline constexpr uint16_t MIREO_POLY_INVISIBLE_TO_RAYS = MIREO_POLY_NO_LOS | MIREO_POLY_BARRIER;

class Mireo_Collision_Object
{
public:
    static constexpr int NUMBER_OF_BOX_TRIANGLES = 12;

    virtual ~Mireo_Collision_Object() = default;

    // Writes as many triangles of the placed shape as there is room for, and returns their number. No orientation: unrotated.
    virtual int GetPolygons( std::span<Mireo_CollisionTriangle> axOut, const Mireo_Vector_3& xPosition,
                             const Mireo_Matrix_3x3* pxOrientation ) const;

    // True for a hit nearer than the one that the output holds. Writes all of it but m_bHitWorld and m_uHitEntity.
    virtual bool LOSTest( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation,
                          const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput ) const;

    void SetAABB( const Mireo_AABB& xBox );
    bool SetPanelSize( float fWidth, float fHeight ); // true when that is a change
    void SetHeight( float fHeight );
    void ApplyMinimumExtent(); // gives a flat axis of the box a little thickness; leaves the radius

    Mireo_AABB m_xAABB = {};        // change it through the setters, which keep the radius
    float m_fBoundingRadius = 0.0f; // around the centre of the box
    uint16_t m_usPolyFlags = 0;
    int16_t m_sMaterialID = MIREO_MATERIAL_NONE;

protected:
    // A ray in the shape's own frame, and where it enters the box.
    struct LocalRay
    {
        Mireo_Vector_3 m_xStart, m_xDirection, m_xBoxNormal;
        float m_fBoxDistance;
    };

    // False when the shape lets rays through, or this one doesn't reach the box before fNearest.
    bool TraceToBox( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation, const Mireo_LOS_InputData& xInput,
                     float fNearest, LocalRay& xRay ) const;
    static void RecordHit( Mireo_LOS_OutputData& xOutput, float fDistance, const Mireo_Vector_3& xNormal, uint16_t usPolyFlags,
                           int16_t sMaterialID );
    static Mireo_Vector_3 Place( const Mireo_Vector_3& xPoint, const Mireo_Vector_3& xPosition,
                                 const Mireo_Matrix_3x3* pxOrientation );

private:
    void UpdateBoundingRadius();
};

class Mireo_Collision_Box : public Mireo_Collision_Object
{
public:
    explicit Mireo_Collision_Box( const Mireo_AABB& xBox ) { SetAABB( xBox ); }
    Mireo_Collision_Box( float fMinX, float fMaxX, float fMinY, float fMaxY, float fMinZ, float fMaxZ )
        : Mireo_Collision_Box( Mireo_AABB{ fMinX, fMaxX, fMinY, fMaxY, fMinZ, fMaxZ } )
    {
    }
};

// A thin upright pane that hangs from its origin: from 0 to the width on x, from 0 to the height on y.
class Mireo_Collision_Panel : public Mireo_Collision_Object
{
public:
    Mireo_Collision_Panel( float fWidth, float fHeight );
};
