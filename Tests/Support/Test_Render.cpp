#include "Support/Test_Render.h"

#include "Core/Mireo_Windows.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_PlatformRender.h"

#include <cstdlib>

namespace
{
std::string Render_FormatColour( uint32_t uColour )
{
    char szText[16];
    std::snprintf( szText, sizeof( szText ), "0x%08X", uColour );
    return szText;
}

MATCHER_P2( Render_IsNear, uExpected, iTolerance,
            std::string( negation ? "is not within " : "is within " ) + std::to_string( iTolerance ) + " of " +
                Render_FormatColour( uExpected ) )
{
    *result_listener << "which is " << Render_FormatColour( arg );
    for ( int iShift = 0; iShift < 32; iShift += 8 )
        if ( std::abs( static_cast<int>( arg >> iShift & 0xFF ) - static_cast<int>( uExpected >> iShift & 0xFF ) ) > iTolerance )
            return false;
    return true;
}
}

Test_RenderWindow::Test_RenderWindow( int iWidth, int iHeight )
    : m_iEarlierWidth( Mireo_PlatformRender::GetScreenWidth() ), m_iEarlierHeight( Mireo_PlatformRender::GetScreenHeight() )
{
    Mireo_PlatformRender::SetScreenSize( iWidth, iHeight );
    Mireo_Windows::CreateMainWindow( false, iWidth, iHeight );
    Mireo_PlatformRender::Initialise();
    Mireo_PlatformRender::s_bClearColour = true;
}

Test_RenderWindow::~Test_RenderWindow()
{
    Mireo_PlatformRender::s_bClearColour = false;
    Mireo_PlatformRender::Shutdown();
    Mireo_Windows::DestroyMainWindow();
    Mireo_PlatformRender::SetScreenSize( m_iEarlierWidth, m_iEarlierHeight );
}

void Test_Render::SetUp()
{
    ASSERT_TRUE( Mireo_Direct3D::IsInitialised() ) << "OpenGL 3.3 is not to be had";
}

Direct3DDevice8& Test_Render::Device()
{
    return *Mireo_Direct3D::D3DDevice;
}

Test_Picture Test_Render::DrawFrame( const std::function<void()>& fnDraw )
{
    Device().SetDropDraws( false );
    Mireo_PlatformRender::BeginFrame();
    fnDraw();
    Mireo_PlatformRender::EndFrame();
    return Test_Picture::FromScreen();
}

testing::Matcher<uint32_t> Test_IsColour( uint32_t uExpected, int iTolerance )
{
    return Render_IsNear( uExpected, iTolerance );
}

void Test_KeepPicture( const Test_Picture& xPicture, const std::string& xName )
{
    if ( const char* szFolder = std::getenv( "VANTAR_PICTURES" ) )
    {
        EXPECT_TRUE( xPicture.SavePng( std::filesystem::path( szFolder ) / ( xName + ".png" ) ) );
    }
}
