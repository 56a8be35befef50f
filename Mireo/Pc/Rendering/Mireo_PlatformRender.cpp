#include "Rendering/Mireo_PlatformRender.h"

#include "Core/Mireo_Assert.h"
#include "Rendering/Direct3D8.h"

void Mireo_PlatformRender::SetDeviceFailedHandler( void ( * )() )
{
    MIREO_PENDING( "the render device" );
}

void Mireo_PlatformRender::Initialise()
{
    MIREO_PENDING( "the render device" );
}

void Mireo_PlatformRender::Reset()
{
    MIREO_PENDING( "the render device" );
}

void Mireo_PlatformRender::Shutdown()
{
    MIREO_PENDING( "the render device" );
}

bool Mireo_PlatformRender::SetVideoMode( int, int, bool )
{
    return MIREO_PENDING( "the render device" );
}

void Mireo_PlatformRender::SetScreenSize( int, int )
{
    MIREO_PENDING( "the render device" );
}

void Mireo_PlatformRender::BeginFrame()
{
    MIREO_PENDING( "the render device" );
}

void Mireo_PlatformRender::EndFrame()
{
    MIREO_PENDING( "the render device" );
}

void Mireo_PlatformRender::SetupCamera()
{
    MIREO_PENDING( "the render device" );
}

void Mireo_PlatformRender::SetFullScreenViewport()
{
    MIREO_PENDING( "the render device" );
}

uint32_t Mireo_PlatformRender::GetNumberOfDrawCalls()
{
    return MIREO_PENDING( "the render device" );
}

uint32_t Mireo_PlatformRender::GetNumberOfTrianglesDrawn()
{
    return MIREO_PENDING( "the render device" );
}
