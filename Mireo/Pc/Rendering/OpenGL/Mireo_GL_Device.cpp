#include "Rendering/OpenGL/Mireo_GL_Device.h"

#include "Core/Mireo_Windows.h"
#include "Rendering/Mireo_Image.h"

#define GL_GLEXT_PROTOTYPES
#include <GL/glcorearb.h>
#include <SDL.h>

#include <algorithm>

namespace
{
// Room for the particles, decals and lines of a busy frame.
constexpr size_t DEVICE_VERTEX_STREAM_BYTES = 1024 * 1024;
constexpr size_t DEVICE_INDEX_STREAM_BYTES = 64 * 1024;

constexpr uint64_t DEVICE_LONG_SWAP_MS = 50; // no screen is as slow
constexpr uint64_t DEVICE_SWAP_REST = 20;    // times what the longest swap took

bool Device_IsPlainFormat( D3DFMT eFormat )
{
    return eFormat == D3DFMT::X8R8G8B8 || eFormat == D3DFMT::A8R8G8B8;
}

// Null for a depth buffer, and for what belongs to an earlier device.
std::shared_ptr<Mireo_GL_Texture> Device_AsTexture( const D3DSurfacePtr& pxSurface )
{
    auto pxTexture = std::dynamic_pointer_cast<Mireo_GL_Texture>( pxSurface );
    return pxTexture && pxTexture->GetObject().IsAlive() ? pxTexture : nullptr;
}
}

Mireo_GL_Device::Mireo_GL_Device( std::unique_ptr<Mireo_GL_Context> pxContext, const D3DPRESENT_PARAMETERS& xParameters )
    : m_pxContext( std::move( pxContext ) ), m_pxWindow( xParameters.hDeviceWindow ), m_bWindowed( xParameters.Windowed ),
      m_xVertexStream( DEVICE_VERTEX_STREAM_BYTES ), m_xIndexStream( DEVICE_INDEX_STREAM_BYTES )
{
    glFrontFace( GL_CW ); // the picture is drawn upside down: see the vertex programs
    glDisable( GL_DITHER );
    glScissor( 0, 0, 0, 0 ); // for warming up
    for ( int iStage = 0; iStage < D3D_TEXTURE_STAGES; ++iStage )
        glBindSampler( iStage, m_axSamplers[iStage].GetName() );
    m_xVertexInput.Bind();
}

D3DCAPS Mireo_GL_Device::GetDeviceCaps() const
{
    return { .HWTransformAndLight = true,
             .FullScreenGamma = true,
             .CanCalibrateGamma = false,
             .VertexShaderVersion = D3DShaderVersion( 1, 1 ),
             .PixelShaderVersion = m_pxContext->GetLimits().m_bFastShaders ? D3DShaderVersion( 1, 1 ) : 0,
             .MaxAnisotropy = m_pxContext->GetLimits().m_iMaxAnisotropy,
             .MaxVertexShaderConst = D3D_VERTEX_SHADER_CONSTANTS };
}

D3DResult Mireo_GL_Device::TestCooperativeLevel()
{
    if ( !m_oiPollsWhileLost )
        return D3DResult::Ok;
    if ( *m_oiPollsWhileLost <= 0 )
        return D3DResult::DeviceNotReset;
    --*m_oiPollsWhileLost;
    return D3DResult::DeviceLost;
}

// After a refusal the device goes on with its old back buffer, and with default states.
D3DResult Mireo_GL_Device::Reset( const D3DPRESENT_PARAMETERS& xParameters )
{
    if ( m_oiPollsWhileLost > 0 )
        return D3DResult::DeviceLost;

    RestoreDefaults(); // first, for what is merely set on the device doesn't count as living
    if ( m_pxPoolTicket.use_count() > 1 || ( m_fnAcceptMode && !m_fnAcceptMode( xParameters ) ) ||
         !MakeBackBuffer( xParameters ) )
        return D3DResult::InvalidCall;

    SetRenderTarget( m_pxBackBuffer, m_pxDepthBuffer );
    AdaptWindow( xParameters );
    m_oiPollsWhileLost.reset();
    return D3DResult::Ok;
}

void Mireo_GL_Device::RestoreDefaults()
{
    m_xStates = {};
    m_pxVertices = nullptr;
    m_pxIndices = nullptr;
    m_uStale = STALE_ALL;
    m_auUniformVersions.Fill( ++m_uLastUniformVersion );
    if ( m_pxBackBuffer )
        SetRenderTarget( m_pxBackBuffer, m_pxDepthBuffer );
}

