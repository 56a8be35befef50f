#pragma once

// Marks left on the world.

#include "Core/Mireo_Maths.h"

class Mireo_Decal_System
{
public:
    // The type is the game's. The normal is a unit vector; the angle about it counts unless the type takes a random one.
    static void AddDecal( const Mireo_Vector_3& xPosition, const Mireo_Vector_3& xNormal, int iType, float fScale,
                          float fAngle = 0.0f );
    static void RemoveAllDecals();

    static void Render(); // for every active camera
};
