#pragma once

// The triangles that a shape touches, as Mireo_Dynamics_System::GetCollisionsAt finds them. A query adds to what is there.

#include "Dynamics/Mireo_CollisionTriangle.h"

#include <span>

struct Mireo_Dynamics_CollisionInfo
{
    static constexpr int MAX_POLYGONS = 6;

    const Mireo_CollisionTriangle& GetPolygon( int iPoly ) const;
    std::span<const Mireo_CollisionTriangle> GetPolygons() const { return std::span( m_axPolygons ).first( m_iNumPolygons ); }

    // Starts fOffset away from xFrom, off the first triangle, and looks level towards xTo and beyond: true when it sees none of
    // the triangles.
    bool IsLineClear( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo, float fOffset ) const;

    Mireo_CollisionTriangle m_axPolygons[MAX_POLYGONS] = {};
    float m_fSteepnessLimit = 1.0f; // the largest |normal.y| to collect: 1 takes all, a small one only walls
    int m_iNumPolygons = 0;
};
