#include "Rendering/Mireo_Direct3D.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Windows.h"
#include "Rendering/D3DX8.h"
#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Direct3D_Caps.h"
#include "Rendering/Mireo_Direct3D_Shaders.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_RenderStates.h"
#include "Rendering/Mireo_Vertices.h"
#include "SpecialFX/Mireo_FullScreenSFX_System.h"

#include <chrono>
#include <cmath>
#include <thread>

std::unique_ptr<Direct3D8> Mireo_Direct3D::D3DObject;
std::unique_ptr<Direct3DDevice8> Mireo_Direct3D::D3DDevice;

namespace
{
constexpr int DIRECT3D_FALLBACK_WIDTH = 640;
constexpr int DIRECT3D_FALLBACK_HEIGHT = 480;
constexpr int DIRECT3D_BACK_BUFFERS = 2;

constexpr std::chrono::milliseconds DIRECT3D_LOST_POLL_PAUSE( 10 );
constexpr int DIRECT3D_MOST_FAILED_RESETS = 10; // then the game goes on unseen, and the next activation tries again

// Depth for a near plane at 0.1 and a far plane at about 2000.
constexpr float DIRECT3D_DEPTH_SCALE = 1.00005f;
constexpr float DIRECT3D_DEPTH_OFFSET = -0.100005f;

constexpr D3DCOLOR DIRECT3D_BLACK = 0xFF000000;
constexpr D3DMATERIAL DIRECT3D_SCENE_MATERIAL = { .Diffuse = { 0.5f, 0.5f, 0.5f, 0.5f },
                                                  .Ambient = { 1.0f, 1.0f, 1.0f, 1.0f },
                                                  .Specular = {},
                                                  .Emissive = { 0.5f, 0.5f, 0.5f, 0.5f },
                                                  .Power = 0.0f };

static_assert( Mireo_Direct3D::SKY_VERTEX_BYTES == sizeof( Mireo_EffectVertex ) );

struct Direct3D_State
{
    D3DDISPLAYMODE m_xDesktopMode = {};
    D3DPRESENT_PARAMETERS m_xParameters = {};
    bool m_bInitialised = false;
    bool m_bInScene = false;
    bool m_bHasStencil = false;
    bool m_bFirstClear = false;
    D3DBufferPtr m_apxSkyVertices[Mireo_Direct3D::SKY_VERTEX_BUFFERS];
    D3DBufferPtr m_pxSkyIndices;
};

Direct3D_State s_xDirect3D;

void Direct3D_ChooseWindowed( bool bWindowed )
{
    D3DPRESENT_PARAMETERS& xParameters = s_xDirect3D.m_xParameters;
    xParameters.Windowed = bWindowed;
    xParameters.BackBufferFormat = bWindowed ? s_xDirect3D.m_xDesktopMode.Format : D3DFMT::X8R8G8B8;
    xParameters.FullScreen_RefreshRateInHz = 0;
    xParameters.FullScreen_PresentationInterval = bWindowed ? D3DPRESENT_INTERVAL::Default : D3DPRESENT_INTERVAL::One;
}

void Direct3D_ChooseFirstParameters()
{
    D3DPRESENT_PARAMETERS& xParameters = s_xDirect3D.m_xParameters = {};
    xParameters.BackBufferWidth = Mireo_PlatformRender::GetScreenWidth();
    xParameters.BackBufferHeight = Mireo_PlatformRender::GetScreenHeight();
    xParameters.BackBufferCount = DIRECT3D_BACK_BUFFERS;
    xParameters.MultiSampleType = D3DMULTISAMPLE_NONE;
    xParameters.SwapEffect = D3DSWAPEFFECT::Discard;
    xParameters.hDeviceWindow = Mireo_Windows::GetWindow();
    xParameters.EnableAutoDepthStencil = true;
    xParameters.AutoDepthStencilFormat = D3DFMT::D24S8;
    Direct3D_ChooseWindowed( !Mireo_Windows::IsFullScreen() );
    s_xDirect3D.m_bHasStencil = true;
}

bool Direct3D_ResetOrFallBack( Direct3DDevice8& xDevice )
{
    D3DPRESENT_PARAMETERS& xParameters = s_xDirect3D.m_xParameters;
    if ( xDevice.Reset( xParameters ) == D3DResult::Ok )
        return true;

    Direct3D_ChooseWindowed( xParameters.Windowed );
    xParameters.BackBufferWidth = DIRECT3D_FALLBACK_WIDTH;
    xParameters.BackBufferHeight = DIRECT3D_FALLBACK_HEIGHT;
    xParameters.MultiSampleType = D3DMULTISAMPLE_NONE;
    xDevice.Reset( xParameters );
    return false;
}

bool Direct3D_WaitForDevice( Direct3DDevice8& xDevice )
{
    for ( int iFailedResets = 0; iFailedResets < DIRECT3D_MOST_FAILED_RESETS; )
    {
        const D3DResult eLevel = xDevice.TestCooperativeLevel();
        if ( eLevel == D3DResult::Ok )
            return true;
        if ( eLevel == D3DResult::DeviceNotReset )
        {
            if ( xDevice.Reset( s_xDirect3D.m_xParameters ) == D3DResult::Ok )
                continue;
            MIREO_FAIL( "Reset failed!" );
            ++iFailedResets;
        }
        std::this_thread::sleep_for( DIRECT3D_LOST_POLL_PAUSE );
    }
    return false;
}

// Whichever way the back buffer came by a new size, screen and window follow it.
void Direct3D_FollowBackBufferSize()
{
    const int iWidth = s_xDirect3D.m_xParameters.BackBufferWidth;
    const int iHeight = s_xDirect3D.m_xParameters.BackBufferHeight;
    if ( iWidth == Mireo_PlatformRender::GetScreenWidth() && iHeight == Mireo_PlatformRender::GetScreenHeight() )
        return;
    Mireo_PlatformRender::SetScreenSize( iWidth, iHeight );
    Mireo_Windows::SetWindowSize( iWidth, iHeight );
}

void Direct3D_SetDefaultSampling( Direct3DDevice8& xDevice, int iStage, uint32_t uAnisotropy, D3DTEXTUREADDRESS eAddressing )
{
    const bool bAnisotropic = uAnisotropy >= 2;
    xDevice.SetTextureStageState( iStage, D3DTSS::MAGFILTER, bAnisotropic ? D3DTEXF_ANISOTROPIC : D3DTEXF_LINEAR );
    xDevice.SetTextureStageState( iStage, D3DTSS::MINFILTER, bAnisotropic ? D3DTEXF_ANISOTROPIC : D3DTEXF_LINEAR );
    if ( bAnisotropic )
        xDevice.SetTextureStageState( iStage, D3DTSS::MAXANISOTROPY, uAnisotropy );
    xDevice.SetTextureStageState( iStage, D3DTSS::MIPFILTER, D3DTEXF_LINEAR );
    xDevice.SetTextureStageState( iStage, D3DTSS::ADDRESSU, eAddressing );
    xDevice.SetTextureStageState( iStage, D3DTSS::ADDRESSV, eAddressing );
}

D3DVIEWPORT Direct3D_MakeViewport( const Mireo_Viewport& xFractions )
{
    const auto ToPixels = []( int iScreenSize, float fFraction ) {
        return static_cast<int>( std::lrint( static_cast<float>( iScreenSize ) * fFraction ) );
    };
    const int iWidth = Mireo_PlatformRender::GetScreenWidth();
    const int iHeight = Mireo_PlatformRender::GetScreenHeight();
    return { .X = ToPixels( iWidth, xFractions.m_fX ),
             .Y = ToPixels( iHeight, xFractions.m_fY ),
             .Width = ToPixels( iWidth, xFractions.m_fWidth ),
             .Height = ToPixels( iHeight, xFractions.m_fHeight ),
             .MinZ = 0.0f,
             .MaxZ = 1.0f };
}

// The world's y points down, the device's up.
D3DMATRIX Direct3D_MakeView( const Mireo_CameraRecord& xCamera )
{
    D3DMATRIX xRotation = D3DMATRIX_IDENTITY;
    for ( int iRow = 0; iRow < 3; ++iRow )
    {
        const Mireo_Vector_3 xRow = xCamera.m_xOrientation.GetRow( iRow );
        xRotation.m[iRow][0] = xRow.x;
        xRotation.m[iRow][1] = -xRow.y;
        xRotation.m[iRow][2] = xRow.z;
    }
    const Mireo_Vector_3& xPosition = xCamera.m_xPosition;
    return D3DXMatrixMultiply( D3DXMatrixTranslation( -xPosition.x, -xPosition.y, -xPosition.z ), xRotation );
}

D3DMATRIX Direct3D_MakeProjection( float fScale, float fAspect )
{
    D3DMATRIX xProjection = {};
    xProjection.m[0][0] = fScale;
    xProjection.m[1][1] = fScale * fAspect;
    xProjection.m[2][2] = DIRECT3D_DEPTH_SCALE;
    xProjection.m[2][3] = 1.0f;
    xProjection.m[3][2] = DIRECT3D_DEPTH_OFFSET;
    return xProjection;
}
}

