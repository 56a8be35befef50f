#include "Rendering/Mireo_Direct3D.h"

#include "Core/Mireo_Assert.h"
#include "Rendering/Direct3D8.h"

std::unique_ptr<Direct3D8> Mireo_Direct3D::D3DObject;
std::unique_ptr<Direct3DDevice8> Mireo_Direct3D::D3DDevice;

bool Mireo_Direct3D::Initialise()
{
    return MIREO_PENDING( "the render device" );
}

void Mireo_Direct3D::Shutdown()
{
    MIREO_PENDING( "the render device" );
}

bool Mireo_Direct3D::IsInitialised()
{
    return false; // there is no device yet
}

bool Mireo_Direct3D::Reset( bool )
{
    return MIREO_PENDING( "the render device" );
}

void Mireo_Direct3D::SetWindowed( bool )
{
    MIREO_PENDING( "the render device" );
}

bool Mireo_Direct3D::SetVideoModeAndReset( int, int )
{
    return MIREO_PENDING( "the render device" );
}

D3DPRESENT_PARAMETERS& Mireo_Direct3D::GetPresentParameters()
{
    MIREO_PENDING( "the render device" );
    static D3DPRESENT_PARAMETERS s_xNone;
    return s_xNone;
}

D3DFMT Mireo_Direct3D::GetDisplayFormat()
{
    return MIREO_PENDING( "the render device" );
}

uint32_t Mireo_Direct3D::GetNumValidVideoModes()
{
    return MIREO_PENDING( "the render device" );
}

D3DDISPLAYMODE Mireo_Direct3D::GetVideoMode( uint32_t )
{
    return MIREO_PENDING( "the render device" );
}

void Mireo_Direct3D::BeginScene()
{
    MIREO_PENDING( "the render device" );
}

void Mireo_Direct3D::EndScene()
{
    MIREO_PENDING( "the render device" );
}

void Mireo_Direct3D::Clear()
{
    MIREO_PENDING( "the render device" );
}

void Mireo_Direct3D::SetDefaultRenderStates()
{
    MIREO_PENDING( "the render device" );
}

void Mireo_Direct3D::SetCameraTransforms()
{
    MIREO_PENDING( "the render device" );
}

bool Mireo_Direct3D::EndSceneIfOpen()
{
    return false; // there is no device yet
}

bool Mireo_Direct3D::BeginSceneIfOpen()
{
    return false; // there is no device yet
}

void Mireo_Direct3D::CreateSkyBuffers()
{
    MIREO_PENDING( "the render device" );
}

void Mireo_Direct3D::ReleaseSkyBuffers()
{
    MIREO_PENDING( "the render device" );
}

const D3DBufferPtr& Mireo_Direct3D::GetSkyVertexBuffer( int )
{
    MIREO_PENDING( "the render device" );
    static const D3DBufferPtr s_xNone;
    return s_xNone;
}

const D3DBufferPtr& Mireo_Direct3D::GetSkyIndexBuffer()
{
    MIREO_PENDING( "the render device" );
    static const D3DBufferPtr s_xNone;
    return s_xNone;
}

void Mireo_Direct3D::SetGamma( float, bool, bool )
{
    MIREO_PENDING( "the render device" );
}

float Mireo_Direct3D::GetGamma()
{
    return MIREO_PENDING( "the render device" );
}

void Mireo_Direct3D::SetTextureDetail( int )
{
    MIREO_PENDING( "the render device" );
}

int Mireo_Direct3D::GetTextureDetail()
{
    return MIREO_PENDING( "the render device" );
}

void Mireo_Direct3D::ApplyTextureDetail()
{
    MIREO_PENDING( "the render device" );
}

void Mireo_Direct3D::SetMultiSample( int )
{
    MIREO_PENDING( "the render device" );
}

int Mireo_Direct3D::GetMultiSample()
{
    return MIREO_PENDING( "the render device" );
}

bool Mireo_Direct3D::IsMultiSampleTypeSupported( int )
{
    return MIREO_PENDING( "the render device" );
}

void Mireo_Direct3D::SetAnisotropy( uint32_t )
{
    MIREO_PENDING( "the render device" );
}

uint32_t Mireo_Direct3D::GetAnisotropy()
{
    return MIREO_PENDING( "the render device" );
}

uint32_t Mireo_Direct3D::GetMaxAnisotropy()
{
    return MIREO_PENDING( "the render device" );
}

void Mireo_Direct3D::SetSkinShadows( int )
{
    MIREO_PENDING( "the render device" );
}

int Mireo_Direct3D::GetSkinShadows()
{
    return MIREO_PENDING( "the render device" );
}

void Mireo_Direct3D::SetHierarchyShadows( int )
{
    MIREO_PENDING( "the render device" );
}

int Mireo_Direct3D::GetHierarchyShadows()
{
    return MIREO_PENDING( "the render device" );
}

void Mireo_Direct3D::SetObjectShadows( int )
{
    MIREO_PENDING( "the render device" );
}

int Mireo_Direct3D::GetObjectShadows()
{
    return MIREO_PENDING( "the render device" );
}

int Mireo_Direct3D::GetSampleCount( int )
{
    return MIREO_PENDING( "the render device" );
}
