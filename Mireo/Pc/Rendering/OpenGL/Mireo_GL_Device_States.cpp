/*
 * Stores the states that the game sets in m_xStates and notes what they put out of date, without
 * calling OpenGL itself. A setter checks its index or range where it has one, compares the new
 * value with the stored one and leaves if nothing changes. A real change either sets a bit in
 * m_uStale or goes through Touch, which gives a group of uniforms a new version for
 * Mireo_GL_Program::UpdateUniforms to compare. A state that is read in a new place must also mark
 * that place here, or its changes go unseen there.
 */
#include "Rendering/OpenGL/Mireo_GL_Device.h"

#include "Core/Mireo_Assert.h"

#include <cstring>

namespace
{
// Stores the value, and tells whether it differs from the one before.
template <class Value> bool DeviceStates_Change( Value& xStored, const Value& xValue )
{
    // Bytes are compared, not members, so equal bits count as the same value even for a NaN, while
    // 0.0 and -0.0 count as a change. That costs one needless update at worst.
    if ( std::memcmp( &xStored, &xValue, sizeof( Value ) ) == 0 )
        return false;
    xStored = xValue;
    return true;
}

bool DeviceStates_ChangeConstants( std::span<Mireo_GL_States::Constant> axStored, int iFirst, const float* pfValues, int iCount )
{
    // The count is compared with what is left after iFirst, because iFirst + iCount could
    // overflow. Of 96 constants, 6 from number 90 on pass, as 6 <= 96 - 90; 7 are refused as a
    // whole and none is stored.
    const bool bInRange = iFirst >= 0 && iCount >= 0 && iCount <= std::ssize( axStored ) - iFirst;
    // A count of 0 is valid but changes nothing, and leaves before pfValues is read.
    if ( !MIREO_VERIFY( bInRange, "There are no %d shader constants from number %d on", iCount, iFirst ) || iCount == 0 )
        return false;

    const auto aucStored = std::as_writable_bytes( axStored.subspan( iFirst, iCount ) );
    if ( std::memcmp( aucStored.data(), pfValues, aucStored.size() ) == 0 )
        return false;
    std::memcpy( aucStored.data(), pfValues, aucStored.size() );
    return true;
}

bool DeviceStates_IsStage( int iStage )
{
    return MIREO_VERIFY( iStage >= 0 && iStage < D3D_TEXTURE_STAGES, "There is no texture stage %d", iStage );
}

// One light is stored, so 0 is the only number that passes.
bool DeviceStates_IsLight( int iLight )
{
    return MIREO_VERIFY( iLight == 0, "There is no light %d", iLight );
}

// These two bound the values that later index a table or go into a program's key.
uint32_t DeviceStates_GetLargestValue( D3DRS eState )
{
    switch ( eState )
    {
    case D3DRS::ZFUNC:
    case D3DRS::STENCILFUNC: return D3DCMP_GREATER;
    case D3DRS::ALPHAFUNC: return D3DCMP_GREATER_ASIDE;
    case D3DRS::FILLMODE: return D3DFILL_WIREFRAME;
    case D3DRS::CULLMODE: return D3DCULL_CCW;
    case D3DRS::SRCBLEND:
    case D3DRS::DESTBLEND: return D3DBLEND_INVDESTCOLOR;
    case D3DRS::STENCILFAIL:
    case D3DRS::STENCILZFAIL:
    case D3DRS::STENCILPASS: return D3DSTENCILOP_INVERT;
    // The other states have no upper limit: they may hold colours, or the bits of a float as
    // CLEARREACH does.
    default: return UINT32_MAX;
    }
}

uint32_t DeviceStates_GetLargestValue( D3DTSS eState )
{
    switch ( eState )
    {
    case D3DTSS::COLOROP:
    case D3DTSS::ALPHAOP: return D3DTOP_BLENDCURRENTALPHA;
    case D3DTSS::COLORARG1:
    case D3DTSS::COLORARG2:
    case D3DTSS::ALPHAARG1:
    case D3DTSS::ALPHAARG2: return D3DTA_TFACTOR | D3DTA_COMPLEMENT;
    // The last generator with the index of the last stage added to it. ProgramKey_TakeCoordinates
    // takes the two apart again.
    case D3DTSS::TEXCOORDINDEX: return D3DTSS_TCI_CAMERASPACEPOSITION + D3D_TEXTURE_STAGES - 1;
    case D3DTSS::TEXTURETRANSFORMFLAGS: return D3DTTFF_COUNT2;
    case D3DTSS::ADDRESSU:
    case D3DTSS::ADDRESSV: return D3DTADDRESS_CLAMP;
    case D3DTSS::MAGFILTER:
    case D3DTSS::MINFILTER:
    case D3DTSS::MIPFILTER: return D3DTEXF_ANISOTROPIC;
    default: return UINT32_MAX;
    }
}

template <class State> bool DeviceStates_ChangeState( Mireo_GL_Table<State, uint32_t>& auStates, State eState, uint32_t uValue )
{
    // An equal value leaves before the limit is looked up. A value above the limit is reported and
    // the old one stays, so the callers mark nothing stale for it.
    if ( auStates[eState] == uValue || !MIREO_VERIFY( uValue <= DeviceStates_GetLargestValue( eState ),
                                                      "State %d has no value %d", static_cast<int>( eState ), uValue ) )
        return false;
    auStates[eState] = uValue;
    return true;
}
}

