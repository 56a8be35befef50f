// The level's modules. Each is built up in the back buffer, pass by pass: its baked light, then every dynamic photon near it
// added, then its textures multiplied over that. The later passes meet exactly the pixels of the first. Water comes last of all.

#include "Rendering/Mireo_PlatformRender.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Timers.h"
#include "Light/Mireo_LightingSolution.h"
#include "Light/Mireo_Photon.h"
#include "Rendering/D3DX8.h"
#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_Direct3D_Shaders.h"
#include "Rendering/Mireo_Material_System.h"
#include "Rendering/Mireo_MeshStates.h"
#include "Rendering/Mireo_ModuleRenderData.h"
#include "Rendering/Mireo_Module_System.h"
#include "Rendering/Mireo_RenderStates.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "SpecialFX/Mireo_Weather_System.h"

#include <optional>

namespace
{
using Module = Mireo_ModuleRenderData::Module;
using States = Mireo_RenderStates;

// A second of game time
constexpr float WATER_SCROLL_RATE = 0.1525f; // textures
constexpr float SURFACE_SCROLL_RATE = 0.3f;
constexpr float FIRST_WAVE_RATE = 1.2f; // radians
constexpr float SECOND_WAVE_RATE = 3.0f;

constexpr float WAVE_HEIGHT = 0.1f;

// For each repeat of the surface's own texture
constexpr float DETAIL_REPEATS = 32.0f;
constexpr float SPLASH_REPEATS = 2.0f;
constexpr float MAX_SPLASH_OFFSET = 5.0f;

// Of the water's shader
enum
{
    REGISTER_WATER_SCROLL = 4,
    REGISTER_WATER_WAVES = 7,
    REGISTER_WATER_TURNS = 10,
    REGISTER_WATER_COSINE_SERIES = 11,
    REGISTER_WATER_SINE_SERIES = 12,
};

struct Mireo_ModuleTextures
{
    int m_iAttenuation, m_iSphereMap, m_iDetail, m_iSplash;
};

// What a level clears.
struct Mireo_ModuleRenderLevel
{
    Mireo_ModuleRenderData m_xData;
    std::optional<Mireo_ModuleTextures> m_xTextures;
    std::vector<const Mireo_ModuleStrip*> m_apxStripsInView; // of the module that is being drawn; kept for its capacity
};
Mireo_ModuleRenderLevel s_xModuleLevel;

struct Mireo_ModuleMotion
{
    float m_fWaterScroll, m_fSurfaceScroll; // 0 to 1
    float m_fFirstWavePhase, m_fSecondWavePhase;
};
Mireo_ModuleMotion s_xModuleMotion = {};

Mireo_ModuleStatistics s_xModuleStatistics;

Direct3DDevice8& Modules_GetDevice()
{
    return *Mireo_Direct3D::D3DDevice;
}

const Mireo_ModuleTextures& Modules_GetTextures()
{
    if ( !s_xModuleLevel.m_xTextures )
    {
        const auto fnAdd = []( const char* szName ) {
            return Mireo_TextureManagement::FindOrAddTexture( szName, MIREO_TEXTURE_GROUP_PERMANENT );
        };
        s_xModuleLevel.m_xTextures = { fnAdd( "\\graphicnovel\\expattenuation.dds" ), fnAdd( "\\specialfx\\spheremap1.bmp" ),
                                       fnAdd( "\\graphicnovel\\detail.dds" ), fnAdd( "\\specialfx\\splash.bmp" ) };
        Mireo_TextureManagement::LoadTextures();
    }
    return *s_xModuleLevel.m_xTextures;
}

void Modules_Advance( float& fValue, float fRate, float fPeriod )
{
    fValue = std::fmod( fValue + fRate * Mireo_Timers::GetGameFrameTime(), fPeriod );
}

bool Modules_IsWater( const Mireo_ModuleStrip& xStrip )
{
    return Mireo_Material_System::GetFlags( xStrip.m_iMaterialID ) & MIREO_MATERIAL_FLAG_WATER;
}

// ---- Texture stages

// For the coordinates of a vertex, which count as ( u, v, 1 ).
constexpr D3DMATRIX Modules_MakeTextureMatrix( float fScale, float fOffsetU, float fOffsetV )
{
    return { { { fScale, 0, 0, 0 }, { 0, fScale, 0, 0 }, { fOffsetU, fOffsetV, 1, 0 }, { 0, 0, 0, 1 } } };
}

void Modules_SetCoordinates( int iStage, uint32_t uSource, const D3DMATRIX* pxTransform = nullptr )
{
    Direct3DDevice8& xDevice = Modules_GetDevice();
    xDevice.SetTextureStageState( iStage, D3DTSS::TEXCOORDINDEX, uSource );
    xDevice.SetTextureStageState( iStage, D3DTSS::TEXTURETRANSFORMFLAGS, pxTransform ? D3DTTFF_COUNT2 : D3DTTFF_DISABLE );
    if ( pxTransform )
        xDevice.SetTransform( iStage == 0 ? D3DTS::Texture0 : D3DTS::Texture1, *pxTransform );
}

void Modules_UseVertexCoordinates()
{
    Modules_SetCoordinates( 0, 0 );
    Modules_SetCoordinates( 1, 1 );
}

void Modules_SetSampling( D3DTEXTUREADDRESS eAddressing, D3DTEXTUREFILTERTYPE eMipFilter )
{
    for ( int iStage = 0; iStage < States::iTEXTURE_STAGES; ++iStage )
    {
        Modules_GetDevice().SetTextureStageState( iStage, D3DTSS::ADDRESSU, eAddressing );
        Modules_GetDevice().SetTextureStageState( iStage, D3DTSS::ADDRESSV, eAddressing );
        Modules_GetDevice().SetTextureStageState( iStage, D3DTSS::MIPFILTER, eMipFilter );
    }
}

// ---- The passes, for the camera that is set up when the object is made

class Mireo_ModulePasses
{
public:
    Mireo_ModulePasses( bool bRaining, const Mireo_Vector_2& xSplashOffset );