bool Mireo_GL_Device::IsPossibleSize( int iWidth, int iHeight ) const
{
    return std::min( iWidth, iHeight ) > 0 &&
           std::max( iWidth, iHeight ) <= std::min( m_pxContext->GetLimits().m_iMaxSize, Mireo_Image::MAX_SIZE );
}

bool Mireo_GL_Device::HasBackBufferFor( const D3DPRESENT_PARAMETERS& xParameters ) const
{
    return m_pxBackBuffer && m_pxBackBuffer->GetWidth() == xParameters.BackBufferWidth &&
           m_pxBackBuffer->GetHeight() == xParameters.BackBufferHeight &&
           m_pxBackBuffer->GetSamples() == xParameters.MultiSampleType &&
           m_pxBackBuffer->HasAlpha() == ( xParameters.BackBufferFormat == D3DFMT::A8R8G8B8 ) &&
           ( m_pxDepthBuffer != nullptr ) == xParameters.EnableAutoDepthStencil;
}

bool Mireo_GL_Device::MakeBackBuffer( const D3DPRESENT_PARAMETERS& xParameters )
{
    const int iWidth = xParameters.BackBufferWidth;
    const int iHeight = xParameters.BackBufferHeight;
    const int iSamples = xParameters.MultiSampleType;
    if ( !IsPossibleSize( iWidth, iHeight ) || !Device_IsPlainFormat( xParameters.BackBufferFormat ) || iSamples < 0 ||
         iSamples > m_pxContext->GetLimits().m_iMaxSamples )
        return false;

    // The same mode is set again whenever a player chooses his profile. With a software driver new buffers would take 70 ms.
    if ( HasBackBufferFor( xParameters ) )
        return m_pxBackBuffer->MakeTarget( iSamples, m_pxDepthBuffer.get() ); // black, as a new one

    std::shared_ptr<Mireo_GL_DepthSurface> pxDepthBuffer;
    if ( xParameters.EnableAutoDepthStencil )
        pxDepthBuffer = std::make_shared<Mireo_GL_DepthSurface>( iWidth, iHeight, iSamples );
    auto pxBackBuffer = std::make_shared<Mireo_GL_Texture>( iWidth, iHeight, xParameters.BackBufferFormat, nullptr );
    if ( !pxBackBuffer->MakeTarget( iSamples, pxDepthBuffer.get() ) )
        return false;

    m_pxBackBuffer = std::move( pxBackBuffer );
    m_pxDepthBuffer = std::move( pxDepthBuffer );
    return true;
}

void Mireo_GL_Device::AdaptWindow( const D3DPRESENT_PARAMETERS& xParameters )
{
    if ( std::exchange( m_bWindowed, xParameters.Windowed ) != xParameters.Windowed )
        SDL_SetWindowFullscreen( m_pxWindow, m_bWindowed ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP );
    SDL_GL_SetSwapInterval( xParameters.FullScreen_PresentationInterval == D3DPRESENT_INTERVAL::Immediate ? 0 : 1 );
}

void Mireo_GL_Device::SetModeFilter( std::function<bool( const D3DPRESENT_PARAMETERS& )> fnAccept )
{
    m_fnAcceptMode = std::move( fnAccept );
}

// Pictures that came while nothing was drawn are wanted now.
void Mireo_GL_Device::SetDropDraws( bool bDrop )
{
    m_bDropDraws = bDrop;
    if ( !bDrop )
        m_uStale |= STALE_SAMPLER - STALE_TEXTURE;
}

D3DResult Mireo_GL_Device::BeginScene()
{
    return std::exchange( m_bInScene, true ) ? D3DResult::InvalidCall : D3DResult::Ok;
}

D3DResult Mireo_GL_Device::EndScene()
{
    return std::exchange( m_bInScene, false ) ? D3DResult::Ok : D3DResult::InvalidCall;
}

D3DResult Mireo_GL_Device::Present()
{
    if ( m_oiPollsWhileLost )
        return D3DResult::DeviceLost;
    if ( m_bWarmingUp || m_bDropDraws )
        return D3DResult::Ok;

    int iWidth = 0, iHeight = 0;
    SDL_GL_GetDrawableSize( m_pxWindow, &iWidth, &iHeight );
    ShowBackBuffer( nullptr, iWidth, iHeight );
    SwapWindow();
    ++m_xStatistics.m_uPresents;
    return D3DResult::Ok;
}

