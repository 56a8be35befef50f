#include "Rendering/Mireo_SkinDrawing.h"

#include "Animation/Mireo_Animation.h"
#include "Light/Mireo_LightingSolution.h"
#include "Light/Mireo_Photon.h"
#include "Rendering/Mireo_Material_System.h"
#include "Rendering/Mireo_MeshStates.h"
#include "Rendering/Mireo_PlatformRenderCharacter.h"
#include "Rendering/Mireo_Platform_RenderObjectHierarchy.h"

namespace
{
// Away from the strongest light of the level, for each metre of height; but no further than this, or it would reach over steps
// and into walls. By a weak light, and where something dims it, a shadow falls straight down.
Mireo_Vector_3 SkinDrawing_FindLean( const Mireo_Vector_3& xPosition )
{
    constexpr float LONGEST = 0.8f, WEAK = 0.6f;
    const std::span axPhotons = Mireo_LightingSolution::GetPhotons();
    const auto xLight = std::ranges::find_if(
        axPhotons, []( const Mireo_WeightedPhoton& xHeld ) { return xHeld.m_pxPhoton->m_uFlags & Mireo_Photon::FLAG_STATIC; } );
    if ( xLight == axPhotons.end() || xLight->m_fWeight < WEAK || Mireo_LightingSolution::GetLightScale() < 1.0f )
        return {};

    const Mireo_Vector_3 xAway = xPosition - xLight->m_pxPhoton->m_xPosition;
    const float fAside = xAway.Horizontal().Magnitude();
    return fAside > 0.0f && xAway.y > 0.0f ? xAway.Horizontal() * ( std::min( fAside / xAway.y, LONGEST ) / fAside )
                                           : Mireo_Vector_3{};
}

void SkinDrawing_LayOnSlope( Mireo_ShadowFall& xShadow, const Mireo_Vector_3& xSlope, const Mireo_Vector_3& xLean,
                             const Mireo_Vector_3& xPosition )
{
    constexpr float CLEARANCE = 0.025f; // for ground that is uneven below him
    xShadow.m_fY -= CLEARANCE + Mireo_Vector_3::DotProduct( xSlope, xPosition );
    xShadow.m_xSlope = xSlope;
    xShadow.m_xLean = { xLean.x, Mireo_Vector_3::DotProduct( xSlope, xLean ), xLean.z };
}

// False where a step or a wall is in its way.
bool SkinDrawing_LayOnGround( Mireo_ShadowFall& xShadow, const Mireo_Vector_3& xLean, Mireo_Animation& xAnimation )
{
    constexpr float HEIGHT = 1.7f;      // a man's
    constexpr float CLEARANCE = 0.035f; // for ground that is uneven on the way to his shadow's head
    const std::optional<float> fRise = xAnimation.GetGroundRise( xLean * HEIGHT );
    if ( fRise )
        xShadow.m_xLean = { xLean.x, *fRise / HEIGHT - CLEARANCE, xLean.z };
    return fRise.has_value();
}
}

std::optional<Mireo_ShadowFall> Mireo_SkinDrawing::FindShadow( Mireo_Animation& xAnimation, uint32_t uPoseFlags,
                                                               const Mireo_Vector_3& xDown )
{
    constexpr float STEEPEST = 0.5f; // the ground's cosine; whoever is tilted further falls over like a board
    if ( ( uPoseFlags & MIREO_POSE_TILTED_PARENT ) || xDown.y < STEEPEST )
        return std::nullopt;
    const float fGround = xAnimation.GetGroundHeight();
    if ( fGround >= Mireo_Maths::LargeFloat )
        return std::nullopt;

    xAnimation.UpdateLighting();
    Mireo_ShadowFall xShadow = { .m_fY = fGround - Mireo_MeshStates::SHADOW_LIFT };
    const Mireo_Vector_3 xLean = SkinDrawing_FindLean( xAnimation.m_xLastPosition );
    const Mireo_Vector_3 xSlope = xDown.Horizontal() / -xDown.y;
    bool bInTheSun = xLean.MagnitudeSquared() > 0.0f;
    if ( constexpr float LEVEL = 0.001f; xSlope.Magnitude() >= LEVEL )
        SkinDrawing_LayOnSlope( xShadow, xSlope, xLean, xAnimation.m_xLastPosition );
    else if ( bInTheSun )
        bInTheSun = SkinDrawing_LayOnGround( xShadow, xLean, xAnimation );

    constexpr float DARKNESS_IN_THE_SUN = 0.4f;
    if ( bInTheSun )
        xShadow.m_fDarkness = DARKNESS_IN_THE_SUN;
    return xShadow;
}

Mireo_Vector_3 Mireo_SkinDrawing::ComputeLighting( Mireo_AABB xBox, const Mireo_Vector_3& xPosition )
{
    xBox.Translate( xPosition );
    Mireo_LightingSolution::Compute( xBox, xBox.GetCentre(), true, true, MIREO_LIGHTING_SOLUTION_MAX_PHOTON );
    return xBox.GetCentre();
}

Mireo_Vector_3 Mireo_SkinDrawing::GetAmbient()
{
    return { Mireo_LightingSolution::GetAmbientRed(), Mireo_LightingSolution::GetAmbientGreen(),
             Mireo_LightingSolution::GetAmbientBlue() };
}

int Mireo_PlatformRender::GetSkinMaterial( const Mireo_Hierarchy& xSkin )
{
    return xSkin.IsSkinned() ? Mireo_PlatformRenderCharacter::GetMaterial( xSkin )
                             : Mireo_Platform_RenderObjectHierarchy::GetMaterial( xSkin );
}

int Mireo_PlatformRender::GetSkinTexture( const Mireo_Hierarchy& xSkin )
{
    return Mireo_Material_System::GetTextureID( GetSkinMaterial( xSkin ) );
}
