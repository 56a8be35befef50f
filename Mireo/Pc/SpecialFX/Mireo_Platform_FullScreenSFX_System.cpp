/*
 * Lays a trail of the previous frame, a masked scope blur and a glow over the picture, each fed
 * from a single copy of the back buffer. The copy carries the number of the frame it was taken in,
 * by which a pass decides whether to use it or to take another. Scope blur and glow shrink the
 * copy into a small target, blur it back and forth between two such targets, and draw the result
 * over the back buffer. A scoped object sets the states around each pass. The targets are released
 * when the device is lost and made again after its reset.
 */
#include "SpecialFX/Mireo_Platform_FullScreenSFX_System.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_Direct3D_Caps.h"
#include "Rendering/Mireo_Direct3D_Shaders.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_RenderStates.h"
#include "Rendering/Mireo_Vertices.h"
#include "SpecialFX/Mireo_ProjectEffectHooks.h"

#include <array>
#include <cstring>
#include <optional>

namespace
{
using Mireo_ShaderConstant = std::array<float, 4>;
using Mireo_BlurTaps = float[4][4];

constexpr int BLUR_WIDTH = 512, BLUR_HEIGHT = 384; // whatever the screen's size
constexpr float BLUR_U = 1.0f / BLUR_WIDTH, BLUR_V = 1.0f / BLUR_HEIGHT;

struct Mireo_BlurVertex
{
    Mireo_Vector_3 m_xPosition; // in clip space
    Mireo_Vector_2 m_axTextureCoordinates[2];
};

// clang-format off
constexpr Mireo_BlurTaps s_aafBlurTapsAcross = { { -3 * BLUR_U, BLUR_V }, { -BLUR_U, BLUR_V }, { BLUR_U, BLUR_V }, { 3 * BLUR_U, BLUR_V } };
// The taps lie two texels apart along the blurred axis and one texel off on the other. Linear
// filtering mixes neighbouring texels into each, so four taps reach further than four texels.
constexpr Mireo_BlurTaps s_aafBlurTapsDown   = { { BLUR_U, -3 * BLUR_V }, { BLUR_U, -BLUR_V }, { BLUR_U, BLUR_V }, { BLUR_U, 3 * BLUR_V } };
// One row for each tap, with its weight repeated for all four channels. The weights add up to 1,
// so an even area keeps its brightness.
constexpr Mireo_BlurTaps s_aafBlurTapWeights =
{
    { 0.1f, 0.1f, 0.1f, 0.1f }, { 0.4f, 0.4f, 0.4f, 0.4f }, { 0.4f, 0.4f, 0.4f, 0.4f }, { 0.1f, 0.1f, 0.1f, 0.1f },
};
// clang-format on

struct Mireo_RenderTarget
{
    // False if either the texture or its surface is missing. Render targets have to be in the
    // default pool, which doesn't survive a device reset.
    bool Create( int iWidth, int iHeight )
    {
        m_pxTexture = Mireo_Direct3D::D3DDevice->CreateTexture( iWidth, iHeight, D3DUSAGE_RENDERTARGET,
                                                                Mireo_Direct3D::GetDisplayFormat(), D3DPOOL::Default );
        m_pxSurface = m_pxTexture ? m_pxTexture->GetSurfaceLevel( 0 ) : nullptr;
        return m_pxSurface != nullptr;
    }

