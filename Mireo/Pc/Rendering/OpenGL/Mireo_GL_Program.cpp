/*
 * Builds a program from two texts and keeps its uniforms in step with the device's states. The
 * constructor compiles, links and looks up the locations; UpdateUniforms later walks
 * s_axProgramUniforms and calls the sender of each group whose version has moved on. The senders
 * compute their values from Mireo_GL_States at that moment, so several changes between two draws
 * cost one upload. OpenGL writes uniforms to the program in use, so Use has to come before
 * UpdateUniforms.
 */
#include "Rendering/OpenGL/Mireo_GL_Program.h"

#include "Core/Mireo_Assert.h"
#include "Rendering/D3DX8.h"

#include <bit>

#define GL_GLEXT_PROTOTYPES
#include <GL/glcorearb.h>

namespace
{
using GLStates = Mireo_GL_States;

constexpr int PROGRAM_LOG_LENGTH = 512;

// Compiles one text and attaches it. The shader's name stays valid after glDeleteShader for as
// long as it is attached, which lets the constructor detach it after linking.
GLuint Program_AttachText( GLuint uProgram, GLenum eKind, const std::string& xText )
{
    const GLuint uShader = glCreateShader( eKind );
    const char* const szText = xText.c_str();
    glShaderSource( uShader, 1, &szText, nullptr );
    glCompileShader( uShader );

    GLint bCompiled = false;
    char szLog[PROGRAM_LOG_LENGTH] = "";
    glGetShaderiv( uShader, GL_COMPILE_STATUS, &bCompiled );
    glGetShaderInfoLog( uShader, sizeof( szLog ), nullptr, szLog );
    // Reports the driver's log but does not return early; a shader that failed to compile makes
    // the link fail as well, and m_bLinked carries that result.
    MIREO_ASSERT( bCompiled, "The graphics driver can't compile a shader: %s", szLog );

    glAttachShader( uProgram, uShader );
    glDeleteShader( uShader ); // it goes when it is detached
    return uShader;
}

bool Program_Link( GLuint uProgram )
{
    glLinkProgram( uProgram );

    GLint bLinked = false;
    char szLog[PROGRAM_LOG_LENGTH] = "";
    glGetProgramiv( uProgram, GL_LINK_STATUS, &bLinked );
    glGetProgramInfoLog( uProgram, sizeof( szLog ), nullptr, szLog );
    return MIREO_VERIFY( bLinked, "The graphics driver can't link a program: %s", szLog );
}

// With row vectors the matrix on the left applies first: world, then view.
D3DMATRIX Program_GetWorldView( const GLStates& xStates )
{
    return D3DXMatrixMultiply( xStates.m_axTransforms[D3DTS::World], xStates.m_axTransforms[D3DTS::View] );
}

// Read by columns, a matrix for row vectors is the same matrix for GLSL's column vectors.
void Program_SendMatrix( GLint iLocation, const D3DMATRIX& xMatrix )
{
    glUniformMatrix4fv( iLocation, 1, false, xMatrix.m[0] );
}

// The driver takes as many as the program has declared.
template <size_t uCount> void Program_SendConstants( GLint iLocation, const std::array<GLStates::Constant, uCount>& axConstants )
{
    // The constants lie one after another, four floats each, so a pointer to the first reaches
    // them all.
    glUniform4fv( iLocation, uCount, axConstants[0].data() );
}

void Program_SendViewport( GLint iLocation, const GLStates& xStates )
{
    const D3DVIEWPORT& xViewport = xStates.m_xViewport;
    // Width and height go as reciprocals: 640 by 480 arrives as 0.0015625 and about 0.0020833.
    glUniform4f( iLocation, static_cast<float>( xViewport.X ), static_cast<float>( xViewport.Y ),
                 1.0f / static_cast<float>( xViewport.Width ), 1.0f / static_cast<float>( xViewport.Height ) );
}

void Program_SendWorldViewProjection( GLint iLocation, const GLStates& xStates )
{
    Program_SendMatrix( iLocation,
                        D3DXMatrixMultiply( Program_GetWorldView( xStates ), xStates.m_axTransforms[D3DTS::Projection] ) );
}

void Program_SendWorldView( GLint iLocation, const GLStates& xStates )
{
    Program_SendMatrix( iLocation, Program_GetWorldView( xStates ) );
}

void Program_SendTextureTransforms( GLint iLocation, const GLStates& xStates )
{
    // One call uploads both matrices from a single pointer, so they are first copied side by side.
    // Their number matches PROGRAMKEY_TRANSFORMED_STAGES.
    const D3DMATRIX axBoth[] = { xStates.m_axTransforms[D3DTS::Texture0], xStates.m_axTransforms[D3DTS::Texture1] };
    glUniformMatrix4fv( iLocation, 2, false, axBoth[0].m[0] );
}

void Program_SendLighting( GLint iLocation, const GLStates& xStates )
{
    const D3DLIGHT& xLight = xStates.m_xLight;
    // Row 3 of this product is the light's position carried into the camera's frame. A light at
    // (1, 2, 3) under a view that only moves by (0, 0, 5) gives (1, 2, 8).
    const D3DMATRIX xPlace =
        D3DXMatrixMultiply( D3DXMatrixTranslation( xLight.Position[0], xLight.Position[1], xLight.Position[2] ),
                            xStates.m_axTransforms[D3DTS::View] );
    // The order is a contract with the shader, which finds the values by their index in
    // "lighting": material at 0 to 2, ambient light at 3, the light itself at 4 to 6. A light that
    // is off sends black, so switching it needs no other program. Whatever is read here must touch
    // Mireo_GL_Uniform::Lighting when it changes, as the view matrix does.
    const std::array axLighting = {
        std::to_array( xStates.m_xMaterial.Diffuse ),
        std::to_array( xStates.m_xMaterial.Ambient ),
        std::to_array( xStates.m_xMaterial.Emissive ),
        Mireo_GL_UnpackColour( xStates.m_auRender[D3DRS::AMBIENT] ),
        xStates.m_bLightEnabled ? std::to_array( xLight.Diffuse ) : GLStates::Constant{},
        GLStates::Constant{ xPlace.m[3][0], xPlace.m[3][1], xPlace.m[3][2], xLight.Range },
        GLStates::Constant{ xLight.Attenuation[0], xLight.Attenuation[1], xLight.Attenuation[2], 0.0f },
    };
    Program_SendConstants( iLocation, axLighting );
}

void Program_SendTextureFactor( GLint iLocation, const GLStates& xStates )
{
    glUniform4fv( iLocation, 1, Mireo_GL_UnpackColour( xStates.m_auRender[D3DRS::TEXTUREFACTOR] ).data() );
}

void Program_SendAlphaReference( GLint iLocation, const GLStates& xStates )
{
    // The number is converted but not scaled: 128 is sent as 128.0, not as a fraction of 255.
    glUniform1f( iLocation, static_cast<float>( xStates.m_auRender[D3DRS::ALPHAREF] ) );
}

void Program_SendClearReach( GLint iLocation, const GLStates& xStates )
{
    // This state holds the bits of a float, so they are reinterpreted, not converted: 0x3F800000
    // becomes 1.0.
    glUniform1f( iLocation, std::bit_cast<float>( xStates.m_auRender[D3DRS::CLEARREACH] ) );
}

void Program_SendVertexConstants( GLint iLocation, const GLStates& xStates )
{
    Program_SendConstants( iLocation, xStates.m_axVertexConstants );
}

void Program_SendPixelConstants( GLint iLocation, const GLStates& xStates )
{
    Program_SendConstants( iLocation, xStates.m_axPixelConstants );
}

// Ties a group's version to its name in the shader texts and to the function that sends it. A new
// group needs a value in Mireo_GL_Uniform and a row in the table; the assertion below compares
// just their number.
struct Program_Uniform
{
    Mireo_GL_Uniform m_eUniform;
    const char* m_szName;
    void ( *m_pfnSend )( GLint iLocation, const GLStates& xStates );
};

// clang-format off
constexpr Program_Uniform s_axProgramUniforms[] = {
    { Mireo_GL_Uniform::Viewport,            "viewport",            Program_SendViewport },
    { Mireo_GL_Uniform::WorldViewProjection, "worldViewProjection", Program_SendWorldViewProjection },
    { Mireo_GL_Uniform::WorldView,           "worldView",           Program_SendWorldView },
    { Mireo_GL_Uniform::TextureTransforms,   "textureTransforms",   Program_SendTextureTransforms },
    { Mireo_GL_Uniform::Lighting,            "lighting",            Program_SendLighting },
    { Mireo_GL_Uniform::TextureFactor,       "textureFactor",       Program_SendTextureFactor },
    { Mireo_GL_Uniform::AlphaReference,      "alphaReference",      Program_SendAlphaReference },
    { Mireo_GL_Uniform::ClearReach,          "clearReach",          Program_SendClearReach },
    { Mireo_GL_Uniform::VertexConstants,     "vc",                  Program_SendVertexConstants },
    { Mireo_GL_Uniform::PixelConstants,      "pc",                  Program_SendPixelConstants },
};
// clang-format on
static_assert( std::size( s_axProgramUniforms ) == static_cast<size_t>( Mireo_GL_Uniform::Count ), "one row per uniform" );
}