    void DrawModule( const Module& xModule, bool bEvenOutOfView ) const; // lit by the current lighting solution

    static void BeginWater();
    static void DrawWater( const Module& xModule );

private:
    bool IsInView( const Mireo_AABB& xBox ) const;
    static void DrawBakedLight();
    void DrawPhotons() const;
    void SetPhoton( const Mireo_Photon& xPhoton ) const;
    void DrawTexture( const Mireo_ModuleStrip& xStrip ) const;
    void SetSecondTexture( uint32_t uMaterialFlags ) const;

    const Mireo_ModuleTextures& m_xTextures = Modules_GetTextures();
    const D3DMATRIX m_xViewProjection = Mireo_MeshStates::GetViewProjection();
    const D3DMATRIX m_xInverseView = D3DXMatrixInverse( Modules_GetDevice().GetTransform( D3DTS::View ) );
    const D3DMATRIX m_xScroll = Modules_MakeTextureMatrix( 1.0f, s_xModuleMotion.m_fSurfaceScroll, 0.0f );
    const D3DMATRIX m_xSplash;
    D3DMATRIX m_xSphereMap;
    bool m_bRaining;
};

Mireo_ModulePasses::Mireo_ModulePasses( bool bRaining, const Mireo_Vector_2& xSplashOffset )
    : m_xSplash( Modules_MakeTextureMatrix( SPLASH_REPEATS, xSplashOffset.x, xSplashOffset.y ) ), m_bRaining( bRaining )
{
    // It turns normals: with the camera's position in it, reflections would slide as the camera moves.
    D3DMATRIX xTurnToWorld = m_xInverseView;
    std::fill_n( xTurnToWorld.m[3], 3, 0.0f );
    constexpr D3DMATRIX xTO_TEXTURE = { { { 0.5f, 0, 0, 0 }, { 0, -0.5f, 0, 0 }, { 0, 0, 0, 0 }, { 0.5f, 0.5f, 0, 1 } } };
    m_xSphereMap = D3DXMatrixMultiply( xTurnToWorld, xTO_TEXTURE );

    Mireo_Direct3D_Shaders::SetFixedFunctionFormat( Mireo_ModuleVertex::FORMAT );
    States::SetCullMode( MireoCull_Clockwise );
    Modules_SetSampling( D3DTADDRESS_WRAP, D3DTEXF_LINEAR );
}

void Mireo_ModulePasses::DrawModule( const Module& xModule, bool bEvenOutOfView ) const
{
    std::vector<const Mireo_ModuleStrip*>& apxStrips = s_xModuleLevel.m_apxStripsInView;
    apxStrips.clear();
    for ( const Mireo_ModuleStrip& xStrip : xModule.m_axStrips )
    {
        if ( !Modules_IsWater( xStrip ) && ( bEvenOutOfView || IsInView( xStrip.m_xBox ) ) )
            apxStrips.push_back( &xStrip );
    }
    if ( apxStrips.empty() )
        return;

    ++s_xModuleStatistics.m_uModules;
    xModule.m_pxBuffers->Bind();
    DrawBakedLight();

    States::SetAlphaTest( false );
    States::SetDepthWrite( false );
    States::SetDepthCompare( MireoDepth_Equal );
    if ( !Mireo_LightingSolution::GetPhotons().empty() )
        DrawPhotons();
    for ( const Mireo_ModuleStrip* pxStrip : apxStrips )
        DrawTexture( *pxStrip );
    States::SetDepthWrite( true );
    States::SetDepthCompare( MireoDepth_LessOrEqual );
}

// False when all its corners lie beyond one side of the picture.
bool Mireo_ModulePasses::IsInView( const Mireo_AABB& xBox ) const
{
    bool bLeft = true, bRight = true, bAbove = true, bBelow = true;
    for ( int iCorner = 0; iCorner < 8; ++iCorner )
    {
        const auto fnProject = [xCorner = xBox.GetCorner( iCorner ), &m = m_xViewProjection.m]( int iAxis ) {
            return xCorner.x * m[0][iAxis] + xCorner.y * m[1][iAxis] + xCorner.z * m[2][iAxis] + m[3][iAxis];
        };
        const float fX = fnProject( 0 ), fY = fnProject( 1 ), fW = fnProject( 3 );
        bLeft &= fX < -fW;
        bRight &= fX > fW;
        bAbove &= fY > fW;
        bBelow &= fY < -fW;
    }
    return !xBox.IsEmpty() && !( bLeft || bRight || bAbove || bBelow );
}

void Mireo_ModulePasses::DrawBakedLight()
{
    Modules_GetDevice().SetTextureStageState( 0, D3DTSS::MIPFILTER, D3DTEXF_NONE ); // smaller levels would thin fences and leaves
    for ( const Mireo_ModuleStrip* pxStrip : s_xModuleLevel.m_apxStripsInView )
    {
        const bool bTranslucent = Mireo_PlatformRender::IsMaterialTranslucent( pxStrip->m_iMaterialID );
        States::SetTextureCombineMode( bTranslucent ? MireoCombine_VertexColour : MireoCombine_Default );
        States::SetTexture( 0,
                            bTranslucent ? Mireo_Material_System::GetTextureID( pxStrip->m_iMaterialID ) : MIREO_TEXTURE_NONE );

        // Without any alpha, blending and testing would cost time and change nothing.
        const bool bHasAlpha = bTranslucent || pxStrip->m_bHasVertexAlpha;
        States::SetBlendMode( bHasAlpha ? MireoBlend_Alpha : MireoBlend_Opaque );
        States::SetAlphaTest( bHasAlpha );
        pxStrip->Draw();
    }
    Modules_GetDevice().SetTextureStageState( 0, D3DTSS::MIPFILTER, D3DTEXF_LINEAR );
}

void Mireo_ModulePasses::DrawPhotons() const
{
    States::SetTexture( 0, m_xTextures.m_iAttenuation );
    States::SetTexture( 1, m_xTextures.m_iAttenuation );
    Modules_SetSampling( D3DTADDRESS_CLAMP, D3DTEXF_NONE );
    States::SetBlendMode( MireoBlend_Additive );
    States::SetTextureCombineMode( MireoCombine_Light );
    States::SetLighting( true );
    Modules_GetDevice().SetRenderState( D3DRS::EMISSIVEMATERIALSOURCE, D3DMCS_MATERIAL );

    for ( const auto& [pxPhoton, fWeight] : Mireo_LightingSolution::GetPhotons() )
    {
        ++s_xModuleStatistics.m_uPhotonPasses;
        SetPhoton( *pxPhoton );
        for ( const Mireo_ModuleStrip* pxStrip : s_xModuleLevel.m_apxStripsInView )
            pxStrip->DrawNear( pxPhoton->GetCube( pxPhoton->m_fRange ) ); // beyond it the attenuation texture is black
    }

    Modules_GetDevice().SetRenderState( D3DRS::EMISSIVEMATERIALSOURCE, D3DMCS_COLOR1 );
    States::SetLighting( false );
    Modules_SetSampling( D3DTADDRESS_WRAP, D3DTEXF_LINEAR );
    Modules_UseVertexCoordinates();
}

// Half its light depends on which way a surface faces, and half doesn't. The textures make it fade with the distance, pixel by
// pixel: stage 0 across the ground, stage 1 up and down.
void Mireo_ModulePasses::SetPhoton( const Mireo_Photon& xPhoton ) const
{
    const auto [fRed, fGreen, fBlue] = Mireo_LightingSolution::GetColour( xPhoton );
    const auto [fX, fY, fZ] = xPhoton.m_xPosition;
    Direct3DDevice8& xDevice = Modules_GetDevice();
    xDevice.SetLight( 0, { { fRed, fGreen, fBlue, 0.0f }, { fX, fY, fZ }, xPhoton.m_fRange, { 1.0f, 0.0f, 0.0f } } );
    xDevice.LightEnable( 0, true );
    xDevice.SetMaterial( { { 0.5f, 0.5f, 0.5f, 0.5f }, {}, {}, { fRed / 2, fGreen / 2, fBlue / 2, 0.5f }, 0.0f } );

    const float fScale = 0.5f / xPhoton.m_fRange;
    const D3DMATRIX xAcross = D3DXMatrixMultiply(
        m_xInverseView, { { { fScale, 0, 0, 0 }, {}, { 0, fScale, 0, 0 }, { 0.5f - fX * fScale, 0.5f - fZ * fScale, 0, 1 } } } );
    const D3DMATRIX xUpright =
        D3DXMatrixMultiply( m_xInverseView, { { {}, { fScale, 0, 0, 0 }, {}, { 0.5f - fY * fScale, 0.5f, 0, 1 } } } );
    Modules_SetCoordinates( 0, D3DTSS_TCI_CAMERASPACEPOSITION, &xAcross );
    Modules_SetCoordinates( 1, D3DTSS_TCI_CAMERASPACEPOSITION + 1, &xUpright );
}

void Mireo_ModulePasses::DrawTexture( const Mireo_ModuleStrip& xStrip ) const
{
    const Mireo_Material* pxMaterial = Mireo_Material_System::GetMaterial( xStrip.m_iMaterialID );
    if ( !pxMaterial || pxMaterial->m_iTextureID == MIREO_TEXTURE_NONE )
        return;

    const uint32_t uFlags = pxMaterial->m_uFlags;
    States::SetTexture( 0, pxMaterial->m_iTextureID );
    States::SetBlendMode( MireoBlend_MultiplyTwice );
    SetSecondTexture( uFlags );
    if ( uFlags & MIREO_MATERIAL_FLAG_SCROLLING )
        Modules_SetCoordinates( 0, 0, &m_xScroll );
    xStrip.Draw();
    Modules_UseVertexCoordinates();

    if ( uFlags & MIREO_MATERIAL_FLAG_SELF_LIT )
    {
        States::SetBlendMode( MireoBlend_Additive );
        States::SetTextureCombineMode( MireoCombine_TextureOnly );
        xStrip.Draw();
    }
    if ( uFlags & MIREO_MATERIAL_FLAG_SPHERE_MAP )
    {
        States::SetTexture( 1, m_xTextures.m_iSphereMap );
        Modules_SetCoordinates( 1, D3DTSS_TCI_CAMERASPACENORMAL, &m_xSphereMap );
        States::SetBlendMode( MireoBlend_Multiply );
        States::SetTextureCombineMode( MireoCombine_Reflection );
        xStrip.Draw();
        Modules_UseVertexCoordinates();
    }
}

void Mireo_ModulePasses::SetSecondTexture( uint32_t uMaterialFlags ) const
{
    static constexpr D3DMATRIX s_xDetail = Modules_MakeTextureMatrix( DETAIL_REPEATS, 0.0f, 0.0f );
    const bool bSplashes = m_bRaining && ( uMaterialFlags & MIREO_MATERIAL_FLAG_RAIN_SPLASH );
    if ( !bSplashes && !( uMaterialFlags & MIREO_MATERIAL_FLAG_DETAIL ) )
        return States::SetTextureCombineMode( MireoCombine_TextureOnly );

    States::SetTexture( 1, bSplashes ? m_xTextures.m_iSplash : m_xTextures.m_iDetail );
    Modules_SetCoordinates( 1, 0, bSplashes ? &m_xSplash : &s_xDetail );
    States::SetTextureCombineMode( MireoCombine_Detail );
}

void Mireo_ModulePasses::BeginWater()
{
    constexpr float fPI = Mireo_Maths::Pi;
    Mireo_Direct3D_Shaders::SetVertexShader( MireoVertexShader_Water );
    Mireo_MeshStates::SetViewProjection();
    Mireo_MeshStates::SetConstant( REGISTER_WATER_SCROLL, { s_xModuleMotion.m_fWaterScroll, 0.0f, 0.0f, 0.0f } );
    Mireo_MeshStates::SetConstant( REGISTER_WATER_WAVES,
                                   { WAVE_HEIGHT * std::sin( s_xModuleMotion.m_fFirstWavePhase ),
                                     WAVE_HEIGHT * std::cos( s_xModuleMotion.m_fSecondWavePhase ), 8 * fPI, 0.0f } );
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
        if ( !Modules_IsWater( xStrip ) )
            continue;
        xModule.m_pxBuffers->Bind();
        States::SetTexture( 0, Mireo_Material_System::GetTextureID( xStrip.m_iMaterialID ) );
        xStrip.Draw();
    }
}