    D3DTexturePtr m_pxTexture;
    D3DSurfacePtr m_pxSurface;
};

struct Mireo_BlurTargets
{
    Mireo_RenderTarget m_xPicture, m_xHalfBlurred;
    D3DBufferPtr m_pxQuad;
};

struct Mireo_BackBufferCopy
{
    Mireo_RenderTarget m_xTarget;
    // Empty when nothing was copied, the copy failed or it was forgotten. An empty value equals no
    // frame number.
    std::optional<int> m_iFrame; // whose picture it holds
    // Lets RenderScopeBlur tell the trail's copy from others of the same frame.
    bool m_bByTrail = false;
};

Mireo_BackBufferCopy s_xBackBufferCopy;
std::shared_ptr<Mireo_BlurTargets> s_pxGlowTargets, s_pxScopeBlurTargets; // the same, while both are there
bool s_bCopyLost = false, s_bGlowLost = false, s_bScopeBlurLost = false;  // with the device

// Opaque, over everything, from textures that don't repeat; and all as it was before, afterwards.
class Mireo_FullScreenStates
{
public:
    Mireo_FullScreenStates()
    {
        // Each stage's texture and sampling are read from the device before they are changed, and
        // the destructor writes them back in the same order of s_axSAMPLING.
        for ( int iStage = 0; iStage < D3D_TEXTURE_STAGES; ++iStage )
        {
            m_apxTextures[iStage] = m_xDevice.GetTexture( iStage );
            for ( size_t u = 0; const auto& [eState, uValue] : s_axSAMPLING )
            {
                m_aauSampling[iStage][u++] = m_xDevice.GetTextureStageState( iStage, eState );
                m_xDevice.SetTextureStageState( iStage, eState, uValue );
            }
        }
        Mireo_PlatformRender::SetFullScreenViewport();
        States::SetAlphaTest( false );
        States::SetBlendMode( MireoBlend_Opaque );
        States::SetTextureCombineMode( MireoCombine_TextureOnly );
        States::SetCullMode( MireoCull_None );
        States::SetDepthTest( false );
        States::SetDepthWrite( false );
    }

    ~Mireo_FullScreenStates()
    {
        for ( int iStage = 0; iStage < D3D_TEXTURE_STAGES; ++iStage )
        {
            m_xDevice.SetTexture( iStage, m_apxTextures[iStage] );
            for ( size_t u = 0; u < std::size( s_axSAMPLING ); ++u )
                m_xDevice.SetTextureStageState( iStage, s_axSAMPLING[u].first, m_aauSampling[iStage][u] );
        }
        // Shader 0 means the fixed function again. Clearing the stream makes the device let go of
        // the quad's buffer, which could otherwise outlive its release.
        m_xDevice.SetPixelShader( 0 );
        m_xDevice.SetStreamSource( nullptr, 0 );
        States::SetAlphaTest( m_bAlphaTest );
        // These go back to fixed values, not to saved ones: a pass is expected to start from
        // opaque blending, the default combine mode and depth on.
        States::SetBlendMode( MireoBlend_Opaque );
        States::SetTextureCombineMode( MireoCombine_Default );
        States::SetDepthTest( true );
        States::SetDepthWrite( true );
    }

private:
    using States = Mireo_RenderStates;

    // Clamped, because the blur quad's texture coordinates run from -0.5 to 1.5 and taps near the
    // border fall outside: repeating would bring in the opposite edge.
    static constexpr std::pair<D3DTSS, uint32_t> s_axSAMPLING[] = { { D3DTSS::ADDRESSU, D3DTADDRESS_CLAMP },
                                                                    { D3DTSS::ADDRESSV, D3DTADDRESS_CLAMP },
                                                                    { D3DTSS::MINFILTER, D3DTEXF_LINEAR },
                                                                    { D3DTSS::MAGFILTER, D3DTEXF_LINEAR } };