Mireo_GL_Program::Mireo_GL_Program( const std::string& xVertexText, const std::string& xFragmentText, int iFirstUnit )
{
    const GLuint uProgram = m_xObject.GetName();
    const GLuint auShaders[] = { Program_AttachText( uProgram, GL_VERTEX_SHADER, xVertexText ),
                                 Program_AttachText( uProgram, GL_FRAGMENT_SHADER, xFragmentText ) };
    m_bLinked = Program_Link( uProgram );
    for ( const GLuint uShader : auShaders )
        glDetachShader( uProgram, uShader ); // the driver would keep their code beside the program's own
    // A failed program has no locations to ask for, so callers have to check IsLinked before they
    // use it.
    if ( !m_bLinked )
        return;

    // The glUniform1i calls below write to the program in use, so it must be this one.
    Use();
    // A uniform that the linked program doesn't use gets -1, and UpdateUniforms passes over it.
    for ( const Program_Uniform& xUniform : s_axProgramUniforms )
        m_aiLocations[xUniform.m_eUniform] = glGetUniformLocation( uProgram, xUniform.m_szName );
    // Sampler units are set once and stay with the program. With 4 as the first unit, stage0 reads
    // unit 4 and stage1 unit 5; OpenGL ignores the call for a stage that the program lacks.
    for ( int iStage = 0; iStage < D3D_TEXTURE_STAGES; ++iStage )
        glUniform1i( glGetUniformLocation( uProgram, ( "stage" + std::to_string( iStage ) ).c_str() ), iFirstUnit + iStage );
}

void Mireo_GL_Program::Use() const
{
    glUseProgram( m_xObject.GetName() );
}

void Mireo_GL_Program::UpdateUniforms( const Mireo_GL_States& xStates, const Mireo_GL_UniformVersions& auVersions )
{
    for ( const auto& [eUniform, szName, pfnSend] : s_axProgramUniforms )
    {
        // Versions are compared for being different, not for how far apart they are: a program
        // that saw 5 and now finds 9 sends the present values once. Each program keeps its own
        // versions, so one that was idle for long catches up here.
        if ( m_aiLocations[eUniform] >= 0 && m_auVersions[eUniform] != auVersions[eUniform] )
        {
            m_auVersions[eUniform] = auVersions[eUniform];
            pfnSend( m_aiLocations[eUniform], xStates );
        }
    }
}
