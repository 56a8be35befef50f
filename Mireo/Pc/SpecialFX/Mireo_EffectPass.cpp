/*
 * Brackets the drawing of blended effects: the constructor sets the states, and the destructor
 * puts back the alpha test it found and gives depth writes, blend mode and camera fixed values.
 * Draw and WarmUp belong in between, and WarmUp draws through Draw.
 */
#include "SpecialFX/Mireo_EffectPass.h"

#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_Direct3D_Shaders.h"
#include "Rendering/Mireo_RenderStates.h"

Mireo_EffectPass::Mireo_EffectPass( Mireo_BlendMode eBlendMode, int iTextureID, uint32_t uFormat )
    : m_bAlphaTest( Mireo_RenderStates::GetAlphaTest() )
{
    Mireo_Direct3D_Shaders::SetFixedFunctionFormat( uFormat );
    Mireo_RenderStates::SetTexture( 0, iTextureID );
    Mireo_RenderStates::SetTextureCombineMode( MireoCombine_Default );
    Mireo_RenderStates::SetBlendMode( eBlendMode );
    Mireo_RenderStates::SetAlphaTest( false );
    Mireo_RenderStates::SetLighting( false );
    Mireo_RenderStates::SetCullMode( MireoCull_None );
    Mireo_RenderStates::SetDepthWrite( false );
}

Mireo_EffectPass::~Mireo_EffectPass()
{
    Mireo_RenderStates::SetDepthWrite( true );
    Mireo_RenderStates::SetAlphaTest( m_bAlphaTest );
    Mireo_RenderStates::SetBlendMode( MireoBlend_Opaque );
    Mireo_Camera::SetCurrentCamera( 0 );
}

void Mireo_EffectPass::Draw( D3DPT eType, std::span<const Mireo_EffectVertex> axVertices ) const
{
    const int iVertices = static_cast<int>( axVertices.size() );
    // A list takes three vertices for each triangle, a strip or fan one for each vertex after the
    // first two: 6 vertices make 2 triangles as a list, but 4 as a strip.
    Mireo_Direct3D::D3DDevice->DrawPrimitiveUP( eType, eType == D3DPT::TriangleList ? iVertices / 3 : iVertices - 2,
                                                axVertices.data(), sizeof( Mireo_EffectVertex ) );
}

void Mireo_EffectPass::WarmUp() const
{
    constexpr Mireo_EffectVertex axNothing[3] = {}; // no format is larger
    Draw( D3DPT::TriangleList, axNothing );
}
