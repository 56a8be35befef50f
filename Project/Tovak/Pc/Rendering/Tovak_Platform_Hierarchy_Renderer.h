#pragma once

// Draws the current object of Mireo_Hierarchy_System see-through or darkened: a body that fades in or out, and a player's own
// body, which shows him how well he is hidden. The light scale multiplies all light that falls on it.

#include "Core/Mireo_Maths.h"

class Mireo_Animation;
class Mireo_Hierarchy;

class Tovak_Platform_Hierarchy_Renderer
{
public:
    // In a camera mask: the skin has just been drawn for other cameras, and the bone palette is filled.
    static constexpr uint32_t PALETTE_IS_FILLED = 0x80000000;

    // Only the surface nearest to the camera shows.
    static void DrawTranslucentSkin( Mireo_Animation& xAnimation, float fAlpha, float fLightScale, uint32_t uCameraMask,
                                     uint32_t uPoseFlags );

    // Without a shadow.
    static void DrawTranslucentHierarchy( Mireo_Animation& xAnimation, float fAlpha, float fLightScale, uint32_t uCameraMask );

private:
    static void DrawTranslucentStrip( const Mireo_Hierarchy& xLevel, float fAlpha, float fLightScale );
    static void DrawTranslucentHierarchyPart( int iBone, float fAlpha, float fLightScale );
};
