#pragma once

// One placed use of a shape, or of an animated skin.

#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"

class Mireo_ShapeInstance
{
public:
    virtual ~Mireo_ShapeInstance() = default;

    void Render( uint32_t uCameraMask = 0 ); // 0: for the cameras that see it. Queued while the sorted queue collects
    int GetMaterialID() const;               // of its shape

    Mireo_Vector_3 m_xPosition = { Mireo_Maths::LargeFloat, 0.0f, 0.0f }; // until it is placed
    float m_fAlpha = 1.0f;
};
