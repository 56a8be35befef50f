// The GLSL of a program. Both halves are a frame round a function Run: a translated shader brings its own, and for the fixed
// function it is written here. What a text declares and doesn't use, the driver drops.

#include "Rendering/OpenGL/Mireo_GL_ProgramKey.h"

#include "Rendering/OpenGL/Mireo_GL_ShaderStore.h"

namespace
{
using Key = Mireo_GL_ProgramKey;

// Invariant, because the world is drawn in several passes with different programs whose depths must be equal.
constexpr const char* PROGRAMTEXT_VERTEX_HEAD = R"(#version 330 core
invariant gl_Position;
out vec4 diffuse;
out vec2 uv0, uv1, uv2, uv3;
uniform vec4 viewport; // x, y, 1 / width, 1 / height
vec4 oPos, oD0, oT0, oT1, oT2, oT3;
)";

// Moves the picture by half a pixel, so that pixel centres lie at whole coordinates; turns it over, so that row 0 is the top
// row; and stretches depth from 0..w to -w..w.
constexpr const char* PROGRAMTEXT_VERTEX_MAIN = R"(
void main()
{
    oPos = oT0 = oT1 = oT2 = oT3 = vec4(0.0, 0.0, 0.0, 1.0);
    oD0 = vec4(1.0);
    Run();
    gl_Position = vec4(vec2(oPos.x, -oPos.y) + viewport.zw * oPos.w, 2.0 * oPos.z - oPos.w, oPos.w);
    diffuse = clamp(oD0, 0.0, 1.0);
    uv0 = oT0.xy; uv1 = oT1.xy; uv2 = oT2.xy; uv3 = oT3.xy;
}
)";

// The locations are those of Mireo_GL_VertexLayout.
constexpr const char* PROGRAMTEXT_FIXED_INPUTS = R"(
layout(location = 0) in vec4 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec4 colour;
layout(location = 3) in vec2 set0;
layout(location = 4) in vec2 set1;
uniform mat4 worldViewProjection, worldView, textureTransforms[2];
uniform vec4 lighting[7];
#define materialDiffuse lighting[0]
#define materialAmbient lighting[1]
#define materialEmissive lighting[2]
#define ambient lighting[3]
#define lightColour lighting[4]
#define lightPlace lighting[5] // in the camera's frame; w is the range
#define lightAttenuation lighting[6]
#define cameraPosition (worldView * position).xyz
#define cameraNormal (mat3(worldView) * normal)

vec4 Light(vec4 ownDiffuse, vec4 ownAmbient, vec4 ownEmissive)
{
    vec3 toLight = lightPlace.xyz - cameraPosition;
    float d = max(length(toLight), 1e-6);
    float strength = max(dot(cameraNormal, toLight / d), 0.0) / max(dot(lightAttenuation.xyz, vec3(1.0, d, d * d)), 1e-6);
    vec4 sum = ownEmissive + ownAmbient * ambient + ownDiffuse * lightColour * (d <= lightPlace.w ? strength : 0.0);
    return vec4(sum.rgb, ownDiffuse.a);
}

vec4 FromPixels(vec4 p)
{
    vec2 across = (p.xy - viewport.xy) * viewport.zw * 2.0 - 1.0;
    return vec4(across.x, -across.y, p.z, 1.0) / (p.w > 0.0 ? p.w : 1.0);
}
)";

constexpr const char* PROGRAMTEXT_FRAGMENT_HEAD = R"(#version 330 core
in vec4 diffuse;
in vec2 uv0, uv1, uv2, uv3;
out vec4 result;
uniform sampler2D stage0, stage1, stage2, stage3;
uniform vec4 textureFactor;
uniform float alphaReference; // 0 to 255
)";

// The driver chooses a texture's level by the longer side of what a pixel covers: seen along, ground would be a blur. By its area
// a slope stays sharp, and a wall that is seen from the front is as calm as before.
constexpr const char* PROGRAMTEXT_FRAGMENT_SLOPES = R"(
vec4 SampleByArea(sampler2D stage, vec2 uv)
{
    vec2 across = dFdx(uv), down = dFdy(uv);
    float longest = max(dot(across, across), dot(down, down));
    float narrow = 1.0 - abs(across.x * down.y - across.y * down.x) / max(longest, 1e-20);
    return texture(stage, uv, -2.0 * narrow * narrow); // near enough to half the logarithm, and cheaper
}
)";

