// What the graphics device costs at 1024 x 768. Each time includes waiting for the pixels.

#include "Bench/Bench.h"
#include "Rendering/D3DX8.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_Direct3D_Shaders.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_RenderStates.h"
#include "Rendering/Mireo_Vertices.h"
#include "Support/Test_Render.h"

#include <random>

namespace
{
constexpr int BENCH_WIDTH = 1024, BENCH_HEIGHT = 768, BENCH_FRAMES = 100;

void BenchDevice_MeasureFrame( const char* szWhat, const std::function<void( Direct3DDevice8& )>& fnDraw )
{
    // Finish belongs to the measured work: without it, the time would be that of handing over the
    // commands and not of carrying them out.
    Bench_Measure( szWhat, BENCH_FRAMES, [&] {
        Mireo_PlatformRender::BeginFrame();
        fnDraw( *Mireo_Direct3D::D3DDevice );
        Mireo_PlatformRender::EndFrame();
        Mireo_Direct3D::D3DDevice->Finish();
    } );
}

void BenchDevice_DrawRectangle( Direct3DDevice8& xDevice, float fWidth, float fHeight )
{
    // Corners in pixels, with a w of 1. The alpha of 0x80 is about one half, so that blending has
    // to mix with what is already there.
    const Mireo_ScreenVertex axCorners[] = { { 0, 0, 0, 1, 0x80FFFFFF, 0, 0 },
                                             { fWidth, 0, 0, 1, 0x80FFFFFF, 1, 0 },
                                             { fWidth, fHeight, 0, 1, 0x80FFFFFF, 1, 1 },
                                             { 0, fHeight, 0, 1, 0x80FFFFFF, 0, 1 } };
    Mireo_Direct3D_Shaders::SetFixedFunctionFormat( Mireo_ScreenVertex::FORMAT );
    xDevice.DrawPrimitiveUP( D3DPT::TriangleFan, 2, axCorners, sizeof( Mireo_ScreenVertex ) );
}

// A run-of-the-mill TGA file of noise, 512 x 512.
D3DTexturePtr BenchDevice_MakeTexture()
{
    // The noise comes from a generator with its default seed, so each run of the bench gets the
    // same picture. Every number is cut to a byte, four to a pixel.
    std::vector<uint8_t> aucFile = { 0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 2, 0, 2, 32, 8 };
    std::generate_n( std::back_inserter( aucFile ), 512 * 512 * 4, std::mt19937() );
    D3DTexturePtr pxTexture;
    // Each of the ten runs makes the texture anew; the last one is kept and returned.
    Bench_Measure( "a texture of 512 x 512 with all its levels", 10,
                   [&] { pxTexture = D3DXCreateTextureFromFileInMemory( *Mireo_Direct3D::D3DDevice, aucFile ); } );
    return pxTexture;
}

TEST( Bench, DeviceFrames )
{
    // The window comes first, as the device is used from here on, and it goes last, after the
    // textures.
    const Test_RenderWindow xWindow( BENCH_WIDTH, BENCH_HEIGHT );
    // Without clearing, an empty frame shows the bare cost of a frame, to be taken off the times
    // below.
    Mireo_PlatformRender::s_bClearColour = false;
    // The empty second entry means drawing without a texture, in plain colour.
    const D3DTexturePtr apxTextures[] = { BenchDevice_MakeTexture(), nullptr };

    BenchDevice_MeasureFrame( "an empty frame", []( Direct3DDevice8& ) {} );
    // Gamma is on for one measurement only and is then set back to neutral, or it would add to all
    // that follow.
    Mireo_Direct3D::SetGamma( 0.6f, false, true );
    BenchDevice_MeasureFrame( "an empty frame with gamma", []( Direct3DDevice8& ) {} );
    Mireo_Direct3D::SetGamma( Mireo_Direct3D::NEUTRAL_GAMMA, false, true );

    for ( const D3DTexturePtr& pxTexture : apxTextures )
        BenchDevice_MeasureFrame( pxTexture ? "4 blended full-screen pictures" : "4 blended full-screen colours",
                                  [&]( Direct3DDevice8& xDevice ) {
                                      xDevice.SetTexture( 0, pxTexture );
                                      Mireo_RenderStates::SetBlendMode( MireoBlend_Alpha );
                                      for ( int i = 0; i < 4; ++i )
                                          BenchDevice_DrawRectangle( xDevice, BENCH_WIDTH, BENCH_HEIGHT );
                                  } );

    // Without bSwitch the index is always 0. With it, even draws use the texture and odd ones
    // none, so that no two in a row can share a program.
    for ( const bool bSwitch : { false, true } )
        BenchDevice_MeasureFrame( bSwitch ? "1,000 small draws, each with another program"
                                          : "1,000 small draws, states set alike",
                                  [&]( Direct3DDevice8& xDevice ) {
                                      for ( int i = 0; i < 1000; ++i )
                                      {
                                          // Set again before each draw although nothing changes,
                                          // to include what setting a state to its present value
                                          // costs.
                                          Mireo_RenderStates::SetBlendMode( MireoBlend_Alpha );
                                          Mireo_RenderStates::SetTextureCombineMode( MireoCombine_Default );
                                          xDevice.SetTexture( 0, apxTextures[bSwitch && i % 2] );
                                          BenchDevice_DrawRectangle( xDevice, 4, 4 );
                                      }
                                  } );
}

TEST( Bench, DeviceSkinning )
{
    // 16 floats make a vertex of 64 bytes, the stride given below.
    constexpr uint32_t uVertices = 1818, uFloats = 16;
    const Test_RenderWindow xWindow( BENCH_WIDTH, BENCH_HEIGHT );
    Mireo_PlatformRender::s_bClearColour = false;

    // All constants are 0 but the last row of the projection, so every triangle is a point: this is the work on the vertices
    // alone.
    const D3DBufferPtr pxSkin = Mireo_Direct3D::D3DDevice->CreateVertexBuffer( uVertices * uFloats * 4, 0, D3DPOOL::Managed );
    // The buffer holds no real skin: its floats go 3, 6, 9 and so on up to 78, and then start
    // again.
    float* const pfSkin = static_cast<float*>( pxSkin->Lock( 0, 0, 0 ) );
    for ( uint32_t u = 0; u < uVertices * uFloats; ++u )
        pfSkin[u] = static_cast<float>( 3 + u % 26 * 3 );
    pxSkin->Unlock();

    // Shader and stream are set once a frame; only one constant changes between the skins.
    BenchDevice_MeasureFrame( "60 skins of 1,818 vertices", [&]( Direct3DDevice8& xDevice ) {
        Mireo_Direct3D_Shaders::SetVertexShader( MireoVertexShader_SkinnedLit );
        xDevice.SetStreamSource( pxSkin, uFloats * 4 );
        for ( int i = 1; i <= 60; ++i )
        {
            // The count starts at 1, so the row is never all 0, and each skin gets a value other
            // than the one before, as real skins would bring their own constants.
            const float afRow[4] = { 0, 0, 0, static_cast<float>( i ) };
            xDevice.SetVertexShaderConstant( 3, afRow, 1 );
            // A strip has two triangles fewer than vertices: 1,816 here.
            xDevice.DrawPrimitive( D3DPT::TriangleStrip, 0, uVertices - 2 );
        }
    } );
}
}