    Direct3DDevice8& m_xDevice = *Mireo_Direct3D::D3DDevice;
    // Read before the constructor's body runs, and so before the test is switched off there.
    bool m_bAlphaTest = States::GetAlphaTest();
    D3DTexturePtr m_apxTextures[D3D_TEXTURE_STAGES];
    uint32_t m_aauSampling[D3D_TEXTURE_STAGES][std::size( s_axSAMPLING )];
};

// ---- The copy

bool BackBuffer_MakeRoomForCopy()
{
    const int iWidth = Mireo_PlatformRender::GetScreenWidth(), iHeight = Mireo_PlatformRender::GetScreenHeight();
    const D3DSurfacePtr& pxSurface = s_xBackBufferCopy.m_xTarget.m_pxSurface;
    // CopyRects can't stretch, so a copy of another size is of no use.
    if ( pxSurface && pxSurface->GetWidth() == iWidth && pxSurface->GetHeight() == iHeight )
        return true;

    // Releases the old target before the new one is made, and drops its frame number too, as the
    // new one holds no picture yet.
    s_xBackBufferCopy = {};
    return s_xBackBufferCopy.m_xTarget.Create( iWidth, iHeight );
}

bool BackBuffer_Copy( bool bByTrail )
{
    Direct3DDevice8& xDevice = *Mireo_Direct3D::D3DDevice;
    const bool bCopied = BackBuffer_MakeRoomForCopy() &&
                         SUCCEEDED( xDevice.CopyRects( xDevice.GetRenderTarget(), s_xBackBufferCopy.m_xTarget.m_pxSurface ) );
    // After a failure the number is cleared, or a later pass would take the old contents for this
    // frame's.
    s_xBackBufferCopy.m_iFrame = bCopied ? std::optional( Mireo_Timers::GetFrameCounter() ) : std::nullopt;
    s_xBackBufferCopy.m_bByTrail = bByTrail;
    return bCopied;
}

bool BackBuffer_IsCopyOf( int iFramesAgo )
{
    // 0 asks for this frame's copy and 1 for the last one's: in frame 120, 1 matches a copy taken
    // in 119.
    return s_xBackBufferCopy.m_iFrame == Mireo_Timers::GetFrameCounter() - iFramesAgo;
}

void BackBuffer_LayCopyOver( uint32_t uOpacity )
{
    // The opacity goes from 0 to 255 into the top byte, so 128 gives 0x80FFFFFF. White leaves the
    // colours of the copy unchanged.
    const auto fnCorner = [uColour = uOpacity << 24 | 0xFFFFFF]( float fU, float fV ) -> Mireo_ScreenVertex {
        // Texel on pixel, or the trail would creep sideways.
        return { fU * static_cast<float>( Mireo_PlatformRender::GetScreenWidth() ) - 0.5f,
                 fV * static_cast<float>( Mireo_PlatformRender::GetScreenHeight() ) - 0.5f,
                 0.0f,
                 1.0f,
                 uColour,
                 fU,
                 fV };
    };
    // In order round the screen, for a fan of two triangles. At 640 x 480 they span -0.5 to 639.5
    // and -0.5 to 479.5.
    const std::array axCorners = { fnCorner( 0, 0 ), fnCorner( 0, 1 ), fnCorner( 1, 1 ), fnCorner( 1, 0 ) };

    const Mireo_FullScreenStates xStates;
    // Has to follow xStates, which has just set opaque blending and texture only: with those, the
    // opacity in the vertices would have no effect.
    Mireo_RenderStates::SetBlendMode( MireoBlend_Alpha );
    Mireo_RenderStates::SetTextureCombineMode( MireoCombine_Default );
    Mireo_Direct3D_Shaders::SetFixedFunctionFormat( Mireo_ScreenVertex::FORMAT );
    // Goes straight to the device, where xStates has read the old texture and will put it back.
    Mireo_Direct3D::D3DDevice->SetTexture( 0, s_xBackBufferCopy.m_xTarget.m_pxTexture );
    Mireo_Direct3D::D3DDevice->DrawPrimitiveUP( D3DPT::TriangleFan, 2, axCorners.data(), sizeof( Mireo_ScreenVertex ) );
}

// ---- Blurring

// Set 0 covers the screen, set 1 the middle that has the shape of a scope's mask. The quad reaches beyond the screen: with smooth
// edges, its own would only half cover the first row and column.
std::array<Mireo_BlurVertex, 4> Blur_MakeQuad()
{
    // Above 1 on a screen wider than the standard shape. At 1.5, the left edge of the screen has
    // 0.5 - 0.5 * 1.5 = -0.25 in set 1, which lies outside the mask and is clamped to its border.
    const float fMasksAcross = Mireo_Camera::GetAspectRatio() / Mireo_Camera::fASPECT_STANDARD;
    const auto fnCorner = [&]( float fX, float fY ) -> Mireo_BlurVertex {
        // Clip space runs from -1 to 1 with y upwards, textures from 0 to 1 with v downwards: the
        // screen's top left, -1 and 1, becomes 0 and 0.
        const float fU = fX / 2, fV = 0.5f - fY / 2;
        return { { fX, fY, 0.0f }, { { 0.5f + fU, fV }, { 0.5f + fU * fMasksAcross, fV } } };
    };
    return { fnCorner( -2, 2 ), fnCorner( 2, 2 ), fnCorner( 2, -2 ), fnCorner( -2, -2 ) };
}

std::shared_ptr<Mireo_BlurTargets> Blur_GetTargets()
{
    if ( !Mireo_Platform_FullScreenSFX_System::IsGlowSupported() || !BackBuffer_MakeRoomForCopy() )
        return nullptr;
    // Whichever effect has targets already shares them with the other, and they are freed when the
    // last of the two lets go.
    if ( s_pxGlowTargets || s_pxScopeBlurTargets )
        return s_pxGlowTargets ? s_pxGlowTargets : s_pxScopeBlurTargets;

    // Each failure below returns null, and what was made until then goes with pxTargets.
    auto pxTargets = std::make_shared<Mireo_BlurTargets>();
    if ( !MIREO_VERIFY( pxTargets->m_xPicture.Create( BLUR_WIDTH, BLUR_HEIGHT ) &&
                            pxTargets->m_xHalfBlurred.Create( BLUR_WIDTH, BLUR_HEIGHT ),
                        "Could not create glow textures." ) )
        return nullptr;

    const std::array axQuad = Blur_MakeQuad();
    pxTargets->m_pxQuad =
        Mireo_Direct3D::D3DDevice->CreateVertexBuffer( sizeof( axQuad ), D3DUSAGE_WRITEONLY, D3DPOOL::Default );
    if ( !MIREO_VERIFY( pxTargets->m_pxQuad, "Could not create glow vertex buffer." ) )
        return nullptr;
    void* const pVertices = pxTargets->m_pxQuad->Lock( 0, 0, 0 );
    if ( !MIREO_VERIFY( pVertices, "Failed to lock glow vertex buffer." ) )
        return nullptr;
    std::memcpy( pVertices, axQuad.data(), sizeof( axQuad ) );
    pxTargets->m_pxQuad->Unlock();
    return pxTargets;
}

void Blur_Draw( const Mireo_BlurTargets& xTargets )
{
    Mireo_Direct3D::D3DDevice->SetStreamSource( xTargets.m_pxQuad, sizeof( Mireo_BlurVertex ) );
    Mireo_Direct3D::D3DDevice->DrawPrimitive( D3DPT::TriangleFan, 0, 2 );
}

void Blur_SetSingleSource( const Mireo_RenderTarget& xSource )
{
    Mireo_Direct3D_Shaders::SetVertexShader( MireoVertexShader_ScreenCopy );
    // Clears the register in which Blur_OneWay leaves the offset of its first tap.
    Mireo_Direct3D::D3DDevice->SetVertexShaderConstant( 0, Mireo_ShaderConstant{}.data(), 1 );
    Mireo_Direct3D::D3DDevice->SetTexture( 0, xSource.m_pxTexture );
}

// Blurs along one axis from one target into the other. The two must differ, as a texture can't be
// read while it is being drawn to.
void Blur_OneWay( const Mireo_BlurTargets& xTargets, const Mireo_RenderTarget& xFrom, const Mireo_RenderTarget& xTo,
                  const Mireo_BlurTaps& aafTaps )
{
    Direct3DDevice8& xDevice = *Mireo_Direct3D::D3DDevice;
    // Each stage reads the same texture for one tap, so the tables need a row for every stage.
    for ( int iStage = 0; iStage < D3D_TEXTURE_STAGES; ++iStage )
        xDevice.SetTexture( iStage, xFrom.m_pxTexture );
    xDevice.SetRenderTarget( xTo.m_pxSurface, nullptr );
    xDevice.SetVertexShaderConstant( 0, aafTaps[0], D3D_TEXTURE_STAGES );
    Blur_Draw( xTargets );
}

// Shrinks the copy of the back buffer through the pixel shader that is set, and blurs it twice. The result is then the source of
// the next draw, and the back buffer its target.
void Blur_CopyOfBackBuffer( const Mireo_BlurTargets& xTargets )
{
    Direct3DDevice8& xDevice = *Mireo_Direct3D::D3DDevice;
    // Kept for the end, as each step below draws to another target.
    const D3DSurfacePtr pxBackBuffer = xDevice.GetRenderTarget(), pxDepthBuffer = xDevice.GetDepthStencilSurface();
    MIREO_ASSERT( pxBackBuffer && pxDepthBuffer, "Failed to retrieve current render target and depth buffer" );

    // This first draw still uses what the caller has set: the bright pass from RenderGlow, or a
    // plain copy from RenderScopeBlur, which sets no pixel shader beforehand. The blur's own
    // shader may only be set after it.
    Blur_SetSingleSource( s_xBackBufferCopy.m_xTarget );
    // Setting a target also makes the viewport cover all of it, so the same quad fills the small
    // targets and, later, the screen.
    xDevice.SetRenderTarget( xTargets.m_xPicture.m_pxSurface, nullptr );
    Blur_Draw( xTargets );

    Mireo_Direct3D_Shaders::SetVertexShader( MireoVertexShader_ScreenFourTaps );
    Mireo_Direct3D_Shaders::SetPixelShader( MireoPixelShader_FourTapBlur );
    xDevice.SetPixelShaderConstant( 0, s_aafBlurTapWeights[0], D3D_TEXTURE_STAGES );
    // Each round goes across into m_xHalfBlurred and down into m_xPicture, so the result ends up
    // in m_xPicture, where the last line takes it from.
    for ( int iPass = 0; iPass < 2; ++iPass )
    {
        Blur_OneWay( xTargets, xTargets.m_xPicture, xTargets.m_xHalfBlurred, s_aafBlurTapsAcross );
        Blur_OneWay( xTargets, xTargets.m_xHalfBlurred, xTargets.m_xPicture, s_aafBlurTapsDown );
    }

    xDevice.SetRenderTarget( pxBackBuffer, pxDepthBuffer );
    xDevice.SetPixelShader( 0 );
    Blur_SetSingleSource( xTargets.m_xPicture );
}
}

