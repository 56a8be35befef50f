/*
 * Reduces the device's states to a small key that tells which shader program they need. FromStates
 * first finds the stages that sample a texture, from the pixel shader or from the stage
 * operations, then adds coordinates and lighting unless a vertex shader replaces them. States
 * without effect are left at zero or folded into one form, so that settings that draw alike share
 * a program. The key is hashed by its bytes.
 */
#include "Rendering/OpenGL/Mireo_GL_ProgramKey.h"

#include "Rendering/OpenGL/Mireo_GL_ShaderStore.h"
#include "Rendering/OpenGL/Mireo_GL_States.h"

#include <string_view>

namespace
{
using Key = Mireo_GL_ProgramKey;

constexpr int PROGRAMKEY_TRANSFORMED_STAGES = 2;

// Brings operations with the same effect into one form. SELECTARG2 with D3DTA_TEXTURE and
// D3DTA_CURRENT becomes SELECTARG1 with D3DTA_CURRENT and 0, so the argument that is ignored can't
// make a second program. The casts to uint8_t rely on the limits that SetTextureStageState
// enforces.
Key::Operation ProgramKey_MakeOperation( uint32_t uOperation, uint32_t uFirst, uint32_t uSecond )
{
    const auto Make = []( uint32_t uWhat, uint32_t uA, uint32_t uB ) {
        return Key::Operation{ static_cast<uint8_t>( uWhat ), static_cast<uint8_t>( uA ), static_cast<uint8_t>( uB ) };
    };
    switch ( uOperation )
    {
    case D3DTOP_DISABLE: return Make( D3DTOP_SELECTARG1, D3DTA_CURRENT, 0 ); // the alpha of a stage whose colour is in use
    case D3DTOP_SELECTARG1: return Make( D3DTOP_SELECTARG1, uFirst, 0 );
    case D3DTOP_SELECTARG2: return Make( D3DTOP_SELECTARG1, uSecond, 0 );
    default: return Make( uOperation, uFirst, uSecond );
    }
}

bool ProgramKey_ReadsTexture( const Key::Operation& xOperation )
{
    // The complement flag is masked out, since an inverted texture has to be read as well.
    return ( xOperation.m_ucFirst & ~D3DTA_COMPLEMENT ) == D3DTA_TEXTURE ||
           ( xOperation.m_ucSecond & ~D3DTA_COMPLEMENT ) == D3DTA_TEXTURE;
}

// Gives the stages that read their texture, a bit for each.
uint32_t ProgramKey_TakeOperations( Key& xKey, const Mireo_GL_States& xStates )
{
    uint32_t uReadingStages = 0;
    for ( int iStage = 0; iStage < D3D_TEXTURE_STAGES; ++iStage )
    {
        const Mireo_GL_States::Stage& auStage = xStates.m_axStages[iStage];
        // The first disabled stage ends the chain. Later ones stay zero in the key, whatever their
        // states say.
        if ( auStage[D3DTSS::COLOROP] == D3DTOP_DISABLE )
            break;

        Key::Stage& xStage = xKey.m_axStages[iStage];
        xStage.m_xColour =
            ProgramKey_MakeOperation( auStage[D3DTSS::COLOROP], auStage[D3DTSS::COLORARG1], auStage[D3DTSS::COLORARG2] );
        // A dot product writes its result to alpha too, so the stage's own alpha states don't
        // count.
        xStage.m_xAlpha =
            auStage[D3DTSS::COLOROP] == D3DTOP_DOTPRODUCT3
                ? xStage.m_xColour
                : ProgramKey_MakeOperation( auStage[D3DTSS::ALPHAOP], auStage[D3DTSS::ALPHAARG1], auStage[D3DTSS::ALPHAARG2] );
        if ( ProgramKey_ReadsTexture( xStage.m_xColour ) || ProgramKey_ReadsTexture( xStage.m_xAlpha ) )
            uReadingStages |= 1 << iStage;
    }
    return uReadingStages;
}

// Needs m_bSampled and m_bScreenSpace to be set already. Stages that sample nothing keep zeros.
void ProgramKey_TakeCoordinates( Key& xKey, const Mireo_GL_States& xStates )
{
    for ( int iStage = 0; iStage < D3D_TEXTURE_STAGES; ++iStage )
    {
        Key::Stage& xStage = xKey.m_axStages[iStage];
        if ( !xStage.m_bSampled )
            continue;

        const Mireo_GL_States::Stage& auStage = xStates.m_axStages[iStage];
        constexpr uint32_t uGenerators = D3DTSS_TCI_CAMERASPACENORMAL | D3DTSS_TCI_CAMERASPACEPOSITION;
        // A generator replaces the vertex's coordinates, so the index beside it is dropped:
        // D3DTSS_TCI_CAMERASPACENORMAL + 1 is kept as the generator alone, a plain 1 as index 1.
        // Screen-space vertices have no camera space, so for them only the index counts.
        const uint32_t uGenerator = xKey.m_bScreenSpace ? 0 : auStage[D3DTSS::TEXCOORDINDEX] & uGenerators;
        xStage.m_ucCoordinates = static_cast<uint8_t>( uGenerator ? uGenerator : auStage[D3DTSS::TEXCOORDINDEX] & ~uGenerators );
        xStage.m_bTransformed = !xKey.m_bScreenSpace && iStage < PROGRAMKEY_TRANSFORMED_STAGES &&
                                auStage[D3DTSS::TEXTURETRANSFORMFLAGS] == D3DTTFF_COUNT2;
    }
}

void ProgramKey_TakeLighting( Key& xKey, const Mireo_GL_States& xStates )
{
    xKey.m_bLit = !xKey.m_bScreenSpace && xStates.m_auRender[D3DRS::LIGHTING];
    // Vertices without a diffuse colour have nothing to offer, so all colours come from the
    // material, whatever the sources say. m_uVertexShader is a vertex format here, as FromStates
    // has already returned for a handle.
    if ( !xKey.m_bLit || !( xStates.m_uVertexShader & D3DFVF_DIFFUSE ) )
        return;

    const auto BitIfFromVertex = [&]( D3DRS eSource, uint8_t ucBit ) {
        return xStates.m_auRender[eSource] == D3DMCS_COLOR1 ? ucBit : 0;
    };
    xKey.m_ucColoursFromVertex = BitIfFromVertex( D3DRS::DIFFUSEMATERIALSOURCE, Key::DIFFUSE_FROM_VERTEX ) |
                                 BitIfFromVertex( D3DRS::AMBIENTMATERIALSOURCE, Key::AMBIENT_FROM_VERTEX ) |
                                 BitIfFromVertex( D3DRS::EMISSIVEMATERIALSOURCE, Key::EMISSIVE_FROM_VERTEX );
}
}