void Mireo_GL_Device::Touch( Mireo_GL_Uniform eUniform )
{
    // All groups draw from one counter, raised before it is stored, so a touched group never gets
    // 0 or a number used before. If Lighting gets 7 and AlphaReference then gets 8, a program that
    // has seen 7 for Lighting is sent only the alpha reference.
    m_auUniformVersions[eUniform] = ++m_uLastUniformVersion;
    m_uStale |= STALE_UNIFORMS;
}

void Mireo_GL_Device::SetViewport( const D3DVIEWPORT& xViewport )
{
    if ( !DeviceStates_Change( m_xStates.m_xViewport, xViewport ) )
        return;
    m_uStale |= STALE_VIEWPORT;
    Touch( Mireo_GL_Uniform::Viewport );
}

void Mireo_GL_Device::SetRenderState( D3DRS eState, uint32_t uValue )
{
    if ( DeviceStates_ChangeState( m_xStates.m_auRender, eState, uValue ) )
        NoteRenderState( eState );
}

// Goes by the state alone, not by its value. States that select shader code make the program
// stale; those that are mere numbers to a shader touch a uniform, which spares the search for
// another program.
void Mireo_GL_Device::NoteRenderState( D3DRS eState )
{
    switch ( eState )
    {
    case D3DRS::ZENABLE:
    case D3DRS::ZWRITEENABLE:
    case D3DRS::ZFUNC: m_uStale |= STALE_DEPTH; break;
    case D3DRS::ZBIAS:
    case D3DRS::FILLMODE:
    case D3DRS::CULLMODE: m_uStale |= STALE_RASTER; break;
    case D3DRS::ALPHABLENDENABLE:
    case D3DRS::SRCBLEND:
    case D3DRS::DESTBLEND: m_uStale |= STALE_BLEND; break;
    case D3DRS::STENCILENABLE:
    case D3DRS::STENCILFUNC:
    case D3DRS::STENCILFAIL:
    case D3DRS::STENCILZFAIL:
    case D3DRS::STENCILPASS: m_uStale |= STALE_STENCIL; break;
    case D3DRS::ALPHATESTENABLE:
    case D3DRS::ALPHAFUNC:
    case D3DRS::LIGHTING:
    case D3DRS::DIFFUSEMATERIALSOURCE:
    case D3DRS::AMBIENTMATERIALSOURCE:
    case D3DRS::EMISSIVEMATERIALSOURCE: m_uStale |= STALE_PROGRAM; break;
    case D3DRS::ALPHAREF: Touch( Mireo_GL_Uniform::AlphaReference ); break;
    case D3DRS::CLEARREACH: Touch( Mireo_GL_Uniform::ClearReach ); break;
    case D3DRS::TEXTUREFACTOR: Touch( Mireo_GL_Uniform::TextureFactor ); break;
    case D3DRS::AMBIENT: Touch( Mireo_GL_Uniform::Lighting ); break;
    default: break; // only kept
    }
}

