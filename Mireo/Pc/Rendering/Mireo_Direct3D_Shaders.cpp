#include "Rendering/Mireo_Direct3D_Shaders.h"

#include "Core/Mireo_Assert.h"
#include "Rendering/Direct3D8.h"

void Mireo_Direct3D_Shaders::Initialise()
{
    MIREO_PENDING( "the render device" );
}

void Mireo_Direct3D_Shaders::Shutdown()
{
    MIREO_PENDING( "the render device" );
}

void Mireo_Direct3D_Shaders::CreateShaders()
{
    MIREO_PENDING( "the render device" );
}

void Mireo_Direct3D_Shaders::ReleaseShaders()
{
    MIREO_PENDING( "the render device" );
}

void Mireo_Direct3D_Shaders::SetVertexShader( Mireo_VertexShader )
{
    MIREO_PENDING( "the render device" );
}

void Mireo_Direct3D_Shaders::SetFixedFunctionFormat( uint32_t )
{
    MIREO_PENDING( "the render device" );
}

void Mireo_Direct3D_Shaders::SetPixelShader( Mireo_PixelShader )
{
    MIREO_PENDING( "the render device" );
}
