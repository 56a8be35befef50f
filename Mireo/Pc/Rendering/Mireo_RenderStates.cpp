#include "Rendering/Mireo_RenderStates.h"

#include "Core/Mireo_Assert.h"
#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_Platform_Texture.h"

#include <optional>

namespace
{
constexpr uint32_t ALPHA_TEST_REFERENCE = 10; // of 255

struct Mireo_BlendFactors
{
    D3DBLEND m_eSource;
    D3DBLEND m_eTarget;
};

struct Mireo_StageOperation
{
    D3DTEXTUREOP m_eOperation = D3DTOP_DISABLE;
    uint32_t m_uFirst = D3DTA_TEXTURE;
    uint32_t m_uSecond = D3DTA_CURRENT;
};

struct Mireo_CombineStage
{
    Mireo_StageOperation m_xColour;
    Mireo_StageOperation m_xAlpha;
};

struct Mireo_CombinePreset
{
    Mireo_CombineStage m_axStages[D3D_TEXTURE_STAGES]; // what is left out is disabled, which ends the chain
    std::optional<D3DCOLOR> m_uFactor = {};
};

// The arguments: texture, diffuse, current (the stage before), and the factor.
constexpr uint32_t TEX = D3DTA_TEXTURE, DIF = D3DTA_DIFFUSE, CUR = D3DTA_CURRENT, FAC = D3DTA_TFACTOR;

// clang-format off
constexpr Mireo_BlendFactors s_axBlendFactors[] =
{
    { D3DBLEND_ONE,          D3DBLEND_ZERO        }, // Opaque
    { D3DBLEND_SRCALPHA,     D3DBLEND_INVSRCALPHA }, // Alpha
    { D3DBLEND_ZERO,         D3DBLEND_INVSRCCOLOR }, // Darken
    { D3DBLEND_DESTCOLOR,    D3DBLEND_ZERO        }, // Multiply
    { D3DBLEND_DESTCOLOR,    D3DBLEND_SRCCOLOR    }, // MultiplyTwice
    { D3DBLEND_SRCALPHA,     D3DBLEND_ONE         }, // Additive
    { D3DBLEND_INVDESTCOLOR, D3DBLEND_ZERO        }, // InverseTarget
    { D3DBLEND_ZERO,         D3DBLEND_ONE         }, // KeepTarget
    { D3DBLEND_DESTALPHA,    D3DBLEND_ZERO        }, // TargetAlpha
    { D3DBLEND_DESTCOLOR,    D3DBLEND_ONE         }, // Brighten
};

constexpr Mireo_CombinePreset s_axCombinePresets[] =
{   //      colour                                         alpha                                factor
    { { { { D3DTOP_MODULATE,               TEX, DIF }, { D3DTOP_MODULATE,   TEX, DIF } } } },             // Default
    { { { { D3DTOP_MODULATE2X,             TEX, DIF }, { D3DTOP_MODULATE,   TEX, DIF } } } },             // Doubled
    { { { { D3DTOP_DOTPRODUCT3,            TEX, TEX }, { D3DTOP_MODULATE,   TEX, DIF } },                 // Bump
        { { D3DTOP_ADDSIGNED, CUR | D3DTA_COMPLEMENT, DIF }, { D3DTOP_MODULATE, TEX, DIF } } } },
    { { { { D3DTOP_MODULATE,               TEX, DIF }, { D3DTOP_MODULATE,   TEX, DIF } },                 // TwoTextures
        { { D3DTOP_MODULATE,               CUR, TEX }, { D3DTOP_SELECTARG1, CUR, DIF } } } },
    { { { { D3DTOP_MODULATE,               TEX, DIF }, { D3DTOP_MODULATE,   TEX, DIF } },                 // TwoTexturesFaded
        { { D3DTOP_MODULATE,               CUR, TEX }, { D3DTOP_MODULATE,   CUR, DIF } } } },
    { { { { D3DTOP_MODULATE2X,             TEX, DIF }, { D3DTOP_SELECTARG1, TEX, DIF } },                 // SelfLit
        { { D3DTOP_MODULATEALPHA_ADDCOLOR, CUR, TEX }, { D3DTOP_SELECTARG1, TEX, DIF } } } },
    { { { { D3DTOP_MODULATE,               TEX, DIF }, { D3DTOP_MODULATE,   TEX, DIF } },                 // TwoTexturesMasked
        { { D3DTOP_MODULATE,               CUR, TEX }, { D3DTOP_SELECTARG1, CUR, DIF } } } },
    { { { { D3DTOP_SELECTARG1,             TEX, DIF }, { D3DTOP_SELECTARG1, TEX, DIF } },                 // SecondTexture
        { { D3DTOP_MODULATE,               TEX, DIF }, { D3DTOP_SELECTARG1, CUR, DIF } } } },
    { { { { D3DTOP_SELECTARG1,             TEX, TEX }, { D3DTOP_SELECTARG1, TEX, DIF } } } },             // TextureOnly
    { { { { D3DTOP_MODULATE,               TEX, DIF }, { D3DTOP_SELECTARG1, TEX, DIF } },                 // Light
        { { D3DTOP_MODULATE,               CUR, TEX }, { D3DTOP_SELECTARG1, CUR, DIF } } } },
    { { { { D3DTOP_SELECTARG1,             TEX, DIF }, { D3DTOP_SELECTARG1, TEX, DIF } },                 // Detail
        { { D3DTOP_MODULATE2X,             CUR, TEX }, { D3DTOP_SELECTARG1, CUR, DIF } } } },
    { { { { D3DTOP_SELECTARG1,             FAC, DIF }, { D3DTOP_SELECTARG2, TEX, DIF } } }, 0x0050FF80 }, // FlatGreen
    { { { { D3DTOP_SELECTARG1,             FAC, DIF }, { D3DTOP_SELECTARG1, TEX, DIF } },                 // Reflection
        { { D3DTOP_BLENDCURRENTALPHA,      TEX, CUR }, { D3DTOP_SELECTARG1, CUR, DIF } } }, 0xFFFFFFFF },
    { { { { D3DTOP_SELECTARG2,             TEX, DIF }, { D3DTOP_SELECTARG1, TEX, DIF } } } },             // VertexColour
    { { { { D3DTOP_SELECTARG1,             FAC, DIF }, { D3DTOP_SELECTARG2, TEX, DIF } } }, 0x00FFFFFF }, // FlatWhite
    { { { { D3DTOP_SELECTARG1,             TEX, DIF }, { D3DTOP_SELECTARG1, TEX, DIF } },                 // DetailDoubled
        { { D3DTOP_MODULATE2X,             CUR, TEX }, { D3DTOP_SELECTARG1, CUR, DIF } },
        { { D3DTOP_MODULATE2X,             CUR, DIF }, { D3DTOP_SELECTARG1, CUR, DIF } } } },
    { { { { D3DTOP_SELECTARG1,             TEX, DIF }, { D3DTOP_SELECTARG1, TEX, DIF } },                 // Rough
        { { D3DTOP_MODULATEINVALPHA_ADDCOLOR, CUR, TEX }, { D3DTOP_SELECTARG1, CUR, DIF } } } },
    { { { { D3DTOP_SELECTARG1,             TEX, DIF }, { D3DTOP_SELECTARG1, TEX, DIF } },                 // RoughDoubled
        { { D3DTOP_MODULATEINVALPHA_ADDCOLOR, CUR, TEX }, { D3DTOP_SELECTARG1, CUR, DIF } },
        { { D3DTOP_MODULATE2X,             CUR, DIF }, { D3DTOP_SELECTARG1, CUR, DIF } } } },
};
// clang-format on
static_assert( std::size( s_axBlendFactors ) == MireoBlend_Count, "one row per mode, in enum order" );
static_assert( std::size( s_axCombinePresets ) == MireoCombine_Count, "one preset per mode, in enum order" );

// Without a device, as in tools and while shutting down, states are only recorded.
void WriteRenderState( D3DRS eState, uint32_t uValue )
{
    if ( Mireo_Direct3D::D3DDevice )
        Mireo_Direct3D::D3DDevice->SetRenderState( eState, uValue );
}

void WriteCombineStages( Direct3DDevice8& xDevice, const Mireo_CombinePreset& xPreset )
{
    int iStage = 0;
    for ( const auto& [xColour, xAlpha] : xPreset.m_axStages )
    {
        xDevice.SetTextureStageState( iStage, D3DTSS::COLOROP, xColour.m_eOperation );
        xDevice.SetTextureStageState( iStage, D3DTSS::ALPHAOP, xAlpha.m_eOperation );
        if ( xColour.m_eOperation == D3DTOP_DISABLE )
            return;
        xDevice.SetTextureStageState( iStage, D3DTSS::COLORARG1, xColour.m_uFirst );
        xDevice.SetTextureStageState( iStage, D3DTSS::COLORARG2, xColour.m_uSecond );
        xDevice.SetTextureStageState( iStage, D3DTSS::ALPHAARG1, xAlpha.m_uFirst );
        xDevice.SetTextureStageState( iStage, D3DTSS::ALPHAARG2, xAlpha.m_uSecond );
        ++iStage;
    }
}
}

