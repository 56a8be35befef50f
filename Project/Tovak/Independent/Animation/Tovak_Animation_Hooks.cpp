#include "Animation/Tovak_Animation_Hooks.h"

#include "Animation/Mireo_Animation.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Game/Tovak_Game_Core.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Tovak_Platform_Hierarchy_Renderer.h"

namespace
{
// Which cameras see the object in which way.
struct Hooks_Views
{
    uint32_t m_uSolid = 0;
    uint32_t m_uTranslucent = 0;
    float m_fLightScale = 1.0f;
};

Hooks_Views Hooks_SortCameras( float fAlpha, uint32_t uCameraMask, const std::optional<Tovak_OwnView>& xOwnView )
{
    const float fShade = xOwnView ? xOwnView->m_fShade : 1.0f;
    if ( fAlpha >= 1.0f && fShade >= 1.0f )
        return { .m_uSolid = uCameraMask };

    const uint32_t uFaded = xOwnView ? uCameraMask & xOwnView->m_uCameraBit : uCameraMask;
    return { uCameraMask & ~uFaded, fAlpha > 0.0f ? uFaded : 0, fShade };
}

std::optional<Tovak_OwnView> Hooks_FindOwnView( const Mireo_Animation& xAnimation )
{
    const auto uOwner = static_cast<uint32_t>( xAnimation.m_iOwnerId );
    const Tovak_PlayerEntity* pxPlayer =
        uOwner != MIREO_GUID_UNREGISTERED ? Tovak_Game_Core::FindPlayerByGuid( uOwner ) : nullptr;
    if ( !pxPlayer )
        return std::nullopt;
    const Tovak_ClientEntity_Player* pxBody = pxPlayer->GetClientEntity();
    return Tovak_OwnView{ 1u << pxPlayer->GetCameraIndex(), pxBody ? pxBody->GetRenderShade() : 1.0f };
}
}

void Tovak_Animation_Hooks::Install()
{
    Mireo_Hierarchy_System::s_pfnRenderSkinnedHierarchy = RenderSkinnedHierarchy;
    Mireo_Hierarchy_System::s_pfnRenderRigidHierarchy = RenderRigidHierarchy;
}

void Tovak_Animation_Hooks::RenderSkinnedHierarchy( Mireo_Animation* pxAnimation, uint32_t uCameraMask, uint32_t uPoseFlags,
                                                    const Mireo_Vector_3&, float )
{
    RenderSkinned( *pxAnimation, uCameraMask, uPoseFlags, Hooks_FindOwnView( *pxAnimation ) );
}

void Tovak_Animation_Hooks::RenderRigidHierarchy( Mireo_Animation* pxAnimation, uint32_t uCameraMask, uint32_t uPoseFlags,
                                                  const Mireo_Vector_3&, float )
{
    RenderRigid( *pxAnimation, uCameraMask, uPoseFlags, Hooks_FindOwnView( *pxAnimation ) );
}

void Tovak_Animation_Hooks::RenderSkinned( Mireo_Animation& xAnimation, uint32_t uCameraMask, uint32_t uPoseFlags,
                                           const std::optional<Tovak_OwnView>& xOwnView )
{
    const auto [uSolid, uTranslucent, fLightScale] = Hooks_SortCameras( xAnimation.m_fAlpha, uCameraMask, xOwnView );
    if ( uSolid )
        Mireo_PlatformRender::DrawAnimatedSkin( xAnimation, 1.0f, uSolid, uPoseFlags );
    if ( uTranslucent )
    {
        const uint32_t uPalette = uSolid ? Tovak_Platform_Hierarchy_Renderer::PALETTE_IS_FILLED : 0;
        Tovak_Platform_Hierarchy_Renderer::DrawTranslucentSkin( xAnimation, xAnimation.m_fAlpha, fLightScale,
                                                                uTranslucent | uPalette, uPoseFlags );
    }
}

void Tovak_Animation_Hooks::RenderRigid( Mireo_Animation& xAnimation, uint32_t uCameraMask, uint32_t uPoseFlags,
                                         const std::optional<Tovak_OwnView>& xOwnView )
{
    const auto [uSolid, uTranslucent, fLightScale] = Hooks_SortCameras( xAnimation.m_fAlpha, uCameraMask, xOwnView );
    if ( uTranslucent )
        Tovak_Platform_Hierarchy_Renderer::DrawTranslucentHierarchy( xAnimation, xAnimation.m_fAlpha, fLightScale, uTranslucent );
    if ( uSolid )
        Mireo_PlatformRender::DrawHierarchy( xAnimation, uSolid, uPoseFlags );
}
