#pragma once

// Flat things in the world that Mireo_Direct3D draws at once.

#include "Core/Mireo_Maths.h"

// It lies in the x-y plane of its orientation. Its corners, in the order of their texture coordinates: the origin, along the
// width, along the height, along both.
struct Mireo_Rectangle3D
{
    float m_fWidth;
    float m_fHeight;
    Mireo_Matrix_3x3 m_xOrientation;
    Mireo_Vector_3 m_xOrigin;
};

struct Mireo_TexturedTriangle
{
    Mireo_Vector_3 m_axCorners[3];
    float m_afU[3];
    float m_afV[3];
};
