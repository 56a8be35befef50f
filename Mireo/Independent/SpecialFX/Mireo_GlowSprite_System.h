#pragma once

// Squares of light that face the camera: the halo of a lamp. Their owners write their fields through the handle.

#include "Core/Mireo_Maths.h"

struct Mireo_GlowSprite
{
    static constexpr uint32_t FLAG_HAS_POSITION = 4;

    void SetPosition( const Mireo_Vector_3& xPosition )
    {
        m_xPosition = xPosition;
        m_uFlags |= FLAG_HAS_POSITION;
    }

    Mireo_Vector_3 m_xPosition = {};
    Mireo_Vector_3 m_xDirection = {}; // in which a directional sprite shines
    uint32_t m_uFlags = 0;
};

class Mireo_GlowSprite_System
{
public:
    static Mireo_GlowSprite* GetGlowSprite( int iHandle ); // null for a bad handle
    static void Release( int& iHandle );                   // which becomes MIREO_INVALID_HANDLE
};
