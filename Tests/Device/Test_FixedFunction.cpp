// Which pixels a draw covers, and what the states make of them.

#include "Device/Test_Device.h"

namespace
{
using FixedFunction = Test_Device;

TEST_F( FixedFunction, PixelCentresLieAtWholeCoordinates )
{
    const auto DrawLine = []( float fFromX, float fToX, float fY ) {
        const Mireo_ScreenLineVertex axEnds[] = { { fFromX, fY, 0, 1e6f, WHITE }, { fToX, fY, 0, 1e6f, WHITE } };
        Device().SetVertexShader( Mireo_ScreenLineVertex::FORMAT );
        Device().DrawPrimitiveUP( D3DPT::LineList, 1, axEnds, sizeof( axEnds[0] ) );
    };
    const auto DrawUnder = []( D3DVIEWPORT xViewport ) {
        Device().SetViewport( xViewport );
        DrawRectangle( 4, 4, 20, 60, WHITE );
    };
    const std::tuple<const char*, std::function<void()>, Bounds> axCases[] = {
        { "whole", [] { DrawRectangle( 2, 3, 5, 7, WHITE ); }, { 2, 3, 5, 7 } },
        { "half a pixel before", [] { DrawRectangle( 1.5f, 2.5f, 4.5f, 6.5f, WHITE ); }, { 2, 3, 5, 7 } },
        { "just after", [] { DrawRectangle( 2.1f, 3.1f, 5.1f, 7.1f, WHITE ); }, { 3, 4, 6, 8 } },
        { "the screen", [] { DrawRectangle( 0, 0, WIDTH, HEIGHT, WHITE ); }, { 0, 0, WIDTH, HEIGHT } },
        { "a line", [&] { DrawLine( 2, 6, 9 ); }, { 2, 9, 6, 10 } },
        { "cut by a viewport, not moved",
          [&] {
              DrawUnder( { 8, 2, 30, 10, 0, 1 } );
          },
          { 8, 4, 20, 12 } },
        { "an empty viewport",
          [&] {
              DrawUnder( { 8, 2, 30, -5, 0, 1 } );
          },
          {} },
    };
    for ( const auto& [szCase, fnDraw, aiBounds] : axCases )
        EXPECT_EQ( FindDrawn( DrawFrame( fnDraw ) ), aiBounds ) << szCase;
}

TEST_F( FixedFunction, TexelsMeetPixelsAndAddressingHolds )
{
    Device().SetTexture( 0, MakeTexture( 2, { RED, GREEN, BLUE, WHITE } ) );
    Test_Picture xPicture = DrawFrame( [] { DrawRectangle( -0.5f, -0.5f, 1.5f, 1.5f, WHITE ); } );
    EXPECT_EQ( ( std::vector{ xPicture.At( 0, 0 ), xPicture.At( 1, 0 ), xPicture.At( 0, 1 ), xPicture.At( 1, 1 ) } ),
               ( std::vector{ RED, GREEN, BLUE, WHITE } ) );

    // The corner pixel now samples the texture's very corner.
    const auto DrawCorner = [] { return DrawFrame( [] { DrawRectangle( 0, 0, 32, 32, WHITE ); } ).At( 0, 0 ); };
    EXPECT_THAT( DrawCorner(), Test_IsColour( GREY ) );
    Device().SetTextureStageState( 0, D3DTSS::ADDRESSU, D3DTADDRESS_CLAMP );
    EXPECT_THAT( DrawCorner(), Test_IsColour( 0xFF800080 ) );
    Device().SetTextureStageState( 0, D3DTSS::ADDRESSV, D3DTADDRESS_CLAMP );
    EXPECT_THAT( DrawCorner(), Test_IsColour( RED ) );
}

TEST_F( FixedFunction, AFormatWithoutColourIsWhiteAndSpecularIsSkipped )
{
    struct Plain
    {
        float m_afPosition[4];
    };
    struct Shiny
    {
        float m_afPosition[4];
        D3DCOLOR m_uDiffuse, m_uSpecular;
        float m_fU = 0.75f, m_fV = 0.5f;
    };
    const Test_Picture xPicture = DrawFrame( [] {
        DrawRectangle( 40, 0, 50, 10, RED );
        const Plain axPlain[] = { { 0, 0, 0, 1 }, { 9, 0, 0, 1 }, { 0, 9, 0, 1 } };
        Device().SetVertexShader( D3DFVF_XYZRHW );
        Device().DrawPrimitiveUP( D3DPT::TriangleList, 1, axPlain, sizeof( Plain ) );

        const Shiny axShiny[] = { { { 20, 0, 0, 1 }, GREY, RED },
                                  { { 29, 0, 0, 1 }, GREY, RED },
                                  { { 20, 9, 0, 1 }, GREY, RED } };
        Device().SetTexture( 0, MakeTexture( 2, { BLUE, GREEN } ) );
        Device().SetVertexShader( D3DFVF_XYZRHW | D3DFVF_DIFFUSE | D3DFVF_SPECULAR | D3DFVF_TEX1 );
        Device().DrawPrimitiveUP( D3DPT::TriangleList, 1, axShiny, sizeof( Shiny ) );
    } );
    EXPECT_EQ( xPicture.At( 2, 2 ), WHITE );
    EXPECT_THAT( xPicture.At( 22, 2 ), Test_IsColour( 0xFF008000 ) );
}

TEST_F( FixedFunction, AlphaTestAndDepth )
{
    const Test_Picture xPicture = DrawFrame( [] {
        DrawRectangle( 0, 0, 1, 1, 0x0AFFFFFF );
        DrawRectangle( 1, 0, 2, 1, 0x0BFFFFFF );

        DrawRectangle( 2, 0, 6, 1, RED, 0.5f );
        DrawRectangle( 2, 0, 3, 1, GREEN, 0.6f );
        Mireo_RenderStates::SetDepthWrite( false );
        DrawRectangle( 3, 0, 4, 1, GREEN, 0.1f );
        DrawRectangle( 3, 0, 4, 1, BLUE, 0.2f );

        Mireo_Direct3D::Clear(); // though depth writes are off; and the colour stays, for it isn't the frame's first
        DrawRectangle( 4, 0, 5, 1, GREEN, 0.9f );
    } );
    EXPECT_THAT( std::span( xPicture.m_auPixels ).first( 6 ), testing::ElementsAre( BLACK, WHITE, RED, BLUE, GREEN, RED ) );
}

TEST_F( FixedFunction, BiasLiftsADecalOffItsWall )
{
    const auto DrawDecal = []( uint32_t uBias ) {
        return DrawFrame( [=] {
            Mireo_PlatformRender::SetupCamera();
            DrawWall( -9, -9, 9, 9, RED );
            Device().SetRenderState( D3DRS::ZBIAS, uBias );
            DrawWall( -4, -4, 4, 4, GREEN, PIXEL_DEPTH + 0.0005f );
            Device().SetRenderState( D3DRS::ZBIAS, 0 );
        } );
    };
    EXPECT_EQ( DrawDecal( 0 ).At( 32, 24 ), RED );
    EXPECT_EQ( DrawDecal( 7 ).At( 32, 24 ), GREEN );
}

TEST_F( FixedFunction, OverlappingShadowsDarkenOnceAFrame )
{
    for ( int iFrame = 0; iFrame < 2; ++iFrame )
    {
        const Test_Picture xPicture = DrawFrame( [] {
            FillScreen( WHITE );
            Mireo_RenderStates::SetBlendMode( MireoBlend_Alpha );
            Device().SetRenderState( D3DRS::STENCILENABLE, true );
            Device().SetRenderState( D3DRS::STENCILFUNC, D3DCMP_EQUAL );
            Device().SetRenderState( D3DRS::STENCILPASS, D3DSTENCILOP_INVERT );
            DrawRectangle( 0, 0, 2, 1, 0x80000000 );
            DrawRectangle( 1, 0, 3, 1, 0x80000000 );
            Device().SetRenderState( D3DRS::STENCILENABLE, false );
        } );
        EXPECT_THAT( std::span( xPicture.m_auPixels ).first( 3 ), testing::Each( Test_IsColour( GREY ) ) );
    }
}

TEST_F( FixedFunction, WireframeLeavesTheInsideEmpty )
{
    Mireo_RenderStates::SetWireframe( true );
    Mireo_Direct3D::SetGamma( 0.6f, false, true ); // whose own triangle must be filled all the same
    for ( int iFrame = 0; iFrame < 2; ++iFrame )
    {
        const Test_Picture xPicture = DrawFrame( [] { DrawRectangle( 4, 4, 24, 24, WHITE ); } );
        EXPECT_EQ( xPicture.At( 14, 4 ), WHITE );
        EXPECT_EQ( xPicture.At( 18, 8 ), BLACK );
    }
}

TEST_F( FixedFunction, APointLightIsAddedToEveryPixelOfAnEarlierPass )
{
    Mireo_Camera::SetPosition( { 3, 1, -2 } );
    Mireo_Camera::SetOrientation( Mireo_Euler_3{ 0.1f, 0.3f, 0.2f } );
    const auto DrawLit = []( float fDistance, float fRange, bool bEnabled ) {
        return DrawFrame( [=] {
            Mireo_PlatformRender::SetupCamera();
            DrawWall( -20, -20, 20, 20, BLUE );

            Mireo_RenderStates::SetDepthCompare( MireoDepth_Equal );
            Mireo_RenderStates::SetBlendMode( MireoBlend_Additive );
            Mireo_RenderStates::SetLighting( true );
            Device().SetRenderState( D3DRS::EMISSIVEMATERIALSOURCE, D3DMCS_MATERIAL );
            Device().SetMaterial( { { 0.5f, 0.5f, 0.5f, 1 }, {}, {}, { 0, 0.25f, 0, 0 }, 0 } );
            Device().SetLight( 0, { { 1, 0, 0, 0 }, { 0, 0, PIXEL_DEPTH - fDistance }, fRange, { 1, 0, 0 } } );
            Device().LightEnable( 0, bEnabled );
            DrawWall( -20, -20, 20, 20, BLUE );
            Mireo_RenderStates::SetLighting( false );
        } );
    };

    // From 20 units the corners, 34.6 away, see it under a cosine of 0.577.
    const Test_Picture xLit = DrawLit( 20, 36, true );
    EXPECT_THAT( xLit.At( 24, 24 ), Test_IsColour( 0xFF4A40FF ) );
    EXPECT_THAT( xLit.m_auPixels, testing::Not( testing::Contains( BLUE ) ) );
    EXPECT_THAT( DrawLit( 20, 33, true ).At( 24, 24 ), Test_IsColour( 0xFF0040FF ) ) << "out of range";
    EXPECT_THAT( DrawLit( -20, 36, true ).At( 24, 24 ), Test_IsColour( 0xFF0040FF ) ) << "behind the wall";
    EXPECT_THAT( DrawLit( 20, 36, false ).At( 24, 24 ), Test_IsColour( 0xFF0040FF ) ) << "switched off";
}

TEST_F( FixedFunction, TextureCoordinatesAreChosenGeneratedAndTransformed )
{
    constexpr D3DMATRIX xShift = { { { 1, 0, 0, 0 }, { 0, 1, 0, 0 }, { 0, 0.5f, 1, 0 }, { 0, 0, 0, 1 } } };
    constexpr D3DMATRIX xFromPlace = { { { 0.05f, 0, 0, 0 }, { 0, 0.05f, 0, 0 }, { 0, 0, 0, 0 }, { 0.5f, 0.5f, 0, 1 } } };
    constexpr D3DMATRIX xFromNormal = { { { 0, 0, 0, 0 }, { 0, 0, 0, 0 }, { -0.25f, -0.25f, 0, 0 }, { 0.5f, 0.5f, 0, 1 } } };
    const std::tuple<uint32_t, const D3DMATRIX*, D3DCOLOR> axCases[] = {
        { 0, nullptr, RED },
        { 1, nullptr, GREEN },
        { 0, &xShift, BLUE },
        { D3DTSS_TCI_CAMERASPACEPOSITION + 1, &xFromPlace, BLUE }, // the camera's y points up
        { D3DTSS_TCI_CAMERASPACENORMAL, &xFromNormal, WHITE },
    };

    Device().SetTexture( 1, MakeTexture( 2, { RED, GREEN, BLUE, WHITE } ) );
    for ( const auto& [uSource, pxTransform, uExpected] : axCases )
    {
        Device().SetTextureStageState( 1, D3DTSS::TEXCOORDINDEX, uSource );
        Device().SetTextureStageState( 1, D3DTSS::TEXTURETRANSFORMFLAGS, pxTransform ? D3DTTFF_COUNT2 : D3DTTFF_DISABLE );
        Device().SetTransform( D3DTS::Texture1, pxTransform ? *pxTransform : xFromPlace );
        const Test_Picture xPicture = DrawFrame( [] {
            Mireo_PlatformRender::SetupCamera();
            Mireo_RenderStates::SetTextureCombineMode( MireoCombine_TwoTextures );
            DrawWall( -10, -10, 10, 10, WHITE );
        } );
        EXPECT_THAT( xPicture.At( 27, 19 ), Test_IsColour( uExpected ) ) << "source " << uSource;
    }
}
}