void Mireo_RenderStates::Reset()
{
    for ( int iStage = 0; iStage < iTEXTURE_STAGES; ++iStage )
        SetTexture( iStage, MIREO_TEXTURE_NONE );
    SetWireframe( false );
    SetDither( true );
    SetDepthTest( true );
    SetDepthCompare( MireoDepth_LessOrEqual );
    SetDepthWrite( true );
    SetBlendMode( MireoBlend_Opaque );
    SetTextureCombineMode( MireoCombine_Default );
    SetAlphaTest( true );
    SetLighting( false );
    SetCullMode( MireoCull_None );
}

void Mireo_RenderStates::SetTexture( int iStage, int iTextureID )
{
    if ( !MIREO_VERIFY( iStage >= 0 && iStage < iTEXTURE_STAGES, "Invalid texture stage" ) )
        return;
    s_aiTextures[iStage] = iTextureID;
    if ( Mireo_Direct3D::D3DDevice )
        Mireo_Direct3D::D3DDevice->SetTexture( iStage, Mireo_Platform_Texture::Get( iTextureID ) );
}

void Mireo_RenderStates::SetWireframe( bool bOn )
{
    s_bWireframe = bOn;
    WriteRenderState( D3DRS::FILLMODE, bOn ? D3DFILL_WIREFRAME : D3DFILL_SOLID );
}