Mireo_GL_ProgramKey Mireo_GL_ProgramKey::FromStates( const Mireo_GL_States& xStates, const Mireo_GL_Shader* pxPixelShader )
{
    // Zeroed, so that fields which don't apply are equal in all keys.
    Key xKey = {};
    xKey.m_uPixelShader = xStates.m_uPixelShader;
    // A test that is off is the same as one that always passes, so both give one key.
    xKey.m_ucAlphaTest =
        static_cast<uint8_t>( xStates.m_auRender[D3DRS::ALPHATESTENABLE] ? xStates.m_auRender[D3DRS::ALPHAFUNC] : D3DCMP_ALWAYS );

    // With a pixel shader the stage operations are not used and stay zero. The shader given must
    // be the one that m_uPixelShader names.
    const uint32_t uReadingStages = pxPixelShader ? pxPixelShader->m_uSampledStages : ProgramKey_TakeOperations( xKey, xStates );
    // A stage that is read but has no texture is not sampled. SetTexture marks the program stale
    // for this reason when a texture comes or goes.
    for ( int iStage = 0; iStage < D3D_TEXTURE_STAGES; ++iStage )
        xKey.m_axStages[iStage].m_bSampled = ( uReadingStages >> iStage & 1 ) && xStates.m_apxTextures[iStage];

    if ( Mireo_GL_ShaderStore::IsHandle( xStates.m_uVertexShader ) )
    {
        xKey.m_uVertexShader = xStates.m_uVertexShader;
        return xKey;
    }
    // Comes first, because both calls below read it.
    xKey.m_bScreenSpace = xStates.IsScreenSpace();
    ProgramKey_TakeCoordinates( xKey, xStates );
    ProgramKey_TakeLighting( xKey, xStates );
    return xKey;
}

size_t Mireo_GL_ProgramKey::Hash::operator()( const Mireo_GL_ProgramKey& xKey ) const
{
    static_assert( std::has_unique_object_representations_v<Mireo_GL_ProgramKey>, "its bytes are hashed: no padding" );
    // The length is passed along, so zero bytes in the key don't end the text early.
    return std::hash<std::string_view>()( { reinterpret_cast<const char*>( &xKey ), sizeof( xKey ) } );
}
