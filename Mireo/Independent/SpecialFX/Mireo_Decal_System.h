#pragma once

// Marks left on the world: bullet holes, scorches, blood. Each is cut out of the level's collision triangles once, and stays
// until newer ones of its template need its room, or until all are removed. The templates are the game's. It allocates nothing.

#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"

#include <span>

struct Mireo_DecalTemplate
{
    static constexpr uint32_t FLAG_RANDOM_ANGLE = 0x2; // the other bits are the game's

    Mireo_Vector_2 m_xTextureOffset = {}; // its part of the texture
    Mireo_Vector_2 m_xTextureSize = { 1.0f, 1.0f };
    float m_fHalfSizeV = 0.0f; // metres
    float m_fHalfSizeU = 0.0f;
    float m_fHalfDepth = 0.0f; // what lies farther before or behind it stays clean
    int m_iTextureID = MIREO_TEXTURE_NONE;
    uint32_t m_uFlags = 0;
};

class Mireo_Decal_System
{
public:
    static void Initialise(); // has the game set its templates up
    static void Shutdown() { RemoveAllDecals(); }

    // The type is the game's. The normal is a unit vector; the angle about it counts unless the type takes a random one.
    static void AddDecal( const Mireo_Vector_3& xPosition, const Mireo_Vector_3& xNormal, int iType, float fScale,
                          float fAngle = 0.0f );
    static void RemoveAllDecals();

    static void Render(); // for every active camera
    static void WarmUp();

    // Keeps the part of a convex polygon where normal . point + offset is not negative. Gives the number of its corners, which is
    // at most one more than before, and never more than there is room for.
    static size_t ClipPolygonToPlane( std::span<const Mireo_Vector_3> axCorners, std::span<Mireo_Vector_3> axClipped,
                                      const Mireo_Vector_3& xNormal, float fOffset );
};