bool Mireo_Platform_FullScreenSFX_System::IsGlowSupported()
{
    // The device is tested first, so this can be asked before there is one.
    return Mireo_Direct3D::D3DDevice && Mireo_Direct3D_Caps::s_bPixelShaders &&
           Mireo_Direct3D::D3DObject->CheckDeviceFormat( Mireo_Direct3D::GetDisplayFormat(), D3DUSAGE_RENDERTARGET,
                                                         D3DFMT::A8R8G8B8 );
}

bool Mireo_Platform_FullScreenSFX_System::CreateGlowResources()
{
    if ( !s_pxGlowTargets )
        s_pxGlowTargets = Blur_GetTargets();
    return s_pxGlowTargets != nullptr;
}

void Mireo_Platform_FullScreenSFX_System::ReleaseGlowResources()
{
    // The targets themselves stay while the scope blur still holds them. The copy goes in any
    // case, and is made again by the next pass that needs it.
    s_pxGlowTargets.reset();
    s_xBackBufferCopy = {};
}

bool Mireo_Platform_FullScreenSFX_System::CreateScopeBlurResources()
{
    // Without a hook the effects count as on. When they are switched off the targets are released,
    // and the false result makes RenderScopeBlur do nothing.
    if ( g_xProjectEffectHooks.m_pfnAreScreenEffectsOn && !g_xProjectEffectHooks.m_pfnAreScreenEffectsOn() )
        ReleaseScopeBlurResources();
    else if ( !s_pxScopeBlurTargets )
        s_pxScopeBlurTargets = Blur_GetTargets();
    return s_pxScopeBlurTargets != nullptr;
}

