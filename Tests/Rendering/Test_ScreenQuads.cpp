// Screen quads and their batches, the things that are drawn at once, and the tools' text.

#include "Camera/Mireo_Camera.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_Primitives.h"
#include "Rendering/Mireo_RenderStates.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "Rendering/Mireo_ToolsText.h"
#include "Support/Test_Drawing.h"
#include "Support/Test_Render.h"

namespace
{
using testing::Each;
using testing::ElementsAre;
using testing::FloatNear;
using testing::Pointwise;

// The coordinates are a start of (0.5, 1) and an extent of (0.5, -1), so V runs upwards. Clipping
// X from 0..16 to 4..12 cuts a quarter off each side: U becomes 0.5 + 0.25 * 0.5 = 0.625 to 0.875.
// Y loses its top quarter only, so V goes from 0.75 to 0.
TEST( ScreenQuad, ClippingCutsTheTextureInProportion )
{
    Mireo_ScreenQuad xQuad;
    xQuad.SetTextureCoordinates( 0.5f, 1, 0.5f, -1 );
    xQuad.SetClippedRectangle( 0, 0, 16, 8, { 4, 2, 12, 100 } );
    EXPECT_THAT( xQuad.m_afX, ElementsAre( 4, 12, 12, 4 ) );
    EXPECT_THAT( xQuad.m_afY, ElementsAre( 2, 2, 8, 8 ) );
    EXPECT_THAT( xQuad.m_afU, ElementsAre( 0.625f, 0.875f, 0.875f, 0.625f ) );
    EXPECT_THAT( xQuad.m_afV, ElementsAre( 0.75f, 0.75f, 0, 0 ) );

    // The rectangle begins where the clip area ends, so nothing is left. All corners collapse to
    // zero and the values of the call before don't linger.
    xQuad.SetClippedRectangle( 12, 0, 16, 8, { 4, 2, 12, 100 } );
    EXPECT_THAT( xQuad.m_afX, Each( 0 ) );
    EXPECT_THAT( xQuad.m_afV, Each( 0 ) );
}

TEST( ScreenQuad, ATurnedOneKeepsItsWidthAcrossTheScreen )
{
    Mireo_ScreenQuad xQuad;
    // The centre is (100, 50). A quarter turn moves each corner to the next one's place, so the
    // first goes from top left to top right, but the box stays 20 wide and 10 high.
    xQuad.SetRotatedRectangle( 100, 50, 20, 10, Mireo_Maths::Deg90 );
    EXPECT_THAT( xQuad.m_afX, Pointwise( FloatNear( 1e-4f ), { 110, 110, 90, 90 } ) );
    EXPECT_THAT( xQuad.m_afY, Pointwise( FloatNear( 1e-4f ), { 45, 55, 55, 45 } ) );
}

class ScreenQuads : public Test_Render
{
protected:
    static void DrawPixel( int iX, uint32_t uColour, int iTextureID = MIREO_TEXTURE_NONE )
    {
        Test_DrawQuad( { static_cast<float>( iX ), 0, static_cast<float>( iX + 1 ), 1 }, uColour, iTextureID );
    }