// Calls fnVisit( const Module&, const Mireo_AABB& ) for those that the current camera sees, and that have something to draw.
template <class Visit> void Modules_ForEachVisible( Visit&& fnVisit )
{
    const std::vector<Module>& axModules = s_xModuleLevel.m_xData.m_axModules;
    for ( int iModule = 0; iModule < Mireo_Module_System::GetNumberOfModules(); ++iModule )
    {
        if ( MIREO_VERIFY( iModule < std::ssize( axModules ), "Module number is out of bounds" ) &&
             axModules[iModule].m_pxBuffers &&
             Mireo_Module_System::IsModuleVisible( iModule, Mireo_Camera::GetCurrentCameraBit() ) )
            fnVisit( axModules[iModule], Mireo_Module_System::GetModule( iModule ).m_xWorldBox );
    }
}

void Modules_RenderCurrentCamera( const Mireo_Vector_2& xSplashOffset )
{
    Mireo_PlatformRender::SetupCamera();
    const Mireo_ModulePasses xPasses( Mireo_Weather_System::s_bRaining, xSplashOffset );
    Modules_ForEachVisible( [&]( const Module& xModule, const Mireo_AABB& xBox ) {
        Mireo_LightingSolution::Compute( xBox, xBox.GetCentre(), false, true, MIREO_MAX_CURRENT_PHOTONS );
        xPasses.DrawModule( xModule, false );
    } );

    Mireo_ModulePasses::BeginWater();
    Modules_ForEachVisible( []( const Module& xModule, const Mireo_AABB& ) { Mireo_ModulePasses::DrawWater( xModule ); } );
    Mireo_Direct3D_Shaders::SetFixedFunctionFormat( Mireo_ModuleVertex::FORMAT );
}