void Mireo_Platform_FullScreenSFX_System::ReleaseScopeBlurResources()
{
    s_pxScopeBlurTargets.reset();
}

void Mireo_Platform_FullScreenSFX_System::OnDeviceLost()
{
    // Noted before the releases, since afterwards nothing would tell OnDeviceReset what to make
    // again.
    s_bCopyLost = s_xBackBufferCopy.m_xTarget.m_pxSurface != nullptr;
    s_bGlowLost = s_pxGlowTargets != nullptr;
    s_bScopeBlurLost = s_pxScopeBlurTargets != nullptr;
    ReleaseGlowResources();
    ReleaseScopeBlurResources();
}

void Mireo_Platform_FullScreenSFX_System::OnDeviceReset()
{
    if ( s_bCopyLost )
        BackBuffer_MakeRoomForCopy(); // now, not at the first look through the scope
    if ( s_bGlowLost )
        CreateGlowResources();
    // If both were lost, this finds the glow's new targets and shares them again.
    if ( s_bScopeBlurLost )
        CreateScopeBlurResources();
}

// If the screen has changed size, making room drops the old picture and its number, and no trail
// is drawn in that frame.
void Mireo_Platform_FullScreenSFX_System::RenderTrail( uint32_t uOpacity, bool bTakeCopy )
{
    // An older picture is that of the last look through the scope.
    if ( BackBuffer_MakeRoomForCopy() && BackBuffer_IsCopyOf( 1 ) )
        BackBuffer_LayCopyOver( uOpacity );
    // Copied after the old picture was laid over, so the trail feeds on itself: at an opacity of
    // 128, a picture counts for about half in the next frame and a quarter in the one after.
    if ( bTakeCopy )
        BackBuffer_Copy( true );
}

