#pragma once

// Keeps the decals of each template as one triangle strip in a ring of vertices, and draws the rings. In a full ring the oldest
// are overwritten. Those on trunks and posts have rings of their own: they go with these when a camera sees past them.

#include "Core/Mireo_Maths.h"

#include <span>

struct Mireo_DecalTemplate;

struct Mireo_DecalVertex
{
    bool operator==( const Mireo_DecalVertex& ) const = default;

    Mireo_Vector_3 m_xPosition;
    Mireo_Vector_2 m_xTextureCoordinates;
};

class Mireo_Platform_Decal_System
{
public:
    static constexpr size_t RING_VERTICES = 1000;
    static constexpr size_t MAX_RINGS = 32; // a further template is reported, and leaves no marks

    static void AddPolygon( std::span<const Mireo_DecalVertex> axStrip, const Mireo_DecalTemplate& xTemplate, bool bUpright );
    static void RemoveAll();

    static void Render();
    static void WarmUp( int iTextureID );

    // As it is drawn.
    static std::span<const Mireo_DecalVertex> GetStrip( const Mireo_DecalTemplate& xTemplate, bool bUpright = false );
    static int GetNumberOfTriangles(); // with those that only join
};
