// The passes over the whole picture, on a wide screen with smooth edges.

#include "Rendering/Mireo_Direct3D_Caps.h"
#include "SpecialFX/Mireo_Platform_FullScreenSFX_System.h"
#include "WorldDrawing/Test_Stage.h"

namespace
{
class FullScreen : public Test_Stage
{
protected:
    FullScreen()
    {
        Mireo_Direct3D_Caps::s_bPixelShaders = true; // a driver without a card has them, too
        Mireo_Direct3D::SetMultiSample( 2 );
        EXPECT_TRUE( Mireo_PlatformRender::SetVideoMode( 160, 90, true ) );
    }
    ~FullScreen() override { Mireo_Direct3D::SetMultiSample( 0 ); }

    // Columns of one pixel, so that only what is sharp has black and white in it.
    static void DrawStripes()
    {
        for ( float fX = 0; fX < 160; fX += 2 )
            Test_DrawQuad( { fX, 0, fX + 1, 90 }, 0xFFFFFFFF );
        Mireo_PlatformRender::FlushScreenQuads();
    }
};
}

TEST_F( FullScreen, TheGlowIsAsStrongAtTheEdge )
{
    const Test_Picture xPicture = DrawFrame( [] {
        Test_DrawQuad( { 0, 0, 160, 90 }, 0xFF808080 );
        Mireo_PlatformRender::FlushScreenQuads();
        EXPECT_TRUE( Mireo_Platform_FullScreenSFX_System::RenderGlow( { 1, 1, 1 }, 0.6f ) );
    } );
    EXPECT_GT( xPicture.At( 80, 45 ) & 0xFF, 0x90 );
    for ( const uint32_t uPixel : xPicture.m_auPixels )
        ASSERT_EQ( uPixel, xPicture.At( 80, 45 ) );
}

TEST_F( FullScreen, TheScopesMaskKeepsItsShape )
{
    const int iMask = Test_AddTexture( 8, { TEST_BLACK, TEST_BLACK, ~0u, ~0u, ~0u, ~0u, TEST_BLACK, TEST_BLACK } );
    const Test_Picture xPicture = DrawFrame( [&] {
        DrawStripes();
        Mireo_Platform_FullScreenSFX_System::RenderScopeBlur( 1, iMask );
    } );
    Test_KeepPicture( xPicture, "fullscreen_mask" );
    for ( const auto& [iX, bSharp] : { std::pair( 10, false ), { 44, false }, { 56, true }, { 102, true }, { 114, false } } )
        EXPECT_EQ( xPicture.At( iX, 45 ) == ~0u && xPicture.At( iX + 1, 45 ) == TEST_BLACK, bSharp ) << "column " << iX;
}
