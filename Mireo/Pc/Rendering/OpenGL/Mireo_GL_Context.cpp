#include "Rendering/OpenGL/Mireo_GL_Context.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Windows.h"

#define GL_GLEXT_PROTOTYPES
#include <GL/glcorearb.h>
#include <SDL.h>

#include <algorithm>
#include <cstdlib>
#include <string_view>

namespace
{
// A picture of 2048 x 2048 takes 21 MB unpacked, and no screen that is drawn in software in time shows more of it than this.
constexpr int CONTEXT_SHARPEST_IN_SOFTWARE = 1024;

// A software driver's threads paint nothing until they are told to, and would rest while this one prepares the whole picture.
constexpr uint32_t CONTEXT_TRIANGLES_AT_ONCE = 8000;

uint64_t s_uNextSerial = 1;
uint64_t s_uFirstLivingSerial = 1;

// When exit() is called with a device running, the driver is taken down before our static objects are.
bool s_bProcessIsEnding = false;

int Context_GetInteger( GLenum eWhat )
{
    GLint iValue = 0;
    glGetIntegerv( eWhat, &iValue );
    return iValue;
}

bool Context_DrawsInSoftware()
{
    const std::string_view xRenderer = reinterpret_cast<const char*>( glGetString( GL_RENDERER ) );
    return std::ranges::any_of( std::array{ "llvmpipe", "softpipe", "Software" },
                                [&]( const char* szWord ) { return xRenderer.find( szWord ) != xRenderer.npos; } );
}

Mireo_GL_Limits Context_ReadLimits()
{
    Mireo_GL_Limits xLimits;
    xLimits.m_iMaxSize = std::min( Context_GetInteger( GL_MAX_TEXTURE_SIZE ), Context_GetInteger( GL_MAX_RENDERBUFFER_SIZE ) );
    xLimits.m_iSharpestLevel = Context_DrawsInSoftware() ? CONTEXT_SHARPEST_IN_SOFTWARE : xLimits.m_iMaxSize;
    xLimits.m_uTrianglesAtOnce = Context_DrawsInSoftware() ? CONTEXT_TRIANGLES_AT_ONCE : UINT32_MAX;
    xLimits.m_iMaxSamples = Context_GetInteger( GL_MAX_SAMPLES );

    xLimits.m_bFastShaders = !Context_DrawsInSoftware(); // there, glow and scope blur take a third of a frame each
    xLimits.m_bReleasesCompiler = SDL_GL_ExtensionSupported( "GL_ARB_ES2_compatibility" );

    // A software driver offers both of these, but a pixel then costs it 1.6 times and over 4 times as much.
    if ( !Context_DrawsInSoftware() )
    {
        xLimits.m_bPackedTextures = SDL_GL_ExtensionSupported( "GL_EXT_texture_compression_s3tc" );
        if ( SDL_GL_ExtensionSupported( "GL_EXT_texture_filter_anisotropic" ) )
            xLimits.m_iMaxAnisotropy = Context_GetInteger( GL_MAX_TEXTURE_MAX_ANISOTROPY );
    }
    return xLimits;
}
}

std::unique_ptr<Mireo_GL_Context> Mireo_GL_Context::Create( SDL_Window* pxWindow )
{
    if ( !pxWindow )
        return nullptr;

    SDL_GL_SetAttribute( SDL_GL_CONTEXT_MAJOR_VERSION, 3 );
    SDL_GL_SetAttribute( SDL_GL_CONTEXT_MINOR_VERSION, 3 );
    SDL_GL_SetAttribute( SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE );
    void* const pContext = SDL_GL_CreateContext( pxWindow );
    if ( !pContext )
    {
        Mireo_Windows::NoteFailure( "No OpenGL 3.3" );
        return nullptr;
    }

    // After the driver is loaded, so that it runs before the driver's own handlers.
    [[maybe_unused]] static const int s_iRegistered = std::atexit( [] { s_bProcessIsEnding = true; } );
    return std::unique_ptr<Mireo_GL_Context>( new Mireo_GL_Context( pContext ) );
}

Mireo_GL_Context::Mireo_GL_Context( void* pContext ) : m_pContext( pContext ), m_xLimits( Context_ReadLimits() ) {}

Mireo_GL_Context::~Mireo_GL_Context()
{
    s_uFirstLivingSerial = s_uNextSerial;
    if ( s_bProcessIsEnding )
        return;

    // The device checks what it hands on, so an error is a fault of its own, or a lack of memory.
    const GLenum eError = glGetError();
    MIREO_ASSERT( eError == GL_NO_ERROR, "OpenGL reported error %d", static_cast<int>( eError ) );
    SDL_GL_DeleteContext( m_pContext );
}

Mireo_GL_Object::Mireo_GL_Object( Kind eKind ) : m_eKind( eKind ), m_uSerial( s_uNextSerial++ )
{
    switch ( m_eKind )
    {
    case Kind::Buffer: glGenBuffers( 1, &m_uName ); break;
    case Kind::Framebuffer: glGenFramebuffers( 1, &m_uName ); break;
    case Kind::Program: m_uName = glCreateProgram(); break;
    case Kind::Renderbuffer: glGenRenderbuffers( 1, &m_uName ); break;
    case Kind::Sampler: glGenSamplers( 1, &m_uName ); break;
    case Kind::Texture: glGenTextures( 1, &m_uName ); break;
    case Kind::VertexArray: glGenVertexArrays( 1, &m_uName ); break;
    }
}

Mireo_GL_Object::~Mireo_GL_Object()
{
    if ( !IsAlive() )
        return;

    switch ( m_eKind )
    {
    case Kind::Buffer: glDeleteBuffers( 1, &m_uName ); break;
    case Kind::Framebuffer: glDeleteFramebuffers( 1, &m_uName ); break;
    case Kind::Program: glDeleteProgram( m_uName ); break;
    case Kind::Renderbuffer: glDeleteRenderbuffers( 1, &m_uName ); break;
    case Kind::Sampler: glDeleteSamplers( 1, &m_uName ); break;
    case Kind::Texture: glDeleteTextures( 1, &m_uName ); break;
    case Kind::VertexArray: glDeleteVertexArrays( 1, &m_uName ); break;
    }
}

bool Mireo_GL_Object::IsAlive() const
{
    return m_uSerial >= s_uFirstLivingSerial && !s_bProcessIsEnding;
}
