// Targets, textures and buffers; what a draw may reach; what drawing costs.

#include "Device/Test_Device.h"
#include "Device/Test_ImageFiles.h"

#include <climits>

namespace
{
// What the tests below share for making targets and simple geometry. Vertices are given in pixels,
// so that the expected bounds can be read straight from them.
class Resources : public Test_Device
{
protected:
    static D3DTexturePtr MakeTarget( int iWidth, int iHeight )
    {
        return Device().CreateTexture( iWidth, iHeight, D3DUSAGE_RENDERTARGET, D3DFMT::X8R8G8B8, D3DPOOL::Default );
    }

    // Four corners for each colour, 4 x 4 pixels, side by side.
    static std::vector<Mireo_ScreenLineVertex> MakeSquares( const std::vector<D3DCOLOR>& auColours )
    {
        std::vector<Mireo_ScreenLineVertex> axCorners;
        for ( const D3DCOLOR uColour : auColours )
        {
            // A square adds 4 corners and is 4 pixels wide, so the number of corners so far is
            // also the next left edge. The second square has vertices 4 to 7 and spans x from 4 to
            // 8. Its corners are in the order of a triangle strip.
            const auto fLeft = static_cast<float>( axCorners.size() );
            for ( const auto& [fX, fY] : { std::pair( 0.0f, 0.0f ), { 4.0f, 0.0f }, { 0.0f, 4.0f }, { 4.0f, 4.0f } } )
                axCorners.push_back( { fLeft + fX, fY, 0, 1, uColour } );
        }
        return axCorners;
    }
    static constexpr int STRIDE = sizeof( Mireo_ScreenLineVertex );
};

TEST_F( Resources, ACopyOfTheScreenIsUprightAndOpaque )
{
    const D3DTexturePtr pxCopy = MakeTarget( WIDTH, HEIGHT );
    const Test_Picture xFirst = DrawFrame( [&] {
        // If the copy kept this alpha, the blended draw in the second frame would give a dark red
        // instead of RED.
        DrawRectangle( 3, 1, 9, 5, 0x20FF0000 ); // the back buffer has no alpha to keep
        EXPECT_EQ( Device().CopyRects( Device().GetRenderTarget(), pxCopy->GetSurfaceLevel( 0 ) ), D3DResult::Ok );
        // Drawn after the copy was taken. The bounds found in the second frame leave this pixel
        // out, which shows that the copy holds the screen as it was at the time of the call.
        DrawRectangle( 20, 20, 21, 21, GREEN );
    } );
    EXPECT_EQ( xFirst.At( 20, 20 ), GREEN );

    const Test_Picture xSecond = DrawFrame( [&] {
        Device().SetTexture( 0, pxCopy );
        Mireo_RenderStates::SetBlendMode( MireoBlend_Alpha );
        DrawRectangle( -0.5f, -0.5f, WIDTH - 0.5f, HEIGHT - 0.5f, WHITE );
    } );
    EXPECT_EQ( FindDrawn( xSecond ), ( Bounds{ 3, 1, 9, 5 } ) );
    EXPECT_EQ( xSecond.At( 3, 1 ), RED );
    // The sizes differ, and the copy is refused rather than cut or stretched.
    EXPECT_EQ( Device().CopyRects( Device().GetRenderTarget(), MakeTarget( 8, 8 )->GetSurfaceLevel( 0 ) ),
               D3DResult::InvalidCall );
}

TEST_F( Resources, ATargetHasItsOwnViewportAndNoDepth )
{
    const D3DSurfacePtr pxSmall = MakeTarget( 2, 2 )->GetSurfaceLevel( 0 );
    const Test_Picture xPicture = DrawFrame( [&] {
        const D3DSurfacePtr pxBackBuffer = Device().GetRenderTarget(), pxDepth = Device().GetDepthStencilSurface();
        // The depth of 0.5 is what the rest of the test leans on: later draws at 0.9 lie behind it
        // and show only where no depth is tested.
        FillScreen( BLUE, 0.5f );
        // Both calls have to fail: the first pairs the small target with the screen's depth
        // surface, the second names a texture that wasn't made as a target.
        EXPECT_EQ( Device().SetRenderTarget( pxSmall, pxDepth ), D3DResult::InvalidCall );
        EXPECT_EQ( Device().SetRenderTarget( MakeTexture( 1, { RED } )->GetSurfaceLevel( 0 ), nullptr ), D3DResult::InvalidCall );

        Device().SetRenderTarget( pxSmall, nullptr );
        EXPECT_EQ( Device().GetViewport(), ( D3DVIEWPORT{ 0, 0, 2, 2, 0, 1 } ) );
        // Asks for depth to be cleared to 1 while no depth surface is set. If that reached the
        // screen's depth, the red fill at the end would pass and cover the blue.
        Device().Clear( D3DCLEAR_TARGET | D3DCLEAR_ZBUFFER, GREEN, 1, 0 );
        DrawRectangle( 1, 0, 2, 1, RED, 0.9f );

        Device().SetRenderTarget( pxBackBuffer, nullptr );
        // Appears although it lies behind 0.5, because the back buffer is set without its depth.
        DrawRectangle( 40, 40, 41, 41, WHITE, 0.9f );
        Device().SetRenderTarget( pxBackBuffer, pxDepth );
        // Must be hidden everywhere, since the depth that is now back still holds 0.5. The pixels
        // checked afterwards therefore keep WHITE and BLUE.
        FillScreen( RED, 0.9f );
    } );
    EXPECT_EQ( Device().ReadPixels( pxSmall ), ( std::vector{ GREEN, RED, GREEN, GREEN } ) );
    EXPECT_EQ( xPicture.At( 40, 40 ), WHITE );
    EXPECT_EQ( xPicture.At( 1, 0 ), BLUE );
}

TEST_F( Resources, ALevelOfDetailHidesTheLargerLevels )
{
    // One block for each level of 4 x 4, 2 x 2 and 1 x 1 texels. The colour read thus names the
    // level: red is 0, green 1 and blue 2.
    const Test_Bytes aucRedGreenBlue = { 0x00, 0xF8, 0, 0, 0, 0, 0, 0, 0xE0, 0x07, 0, 0, 0, 0, 0, 0, 0x1F, 0, 0, 0, 0, 0, 0, 0 };
    const D3DTexturePtr pxTexture =
        D3DXCreateTextureFromFileInMemory( Device(), Test_MakePackedDds( "DXT1", 4, 4, 3, aucRedGreenBlue ) );
    Device().SetTexture( 0, pxTexture );
    const auto Draw = []( float fSize ) { return DrawFrame( [=] { DrawRectangle( 0, 0, fSize, fSize, WHITE ); } ).At( 0, 0 ); };

    // 4 texels on 2 pixels fit level 1. Without a filter between levels, the same draw takes the
    // largest one.
    EXPECT_EQ( Draw( 2 ), GREEN );
    Device().SetTextureStageState( 0, D3DTSS::MIPFILTER, D3DTEXF_NONE );
    EXPECT_EQ( Draw( 2 ), RED );
    // At 16 pixels the texture is magnified, so the largest level still allowed is shown. 7 is
    // beyond the last level and ends at that, and going back to 0 brings the hidden levels back.
    for ( const auto& [iLevel, uExpected] : { std::pair( 1, GREEN ), { 7, BLUE }, { 0, RED } } )
    {
        pxTexture->SetLOD( iLevel );
        EXPECT_EQ( Draw( 16 ), uExpected ) << iLevel;
    }
}

TEST_F( Resources, APictureThatCameWhileDrawsWereDroppedIsDrawnLater )
{
    const Test_Bytes aucRed = { 0x00, 0xF8, 0, 0, 0, 0, 0, 0 };
    const auto DrawCorner = [] { return DrawFrame( [] { FillScreen( WHITE ); } ).At( 0, 0 ); };
    Device().SetDropDraws( true );
    // Created and set while draws are dropped, and not set again. The later draw has to find both
    // the binding and the texels, even if nothing has used them until then.
    Device().SetTexture( 0, D3DXCreateTextureFromFileInMemory( Device(), Test_MakePackedDds( "DXT1", 4, 4, 1, aucRed ) ) );
    DrawCorner();
    Device().SetDropDraws( false );
    EXPECT_EQ( DrawCorner(), RED );
}

TEST_F( Resources, ASurfaceIsLoadedFromTheTopLeft )
{
    const D3DSurfacePtr pxSurface = Device().CreateImageSurface( 2, 2, D3DFMT::A8R8G8B8 );
    // The source is 3 x 1 and the surface 2 x 2. The third texel is cut off, the row without a
    // source is 0, and the call still succeeds. Alpha arrives unchanged.
    EXPECT_EQ( D3DXLoadSurfaceFromSurface( pxSurface, MakeTexture( 3, { 0x80112233, GREEN, BLUE } )->GetSurfaceLevel( 0 ) ),
               D3DResult::Ok );
    EXPECT_EQ( Device().ReadPixels( pxSurface ), ( std::vector<D3DCOLOR>{ 0x80112233, GREEN, 0, 0 } ) );
}

TEST_F( Resources, DrawsStayInsideTheirBuffers )
{
    const std::vector<Mireo_ScreenLineVertex> axSquares = MakeSquares( { RED, GREEN } );
    // A strip of n triangles reads n + 2 indices. From index 1 with base 4, two triangles read 0
    // to 3 and reach vertices 4 to 7, the green square. From index 2 they read 1 to 4, and 4 + 4 =
    // 8 is one past the last vertex. The 9 in front matters only to a draw that reads it.
    const D3DBufferPtr pxIndices = MakeIndices( { 9, 0, 1, 2, 3, 4 } );
    const auto DrawIndexed = [&]( int iBaseVertex, int iFirstIndex, int iTriangles ) {
        Device().SetIndices( pxIndices, iBaseVertex );
        return Device().DrawIndexedPrimitive( D3DPT::TriangleStrip, 0, 4, iFirstIndex, iTriangles );
    };
    const auto DrawFromMemory = [&]( std::vector<uint16_t> ausIndices ) {
        // The indices may name vertices 4 to 7, as the call gives 4 as the lowest and 4 as the
        // count. An 8 among them falls outside.
        return Device().DrawIndexedPrimitiveUP( D3DPT::TriangleStrip, 4, 4, 2, ausIndices.data(), axSquares.data(), STRIDE );
    };
    const auto DrawStrip = []( int iFirst, int iCount ) {
        return Device().DrawPrimitive( D3DPT::TriangleStrip, iFirst, iCount );
    };

    // Empty bounds stand for a refused draw, which must leave no pixel, return a failure and make
    // exactly one report. A draw that is accepted makes none.
    const Bounds aiGreen = { 4, 0, 8, 4 }, aiRefused = {};
    const std::tuple<const char*, std::function<D3DResult()>, Bounds> axCases[] = {
        { "the last vertices", [&] { return DrawStrip( 4, 2 ); }, aiGreen },
        { "one more", [&] { return DrawStrip( 4, 3 ); }, aiRefused },
        { "a count that wraps round", [&] { return DrawStrip( 4, INT_MAX ); }, aiRefused },
        { "sound indices beside bad ones", [&] { return DrawIndexed( 4, 1, 2 ); }, aiGreen },
        { "a bad index", [&] { return DrawIndexed( 0, 0, 2 ); }, aiRefused },
        { "an index pushed out by the base", [&] { return DrawIndexed( 4, 2, 2 ); }, aiRefused },
        { "beyond the indices", [&] { return DrawIndexed( 0, 3, 2 ); }, aiRefused },
        { "from memory",
          [&] {
              return DrawFromMemory( { 4, 5, 6, 7 } );
          },
          aiGreen },
        { "beyond the memory",
          [&] {
              return DrawFromMemory( { 4, 5, 6, 8 } );
          },
          aiRefused },
        { "a format longer than the stride",
          [&] { return Device().SetVertexShader( Mireo_ScreenVertex::FORMAT ), DrawStrip( 4, 2 ); }, aiRefused },
        { "no format", [&] { return Device().SetVertexShader( 0 ), DrawStrip( 4, 2 ); }, aiRefused },
    };
    Device().SetStreamSource( MakeVertices( axSquares ), STRIDE );
    for ( const auto& [szCase, fnDraw, aiBounds] : axCases )
    {
        D3DResult eResult;
        // Set anew for each case, because the last two change the format.
        Device().SetVertexShader( Mireo_ScreenLineVertex::FORMAT );
        EXPECT_EQ( FindDrawn( DrawFrame( [&, fnDraw = fnDraw] { eResult = fnDraw(); } ) ), aiBounds ) << szCase;
        EXPECT_EQ( SUCCEEDED( eResult ), aiBounds != aiRefused ) << szCase;
        EXPECT_EQ( Test_TakeReports().size(), aiBounds == aiRefused ? 1u : 0u ) << szCase;
    }
}

TEST_F( Resources, OthersDrawWhileABufferIsLocked )
{
    const D3DBufferPtr pxBuffer = MakeVertices( MakeSquares( { RED } ) );
    // Four vertices from the second on would end one past the buffer. The refusal must not leave
    // the buffer locked, or the lock inside the frame would fail too.
    EXPECT_EQ( pxBuffer->Lock( STRIDE, 4 * STRIDE, 0 ), nullptr );
    Device().SetStreamSource( pxBuffer, STRIDE );
    const auto DrawBuffer = [] {
        Device().SetVertexShader( Mireo_ScreenLineVertex::FORMAT );
        Device().DrawPrimitive( D3DPT::TriangleStrip, 0, 2 );
    };
    const Test_Picture xPicture = DrawFrame( [&] {
        DrawBuffer();
        // A size of 0 locks the whole buffer. The red square was drawn from the contents discarded
        // here and must still appear in the finished picture.
        auto* const pxCorners = static_cast<Mireo_ScreenLineVertex*>( pxBuffer->Lock( 0, 0, D3DLOCK_DISCARD ) );
        EXPECT_EQ( pxBuffer->Lock( 0, 0, 0 ), nullptr );
        // Other geometry must still be drawn between Lock() and Unlock(). Only the draw from the
        // locked buffer is refused, with a report.
        DrawRectangle( 8, 0, 12, 4, BLUE );
        DrawBuffer();
        EXPECT_REPORT( "A draw was refused" );

        // Copies the second square, vertices 4 to 7, so the green lands beside the red and both
        // draws can be told apart.
        std::copy_n( MakeSquares( { RED, GREEN } ).begin() + 4, 4, pxCorners );
        pxBuffer->Unlock();
        DrawBuffer();
    } );
    EXPECT_EQ( ( std::vector{ xPicture.At( 1, 1 ), xPicture.At( 5, 1 ), xPicture.At( 9, 1 ) } ),
               ( std::vector{ RED, GREEN, BLUE } ) );
}

TEST_F( Resources, MoreIsDrawnFromMemoryThanTheStreamHolds )
{
    for ( const int iCorners : { 30000, 90000 } ) // it starts again; it has to grow
    {
        // The vertices start as zeros, and their triangles cover nothing. Only the last three are
        // given a shape, so a pixel appears only if the very end of the data arrived.
        std::vector<Mireo_ScreenLineVertex> axCorners( iCorners );
        const Test_Picture xPicture = DrawFrame( [&] {
            for ( int i = 0; i < 3; ++i )
            {
                DrawRectangle( 4.0f * i, 8, 4.0f * i + 4, 12, BLUE ); // of another stride
                // These are three corners of square i, a triangle that covers the pixel at 4 * i +
                // 1. The same array is overwritten in the next round, so a draw must have taken
                // its vertices by the time it returns, or the earlier triangles would be lost.
                std::copy_n( MakeSquares( { RED, RED, RED } ).begin() + 4 * i, 3, axCorners.end() - 3 );
                Device().SetVertexShader( Mireo_ScreenLineVertex::FORMAT );
                Device().DrawPrimitiveUP( D3DPT::TriangleList, iCorners / 3, axCorners.data(), STRIDE );
            }
        } );
        for ( const int iX : { 1, 5, 9 } )
            EXPECT_EQ( std::pair( xPicture.At( iX, 1 ), xPicture.At( iX, 9 ) ), std::pair( RED, BLUE ) ) << iCorners << " " << iX;
    }
}

TEST_F( Resources, BadStatesAreReportedAndChangeNothing )
{
    // Two constants of four floats, so the memory suffices for the call below. What is wrong there
    // is the range, which starts at the last constant and needs one more.
    const float afValues[8] = {};
    Device().SetRenderState( D3DRS::SRCBLEND, 99 );
    Device().SetTextureStageState( 0, D3DTSS::COLORARG1, 99 );
    Device().SetTexture( D3D_TEXTURE_STAGES, nullptr );
    Device().SetVertexShaderConstant( D3D_VERTEX_SHADER_CONSTANTS - 1, afValues, 2 );
    Device().LightEnable( 1, true );
    EXPECT_EQ( Test_TakeReports().size(), 5u );
    // Drawn with the states from before the refused calls. Had one of the bad values been kept, it
    // could show here.
    EXPECT_EQ( DrawFrame( [] { FillScreen( RED ); } ).At( 0, 0 ), RED );
}

TEST_F( Resources, AfterAWarmUpAFrameBuildsAndAllocatesNothing )
{
    const D3DTexturePtr pxTexture = MakeTexture( 1, { GREEN } );
    // Goes through the frame by hand, as DrawFrame() also returns a picture, whose pixels would
    // take memory and spoil the count.
    const auto DrawScene = [&] {
        Mireo_PlatformRender::BeginFrame();
        Mireo_PlatformRender::SetupCamera();
        Device().SetTexture( 0, pxTexture );
        Mireo_RenderStates::SetBlendMode( MireoBlend_Additive );
        DrawWall( -9, -9, 9, 9, WHITE );
        Device().SetTexture( 0, nullptr );
        Mireo_Direct3D::DrawLine2D( 0, 0, 9, 9, RED );
        Mireo_PlatformRender::EndFrame();
    };

    // As the menus would: one driver changes its way of fetching vertices, once, after the first few changes of format.
    const Test_Picture xBefore = DrawFrame( [] {
        for ( int i = 0; i < 4; ++i )
        {
            DrawWall( 0, 0, 0, 0, BLUE );
            FillScreen( BLUE );
        }
    } );
    Device().BeginWarmUp();
    DrawScene();
    Device().EndWarmUp();
    // Drawing during the warm-up must not reach the screen, which still shows the blue from
    // before.
    EXPECT_EQ( Test_Picture::FromScreen().m_auPixels, xBefore.m_auPixels );

    // The driver's compiler allocates with new, so this also shows that its machine code was ready.
    const uint64_t uPrograms = Device().GetStatistics().m_uProgramsBuilt;
    // Taken last before the frame and compared first after it, so that nothing the test does
    // itself falls in between.
    const uint64_t uAllocations = Test_CountAllocations();
    DrawScene();
    EXPECT_EQ( Test_CountAllocations(), uAllocations );
    EXPECT_EQ( Device().GetStatistics().m_uProgramsBuilt, uPrograms );
    // The wall and the line are one call each. The wall's two triangles are the whole sum, so a
    // line adds none.
    EXPECT_EQ( Mireo_PlatformRender::GetNumberOfDrawCalls(), 2u );
    EXPECT_EQ( Mireo_PlatformRender::GetNumberOfTrianglesDrawn(), 2u );
    EXPECT_EQ( Test_Picture::FromScreen().At( 32, 24 ), GREEN );
}

TEST_F( Resources, LeftOverStatesBuildNoNewProgram )
{
    // Builds the one program that the count at the end allows. The states set after it can't
    // affect a plain fill: they belong to stages not in use, to coordinates without a texture, or
    // to lighting for corners already in screen space. A program key that included them would
    // raise the count.
    FillScreen( RED );
    Device().SetTexture( 1, MakeTexture( 1, { GREEN } ) );
    Device().SetTextureStageState( 1, D3DTSS::COLORARG1, D3DTA_TFACTOR );
    Device().SetTextureStageState( 2, D3DTSS::COLOROP, D3DTOP_ADD );
    Device().SetTextureStageState( 0, D3DTSS::TEXCOORDINDEX, 1 );
    Device().SetRenderState( D3DRS::LIGHTING, true );
    FillScreen( RED );
    Mireo_Direct3D::DrawLine2D( 0, 0, 9, 9, RED );
    EXPECT_EQ( Device().GetStatistics().m_uProgramsBuilt, 1u );
}

TEST( ResourcesOfAnEarlierDevice, AreHarmless )
{
    const auto MakeTexture = [] {
        return Mireo_Direct3D::D3DDevice->CreateTexture( 1, 1, 0, D3DFMT::X8R8G8B8, D3DPOOL::Managed );
    };
    // Declared outside the block so that it outlives the window and device it was made with.
    D3DTexturePtr pxOld;
    {
        const Test_RenderWindow xWindow( 8, 8 );
        pxOld = MakeTexture();
    }
    const Test_RenderWindow xWindow( 8, 8 );
    const D3DTexturePtr pxNew = MakeTexture(); // the driver gives it the same name
    D3DLOCKED_RECT xLocked;
    pxNew->LockRect( 0, xLocked );
    *static_cast<D3DCOLOR*>( xLocked.pBits ) = RED;
    pxNew->UnlockRect( 0 );

    Mireo_Direct3D::D3DDevice->SetTexture( 0, pxOld );
    EXPECT_REPORT( "earlier device" );
    // Lets go of the old texture while the new one bears the same name in the driver. If this
    // deleted by name, it would take the new texture with it, and the red texel read next would be
    // gone.
    pxOld.reset();
    EXPECT_EQ( Mireo_Direct3D::D3DDevice->ReadPixels( pxNew->GetSurfaceLevel( 0 ) ), std::vector{ RED } );
}

TEST( Matrices, TheInverseUndoesAMatrixWithZerosOnItsDiagonal )
{
    // Zeros all along the diagonal mean that elimination can't divide by the element it finds
    // first and has to exchange rows.
    constexpr D3DMATRIX xMatrix = { { { 0, 2, 1, 0 }, { -1, 0, 0, 0 }, { 0, 3, 0, 1 }, { 5, -6, 7, 0 } } };
    const D3DMATRIX xProduct = D3DXMatrixMultiply( xMatrix, D3DXMatrixInverse( xMatrix ) );
    for ( int i = 0; i < 16; ++i )
        EXPECT_NEAR( xProduct.m[i / 4][i % 4], D3DMATRIX_IDENTITY.m[i / 4][i % 4], 1e-5f ) << i;
    EXPECT_EQ( D3DXMatrixTranspose( xMatrix ).m[1][3], -6 );
    // A matrix of zeros has no inverse. The 1 expected here is what the identity has in this
    // place, so the result is neither zero nor a division by zero.
    EXPECT_EQ( D3DXMatrixInverse( {} ).m[2][2], 1 );
}
}
