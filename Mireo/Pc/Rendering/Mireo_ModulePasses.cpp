#include "Rendering/Mireo_ModulePasses.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Light/Mireo_LightingSolution.h"
#include "Light/Mireo_Photon.h"
#include "Rendering/D3DX8.h"
#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_Direct3D_Shaders.h"
#include "Rendering/Mireo_Material_System.h"
#include "Rendering/Mireo_MeshStates.h"
#include "Rendering/Mireo_TextureManagement.h"

#include <bit>
#include <optional>

struct Mireo_ModuleTextures
{
    int m_iAttenuation, m_iSphereMap, m_iDetail, m_iSplash, m_iRock;
};

// How a material's textures give its colour: in the texture pass, and in the one that does it all.
struct Mireo_ModuleLook
{
    Mireo_TextureCombineMode m_eTextures, m_eInOnePass;
};

namespace
{
using States = Mireo_RenderStates;

constexpr float WAVE_HEIGHT = 0.1f;

// For each repeat of the surface's own texture
constexpr float DETAIL_REPEATS = 32.0f;
constexpr float ROCK_REPEATS = 8.0f;
constexpr float SPLASH_REPEATS = 2.0f;

// Of the water's shader
enum
{
    REGISTER_WATER_SCROLL = 4,
    REGISTER_WATER_WAVES = 7,
    REGISTER_WATER_TURNS = 10,
    REGISTER_WATER_COSINE_SERIES = 11,
    REGISTER_WATER_SINE_SERIES = 12,
};

// What a level clears.
struct Passes_Level
{
    std::optional<Mireo_ModuleTextures> m_xTextures;
    std::vector<const Mireo_ModuleStrip*> m_apxChosenStrips; // of the module that is being drawn; kept for their capacity
};
Passes_Level s_xPassesLevel;

Direct3DDevice8& Passes_GetDevice()
{
    return *Mireo_Direct3D::D3DDevice;
}

const Mireo_ModuleTextures& Passes_GetTextures()
{
    if ( !s_xPassesLevel.m_xTextures )
    {
        const auto fnAdd = []( const char* szName ) {
            return Mireo_TextureManagement::FindOrAddTexture( szName, MIREO_TEXTURE_GROUP_PERMANENT );
        };
        s_xPassesLevel.m_xTextures = { fnAdd( "\\graphicnovel\\expattenuation.dds" ), fnAdd( "\\specialfx\\spheremap1.bmp" ),
                                       fnAdd( "\\graphicnovel\\detail.dds" ), fnAdd( "\\specialfx\\splash.bmp" ),
                                       fnAdd( "\\graphicnovel\\rock.dds" ) };
        Mireo_TextureManagement::LoadTextures();
    }
    return *s_xPassesLevel.m_xTextures;
}

bool Passes_IsWater( const Mireo_ModuleStrip& xStrip )
{
    return Mireo_Material_System::GetFlags( xStrip.m_iMaterialID ) & MIREO_MATERIAL_FLAG_WATER;
}

// Whether leaves there may be in the current camera's way.
bool Passes_MayBeInTheWay( const Mireo_AABB& xBox )
{
    const Mireo_CameraRecord& xCamera = Mireo_Camera::GetCurrentCamera();
    const float fReach = xCamera.m_fClearReach > 0.0f ? xCamera.m_fClearReach + D3D_CLEAR_RADIUS : 0.0f;
    return Mireo_Platform_Maths::DistanceSquaredToBox( xBox, xCamera.m_xPosition ) < fReach * fReach;
}

// By the current lighting solution.
bool Passes_CanDrawInOnePass( const Mireo_ModuleStrip& xStrip )
{
    constexpr uint32_t uNEEDS_PASSES =
        MIREO_MATERIAL_FLAG_TRANSLUCENT | MIREO_MATERIAL_FLAG_SELF_LIT | MIREO_MATERIAL_FLAG_SPHERE_MAP;
    const Mireo_Material* pxMaterial = Mireo_Material_System::GetMaterial( xStrip.m_iMaterialID );
    if ( pxMaterial && ( pxMaterial->m_uFlags & MIREO_MATERIAL_FLAG_WIRE ) )
        return true;
    return pxMaterial && pxMaterial->m_iTextureID != MIREO_TEXTURE_NONE && !( pxMaterial->m_uFlags & uNEEDS_PASSES ) &&
           !xStrip.m_bHasVertexAlpha &&
           std::ranges::none_of( Mireo_LightingSolution::GetPhotons(), [&]( const Mireo_WeightedPhoton& xHeld ) {
               return Mireo_LightingSolution::SphereTouchesBox( xStrip.m_xBox, *xHeld.m_pxPhoton, xHeld.m_pxPhoton->m_fRange );
           } );
}

// ---- Texture stages

// For the coordinates of a vertex, which count as ( u, v, 1 ).
constexpr D3DMATRIX Passes_MakeTextureMatrix( float fScale, float fOffsetU, float fOffsetV )
{
    return { { { fScale, 0, 0, 0 }, { 0, fScale, 0, 0 }, { fOffsetU, fOffsetV, 1, 0 }, { 0, 0, 0, 1 } } };
}

void Passes_SetCoordinates( int iStage, uint32_t uSource, const D3DMATRIX* pxTransform = nullptr )
{
    Direct3DDevice8& xDevice = Passes_GetDevice();
    xDevice.SetTextureStageState( iStage, D3DTSS::TEXCOORDINDEX, uSource );
    xDevice.SetTextureStageState( iStage, D3DTSS::TEXTURETRANSFORMFLAGS, pxTransform ? D3DTTFF_COUNT2 : D3DTTFF_DISABLE );
    if ( pxTransform )
        xDevice.SetTransform( iStage == 0 ? D3DTS::Texture0 : D3DTS::Texture1, *pxTransform );
}

void Passes_UseVertexCoordinates()
{
    Passes_SetCoordinates( 0, 0 );
    Passes_SetCoordinates( 1, 1 );
}

void Passes_SetSampling( D3DTEXTUREADDRESS eAddressing, D3DTEXTUREFILTERTYPE eMipFilter )
{
    for ( int iStage = 0; iStage < States::iTEXTURE_STAGES; ++iStage )
    {
        Passes_GetDevice().SetTextureStageState( iStage, D3DTSS::ADDRESSU, eAddressing );
        Passes_GetDevice().SetTextureStageState( iStage, D3DTSS::ADDRESSV, eAddressing );
        Passes_GetDevice().SetTextureStageState( iStage, D3DTSS::MIPFILTER, eMipFilter );
    }
}
}