bool Mireo_Direct3D::Initialise()
{
    D3DObject = Direct3DCreate8( D3D_SDK_VERSION );
    if ( !MIREO_VERIFY( D3DObject, "Unable to create D3D object" ) )
        return false;
    if ( D3DObject->GetAdapterDisplayMode( s_xDirect3D.m_xDesktopMode ) != D3DResult::Ok )
    {
        MIREO_FAIL( "Can't access default adapter" );
        return false;
    }

    Direct3D_ChooseFirstParameters();
    D3DDevice = D3DObject->CreateDevice( D3DCREATE::MixedVertexProcessing, s_xDirect3D.m_xParameters );
    if ( !D3DDevice )
        D3DDevice = D3DObject->CreateDevice( D3DCREATE::SoftwareVertexProcessing, s_xDirect3D.m_xParameters );
    const bool failed = !D3DDevice;
    if ( !MIREO_VERIFY( !failed, "Failed to Create D3D Device." ) )
        return false;

    s_xDirect3D.m_bInitialised = true;
    Mireo_Direct3D_Caps::ReadCaps();
    CreateQuadBuffers();
    SetDefaultRenderStates();
    D3DDevice->ResourceManagerDiscardBytes( 0 );
    Mireo_Direct3D_Shaders::Initialise();
    return true;
}

