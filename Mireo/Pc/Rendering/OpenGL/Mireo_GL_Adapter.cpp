// The display adapter: the desktop's mode, the sizes that are offered, and the making of the device.

#include "Core/Mireo_Windows.h"
#include "Rendering/OpenGL/Mireo_GL_Device.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>

namespace
{
constexpr int ADAPTER_USUAL_REFRESH_RATE = 60; // Hz, where the window system doesn't tell

// Since the back buffer is scaled to the screen, any size up to the desktop's will do. These are the familiar ones.
constexpr std::pair<int, int> s_axAdapterSizes[] = {
    { 640, 480 }, { 800, 600 },  { 1024, 768 }, { 1280, 960 }, { 1600, 1200 }, // 4:3
    { 800, 450 }, { 1024, 576 }, { 1280, 720 }, { 1600, 900 }, { 1920, 1080 }, // 16:9
};

class Mireo_GL_Adapter final : public Direct3D8
{
public:
    Mireo_GL_Adapter();

    D3DResult GetAdapterDisplayMode( D3DDISPLAYMODE& xMode ) const override;
    int GetAdapterModeCount() const override { return static_cast<int>( m_axModes.size() ); }
    D3DResult EnumAdapterModes( int iMode, D3DDISPLAYMODE& xMode ) const override;
    std::unique_ptr<Direct3DDevice8> CreateDevice( D3DCREATE eBehaviour, const D3DPRESENT_PARAMETERS& xParameters ) override;
    bool CheckDeviceMultiSampleType( D3DFMT eFormat, bool bWindowed, int iSamples ) const override;
    bool CheckDeviceFormat( D3DFMT eAdapterFormat, uint32_t uUsage, D3DFMT eTextureFormat ) const override;

private:
    std::vector<D3DDISPLAYMODE> m_axModes;
    int m_iMaxSamples = 0;
};

Mireo_GL_Adapter::Mireo_GL_Adapter()
{
    D3DDISPLAYMODE xDesktop = {};
    GetAdapterDisplayMode( xDesktop );
    const bool bDesktopKnown = xDesktop.Width > 0 && xDesktop.Height > 0; // it isn't without a screen

    std::vector<std::pair<int, int>> axSizes;
    for ( const auto& [iWidth, iHeight] : s_axAdapterSizes )
        if ( !bDesktopKnown || ( iWidth <= xDesktop.Width && iHeight <= xDesktop.Height ) )
            axSizes.emplace_back( iWidth, iHeight );
    if ( bDesktopKnown && !std::ranges::count( axSizes, std::pair( xDesktop.Width, xDesktop.Height ) ) )
        axSizes.emplace_back( xDesktop.Width, xDesktop.Height );

    std::ranges::sort( axSizes );
    for ( const auto& [iWidth, iHeight] : axSizes )
        m_axModes.push_back( { iWidth, iHeight, xDesktop.RefreshRate, D3DFMT::X8R8G8B8 } );
}

D3DResult Mireo_GL_Adapter::GetAdapterDisplayMode( D3DDISPLAYMODE& xMode ) const
{
    SDL_Window* const pxWindow = Mireo_Windows::GetWindow();
    SDL_DisplayMode xDesktop;
    if ( SDL_GetDesktopDisplayMode( pxWindow ? SDL_GetWindowDisplayIndex( pxWindow ) : 0, &xDesktop ) != 0 )
        return D3DResult::InvalidCall;

    const float fScale = Mireo_Windows::GetPixelsPerUnit();
    xMode = { static_cast<int>( std::lround( xDesktop.w * fScale ) ), static_cast<int>( std::lround( xDesktop.h * fScale ) ),
              xDesktop.refresh_rate > 0 ? xDesktop.refresh_rate : ADAPTER_USUAL_REFRESH_RATE, D3DFMT::X8R8G8B8 };
    return D3DResult::Ok;
}

D3DResult Mireo_GL_Adapter::EnumAdapterModes( int iMode, D3DDISPLAYMODE& xMode ) const
{
    if ( iMode < 0 || iMode >= GetAdapterModeCount() )
        return D3DResult::InvalidCall;
    xMode = m_axModes[iMode];
    return D3DResult::Ok;
}

// Where vertices are processed is the driver's choice.
std::unique_ptr<Direct3DDevice8> Mireo_GL_Adapter::CreateDevice( D3DCREATE, const D3DPRESENT_PARAMETERS& xParameters )
{
    std::unique_ptr<Mireo_GL_Context> pxContext = Mireo_GL_Context::Create( xParameters.hDeviceWindow );
    if ( !pxContext )
        return nullptr;
    m_iMaxSamples = pxContext->GetLimits().m_iMaxSamples;

    auto pxDevice = std::make_unique<Mireo_GL_Device>( std::move( pxContext ), xParameters );
    return pxDevice->Reset( xParameters ) == D3DResult::Ok ? std::move( pxDevice ) : nullptr;
}

bool Mireo_GL_Adapter::CheckDeviceMultiSampleType( D3DFMT eFormat, bool, int iSamples ) const
{
    const bool bCanBeDrawnInto =
        eFormat == D3DFMT::D24S8 || CheckDeviceFormat( D3DFMT::X8R8G8B8, D3DUSAGE_RENDERTARGET, eFormat );
    return bCanBeDrawnInto && iSamples >= 0 && iSamples <= m_iMaxSamples;
}

bool Mireo_GL_Adapter::CheckDeviceFormat( D3DFMT, uint32_t uUsage, D3DFMT eTextureFormat ) const
{
    switch ( eTextureFormat )
    {
    case D3DFMT::X8R8G8B8:
    case D3DFMT::A8R8G8B8: return true;
    case D3DFMT::DXT1:
    case D3DFMT::DXT3:
    case D3DFMT::DXT5: return !( uUsage & D3DUSAGE_RENDERTARGET );
    default: return false;
    }
}
}

std::unique_ptr<Direct3D8> Direct3DCreate8( int iSdkVersion )
{
    if ( iSdkVersion != D3D_SDK_VERSION || !SDL_WasInit( SDL_INIT_VIDEO ) )
        return nullptr;
    return std::make_unique<Mireo_GL_Adapter>();
}