// A desktop may hold back the swaps of a window that nobody sees, by up to a second each. A network game must run on behind it:
// so once that happens there are few of them, until the window is active again.
void Mireo_GL_Device::SwapWindow()
{
    if ( Mireo_Windows::IsActive() )
    {
        m_uSwapRest = 0;
        SDL_GL_SwapWindow( m_pxWindow );
        return WaitForPictureBefore();
    }
    if ( SDL_GetTicks64() - m_uLastSwap < m_uSwapRest )
        return;

    Finish(); // what is left to draw doesn't count
    const uint64_t uStart = SDL_GetTicks64();
    SDL_GL_SwapWindow( m_pxWindow );
    m_uLastSwap = SDL_GetTicks64();
    if ( m_uLastSwap - uStart > DEVICE_LONG_SWAP_MS )
        m_uSwapRest = std::max( m_uSwapRest, ( m_uLastSwap - uStart ) * DEVICE_SWAP_REST );
}

// Left alone, a driver lets the game run up to three pictures ahead of the screen, and the aim lags behind the mouse. Waiting for
// the last but one still leaves the processor a picture to prepare while the card draws.
void Mireo_GL_Device::WaitForPictureBefore()
{
    constexpr GLuint64 LONGEST_WAIT = 100'000'000; // ns; a card that takes longer has other worries
    const GLsync pxBefore =
        static_cast<GLsync>( std::exchange( m_pLastPicture, glFenceSync( GL_SYNC_GPU_COMMANDS_COMPLETE, 0 ) ) );
    if ( !pxBefore )
        return;
    glClientWaitSync( pxBefore, GL_SYNC_FLUSH_COMMANDS_BIT, LONGEST_WAIT );
    glDeleteSync( pxBefore );
}

void Mireo_GL_Device::ShowBackBuffer( const Mireo_GL_Texture* pxTarget, int iWidth, int iHeight )
{
    m_xPresenter.Show( *m_pxBackBuffer, pxTarget, iWidth, iHeight );
    m_xVertexInput.Bind();
    m_uStale |= STALE_TARGET | STALE_VIEWPORT | STALE_DEPTH | STALE_STENCIL | STALE_RASTER | STALE_BLEND | STALE_PROGRAM;
}

void Mireo_GL_Device::SetGammaRamp( bool, const D3DGAMMARAMP& xRamp )
{
    m_xPresenter.SetRamp( xRamp );
}

D3DResult Mireo_GL_Device::SetCursorProperties( int iHotSpotX, int iHotSpotY, const D3DSurfacePtr& pxPicture )
{
    std::vector<D3DCOLOR> auPixels = ReadPixels( pxPicture );
    if ( auPixels.empty() )
        return D3DResult::InvalidCall;

    const int iWidth = pxPicture->GetWidth();
    SDL_Surface* const pxSurface = SDL_CreateRGBSurfaceWithFormatFrom( auPixels.data(), iWidth, pxPicture->GetHeight(), 32,
                                                                       iWidth * sizeof( D3DCOLOR ), SDL_PIXELFORMAT_ARGB8888 );
    SDL_Cursor* const pxCursor = SDL_CreateColorCursor( pxSurface, iHotSpotX, iHotSpotY );
    SDL_FreeSurface( pxSurface );
    if ( !pxCursor )
        return D3DResult::InvalidCall;

    // The window system frees the last one when it shuts down, and never its own arrow.
    SDL_Cursor* const pxPrevious = SDL_GetCursor();
    SDL_SetCursor( pxCursor );
    SDL_FreeCursor( pxPrevious );
    return D3DResult::Ok;
}

void Mireo_GL_Device::ShowCursor( bool bShow )
{
    SDL_ShowCursor( bShow ? SDL_ENABLE : SDL_DISABLE );
}

D3DTexturePtr Mireo_GL_Device::CreateTexture( int iWidth, int iHeight, uint32_t uUsage, D3DFMT eFormat, D3DPOOL ePool )
{
    if ( !IsPossibleSize( iWidth, iHeight ) || !Device_IsPlainFormat( eFormat ) )
        return nullptr;

    const auto pxTexture = std::make_shared<Mireo_GL_Texture>( iWidth, iHeight, eFormat, GetTicket( ePool ) );
    if ( !( uUsage & D3DUSAGE_RENDERTARGET ) )
        return pxTexture;
    m_uStale |= STALE_TARGET;
    return pxTexture->MakeTarget( D3DMULTISAMPLE_NONE, nullptr ) ? pxTexture : nullptr;
}

D3DTexturePtr Mireo_GL_Device::CreateTextureFromImage( Mireo_Image xImage, bool bMayStayPacked )
{
    if ( !IsPossibleSize( xImage.GetWidth(), xImage.GetHeight() ) )
        return nullptr;

    xImage.DropLevelsAbove( m_pxContext->GetLimits().m_iSharpestLevel );
    auto pxTexture =
        std::make_shared<Mireo_GL_Texture>( std::move( xImage ), bMayStayPacked && m_pxContext->GetLimits().m_bPackedTextures );
    if ( !m_bDropDraws )
        pxTexture->Fill();
    return pxTexture;
}