Mireo_ModulePasses::Mireo_ModulePasses( const Mireo_ViewPlanes& fnIsInView, const Mireo_ModuleMotion& xMotion, bool bRaining,
                                        const Mireo_Vector_2& xSplashOffset )
    : m_xTextures( Passes_GetTextures() ), m_fnIsInView( fnIsInView ),
      m_xInverseView( D3DXMatrixInverse( Passes_GetDevice().GetTransform( D3DTS::View ) ) ),
      m_xScroll( Passes_MakeTextureMatrix( 1.0f, xMotion.m_fSurfaceScroll, 0.0f ) ),
      m_xSplash( Passes_MakeTextureMatrix( SPLASH_REPEATS, xSplashOffset.x, xSplashOffset.y ) ), m_bRaining( bRaining )
{
    // It turns normals: with the camera's position in it, reflections would slide as the camera moves.
    D3DMATRIX xTurnToWorld = m_xInverseView;
    std::fill_n( xTurnToWorld.m[3], 3, 0.0f );
    constexpr D3DMATRIX xTO_TEXTURE = { { { 0.5f, 0, 0, 0 }, { 0, -0.5f, 0, 0 }, { 0, 0, 0, 0 }, { 0.5f, 0.5f, 0, 1 } } };
    m_xSphereMap = D3DXMatrixMultiply( xTurnToWorld, xTO_TEXTURE );

    Mireo_Direct3D_Shaders::SetFixedFunctionFormat( Mireo_ModuleVertex::FORMAT );
    States::SetCullMode( MireoCull_Clockwise );
    Passes_SetSampling( D3DTADDRESS_WRAP, D3DTEXF_LINEAR );
}

void Mireo_ModulePasses::ClearLevel()
{
    s_xPassesLevel = {};
}

// Binds their buffers, if there are any.
bool Mireo_ModulePasses::ChooseStrips( const Module& xModule, bool bForOnePass ) const
{
    std::vector<const Mireo_ModuleStrip*>& apxStrips = s_xPassesLevel.m_apxChosenStrips;
    apxStrips.clear();
    for ( const Mireo_ModuleStrip& xStrip : xModule.m_axStrips )
    {
        if ( !Passes_IsWater( xStrip ) && Passes_CanDrawInOnePass( xStrip ) == bForOnePass && m_fnIsInView( xStrip.m_xBox ) )
            apxStrips.push_back( &xStrip );
    }
    if ( !apxStrips.empty() )
        xModule.m_pxBuffers->Bind();
    return !apxStrips.empty();
}