void Mireo_RenderStates::SetDither( bool bOn )
{
    s_bDither = bOn;
    WriteRenderState( D3DRS::DITHERENABLE, bOn );
}

void Mireo_RenderStates::SetDepthTest( bool bOn )
{
    s_bDepthTest = bOn;
    WriteRenderState( D3DRS::ZENABLE, bOn );
}

void Mireo_RenderStates::SetDepthCompare( Mireo_DepthCompare eMode )
{
    s_eDepthCompare = eMode;
    switch ( eMode )
    {
    case MireoDepth_LessOrEqual: return WriteRenderState( D3DRS::ZFUNC, D3DCMP_LESSEQUAL );
    case MireoDepth_Always: return WriteRenderState( D3DRS::ZFUNC, D3DCMP_ALWAYS );
    case MireoDepth_Equal: return WriteRenderState( D3DRS::ZFUNC, D3DCMP_EQUAL );
    }
}

void Mireo_RenderStates::SetDepthWrite( bool bOn )
{
    s_bDepthWrite = bOn;
    WriteRenderState( D3DRS::ZWRITEENABLE, bOn );
}

void Mireo_RenderStates::SetAlphaBlend( bool bOn )
{
    s_bAlphaBlend = bOn;
    WriteRenderState( D3DRS::ALPHABLENDENABLE, bOn );
}

void Mireo_RenderStates::SetBlendMode( Mireo_BlendMode eMode )
{
    s_eBlendMode = eMode;
    SetAlphaBlend( eMode != MireoBlend_Opaque );
    if ( eMode < 0 || eMode >= MireoBlend_Count ) // effect templates name modes by number
        return;
    WriteRenderState( D3DRS::SRCBLEND, s_axBlendFactors[eMode].m_eSource );
    WriteRenderState( D3DRS::DESTBLEND, s_axBlendFactors[eMode].m_eTarget );
}

void Mireo_RenderStates::SetTextureCombineMode( Mireo_TextureCombineMode eMode )
{
    s_eCombineMode = eMode;
    const Mireo_CombinePreset& xPreset =
        s_axCombinePresets[eMode >= 0 && eMode < MireoCombine_Count ? eMode : MireoCombine_Default];
    if ( xPreset.m_uFactor )
        WriteRenderState( D3DRS::TEXTUREFACTOR, *xPreset.m_uFactor );
    if ( Mireo_Direct3D::D3DDevice )
        WriteCombineStages( *Mireo_Direct3D::D3DDevice, xPreset );
}

void Mireo_RenderStates::SetAlphaTest( bool bOn )
{
    s_bAlphaTest = bOn;
    WriteRenderState( D3DRS::ALPHATESTENABLE, bOn );
    WriteRenderState( D3DRS::ALPHAREF, ALPHA_TEST_REFERENCE );
    WriteRenderState( D3DRS::ALPHAFUNC, D3DCMP_GREATER );
}

void Mireo_RenderStates::SetLighting( bool bOn )
{
    s_bLighting = bOn;
    WriteRenderState( D3DRS::LIGHTING, bOn );
}

void Mireo_RenderStates::SetCullMode( Mireo_CullMode eMode )
{
    s_eCullMode = eMode;
    WriteRenderState( D3DRS::CULLMODE, eMode == MireoCull_Clockwise          ? D3DCULL_CW
                                       : eMode == MireoCull_CounterClockwise ? D3DCULL_CCW
                                                                             : D3DCULL_NONE );
}