void Mireo_Platform_FullScreenSFX_System::RenderScopeBlur( float fStrength, int iMaskTextureID )
{
    // Only the trail's copy of this frame is used again; with any other, the blur takes its own.
    const bool bTrailHasCopied = BackBuffer_IsCopyOf( 0 ) && s_xBackBufferCopy.m_bByTrail;
    if ( !CreateScopeBlurResources() || ( !bTrailHasCopied && !BackBuffer_Copy( false ) ) )
        return;

    // The mask is set through Mireo_RenderStates, but xStates puts textures back on the device
    // only. Setting the old ID after the block, once xStates is gone, brings both into line.
    const int iOldTextureID = Mireo_RenderStates::GetTexture( 1 );
    {
        const Mireo_FullScreenStates xStates;
        Blur_CopyOfBackBuffer( *s_pxScopeBlurTargets );

        const float aafMasking[2][4] = { { 0.5f, 0.5f, 0.5f, fStrength }, { 0.0f, 0.0f, 0.0f, 0.5f } };
        // Set only now, because the blurring uses the same constant registers for its weights and
        // ends without a pixel shader.
        Mireo_Direct3D_Shaders::SetPixelShader( MireoPixelShader_MaskedBlend );
        Mireo_Direct3D::D3DDevice->SetPixelShaderConstant( 0, aafMasking[0], 2 );
        // The warm-up has no mask and keeps what the blurring left there: an empty stage would make another program.
        if ( iMaskTextureID != MIREO_TEXTURE_NONE )
            Mireo_RenderStates::SetTexture( 1, iMaskTextureID );
        Mireo_RenderStates::SetBlendMode( MireoBlend_Alpha );
        Mireo_RenderStates::SetAlphaTest( true );
        Blur_Draw( *s_pxScopeBlurTargets );
    }
    Mireo_RenderStates::SetTexture( 1, iOldTextureID );
}

bool Mireo_Platform_FullScreenSFX_System::RenderGlow( const Mireo_Vector_3& xChannelWeights, float fFactor )
{
    // Any copy of this frame will do, even one that the scope blur took before it drew. A copy
    // taken here doesn't hold the glow yet, and is also what the next frame's trail starts from.
    if ( !CreateGlowResources() || ( !BackBuffer_IsCopyOf( 0 ) && !BackBuffer_Copy( false ) ) )
        return false;

    Direct3DDevice8& xDevice = *Mireo_Direct3D::D3DDevice;
    const Mireo_FullScreenStates xStates;
    // Only the proportions of the weights count, and the factor sets their strength: weights of 3,
    // 0, 4 and a factor of 2 give 1.2, 0, 1.6.
    const auto [fRed, fGreen, fBlue] = xChannelWeights.Normalised() * fFactor;
    Mireo_Direct3D_Shaders::SetPixelShader( MireoPixelShader_BrightPass );
    xDevice.SetPixelShaderConstant( 0, Mireo_ShaderConstant{ fRed, fGreen, fBlue, 0.0f }.data(), 1 );
    Blur_CopyOfBackBuffer( *s_pxGlowTargets );

    // What is bright already gains least: glow x ( 1 - screen ) + screen.
    Mireo_RenderStates::SetBlendMode( MireoBlend_InverseTarget );
    // Replaces the factor that the blend mode has just set, so it has to come after it. A glow of
    // 0.5 lifts a screen value of 0.2 to 0.6, but 0.8 only to 0.9.
    xDevice.SetRenderState( D3DRS::DESTBLEND, D3DBLEND_ONE );
    Blur_Draw( *s_pxGlowTargets );
    return true;
}

void Mireo_Platform_FullScreenSFX_System::WarmUp()
{
    // An opacity of 0 goes through the trail's whole draw without changing the picture.
    if ( BackBuffer_Copy( false ) )
        BackBuffer_LayCopyOver( 0 );
    RenderScopeBlur( 1.0f, MIREO_TEXTURE_NONE );
}

void Mireo_Platform_FullScreenSFX_System::ForgetBackBufferCopy()
{
    // The target stays, only the number goes: the next trail finds nothing to lay over, and the
    // next blur or glow takes a new copy.
    s_xBackBufferCopy.m_iFrame.reset();
}