bool Mireo_ModulePasses::DrawInOnePass( const Module& xModule ) const
{
    if ( !ChooseStrips( xModule, true ) )
        return false;

    States::SetBlendMode( MireoBlend_Opaque );
    States::SetAlphaTest( false );
    for ( const Mireo_ModuleStrip* pxStrip : s_xPassesLevel.m_apxChosenStrips )
    {
        const Mireo_Material& xMaterial = *Mireo_Material_System::GetMaterial( pxStrip->m_iMaterialID );
        const bool bWire = xMaterial.m_uFlags & MIREO_MATERIAL_FLAG_WIRE;
        States::SetTextureCombineMode( SetTextures( xMaterial ).m_eInOnePass );
        if ( bWire )
            States::SetWireframe( true );
        pxStrip->DrawStretches( m_fnIsInView );
        if ( bWire )
            States::SetWireframe( false );
        Passes_UseVertexCoordinates();
    }
    return true;
}

bool Mireo_ModulePasses::DrawInPasses( const Module& xModule ) const
{
    if ( !ChooseStrips( xModule, false ) )
        return false;
    DrawBakedLight();

    States::SetAlphaTest( false );
    States::SetDepthWrite( false );
    States::SetDepthCompare( MireoDepth_Equal );
    if ( !Mireo_LightingSolution::GetPhotons().empty() )
        DrawPhotons();
    for ( const Mireo_ModuleStrip* pxStrip : s_xPassesLevel.m_apxChosenStrips )
        DrawTexture( *pxStrip );
    States::SetDepthWrite( true );
    States::SetDepthCompare( MireoDepth_LessOrEqual );
    return true;
}

void Mireo_ModulePasses::DrawBakedLight() const
{
    Passes_GetDevice().SetTextureStageState( 0, D3DTSS::MIPFILTER, D3DTEXF_NONE ); // smaller levels would thin fences and leaves
    for ( const Mireo_ModuleStrip* pxStrip : s_xPassesLevel.m_apxChosenStrips )
    {
        const bool bTranslucent = Mireo_PlatformRender::IsMaterialTranslucent( pxStrip->m_iMaterialID );
        States::SetTextureCombineMode( bTranslucent ? MireoCombine_VertexColour : MireoCombine_Default );
        States::SetTexture( 0,
                            bTranslucent ? Mireo_Material_System::GetTextureID( pxStrip->m_iMaterialID ) : MIREO_TEXTURE_NONE );

        // Without any alpha, blending and testing would cost time and change nothing.
        const bool bCutOut = Mireo_Material_System::GetFlags( pxStrip->m_iMaterialID ) & MIREO_MATERIAL_FLAG_CUT_OUT;
        const bool bBlended = pxStrip->m_bHasVertexAlpha || ( bTranslucent && !bCutOut );
        States::SetBlendMode( bBlended ? MireoBlend_Alpha : MireoBlend_Opaque );
        States::SetAlphaTest( bBlended || bTranslucent );
        if ( bCutOut && Passes_MayBeInTheWay( pxStrip->m_xBox ) )
            DrawLeavesAside( *pxStrip );
        else
            pxStrip->DrawStretches( m_fnIsInView );
    }
    Passes_GetDevice().SetTextureStageState( 0, D3DTSS::MIPFILTER, D3DTEXF_LINEAR );
}

// Of the few that may be in the camera's way, each pixel is asked.
void Mireo_ModulePasses::DrawLeavesAside( const Mireo_ModuleStrip& xStrip ) const
{
    const auto fnDraw = [&]( bool bAside ) {
        xStrip.DrawStretches(
            [&]( const Mireo_AABB& xBox ) { return m_fnIsInView( xBox ) && Passes_MayBeInTheWay( xBox ) == bAside; } );
    };
    fnDraw( false );
    Passes_GetDevice().SetRenderState( D3DRS::CLEARREACH,
                                       std::bit_cast<uint32_t>( Mireo_Camera::GetCurrentCamera().m_fClearReach ) );
    Passes_GetDevice().SetRenderState( D3DRS::ALPHAFUNC, D3DCMP_GREATER_ASIDE );
    fnDraw( true );
}