void Mireo_GL_Device::SetTextureStageState( int iStage, D3DTSS eState, uint32_t uValue )
{
    // Relies on the order of D3DTSS: the states from ADDRESSU on belong to the sampler, those
    // before it to the program. Each stage has its own sampler bit, so a change at stage 1 sets
    // STALE_SAMPLER << 1 and leaves stage 0 alone.
    if ( DeviceStates_IsStage( iStage ) && DeviceStates_ChangeState( m_xStates.m_axStages[iStage], eState, uValue ) )
        m_uStale |= eState >= D3DTSS::ADDRESSU ? STALE_SAMPLER << iStage : STALE_PROGRAM;
}

uint32_t Mireo_GL_Device::GetTextureStageState( int iStage, D3DTSS eState ) const
{
    return DeviceStates_IsStage( iStage ) ? m_xStates.m_axStages[iStage][eState] : 0;
}

void Mireo_GL_Device::SetTexture( int iStage, const D3DTexturePtr& pxTexture )
{
    if ( !DeviceStates_IsStage( iStage ) || m_xStates.m_apxTextures[iStage] == pxTexture )
        return;

    // The cast is unchecked: a texture passed in here must be a Mireo_GL_Texture.
    auto pxOurs = std::static_pointer_cast<Mireo_GL_Texture>( pxTexture );
    // A texture whose object is gone is treated as no texture. This has to come before the next
    // test, which asks whether the stage ends up with one.
    if ( pxOurs && !MIREO_VERIFY( pxOurs->GetObject().IsAlive(), "The texture belongs to an earlier device" ) )
        pxOurs = nullptr;
    // The program's key records whether a stage has a texture, not which one. Going from none to
    // A, or from A to none, makes the program stale; going from A to B only means another binding.
    if ( !pxOurs || !m_xStates.m_apxTextures[iStage] )
        m_uStale |= STALE_PROGRAM;
    m_uStale |= STALE_TEXTURE << iStage;
    m_xStates.m_apxTextures[iStage] = std::move( pxOurs );
}

D3DTexturePtr Mireo_GL_Device::GetTexture( int iStage ) const
{
    return DeviceStates_IsStage( iStage ) ? m_xStates.m_apxTextures[iStage] : nullptr;
}

void Mireo_GL_Device::SetTransform( D3DTS eTransform, const D3DMATRIX& xMatrix )
{
    if ( !DeviceStates_Change( m_xStates.m_axTransforms[eTransform], xMatrix ) )
        return;

    // The cases run from the matrix with the most dependents to the one with the fewest, and fall
    // through. A new view touches lighting, world-view and world-view-projection, a new world the
    // last two, a new projection only the last.
    switch ( eTransform )
    {
    case D3DTS::View: Touch( Mireo_GL_Uniform::Lighting ); [[fallthrough]]; // the light is sent in the camera's frame
    case D3DTS::World: Touch( Mireo_GL_Uniform::WorldView ); [[fallthrough]];
    case D3DTS::Projection: Touch( Mireo_GL_Uniform::WorldViewProjection ); break;
    default: Touch( Mireo_GL_Uniform::TextureTransforms ); break;
    }
}

void Mireo_GL_Device::SetMaterial( const D3DMATERIAL& xMaterial )
{
    if ( DeviceStates_Change( m_xStates.m_xMaterial, xMaterial ) )
        Touch( Mireo_GL_Uniform::Lighting );
}