void Mireo_Direct3D::Shutdown()
{
    if ( IsInitialised() )
    {
        Mireo_Direct3D_Shaders::Shutdown();
        D3DDevice->ResourceManagerDiscardBytes( 0 );
        ReleaseQuadBuffers();
    }
    s_xDirect3D = {};
    D3DDevice.reset();
    D3DObject.reset();
}

bool Mireo_Direct3D::IsInitialised()
{
    return s_xDirect3D.m_bInitialised;
}

bool Mireo_Direct3D::Reset( bool bParametersChanged )
{
    if ( !IsInitialised() )
        return false;

    ReleaseSkyBuffers();
    Mireo_FullScreenSFX_System::OnDeviceLost();
    ReleaseQuadBuffers();
    Mireo_Direct3D_Shaders::ReleaseShaders();

    const bool bAsRequested = bParametersChanged ? Direct3D_ResetOrFallBack( *D3DDevice ) : Direct3D_WaitForDevice( *D3DDevice );
    Direct3D_FollowBackBufferSize(); // before the effects make their copy of the screen

    SetDefaultRenderStates();
    Mireo_FullScreenSFX_System::OnDeviceReset();
    CreateQuadBuffers();
    SetGamma( GetGamma(), true, true );
    return bAsRequested;
}

void Mireo_Direct3D::SetWindowed( bool bWindowed )
{
    if ( !IsInitialised() )
        return;

    Direct3D_ChooseWindowed( bWindowed );
    D3DDevice->ResourceManagerDiscardBytes( 0 );
    Reset( true );
}