// Splashes are one texture that leaps about, and stands still with the game.
Mireo_Vector_2 Modules_ChooseSplashOffset()
{
    if ( Mireo_Timers::GetGameFrameTime() == 0.0f )
        return {};
    return { Mireo_Maths::RandomFloatInRange( 0.0f, MAX_SPLASH_OFFSET ),
             Mireo_Maths::RandomFloatInRange( 0.0f, MAX_SPLASH_OFFSET ) };
}
}

void Mireo_PlatformRender::ClearModuleRenderData()
{
    s_xModuleLevel = {};
    s_xModuleStatistics = {};
}

void Mireo_PlatformRender::LoadModuleRenderData( Mireo_RecordCursor& xRecord )
{
    FreeModuleRenderData();
    s_xModuleLevel.m_xData.Read( xRecord );
}

void Mireo_PlatformRender::FreeModuleRenderData()
{
    Mireo_StripBuffers::Unbind();
    ClearModuleRenderData();
}

void Mireo_PlatformRender::RenderModules()
{
    s_xModuleStatistics = {};
    if ( s_xModuleLevel.m_xData.m_axBuffers.empty() )
        return;

    const Mireo_Vector_2 xSplashOffset = Modules_ChooseSplashOffset();
    for ( int iCamera = 0; iCamera < Mireo_Camera::GetNumberOfCameras(); ++iCamera )
    {
        Mireo_Camera::SetCurrentCamera( iCamera );
        if ( Mireo_Camera::IsCameraActive() )
            Modules_RenderCurrentCamera( xSplashOffset );
    }
    UpdateWater();
    UpdateSurfaceScroll();
}