    Test_DrawingSystems m_xSystems;
};

TEST_F( ScreenQuads, ABatchIsDrawnWhenItIsFullOrItsPlaceIsNeeded )
{
    std::vector<int> aiTextures;
    // Steps of 20 in blue tell the textures apart in the picture.
    for ( uint32_t u = 0; u < 9; ++u )
        aiTextures.push_back( Test_AddTexture( 1, { BLACK | 20 * u } ) );

    const Test_Picture xPicture = DrawFrame( [&] {
        for ( int i = 0; i < 257; ++i )
        {
            // Asked before each quad is added: the 256th fills the batch and draws it at once, and
            // the 257th waits for the flush.
            EXPECT_EQ( Mireo_PlatformRender::GetNumberOfDrawCalls(), i < 256 ? 0u : 1u );
            DrawPixel( 100 + i, GREEN );
        }
        Mireo_PlatformRender::FlushScreenQuads();

        // Eight textures take up eight batches without a draw. Texture 3 ends up with three quads,
        // more than the others.
        for ( const int i : { 0, 1, 2, 3, 4, 5, 6, 7, 3, 3, 5 } )
            DrawPixel( i, WHITE, aiTextures[i] );
        EXPECT_EQ( Mireo_PlatformRender::GetNumberOfDrawCalls(), 2u );
        // A ninth texture needs a place, so the fullest batch is drawn: three quads on top of the
        // 257 green ones, at two triangles each.
        DrawPixel( 8, WHITE, aiTextures[8] );
        EXPECT_EQ( Mireo_PlatformRender::GetNumberOfTrianglesDrawn(), 2u * ( 257 + 3 ) ); // the fullest has gone
    } );

    // The batches still waiting must have been drawn by the end of the frame.
    for ( int i = 0; i < 9; ++i )
        EXPECT_THAT( xPicture.At( i, 0 ), Test_IsColour( BLACK | 20 * i ) );
    EXPECT_EQ( std::ranges::count( xPicture.m_auPixels, GREEN ), 257 );
}

TEST_F( ScreenQuads, AResetDropsWhatIsQueued )
{
    // Queued outside a frame, so it is still waiting when the device is reset.
    DrawPixel( 0, RED );
    EXPECT_TRUE( Mireo_Direct3D::Reset( true ) );
    const Test_Picture xPicture = DrawFrame( [] { DrawPixel( 1, GREEN ); } );
    EXPECT_EQ( xPicture.At( 0, 0 ), BLACK );
    EXPECT_EQ( xPicture.At( 1, 0 ), GREEN );
}

TEST_F( ScreenQuads, NothingTakesItsLookFromThePassBefore )
{
    const int iBlue = Test_AddTexture( 1, { BLUE } );
    // Each of these covers the middle of the screen, (320, 240), in red.
    const std::function<void()> afnDraws[] = {
        [] {
            // As many as a batch holds, so that it is drawn while the states set below are still
            // in force and not at the end of the frame.
            for ( int i = 0; i < 256; ++i )
                Test_DrawQuad( { 319, 239, 322, 242 }, RED );
        },
        [] {
            Mireo_Direct3D::DrawLine2DPoints( { 300, 240 }, { 340, 240 }, RED );
        },
        [] {
            Mireo_Direct3D::DrawLine3D( { -1, 0, 2 }, { 1, 0, 2 }, RED );
        },
        [] {
            Mireo_Direct3D::DrawDoubleSidedTriangle( { { { -1, -1, 2 }, { 1, -1, 2 }, { 0, 1, 2 } }, {}, {} }, MIREO_TEXTURE_NONE,
                                                     RED );
        },
        [] {
            // The same triangle wound the other way. A cull mode left over from before would hide
            // one of the two.
            Mireo_Direct3D::DrawDoubleSidedTriangle( { { { 1, -1, 2 }, { -1, -1, 2 }, { 0, 1, 2 } }, {}, {} }, MIREO_TEXTURE_NONE,
                                                     RED );
        },
    };
    Mireo_Camera::SetDefaults();
    for ( const auto& fnDraw : afnDraws )
    {
        const Test_Picture xPicture = DrawFrame( [&] {
            Mireo_PlatformRender::SetupCamera();
            // From here on the states are such that a draw which relied on them would come out
            // blue, or leave the target black, or be culled.
            Mireo_RenderStates::SetTexture( 0, iBlue );
            Mireo_RenderStates::SetTextureCombineMode( MireoCombine_TextureOnly );
            Mireo_RenderStates::SetBlendMode( MireoBlend_KeepTarget );
            Mireo_RenderStates::SetCullMode( MireoCull_Clockwise );
            fnDraw();
        } );
        EXPECT_THAT( xPicture.At( 320, 240 ), Test_IsColour( RED ) ) << "draw " << &fnDraw - afnDraws;
    }
}

TEST_F( ScreenQuads, APaneShowsItsTextureOrItsOutline )
{
    // A pixel is 1/160 of a unit at this distance: the pane reaches from the middle of the screen to (480, 400).
    const Mireo_Rectangle3D xPane = { 1, 1, MIREO_IDENTITY_3X3, { 0, 0, 2 } };
    // The corners go top left, top right, bottom left, bottom right.
    const float afU[] = { 0, 1, 0, 1 }, afV[] = { 0, 0, 1, 1 };
    const int iTexture = Test_AddTexture( 2, { RED, GREEN, BLUE, WHITE } );
    const auto DrawPane = [&]( int iTextureID, bool bOutline ) {
        return DrawFrame( [&] {
            Mireo_PlatformRender::SetupCamera();
            Mireo_Direct3D::DrawTexturedRectangle3D( xPane, WHITE, iTextureID, afU, afV, bOutline );
            EXPECT_TRUE( Mireo_RenderStates::GetDepthWrite() );
        } );
    };
    Mireo_Camera::SetDefaults();

    const Test_Picture xFilled = DrawPane( iTexture, false );
    // Each point is 40 pixels in from two edges, the middle of a texel that is 80 pixels wide,
    // where filtering mixes in no neighbour.
    EXPECT_THAT( ( std::array{ xFilled.At( 360, 280 ), xFilled.At( 440, 280 ), xFilled.At( 360, 360 ), xFilled.At( 440, 360 ) } ),
                 ElementsAre( Test_IsColour( RED ), Test_IsColour( GREEN ), Test_IsColour( BLUE ), Test_IsColour( WHITE ) ) );

    const Test_Picture xOutline = DrawPane( MIREO_TEXTURE_NONE, true );
    // The middles of the four sides are drawn, but neither the inside nor a diagonal.
    EXPECT_THAT(
        ( std::array{ xOutline.At( 400, 240 ), xOutline.At( 480, 320 ), xOutline.At( 400, 400 ), xOutline.At( 320, 320 ) } ),
        Each( WHITE ) );
    EXPECT_EQ( xOutline.At( 400, 320 ), BLACK );
}

TEST_F( ScreenQuads, ToolsTextFillsItsCellsFromTheGridOfCharacters )
{
    // 16 by 16 characters in cells of 16 texels. The glyph's 10 by 14 texels start one texel into
    // the cell.
    std::vector<uint32_t> auGrid( 256 * 256, BLUE );
    for ( int iRow = 0; iRow < 14; ++iRow ) // the cell of '7', which is 0x37
        std::fill_n( &auGrid[( 3 * 16 + 1 + iRow ) * 256 + 7 * 16 + 1], 10, GREEN );
    m_xSystems.WriteFile( "graphics/tools/font.dds", Test_MakePictureFile( 256, auGrid ) );
    Mireo_ToolsText::LoadToolsFontTexture();
    Mireo_TextureManagement::LoadTextures();

    const Test_Picture xPicture = DrawFrame( [] { Mireo_ToolsText::Print( 10, 1, WHITE, MIREO_TOOLSTEXT_RIGHT, "%d x", 7 ); } );
    EXPECT_EQ( std::ranges::count( xPicture.m_auPixels, GREEN ), 10 * 14 );
    // Cells are 10 by 14 pixels. Three characters ending at column 10 reach from x = 70 to 100,
    // and row 1 from y = 14 to 28. The space in the middle draws nothing, and the x shows the
    // grid's blue.
    EXPECT_THAT( ( std::array{ xPicture.At( 69, 14 ), xPicture.At( 70, 14 ), xPicture.At( 85, 20 ), xPicture.At( 99, 27 ) } ),
                 ElementsAre( BLACK, GREEN, BLACK, BLUE ) );
}
}
