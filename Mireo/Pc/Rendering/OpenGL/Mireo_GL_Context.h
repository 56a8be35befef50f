#pragma once

// The window's OpenGL context, current for as long as it lives, and the names of the objects in it. One at a time.

#include <cstdint>
#include <memory>

struct SDL_Window;

struct Mireo_GL_Limits
{
    int m_iMaxSize = 0;       // of a texture or a target, in pixels across
    int m_iSharpestLevel = 0; // texels across: larger levels of a picture that has smaller ones are left out
    int m_iMaxSamples = 0;
    int m_iMaxAnisotropy = 1;
    uint32_t m_uTrianglesAtOnce = 0; // after so many it is told to begin with them
    bool m_bPackedTextures = false;  // DXT blocks are worth keeping as they are
    bool m_bFastShaders = false;     // passes over the whole picture are affordable
    bool m_bReleasesCompiler = false;
};

class Mireo_GL_Context
{
public:
    static std::unique_ptr<Mireo_GL_Context> Create( SDL_Window* pxWindow ); // null without OpenGL 3.3
    ~Mireo_GL_Context();
    Mireo_GL_Context( const Mireo_GL_Context& ) = delete;
    Mireo_GL_Context& operator=( const Mireo_GL_Context& ) = delete;

    const Mireo_GL_Limits& GetLimits() const { return m_xLimits; }

private:
    explicit Mireo_GL_Context( void* pContext );

    void* m_pContext;
    Mireo_GL_Limits m_xLimits;
};

// Owns one name. It may outlive its context, as a texture in a static table does: it is then dead, and touches nothing.
class Mireo_GL_Object
{
public:
    enum class Kind
    {
        Buffer,
        Framebuffer,
        Program,
        Renderbuffer,
        Sampler,
        Texture,
        VertexArray,
    };

    explicit Mireo_GL_Object( Kind eKind );
    ~Mireo_GL_Object();
    Mireo_GL_Object( const Mireo_GL_Object& ) = delete;
    Mireo_GL_Object& operator=( const Mireo_GL_Object& ) = delete;

    bool IsAlive() const;
    uint32_t GetName() const { return m_uName; }
    uint64_t GetSerial() const { return m_uSerial; } // never 0, and unlike a name never used twice

private:
    Kind m_eKind;
    uint32_t m_uName = 0;
    uint64_t m_uSerial;
};

// Every object of the default pool holds a copy of the device's ticket, whose use count so tells whether one still lives.
using Mireo_GL_PoolTicket = std::shared_ptr<const int>;
