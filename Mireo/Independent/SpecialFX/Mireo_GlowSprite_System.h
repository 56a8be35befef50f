#pragma once

// Squares of light that face the camera: the halo of a lamp. Their owners write their fields through the handle.

#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"

struct Mireo_GlowSprite
{
    static constexpr uint32_t FLAG_OFF = 0x1;
    static constexpr uint32_t FLAG_WAITS_FOR_POSITION = 0x2;
    static constexpr uint32_t FLAG_HAS_POSITION = 0x4;
    static constexpr uint32_t FLAG_DIRECTIONAL = 0x8;
    static constexpr uint32_t FLAG_NO_DISTANCE_LIMIT = 0x20;

    void SetPosition( const Mireo_Vector_3& xPosition )
    {
        m_xPosition = xPosition;
        m_uFlags |= FLAG_HAS_POSITION;
    }

    bool IsShown() const
    {
        return !( m_uFlags & FLAG_OFF ) && ( !( m_uFlags & FLAG_WAITS_FOR_POSITION ) || ( m_uFlags & FLAG_HAS_POSITION ) );
    }
    float GetBrightnessSeenFrom( const Mireo_Vector_3& xViewer ) const; // 0 to 1

    Mireo_Vector_3 m_xPosition = {};
    Mireo_Vector_3 m_xDirection = {}; // in which a directional sprite shines
    uint32_t m_uFlags = 0;
    float m_fSize = 0.0f; // half its width
    int m_iTextureID = MIREO_TEXTURE_NONE;
    float m_fRed = 0.0f, m_fGreen = 0.0f, m_fBlue = 0.0f; // 0 to 1
};

class Mireo_GlowSprite_System
{
public:
    static void Initialise() { Reset(); }
    static void Reset(); // every handle is bad afterwards
    static void Shutdown() { Reset(); }

    static int Create();                                   // MIREO_INVALID_HANDLE on failure
    static Mireo_GlowSprite* GetGlowSprite( int iHandle ); // null for a bad handle
    static void Release( int& iHandle );                   // which becomes MIREO_INVALID_HANDLE

    // These do nothing for a bad handle.
    static void SetColour( int iHandle, float fRed, float fGreen, float fBlue );
    static void SetDirectional( int iHandle, bool bOn );
    static void SetNoDistanceLimit( int iHandle, bool bOn );

    static void Render(); // for every active camera
    static void WarmUp();

    static int GetNumberShown();
};
