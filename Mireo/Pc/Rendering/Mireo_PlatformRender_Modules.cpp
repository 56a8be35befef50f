// The level's modules: which of them a camera sees, and in which order they are drawn.

#include "Rendering/Mireo_PlatformRender.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Core/Mireo_Timers.h"
#include "Light/Mireo_LightingSolution.h"
#include "Light/Mireo_Photon.h"
#include "Rendering/Mireo_Direct3D_Shaders.h"
#include "Rendering/Mireo_MeshStates.h"
#include "Rendering/Mireo_ModulePasses.h"
#include "Rendering/Mireo_Module_System.h"
#include "SpecialFX/Mireo_Weather_System.h"

namespace
{
using Module = Mireo_ModuleRenderData::Module;

// A second of game time
constexpr float WATER_SCROLL_RATE = 0.1525f; // textures
constexpr float SURFACE_SCROLL_RATE = 0.3f;
constexpr float FIRST_WAVE_RATE = 1.2f; // radians
constexpr float SECOND_WAVE_RATE = 3.0f;

constexpr float MAX_SPLASH_OFFSET = 5.0f;

struct Mireo_VisibleModule
{
    const Module* m_pxModule;
    const Mireo_AABB* m_pxBox;
    float m_fDistanceSquared; // from the camera to its box
    bool m_bDrawn = false;
};

// What a level clears.
struct Mireo_ModuleRenderLevel
{
    Mireo_ModuleRenderData m_xData;
    std::vector<Mireo_VisibleModule> m_axVisibleModules; // kept for their capacity
};
Mireo_ModuleRenderLevel s_xModuleLevel;

Mireo_ModuleMotion s_xModuleMotion = {};

void Modules_Advance( float& fValue, float fRate, float fPeriod )
{
    fValue = std::fmod( fValue + fRate * Mireo_Timers::GetGameFrameTime(), fPeriod );
}

// Those that the current camera sees and that have something to draw, in their order.
std::span<Mireo_VisibleModule> Modules_FindVisible()
{
    const std::vector<Module>& axModules = s_xModuleLevel.m_xData.m_axModules;
    std::vector<Mireo_VisibleModule>& axVisible = s_xModuleLevel.m_axVisibleModules;
    axVisible.clear();
    for ( int iModule = 0; iModule < Mireo_Module_System::GetNumberOfModules(); ++iModule )
    {
        if ( !MIREO_VERIFY( iModule < std::ssize( axModules ), "Module number is out of bounds" ) ||
             !axModules[iModule].m_pxBuffers ||
             !Mireo_Module_System::IsModuleVisible( iModule, Mireo_Camera::GetCurrentCameraBit() ) )
            continue;
        const Mireo_AABB& xBox = Mireo_Module_System::GetModule( iModule ).m_xWorldBox;
        const float fDistanceSquared =
            Mireo_Platform_Maths::DistanceSquaredToBox( xBox, Mireo_Camera::GetCurrentCamera().m_xPosition );
        axVisible.push_back( { &axModules[iModule], &xBox, std::fmin( fDistanceSquared, Mireo_Maths::LargeFloat ) } );
    }
    return axVisible;
}

void Modules_FindPhotons( const Mireo_VisibleModule& xVisible )
{
    Mireo_LightingSolution::Compute( *xVisible.m_pxBox, xVisible.m_pxBox->GetCentre(), false, true, MIREO_MAX_CURRENT_PHOTONS );
}

void Modules_RenderCurrentCamera( const Mireo_Vector_2& xSplashOffset )
{
    Mireo_PlatformRender::SetupCamera();
    const Mireo_ModulePasses xPasses( Mireo_ViewPlanes( Mireo_MeshStates::GetViewProjection() ), s_xModuleMotion,
                                      Mireo_Weather_System::s_bRaining, xSplashOffset );
    const std::span axVisible = Modules_FindVisible();

    // The nearest first: what they hide then costs little.
    std::ranges::sort( axVisible, {}, []( const Mireo_VisibleModule& xVisible ) {
        return std::pair( xVisible.m_fDistanceSquared, xVisible.m_pxModule );
    } );
    for ( Mireo_VisibleModule& xVisible : axVisible )
    {
        Modules_FindPhotons( xVisible );
        xVisible.m_bDrawn = xPasses.DrawInOnePass( *xVisible.m_pxModule );
    }

    // What blends keeps the level's order.
    std::ranges::sort( axVisible, {}, &Mireo_VisibleModule::m_pxModule );
    for ( const Mireo_VisibleModule& xVisible : axVisible )
    {
        Modules_FindPhotons( xVisible );
        Mireo_ModulePasses::s_xStatistics.m_uModules += xPasses.DrawInPasses( *xVisible.m_pxModule ) || xVisible.m_bDrawn;
    }

    Mireo_ModulePasses::BeginWater( s_xModuleMotion );
    for ( const Mireo_VisibleModule& xVisible : axVisible )
        Mireo_ModulePasses::DrawWater( *xVisible.m_pxModule );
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
    Mireo_ModulePasses::ClearLevel();
    Mireo_ModulePasses::s_xStatistics = {};
}

void Mireo_PlatformRender::LoadModuleRenderData( Mireo_RecordCursor& xRecord )
{
    FreeModuleRenderData();
    s_xModuleLevel.m_xData.Read( xRecord );
    s_xModuleLevel.m_axVisibleModules.reserve( s_xModuleLevel.m_xData.m_axModules.size() );
}

void Mireo_PlatformRender::FreeModuleRenderData()
{
    Mireo_StripBuffers::Unbind();
    ClearModuleRenderData();
}

void Mireo_PlatformRender::RenderModules()
{
    Mireo_ModulePasses::s_xStatistics = {};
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
    return Mireo_ModulePasses::s_xStatistics;
}

// All of them, dry and in the rain, without a photon and under one that reaches everywhere.
void Mireo_PlatformRender::WarmUpModules()
{
    Mireo_Photon* pxPhoton = s_xModuleLevel.m_xData.m_axBuffers.empty() ? nullptr : Mireo_Photon::Create();
    if ( !pxPhoton )
        return;
    pxPhoton->m_fRange = Mireo_Maths::LargeFloat;

    for ( const Module& xModule : s_xModuleLevel.m_xData.m_axModules )
    {
        if ( !xModule.m_pxBuffers )
            continue;
        for ( const bool bRaining : { false, true } )
        {
            // No rain changes leaves: those that may be in the way are drawn with it, and the others without.
            Mireo_Camera::SetClearReach( bRaining ? Mireo_Maths::LargeFloat : 0.0f );
            const Mireo_ModulePasses xPasses( {}, s_xModuleMotion, bRaining, {} );
            Mireo_LightingSolution::ClearCurrent();
            xPasses.DrawInOnePass( xModule );
            Mireo_LightingSolution::Compute( {}, {}, false, true, MIREO_MAX_CURRENT_PHOTONS );
            xPasses.DrawInPasses( xModule );
        }
        Mireo_ModulePasses::BeginWater( s_xModuleMotion );
        Mireo_ModulePasses::DrawWater( xModule );
    }
    Mireo_Camera::SetClearReach( 0.0f );
    Mireo_LightingSolution::ClearCurrent();
    Mireo_Photon::Release( pxPhoton );
}