D3DSurfacePtr Mireo_GL_Device::CreateImageSurface( int iWidth, int iHeight, D3DFMT eFormat )
{
    const D3DTexturePtr pxTexture = CreateTexture( iWidth, iHeight, 0, eFormat, D3DPOOL::Managed );
    return pxTexture ? pxTexture->GetSurfaceLevel( 0 ) : nullptr;
}

D3DBufferPtr Mireo_GL_Device::CreateVertexBuffer( uint32_t uBytes, uint32_t uUsage, D3DPOOL ePool )
{
    return uBytes > 0 ? std::make_shared<Mireo_GL_VertexBuffer>( uBytes, uUsage, GetTicket( ePool ) ) : nullptr;
}

D3DBufferPtr Mireo_GL_Device::CreateIndexBuffer( uint32_t uBytes, uint32_t uUsage, D3DPOOL ePool )
{
    const bool bWholeIndices = uBytes > 0 && uBytes % sizeof( uint16_t ) == 0;
    return bWholeIndices ? std::make_shared<Mireo_GL_IndexBuffer>( uBytes, uUsage, GetTicket( ePool ) ) : nullptr;
}

D3DResult Mireo_GL_Device::SetRenderTarget( const D3DSurfacePtr& pxColour, const D3DSurfacePtr& pxDepth )
{
    std::shared_ptr<Mireo_GL_Texture> pxTarget = Device_AsTexture( pxColour );
    if ( !pxTarget || !pxTarget->IsTarget() || ( pxDepth && ( pxDepth != m_pxDepthBuffer || pxTarget != m_pxBackBuffer ) ) )
        return D3DResult::InvalidCall;

    m_pxTarget = std::move( pxTarget );
    m_bDepthInUse = pxDepth != nullptr;
    m_uStale |= STALE_TARGET | STALE_DEPTH | STALE_STENCIL | STALE_RASTER | STALE_BLEND;
    SetViewport( { 0, 0, m_pxTarget->GetWidth(), m_pxTarget->GetHeight(), 0.0f, 1.0f } );
    return D3DResult::Ok;
}

D3DResult Mireo_GL_Device::CopyRects( const D3DSurfacePtr& pxFrom, const D3DSurfacePtr& pxTo )
{
    const auto pxSource = Device_AsTexture( pxFrom );
    const auto pxCopy = Device_AsTexture( pxTo );
    if ( !pxSource || !pxCopy || pxSource == pxCopy || !pxSource->IsTarget() || !pxCopy->IsTarget() || pxCopy->GetSamples() > 0 )
        return D3DResult::InvalidCall;
    const int iWidth = pxSource->GetWidth();
    const int iHeight = pxSource->GetHeight();
    if ( pxCopy->GetWidth() != iWidth || pxCopy->GetHeight() != iHeight )
        return D3DResult::InvalidCall;

    pxSource->BindForReading();
    pxCopy->BindForDrawing();
    glBlitFramebuffer( 0, 0, iWidth, iHeight, 0, 0, iWidth, iHeight, GL_COLOR_BUFFER_BIT, GL_NEAREST );
    m_uStale |= STALE_TARGET;
    return D3DResult::Ok;
}

void Mireo_GL_Device::Finish()
{
    glFinish();
}

std::vector<D3DCOLOR> Mireo_GL_Device::ReadPixels( const D3DSurfacePtr& pxSurface )
{
    const auto pxTexture = Device_AsTexture( pxSurface );
    m_uStale |= STALE_TARGET;
    return pxTexture ? pxTexture->ReadPixels() : std::vector<D3DCOLOR>();
}

// Takes the same way as Present, into a stand-in for the window: what a real one holds after a swap is not defined.
std::vector<D3DCOLOR> Mireo_GL_Device::ReadPresentedPixels()
{
    const int iWidth = m_pxBackBuffer->GetWidth();
    const int iHeight = m_pxBackBuffer->GetHeight();
    Mireo_GL_Texture xWindow( iWidth, iHeight, D3DFMT::X8R8G8B8, nullptr );
    xWindow.MakeTarget( D3DMULTISAMPLE_NONE, nullptr );
    ShowBackBuffer( &xWindow, iWidth, iHeight );

    std::vector<D3DCOLOR> auPixels = xWindow.ReadPixels();
    const auto Row = [&]( int iRow ) { return auPixels.data() + static_cast<size_t>( iRow ) * iWidth; };
    for ( int iRow = 0; iRow < iHeight / 2; ++iRow )
        std::swap_ranges( Row( iRow ), Row( iRow + 1 ), Row( iHeight - 1 - iRow ) );
    return auPixels;
}