bool Mireo_Direct3D::SetVideoModeAndReset( int iWidth, int iHeight )
{
    if ( !IsInitialised() )
        return false;

    D3DDevice->ResourceManagerDiscardBytes( 0 );
    D3DPRESENT_PARAMETERS& xParameters = s_xDirect3D.m_xParameters;
    xParameters.BackBufferWidth = iWidth;
    xParameters.BackBufferHeight = iHeight;
    xParameters.MultiSampleType = xParameters.Windowed ? D3DMULTISAMPLE_NONE : GetSampleCount( GetMultiSample() );
    return Reset( true );
}

D3DPRESENT_PARAMETERS& Mireo_Direct3D::GetPresentParameters()
{
    return s_xDirect3D.m_xParameters;
}

// What is drawn over the world is laid out for shapes from 4:3 to 16:9. On a screen of another the picture has bars beside it.
D3DDISPLAYMODE Mireo_Direct3D::GetLargestMode()
{
    constexpr float LIKENESS = 0.02f; // 1366 x 768 counts as 16:9
    D3DDISPLAYMODE xMode = s_xDirect3D.m_xDesktopMode;
    if ( xMode.Width <= 0 || xMode.Height <= 0 )
        return xMode;

    const float fWidth = static_cast<float>( xMode.Width ), fHeight = static_cast<float>( xMode.Height );
    const float fAspect = std::clamp( fWidth / fHeight, Mireo_Camera::fASPECT_STANDARD, Mireo_Camera::fASPECT_WIDE );
    if ( std::abs( fWidth / fHeight / fAspect - 1.0f ) > LIKENESS )
    {
        xMode.Width = std::min( xMode.Width, static_cast<int>( std::lround( fHeight * fAspect ) ) );
        xMode.Height = std::min( xMode.Height, static_cast<int>( std::lround( fWidth / fAspect ) ) );
    }
    return xMode;
}

D3DFMT Mireo_Direct3D::GetDisplayFormat()
{
    return s_xDirect3D.m_xDesktopMode.Format;
}

uint32_t Mireo_Direct3D::GetNumValidVideoModes()
{
    return D3DObject ? D3DObject->GetAdapterModeCount() : 0;
}

D3DDISPLAYMODE Mireo_Direct3D::GetVideoMode( uint32_t uModeNo )
{
    D3DDISPLAYMODE xMode = {};
    if ( MIREO_VERIFY( uModeNo < GetNumValidVideoModes(), "invalid video mode requested" ) )
    {
        const D3DResult hRes = D3DObject->EnumAdapterModes( static_cast<int>( uModeNo ), xMode );
        MIREO_ASSERT( SUCCEEDED( hRes ), "Error getting adapter mode" );
    }
    return xMode;
}

void Mireo_Direct3D::BeginScene()
{
    Mireo_PlatformRender::SetFullScreenViewport();
    s_xDirect3D.m_bFirstClear = true;

    const D3DResult hr = D3DDevice->BeginScene();
    MIREO_ASSERT( SUCCEEDED( hr ), "BeginScene returned error" );
    s_xDirect3D.m_bInScene = true;
    Clear();

    D3DDevice->SetRenderState( D3DRS::AMBIENT, 0 );
    D3DDevice->SetMaterial( DIRECT3D_SCENE_MATERIAL );
    D3DDevice->SetRenderState( D3DRS::AMBIENTMATERIALSOURCE, D3DMCS_MATERIAL );
    D3DDevice->SetRenderState( D3DRS::DIFFUSEMATERIALSOURCE, D3DMCS_MATERIAL );
    D3DDevice->SetRenderState( D3DRS::EMISSIVEMATERIALSOURCE, D3DMCS_COLOR1 );
    D3DDevice->SetRenderState( D3DRS::FOGENABLE, false );
    D3DDevice->SetRenderState( D3DRS::FOGVERTEXMODE, D3DFOG_NONE );
}

