#pragma once

// Keeps the decals of each template as one triangle strip in a ring of vertices, and draws the rings. In a full ring the oldest
// are overwritten.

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
    static constexpr size_t MAX_RINGS = 16; // a further template is reported, and leaves no marks

    static void AddPolygon( std::span<const Mireo_DecalVertex> axStrip, const Mireo_DecalTemplate& xTemplate );
    static void RemoveAll();

    static void Render();
    static void WarmUp( int iTextureID );

    static std::span<const Mireo_DecalVertex> GetStrip( const Mireo_DecalTemplate& xTemplate ); // as it is drawn
    static int GetNumberOfTriangles();                                                          // with those that only join
};