void Mireo_ModulePasses::DrawPhotons() const
{
    States::SetTexture( 0, m_xTextures.m_iAttenuation );
    States::SetTexture( 1, m_xTextures.m_iAttenuation );
    Passes_SetSampling( D3DTADDRESS_CLAMP, D3DTEXF_NONE );
    States::SetBlendMode( MireoBlend_Additive );
    States::SetTextureCombineMode( MireoCombine_Light );
    States::SetLighting( true );
    Passes_GetDevice().SetRenderState( D3DRS::EMISSIVEMATERIALSOURCE, D3DMCS_MATERIAL );

    for ( const auto& [pxPhoton, fWeight] : Mireo_LightingSolution::GetPhotons() )
    {
        ++s_xStatistics.m_uPhotonPasses;
        SetPhoton( *pxPhoton );
        const Mireo_AABB xReach = pxPhoton->GetCube( pxPhoton->m_fRange ); // beyond it the attenuation texture is black
        for ( const Mireo_ModuleStrip* pxStrip : s_xPassesLevel.m_apxChosenStrips )
            pxStrip->DrawStretches( [&]( const Mireo_AABB& xBox ) { return xBox.Overlaps( xReach ) && m_fnIsInView( xBox ); } );
    }

    Passes_GetDevice().SetRenderState( D3DRS::EMISSIVEMATERIALSOURCE, D3DMCS_COLOR1 );
    States::SetLighting( false );
    Passes_SetSampling( D3DTADDRESS_WRAP, D3DTEXF_LINEAR );
    Passes_UseVertexCoordinates();
}

// Half its light depends on which way a surface faces, and half doesn't. The textures make it fade with the distance, pixel by
// pixel: stage 0 across the ground, stage 1 up and down.
void Mireo_ModulePasses::SetPhoton( const Mireo_Photon& xPhoton ) const
{
    const auto [fRed, fGreen, fBlue] = Mireo_LightingSolution::GetColour( xPhoton );
    const auto [fX, fY, fZ] = xPhoton.m_xPosition;
    Direct3DDevice8& xDevice = Passes_GetDevice();
    xDevice.SetLight( 0, { { fRed, fGreen, fBlue, 0.0f }, { fX, fY, fZ }, xPhoton.m_fRange, { 1.0f, 0.0f, 0.0f } } );
    xDevice.LightEnable( 0, true );
    xDevice.SetMaterial( { { 0.5f, 0.5f, 0.5f, 0.5f }, {}, {}, { fRed / 2, fGreen / 2, fBlue / 2, 0.5f }, 0.0f } );

    const float fScale = 0.5f / xPhoton.m_fRange;
    const D3DMATRIX xAcross = D3DXMatrixMultiply(
        m_xInverseView, { { { fScale, 0, 0, 0 }, {}, { 0, fScale, 0, 0 }, { 0.5f - fX * fScale, 0.5f - fZ * fScale, 0, 1 } } } );
    const D3DMATRIX xUpright =
        D3DXMatrixMultiply( m_xInverseView, { { {}, { fScale, 0, 0, 0 }, {}, { 0.5f - fY * fScale, 0.5f, 0, 1 } } } );
    Passes_SetCoordinates( 0, D3DTSS_TCI_CAMERASPACEPOSITION, &xAcross );
    Passes_SetCoordinates( 1, D3DTSS_TCI_CAMERASPACEPOSITION + 1, &xUpright );
}

void Mireo_ModulePasses::DrawTexture( const Mireo_ModuleStrip& xStrip ) const
{
    const Mireo_Material* pxMaterial = Mireo_Material_System::GetMaterial( xStrip.m_iMaterialID );
    if ( !pxMaterial || pxMaterial->m_iTextureID == MIREO_TEXTURE_NONE )
        return;

    const uint32_t uFlags = pxMaterial->m_uFlags;
    States::SetBlendMode( MireoBlend_MultiplyTwice );
    States::SetTextureCombineMode( SetTextures( *pxMaterial ).m_eTextures );
    xStrip.DrawStretches( m_fnIsInView );
    Passes_UseVertexCoordinates();

    if ( uFlags & MIREO_MATERIAL_FLAG_SELF_LIT )
    {
        States::SetBlendMode( MireoBlend_Additive );
        States::SetTextureCombineMode( MireoCombine_TextureOnly );
        xStrip.DrawStretches( m_fnIsInView );
    }
    if ( uFlags & MIREO_MATERIAL_FLAG_SPHERE_MAP )
    {
        States::SetTexture( 1, m_xTextures.m_iSphereMap );
        Passes_SetCoordinates( 1, D3DTSS_TCI_CAMERASPACENORMAL, &m_xSphereMap );
        States::SetBlendMode( MireoBlend_Multiply );
        States::SetTextureCombineMode( MireoCombine_Reflection );
        xStrip.DrawStretches( m_fnIsInView );
        Passes_UseVertexCoordinates();
    }
}

