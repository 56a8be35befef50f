#include "Bench/Bench.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Support/Test_Drawing.h"
#include "Support/Test_Render.h"

TEST( Bench, MenuPage )
{
    const Test_RenderWindow xWindow( 1024, 768 );
    const Test_DrawingSystems xSystems;
    Test_LoadSampleFont();
    Mireo_PlatformRender::s_bClearColour = false;

    const auto MeasureFrame = []( const char* szWhat, bool bPictures, bool bText ) {
        Bench_Measure( szWhat, 200, [=] {
            Mireo_PlatformRender::BeginFrame();
            if ( bPictures )
                Test_DrawMenuPictures();
            if ( bText )
                Test_DrawMenuText();
            Mireo_PlatformRender::EndFrame();
            Mireo_Direct3D::D3DDevice->Finish();
        } );
    };
    MeasureFrame( "an empty frame at 1024 x 768, presented", false, false );
    MeasureFrame( "with a menu's text", false, true );
    MeasureFrame( "with its text, buttons and a full-screen picture", true, true );
    std::printf( "%u draw calls, %u triangles\n", Mireo_PlatformRender::GetNumberOfDrawCalls(),
                 Mireo_PlatformRender::GetNumberOfTrianglesDrawn() );
}
