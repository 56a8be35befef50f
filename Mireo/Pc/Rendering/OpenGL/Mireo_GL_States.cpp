/*
 * Fills a new set of states with the defaults that aren't zero, tells whether the vertex format
 * gives pixels, and unpacks colours into floats.
 */
#include "Rendering/OpenGL/Mireo_GL_States.h"

#include "Rendering/OpenGL/Mireo_GL_ShaderStore.h"

// What is not named here starts as 0: switched off, solid, kept, wrapped, from the material.
Mireo_GL_States::Mireo_GL_States()
{
    m_auRender[D3DRS::ZENABLE] = true;
    m_auRender[D3DRS::ZWRITEENABLE] = true;
    m_auRender[D3DRS::ZFUNC] = D3DCMP_LESSEQUAL;
    m_auRender[D3DRS::CULLMODE] = D3DCULL_CCW;
    m_auRender[D3DRS::SRCBLEND] = D3DBLEND_ONE;
    m_auRender[D3DRS::DESTBLEND] = D3DBLEND_ZERO;
    m_auRender[D3DRS::STENCILFUNC] = D3DCMP_ALWAYS;
    m_auRender[D3DRS::ALPHAFUNC] = D3DCMP_ALWAYS;
    m_auRender[D3DRS::TEXTUREFACTOR] = 0xFFFFFFFF;
    m_auRender[D3DRS::LIGHTING] = true;
    m_auRender[D3DRS::DIFFUSEMATERIALSOURCE] = D3DMCS_COLOR1;
    m_auRender[D3DRS::CLIPPING] = true;

    for ( int iStage = 0; iStage < D3D_TEXTURE_STAGES; ++iStage )
    {
        Stage& auStage = m_axStages[iStage];
        // Only stage 0 starts active: its colour is texture times current, its alpha the
        // texture's. A disabled colour operation at stage 1 ends the chain.
        auStage[D3DTSS::COLOROP] = iStage == 0 ? D3DTOP_MODULATE : D3DTOP_DISABLE;
        auStage[D3DTSS::ALPHAOP] = iStage == 0 ? D3DTOP_SELECTARG1 : D3DTOP_DISABLE;
        auStage[D3DTSS::COLORARG1] = auStage[D3DTSS::ALPHAARG1] = D3DTA_TEXTURE;
        auStage[D3DTSS::COLORARG2] = auStage[D3DTSS::ALPHAARG2] = D3DTA_CURRENT;
        auStage[D3DTSS::TEXCOORDINDEX] = iStage;
        auStage[D3DTSS::MAGFILTER] = auStage[D3DTSS::MINFILTER] = D3DTEXF_POINT;
        auStage[D3DTSS::MIPFILTER] = D3DTEXF_NONE;
        auStage[D3DTSS::MAXANISOTROPY] = 1;
    }

    m_axTransforms.Fill( D3DMATRIX_IDENTITY );
}

bool Mireo_GL_States::IsScreenSpace() const
{
    // Handles are ruled out first, since the low bits of one are an index and could look like a
    // format's flag.
    return !Mireo_GL_ShaderStore::IsHandle( m_uVertexShader ) && ( m_uVertexShader & D3DFVF_XYZRHW );
}

Mireo_GL_States::Constant Mireo_GL_UnpackColour( D3DCOLOR uColour )
{
    // The shift binds tighter than the mask. 0xFF804020 gives red 128 / 255, green 64 / 255, blue
    // 32 / 255 and alpha 1.
    const auto Channel = [=]( int iShift ) { return static_cast<float>( uColour >> iShift & 0xFF ) / 255.0f; };
    return { Channel( 16 ), Channel( 8 ), Channel( 0 ), Channel( 24 ) };
}
