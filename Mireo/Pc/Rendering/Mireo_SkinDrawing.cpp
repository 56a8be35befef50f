#include "Rendering/Mireo_SkinDrawing.h"

#include "Animation/Mireo_Animation.h"
#include "Rendering/Mireo_Material_System.h"
#include "Rendering/Mireo_MeshStates.h"
#include "Rendering/Mireo_PlatformRenderCharacter.h"
#include "Rendering/Mireo_Platform_RenderObjectHierarchy.h"

std::optional<float> Mireo_SkinDrawing::FindShadowHeight( Mireo_Animation& xAnimation, uint32_t uPoseFlags )
{
    if ( uPoseFlags & MIREO_POSE_TILTED_PARENT )
        return std::nullopt;
    const float fGround = xAnimation.GetGroundHeight();
    if ( fGround >= Mireo_Maths::LargeFloat )
        return std::nullopt;
    return fGround - Mireo_MeshStates::SHADOW_LIFT;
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
