#include "Rendering/Mireo_Direct3D_Shaders.h"

#include "Core/Mireo_Assert.h"
#include "Rendering/D3DX8.h"
#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_Direct3D_Caps.h"
#include "Rendering/Mireo_Direct3D_ShaderTable.h"

namespace
{
bool BeenInitialised = false;
bool s_bShadersCreated = false;
std::array<uint32_t, MireoPixelShader_Count> s_auPixelShaders;
std::array<uint32_t, MireoVertexShader_Count> s_auVertexShaders;

// Both give the handle, or 0 after a report.
uint32_t Shaders_CreatePixelShader( int i )
{
    const auto& PixelShaderCode = Mireo_Direct3D_ShaderTable::PixelShaderCode;
    if ( !MIREO_VERIFY( PixelShaderCode[i], "Undefined pixel shader" ) )
        return 0;

    std::string xFunction, xErrors;
    if ( SUCCEEDED( D3DXAssembleShader( PixelShaderCode[i], 0, xFunction, xErrors ) ) )
        return Mireo_Direct3D::D3DDevice->CreatePixelShader( xFunction );
    MIREO_ASSERT( false, xErrors.c_str() );
    return 0;
}

uint32_t Shaders_CreateVertexShader( int i )
{
    const auto& VertexShaderCode = Mireo_Direct3D_ShaderTable::VertexShaderCode;
    if ( !MIREO_VERIFY( VertexShaderCode[i], "Undefined Vertex shader" ) )
        return 0;

    const auto [aeDeclaration, uFlags] = Mireo_Direct3D_ShaderTable::VertexShaderInputs[i];
    std::string xFunction, xErrors;
    const D3DResult eResult = D3DXAssembleShader( VertexShaderCode[i], uFlags, xFunction, xErrors );
    if ( SUCCEEDED( eResult ) )
        return Mireo_Direct3D::D3DDevice->CreateVertexShader(
            aeDeclaration, xFunction, Mireo_Direct3D_Caps::s_bHardwareVertexShaders ? 0 : D3DUSAGE_SOFTWAREPROCESSING );

    if ( eResult != D3DResult::InvalidData )
        MIREO_FAIL( "Failed to create vertex shader." );
    else if ( xErrors.empty() )
        MIREO_FAIL( "Bad vertex shader code." );
    else
        MIREO_FAIL( "Errors in vertex shader %d:\n%s", i, xErrors.c_str() );
    return 0;
}

// Only a device that can do both has a choice.
void Shaders_ProcessInSoftware( bool bSoftware )
{
    if ( Mireo_Direct3D_Caps::s_bHardwareTransformAndLighting )
        Mireo_Direct3D::D3DDevice->SetRenderState( D3DRS::SOFTWAREVERTEXPROCESSING, bSoftware );
}
}

void Mireo_Direct3D_Shaders::Initialise()
{
    if ( !MIREO_VERIFY( !BeenInitialised, "Already initialised!" ) )
        return;
    BeenInitialised = true;
    CreateShaders();
}

void Mireo_Direct3D_Shaders::Shutdown()
{
    if ( !MIREO_VERIFY( BeenInitialised, "Shutdown called without Initialise" ) )
        return;
    ReleaseShaders();
    BeenInitialised = false;
}

void Mireo_Direct3D_Shaders::CreateShaders()
{
    if ( !MIREO_VERIFY( BeenInitialised, "Not Initialised!" ) || std::exchange( s_bShadersCreated, true ) )
        return;
    for ( int i = 0; i < MireoPixelShader_Count; ++i )
        s_auPixelShaders[i] = Shaders_CreatePixelShader( i );
    for ( int i = 0; i < MireoVertexShader_Count; ++i )
        s_auVertexShaders[i] = Shaders_CreateVertexShader( i );
}

void Mireo_Direct3D_Shaders::ReleaseShaders()
{
    if ( !MIREO_VERIFY( BeenInitialised, "Not Initialised!" ) || !std::exchange( s_bShadersCreated, false ) )
        return;
    for ( uint32_t& uHandle : s_auPixelShaders )
        Mireo_Direct3D::D3DDevice->DeletePixelShader( std::exchange( uHandle, 0 ) );
    for ( uint32_t& uHandle : s_auVertexShaders )
        Mireo_Direct3D::D3DDevice->DeleteVertexShader( std::exchange( uHandle, 0 ) );
}

void Mireo_Direct3D_Shaders::SetVertexShader( Mireo_VertexShader eShader )
{
    CreateShaders();
    Shaders_ProcessInSoftware( !Mireo_Direct3D_Caps::s_bHardwareVertexShaders );
    Mireo_Direct3D::D3DDevice->SetVertexShader( s_auVertexShaders[eShader] );
}

void Mireo_Direct3D_Shaders::SetFixedFunctionFormat( uint32_t uFormat )
{
    Shaders_ProcessInSoftware( false );
    Mireo_Direct3D::D3DDevice->SetVertexShader( uFormat );
}

void Mireo_Direct3D_Shaders::SetPixelShader( Mireo_PixelShader eShader )
{
    CreateShaders();
    Mireo_Direct3D::D3DDevice->SetPixelShader( s_auPixelShaders[eShader] );
}