// Goes by shreds of the texture, so that a bush loses leaves instead of turning into a grid of dots. Around the camera itself
// they go from twice as far, for close by each shred is a blob; and what is seen along its surface from further still, for a
// crown's rim over the camera would be a thread across the sky.
constexpr const char* PROGRAMTEXT_FRAGMENT_ASIDE = R"(
bool IsInTheWay()
{
    float fromLine = length(vec3(fromCamera.xy, max(fromCamera.z - clearReach, 0.0)));
    vec3 across = cross(dFdx(fromCamera), dFdy(fromCamera));
    float facing = abs(dot(across, fromCamera)) / max(length(across) * length(fromCamera), 1e-20);
    float aside = min(fromLine, mix(0.2, 0.45, smoothstep(0.1, 0.4, facing)) * length(fromCamera));
    vec2 a = uv0 * 134.0, b = uv0 * 90.0;
    float shred = 0.5 + 0.249 * (sin(a.x + 2.0 * sin(b.y)) + sin(a.y + 2.0 * sin(b.x)));
    return smoothstep(0.7 * clearRadius, clearRadius, aside) < max(shred, 0.5);
}
)";

std::string ProgramText_WriteCoordinates( const Key::Stage& xStage, const std::string& xNumber )
{
    std::string xSource;
    switch ( xStage.m_ucCoordinates )
    {
    case 0: xSource = "vec4(set0, 1.0, 0.0)"; break; // so a transform shifts a set by its third row
    case 1: xSource = "vec4(set1, 1.0, 0.0)"; break;
    case D3DTSS_TCI_CAMERASPACENORMAL: xSource = "vec4(cameraNormal, 1.0)"; break;
    case D3DTSS_TCI_CAMERASPACEPOSITION: xSource = "vec4(cameraPosition, 1.0)"; break;
    default: xSource = "vec4(0.0)"; break;
    }
    return xStage.m_bTransformed ? "textureTransforms[" + xNumber + "] * " + xSource : xSource;
}

std::string ProgramText_WriteVertexColour( const Key& xKey )
{
    if ( !xKey.m_bLit )
        return "colour";

    const auto Choose = [&]( uint8_t ucBit, const char* szMaterial ) {
        return std::string( xKey.m_ucColoursFromVertex & ucBit ? "colour" : szMaterial );
    };
    return "Light(" + Choose( Key::DIFFUSE_FROM_VERTEX, "materialDiffuse" ) + ", " +
           Choose( Key::AMBIENT_FROM_VERTEX, "materialAmbient" ) + ", " +
           Choose( Key::EMISSIVE_FROM_VERTEX, "materialEmissive" ) + ")";
}

std::string ProgramText_WriteFixedVertexFunction( const Key& xKey )
{
    std::string xText = PROGRAMTEXT_FIXED_INPUTS;
    const bool bAside = xKey.m_ucAlphaTest == D3DCMP_GREATER_ASIDE;
    xText += bAside ? "out vec3 fromCamera;\nvoid Run()\n{\nfromCamera = cameraPosition;\n" : "void Run()\n{\n";
    xText += xKey.m_bScreenSpace ? "oPos = FromPixels(position);\n" : "oPos = worldViewProjection * position;\n";
    xText += "oD0 = " + ProgramText_WriteVertexColour( xKey ) + ";\n";
    for ( int iStage = 0; iStage < D3D_TEXTURE_STAGES; ++iStage )
    {
        const std::string xNumber = std::to_string( iStage );
        if ( xKey.m_axStages[iStage].m_bSampled )
            xText += "oT" + xNumber + " = " + ProgramText_WriteCoordinates( xKey.m_axStages[iStage], xNumber ) + ";\n";
    }
    return xText + "}\n";
}

std::string ProgramText_WriteArgument( uint32_t uArgument )
{
    static constexpr const char* s_aszSources[] = { "diffuse", "current", "texel", "textureFactor" }; // by D3DTA_
    const std::string xSource = s_aszSources[uArgument & ~D3DTA_COMPLEMENT];
    return uArgument & D3DTA_COMPLEMENT ? "(1.0 - " + xSource + ")" : xSource;
}

