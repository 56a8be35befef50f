#pragma once

// How the game draws a posed object in each camera: solid, see-through while its alpha is below 1, and not at all at 0.
// What belongs to a local player is see-through and shaded in his own camera only; the other cameras see it solid.

#include "Core/Mireo_Maths.h"

#include <optional>

class Mireo_Animation;

// How a local player sees his own body and what it carries.
struct Tovak_OwnView
{
    uint32_t m_uCameraBit;
    float m_fShade; // scales the light on it
};

class Tovak_Animation_Hooks
{
public:
    static void Install(); // at start-up

    // The hooks of Mireo_Hierarchy_System.
    static void RenderSkinnedHierarchy( Mireo_Animation* pxAnimation, uint32_t uCameraMask, uint32_t uPoseFlags,
                                        const Mireo_Vector_3& xCentre, float fRadius );
    static void RenderRigidHierarchy( Mireo_Animation* pxAnimation, uint32_t uCameraMask, uint32_t uPoseFlags,
                                      const Mireo_Vector_3& xCentre, float fRadius );

    // The same, once its owner has been looked for. No view: it is no local player's.
    static void RenderSkinned( Mireo_Animation& xAnimation, uint32_t uCameraMask, uint32_t uPoseFlags,
                               const std::optional<Tovak_OwnView>& xOwnView );
    static void RenderRigid( Mireo_Animation& xAnimation, uint32_t uCameraMask, uint32_t uPoseFlags,
                             const std::optional<Tovak_OwnView>& xOwnView );
};