Mireo_ModuleLook Mireo_ModulePasses::SetTextures( const Mireo_Material& xMaterial ) const
{
    States::SetTexture( 0, xMaterial.m_iTextureID );
    if ( xMaterial.m_uFlags & MIREO_MATERIAL_FLAG_SCROLLING )
        Passes_SetCoordinates( 0, 0, &m_xScroll );

    const auto fnAdd = [&]( int iTextureID, const D3DMATRIX& xPlacement, D3DTEXTUREFILTERTYPE eMipFilter = D3DTEXF_LINEAR ) {
        States::SetTexture( 1, iTextureID );
        Passes_GetDevice().SetTextureStageState( 1, D3DTSS::MIPFILTER, eMipFilter );
        Passes_SetCoordinates( 1, 0, &xPlacement );
    };
    static constexpr D3DMATRIX s_xDetail = Passes_MakeTextureMatrix( DETAIL_REPEATS, 0.0f, 0.0f ),
                               s_xRock = Passes_MakeTextureMatrix( ROCK_REPEATS, 0.0f, 0.0f );
    if ( m_bRaining && ( xMaterial.m_uFlags & MIREO_MATERIAL_FLAG_RAIN_SPLASH ) )
        fnAdd( m_xTextures.m_iSplash, m_xSplash );
    else if ( xMaterial.m_uFlags & MIREO_MATERIAL_FLAG_DETAIL )
        fnAdd( m_xTextures.m_iDetail, s_xDetail );
    else if ( xMaterial.m_uFlags & MIREO_MATERIAL_FLAG_ROUGH )
    {
        fnAdd( m_xTextures.m_iRock, s_xRock, D3DTEXF_POINT );
        return { MireoCombine_Rough, MireoCombine_RoughDoubled };
    }
    else
        return { MireoCombine_TextureOnly, MireoCombine_Doubled };
    return { MireoCombine_Detail, MireoCombine_DetailDoubled };
}

void Mireo_ModulePasses::BeginWater( const Mireo_ModuleMotion& xMotion )
{
    constexpr float fPI = Mireo_Maths::Pi;
    Mireo_Direct3D_Shaders::SetVertexShader( MireoVertexShader_Water );
    Mireo_MeshStates::SetViewProjection();
    Mireo_MeshStates::SetConstant( REGISTER_WATER_SCROLL, { xMotion.m_fWaterScroll, 0.0f, 0.0f, 0.0f } );
    Mireo_MeshStates::SetConstant( REGISTER_WATER_WAVES,
                                   { WAVE_HEIGHT * std::sin( xMotion.m_fFirstWavePhase ),
                                     WAVE_HEIGHT * std::cos( xMotion.m_fSecondWavePhase ), 8 * fPI, 0.0f } );
    Mireo_MeshStates::SetConstant( REGISTER_WATER_TURNS, { fPI, 0.5f, 2 * fPI, 1 / ( 2 * fPI ) } );
    Mireo_MeshStates::SetConstant( REGISTER_WATER_COSINE_SERIES, { 1.0f, -1.0f / 2, 1.0f / 24, -1.0f / 720 } );
    Mireo_MeshStates::SetConstant( REGISTER_WATER_SINE_SERIES, { 1.0f, -1.0f / 6, 1.0f / 120, -1.0f / 5040 } );

    States::SetAlphaTest( false );
    States::SetBlendMode( MireoBlend_Alpha );
    States::SetTextureCombineMode( MireoCombine_TextureOnly );
}

void Mireo_ModulePasses::DrawWater( const Module& xModule )
{
    for ( const Mireo_ModuleStrip& xStrip : xModule.m_axStrips )
    {
        if ( !Passes_IsWater( xStrip ) )
            continue;
        xModule.m_pxBuffers->Bind();
        States::SetTexture( 0, Mireo_Material_System::GetTextureID( xStrip.m_iMaterialID ) );
        xStrip.Draw();
    }
}