void Mireo_PlatformRender::UpdateWater()
{
    Modules_Advance( s_xModuleMotion.m_fWaterScroll, WATER_SCROLL_RATE, 1.0f );
    Modules_Advance( s_xModuleMotion.m_fFirstWavePhase, FIRST_WAVE_RATE, Mireo_Maths::Deg360 );
    Modules_Advance( s_xModuleMotion.m_fSecondWavePhase, SECOND_WAVE_RATE, Mireo_Maths::Deg360 );
}

void Mireo_PlatformRender::UpdateSurfaceScroll()
{
    Modules_Advance( s_xModuleMotion.m_fSurfaceScroll, SURFACE_SCROLL_RATE, 1.0f );
}

const Mireo_ModuleStatistics& Mireo_PlatformRender::GetModuleStatistics()
{
    return s_xModuleStatistics;
}

// All of them, dry and in the rain, under one photon that reaches everywhere.
void Mireo_PlatformRender::WarmUpModules()
{
    Mireo_Photon* pxPhoton = s_xModuleLevel.m_xData.m_axBuffers.empty() ? nullptr : Mireo_Photon::Create();
    if ( !pxPhoton )
        return;
    pxPhoton->m_fRange = Mireo_Maths::LargeFloat;
    Mireo_LightingSolution::Compute( {}, {}, false, true, MIREO_MAX_CURRENT_PHOTONS );

    for ( const Module& xModule : s_xModuleLevel.m_xData.m_axModules )
    {
        if ( !xModule.m_pxBuffers )
            continue;
        for ( const bool bRaining : { false, true } )
            Mireo_ModulePasses( bRaining, {} ).DrawModule( xModule, true );
        Mireo_ModulePasses::BeginWater();
        Mireo_ModulePasses::DrawWater( xModule );
    }
    Mireo_LightingSolution::ClearCurrent();
    Mireo_Photon::Release( pxPhoton );
}