std::string ProgramText_WriteOperation( const Key::Operation& xOperation )
{
    const std::string xA = ProgramText_WriteArgument( xOperation.m_ucFirst );
    const std::string xB = ProgramText_WriteArgument( xOperation.m_ucSecond );
    const auto Clamped = []( const std::string& xValue ) { return "clamp(" + xValue + ", 0.0, 1.0)"; };
    switch ( xOperation.m_ucOperation )
    {
    case D3DTOP_MODULATE: return "(" + xA + " * " + xB + ")";
    case D3DTOP_MODULATE2X: return Clamped( "2.0 * " + xA + " * " + xB );
    case D3DTOP_ADD: return Clamped( xA + " + " + xB );
    case D3DTOP_ADDSIGNED: return Clamped( xA + " + " + xB + " - 0.5" );
    case D3DTOP_DOTPRODUCT3: return Clamped( "vec4(4.0 * dot(" + xA + ".rgb - 0.5, " + xB + ".rgb - 0.5))" );
    case D3DTOP_MODULATEALPHA_ADDCOLOR: return Clamped( xA + " + " + xA + ".a * " + xB );
    case D3DTOP_MODULATEINVALPHA_ADDCOLOR: return Clamped( xA + " + (1.0 - " + xA + ".a) * " + xB );
    case D3DTOP_BLENDCURRENTALPHA: return "mix(" + xB + ", " + xA + ", current.a)";
    default: return xA;
    }
}

std::string ProgramText_WriteFixedFragmentFunction( const Key& xKey )
{
    std::string xText = "vec4 Run()\n{\nvec4 current = diffuse, texel;\n";
    for ( int iStage = 0; iStage < D3D_TEXTURE_STAGES; ++iStage )
    {
        const Key::Stage& xStage = xKey.m_axStages[iStage];
        if ( xStage.m_xColour.m_ucOperation == D3DTOP_DISABLE )
            break;
        xText += "texel = Sample" + std::to_string( iStage ) + "();\n";
        xText += "current = vec4(" + ProgramText_WriteOperation( xStage.m_xColour ) + ".rgb, " +
                 ProgramText_WriteOperation( xStage.m_xAlpha ) + ".a);\n";
    }
    return xText + "return current;\n}\n";
}

// Alpha counts in whole steps of 1/255, as the reference does.
const char* ProgramText_WriteAlphaTest( uint32_t uComparison )
{
    switch ( uComparison )
    {
    case D3DCMP_EQUAL: return "if (abs(result.a * 255.0 - alphaReference) > 0.5) discard;\n";
    case D3DCMP_LESSEQUAL: return "if (result.a * 255.0 >= alphaReference + 0.5) discard;\n";
    case D3DCMP_GREATER: return "if (result.a * 255.0 < alphaReference + 0.5) discard;\n";
    case D3DCMP_GREATER_ASIDE: return "if (IsInTheWay() || result.a * 255.0 < alphaReference + 0.5) discard;\n";
    default: return "";
    }
}
}

std::string Mireo_GL_ProgramKey::WriteVertexText( const Mireo_GL_Shader* pxShader ) const
{
    return PROGRAMTEXT_VERTEX_HEAD + ( pxShader ? pxShader->m_xFunction : ProgramText_WriteFixedVertexFunction( *this ) ) +
           PROGRAMTEXT_VERTEX_MAIN;
}

std::string Mireo_GL_ProgramKey::WriteFragmentText( const Mireo_GL_Shader* pxShader, bool bAnisotropic ) const
{
    // Leaves and fences have no smaller levels.
    const bool bByArea = !bAnisotropic && !m_bScreenSpace && m_ucAlphaTest == D3DCMP_ALWAYS;
    std::string xText = PROGRAMTEXT_FRAGMENT_HEAD;
    if ( bByArea )
        xText += PROGRAMTEXT_FRAGMENT_SLOPES;
    if ( m_ucAlphaTest == D3DCMP_GREATER_ASIDE )
        xText +=
            "in vec3 fromCamera;\nuniform float clearReach;\nconst float clearRadius = " + std::to_string( D3D_CLEAR_RADIUS ) +
            ";\n" + PROGRAMTEXT_FRAGMENT_ASIDE;
    for ( int iStage = 0; iStage < D3D_TEXTURE_STAGES; ++iStage )
    {
        const std::string xNumber = std::to_string( iStage );
        const std::string xSample = bByArea && iStage == 0 ? "SampleByArea" : "texture";
        const std::string xTexel =
            m_axStages[iStage].m_bSampled ? xSample + "(stage" + xNumber + ", uv" + xNumber + ")" : "vec4(1.0)";
        xText += "vec4 Sample" + xNumber + "() { return " + xTexel + "; }\n";
    }
    xText += pxShader ? pxShader->m_xFunction : ProgramText_WriteFixedFragmentFunction( *this );
    return xText + "void main()\n{\nresult = Run();\n" + ProgramText_WriteAlphaTest( m_ucAlphaTest ) + "}\n";
}