void Mireo_GL_Device::SetLight( int iLight, const D3DLIGHT& xLight )
{
    if ( DeviceStates_IsLight( iLight ) && DeviceStates_Change( m_xStates.m_xLight, xLight ) )
        Touch( Mireo_GL_Uniform::Lighting );
}

void Mireo_GL_Device::LightEnable( int iLight, bool bEnable )
{
    if ( DeviceStates_IsLight( iLight ) && DeviceStates_Change( m_xStates.m_bLightEnabled, bEnable ) )
        Touch( Mireo_GL_Uniform::Lighting );
}

// Gives 0, which stands for no shader, when the declaration yields an empty layout or there is no
// code. The last parameter is ignored.
uint32_t Mireo_GL_Device::CreateVertexShader( std::span<const D3DVSDT> aeDeclaration, const std::string& xFunction, uint32_t )
{
    const Mireo_GL_VertexLayout xLayout = Mireo_GL_VertexLayout::FromDeclaration( aeDeclaration );
    if ( xLayout.m_iSize == 0 || xFunction.empty() )
        return 0;
    return m_xVertexShaders.Create( xFunction, xLayout );
}

uint32_t Mireo_GL_Device::CreatePixelShader( const std::string& xFunction )
{
    return xFunction.empty() ? 0 : m_xPixelShaders.Create( xFunction, {} );
}

void Mireo_GL_Device::DeleteVertexShader( uint32_t uHandle )
{
    m_xVertexShaders.Delete( uHandle );
    // A deleted shader must not stay selected: its number would remain in the program's key, and
    // selecting that number again would look like no change.
    if ( m_xStates.m_uVertexShader == uHandle )
        SetVertexShader( 0 );
}

void Mireo_GL_Device::DeletePixelShader( uint32_t uHandle )
{
    m_xPixelShaders.Delete( uHandle );
    if ( m_xStates.m_uPixelShader == uHandle )
        SetPixelShader( 0 );
}

// One number holds either a shader's handle or a vertex format; Mireo_GL_ShaderStore::IsHandle
// tells them apart when the key is made.
void Mireo_GL_Device::SetVertexShader( uint32_t uHandleOrFormat )
{
    if ( DeviceStates_Change( m_xStates.m_uVertexShader, uHandleOrFormat ) )
        m_uStale |= STALE_LAYOUT | STALE_PROGRAM | STALE_RASTER;
}

void Mireo_GL_Device::SetPixelShader( uint32_t uHandle )
{
    if ( DeviceStates_Change( m_xStates.m_uPixelShader, uHandle ) )
        m_uStale |= STALE_PROGRAM;
}

void Mireo_GL_Device::SetVertexShaderConstant( int iFirst, const float* pfValues, int iConstants )
{
    if ( DeviceStates_ChangeConstants( m_xStates.m_axVertexConstants, iFirst, pfValues, iConstants ) )
        Touch( Mireo_GL_Uniform::VertexConstants );
}

void Mireo_GL_Device::SetPixelShaderConstant( int iFirst, const float* pfValues, int iConstants )
{
    if ( DeviceStates_ChangeConstants( m_xStates.m_axPixelConstants, iFirst, pfValues, iConstants ) )
        Touch( Mireo_GL_Uniform::PixelConstants );
}

void Mireo_GL_Device::SetStreamSource( const D3DBufferPtr& pxVertices, int iStride )
{
    // The cast is needed only for another buffer. One of the wrong kind becomes null, and so does
    // null itself. The device shares ownership of the buffer until it is replaced. Neither the
    // buffer nor the stride sets a stale bit.
    if ( m_pxVertices != pxVertices )
        m_pxVertices = std::dynamic_pointer_cast<Mireo_GL_VertexBuffer>( pxVertices );
    m_iStride = iStride;
}

void Mireo_GL_Device::SetIndices( const D3DBufferPtr& pxIndices, int iBaseVertex )
{
    if ( m_pxIndices != pxIndices )
        m_pxIndices = std::dynamic_pointer_cast<Mireo_GL_IndexBuffer>( pxIndices );
    m_iBaseVertex = iBaseVertex;
}
