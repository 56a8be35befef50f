#include "Rendering/Mireo_PlatformRender.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Windows.h"
#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_PlatformRenderCharacter.h"
#include "Rendering/Mireo_PlatformRenderObject.h"
#include "Rendering/Mireo_Platform_RenderObjectHierarchy.h"
#include "Rendering/Mireo_RenderStates.h"
#include "SpecialFX/Mireo_Skybox.h"
#include "SpecialFX/Mireo_SpecialFX_Manager.h"

#include <utility>

namespace
{
void ( *s_pfnPlatformRenderFailed )() = nullptr;
D3DStatistics s_xPlatformRenderFrameStart = {};

D3DStatistics PlatformRender_GetStatistics()
{
    return Mireo_Direct3D::D3DDevice ? Mireo_Direct3D::D3DDevice->GetStatistics() : s_xPlatformRenderFrameStart;
}

void PlatformRender_CreateTables()
{
    Mireo_PlatformRender::ClearModuleRenderData();
    Mireo_PlatformRenderCharacter::Initialise();
    Mireo_PlatformRenderObject::Initialise();
    Mireo_Platform_RenderObjectHierarchy::Initialise();
}

void PlatformRender_FreeTables()
{
    Mireo_PlatformRender::FreeModuleRenderData();
    Mireo_Platform_RenderObjectHierarchy::Shutdown();
    Mireo_PlatformRenderObject::Shutdown();
    Mireo_PlatformRenderCharacter::Shutdown();
}
}

void Mireo_PlatformRender::SetDeviceFailedHandler( void ( *pfnHandler )() )
{
    s_pfnPlatformRenderFailed = pfnHandler;
}

void Mireo_PlatformRender::Initialise()
{
    s_xPlatformRenderFrameStart = {};
    if ( !Mireo_Direct3D::Initialise() && s_pfnPlatformRenderFailed )
        s_pfnPlatformRenderFailed();
    PlatformRender_CreateTables();
}

void Mireo_PlatformRender::Reset()
{
    if ( Mireo_Direct3D::D3DDevice )
        Mireo_Direct3D::D3DDevice->ResourceManagerDiscardBytes( 0 );
    PlatformRender_FreeTables();
    PlatformRender_CreateTables();
}

void Mireo_PlatformRender::Shutdown()
{
    PlatformRender_FreeTables();
    Mireo_Direct3D::Shutdown();
}

void Mireo_PlatformRender::WarmUp()
{
    const bool bClearColour = std::exchange( s_bClearColour, false ); // or there would be no sky
    Mireo_Direct3D::D3DDevice->BeginWarmUp();
    BeginFrame();
    Mireo_Skybox::Render();
    SetupCamera();
    WarmUpModules();
    Mireo_PlatformRenderObject::WarmUp();
    Mireo_PlatformRenderCharacter::WarmUp();
    Mireo_Platform_RenderObjectHierarchy::WarmUp();
    SetupCamera();
    Mireo_SpecialFX_Manager::WarmUp();
    Mireo_Skybox::Render(); // again: after its first time alone, the software driver still compiles for it in the first frame
    EndFrame();
    Mireo_Direct3D::D3DDevice->EndWarmUp();
    s_bClearColour = bClearColour;
}

bool Mireo_PlatformRender::SetVideoMode( int iWidth, int iHeight, bool )
{
    const bool bAsRequested = Mireo_Direct3D::SetVideoModeAndReset( iWidth, iHeight ); // the screen size follows
    Mireo_Windows::SetWindowSize( s_iScreenWidth, s_iScreenHeight ); // also for the same mode: the player may have dragged it
    return bAsRequested;
}

void Mireo_PlatformRender::SetScreenSize( int iWidth, int iHeight )
{
    s_iScreenWidth = iWidth;
    s_iScreenHeight = iHeight;
    Mireo_Camera::SetAspectRatio( static_cast<float>( iWidth ) / static_cast<float>( iHeight ) );
}

void Mireo_PlatformRender::BeginFrame()
{
    if ( s_pfnDrawingObserver )
        s_pfnDrawingObserver( true );
    s_xPlatformRenderFrameStart = PlatformRender_GetStatistics();
    Mireo_RenderStates::SetBlendMode( MireoBlend_Opaque );
    Mireo_RenderStates::SetDepthCompare( MireoDepth_LessOrEqual );
    Mireo_RenderStates::SetDepthWrite( true );
    Mireo_Direct3D::BeginScene();
}

void Mireo_PlatformRender::EndFrame()
{
    FlushScreenQuads();
    Mireo_Direct3D::EndScene();
    if ( s_pfnDrawingObserver )
    {
        Mireo_Direct3D::D3DDevice->Finish();
        s_pfnDrawingObserver( false );
    }
}

void Mireo_PlatformRender::SetupCamera()
{
    if ( Mireo_Camera::GetNumberOfCameras() > 1 )
        FlushScreenQuads(); // or one camera's 2D would be cut to another's viewport
    Mireo_Direct3D::SetCameraTransforms();
}

void Mireo_PlatformRender::ClearDepthBuffer()
{
    Mireo_Direct3D::Clear();
}

void Mireo_PlatformRender::SetFullScreenViewport()
{
    Mireo_Direct3D::D3DDevice->SetViewport( { 0, 0, s_iScreenWidth, s_iScreenHeight, 0.0f, 1.0f } );
}

uint32_t Mireo_PlatformRender::GetNumberOfDrawCalls()
{
    return static_cast<uint32_t>( PlatformRender_GetStatistics().m_uDrawCalls - s_xPlatformRenderFrameStart.m_uDrawCalls );
}

uint32_t Mireo_PlatformRender::GetNumberOfTrianglesDrawn()
{
    return static_cast<uint32_t>( PlatformRender_GetStatistics().m_uTriangles - s_xPlatformRenderFrameStart.m_uTriangles );
}