void Mireo_Direct3D::EndScene()
{
    const D3DResult hr = D3DDevice->EndScene();
    s_xDirect3D.m_bInScene = false;
    MIREO_ASSERT( SUCCEEDED( hr ), "EndScene returned error" );
    D3DDevice->Present(); // fails without a word while the device is lost
}

void Mireo_Direct3D::Clear()
{
    uint32_t uFlags = D3DCLEAR_ZBUFFER | ( s_xDirect3D.m_bHasStencil ? D3DCLEAR_STENCIL : 0 );
    if ( std::exchange( s_xDirect3D.m_bFirstClear, false ) && Mireo_PlatformRender::s_bClearColour )
        uFlags |= D3DCLEAR_TARGET;
    D3DDevice->Clear( uFlags, DIRECT3D_BLACK, 1.0f, 0 );
}

void Mireo_Direct3D::SetDefaultRenderStates()
{
    D3DDevice->SetRenderState( D3DRS::CLIPPING, true );
    D3DDevice->SetRenderState( D3DRS::SPECULARENABLE, false );
    Mireo_RenderStates::Reset(); // writes all of its states, culling and the alpha test among them

    D3DDevice->SetTextureStageState( 1, D3DTSS::TEXCOORDINDEX, 1 );
    Direct3D_SetDefaultSampling( *D3DDevice, 0, GetAnisotropy(), D3DTADDRESS_WRAP );
    Direct3D_SetDefaultSampling( *D3DDevice, 1, GetAnisotropy(), D3DTADDRESS_CLAMP );
}

void Mireo_Direct3D::SetCameraTransforms()
{
    const Mireo_CameraRecord& xCamera = Mireo_Camera::GetCurrentCamera();
    const float fAspect = Mireo_Camera::GetViewportAspectRatio() * Mireo_Camera::GetAspectRatio();
    D3DDevice->SetViewport( Direct3D_MakeViewport( xCamera.m_xViewport ) );
    D3DDevice->SetTransform( D3DTS::View, Direct3D_MakeView( xCamera ) );
    D3DDevice->SetTransform( D3DTS::Projection, Direct3D_MakeProjection( xCamera.m_fProjectionScale, fAspect ) );
    D3DDevice->SetTransform( D3DTS::World, D3DMATRIX_IDENTITY );
}

bool Mireo_Direct3D::EndSceneIfOpen()
{
    if ( s_xDirect3D.m_bInScene )
        D3DDevice->EndScene();
    return s_xDirect3D.m_bInScene;
}

bool Mireo_Direct3D::BeginSceneIfOpen()
{
    if ( s_xDirect3D.m_bInScene )
        D3DDevice->BeginScene();
    return s_xDirect3D.m_bInScene;
}

void Mireo_Direct3D::CreateSkyBuffers()
{
    constexpr uint32_t uUsage = D3DUSAGE_WRITEONLY | D3DUSAGE_DYNAMIC;
    for ( D3DBufferPtr& pxVertices : s_xDirect3D.m_apxSkyVertices )
        if ( !pxVertices )
            pxVertices = D3DDevice->CreateVertexBuffer( SKY_VERTICES * SKY_VERTEX_BYTES, uUsage, D3DPOOL::Default );
    if ( !s_xDirect3D.m_pxSkyIndices )
        s_xDirect3D.m_pxSkyIndices = D3DDevice->CreateIndexBuffer( SKY_INDICES * sizeof( uint16_t ), uUsage, D3DPOOL::Default );
}

void Mireo_Direct3D::ReleaseSkyBuffers()
{
    for ( D3DBufferPtr& pxVertices : s_xDirect3D.m_apxSkyVertices )
        pxVertices.reset();
    s_xDirect3D.m_pxSkyIndices.reset();
}

const D3DBufferPtr& Mireo_Direct3D::GetSkyVertexBuffer( int iBuffer )
{
    return s_xDirect3D.m_apxSkyVertices[iBuffer];
}

const D3DBufferPtr& Mireo_Direct3D::GetSkyIndexBuffer()
{
    return s_xDirect3D.m_pxSkyIndices;
}
