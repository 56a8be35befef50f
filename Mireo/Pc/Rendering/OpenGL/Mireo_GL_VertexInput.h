#pragma once

// How the bytes of a vertex reach the inputs v0, v1 ... of a program.

#include "Rendering/Direct3D8_Types.h"
#include "Rendering/OpenGL/Mireo_GL_Context.h"

#include <array>
#include <span>

struct Mireo_GL_VertexLayout
{
    static constexpr int MAX_INPUTS = 8;

    // The inputs of the fixed function.
    enum
    {
        POSITION,
        NORMAL,
        DIFFUSE,
        TEXTURE_SET_0,
        TEXTURE_SET_1,
    };

    struct Input
    {
        bool m_bPresent = false;
        D3DVSDT m_eType = D3DVSDT::Float4;
        int m_iOffset = 0;

        bool operator==( const Input& ) const = default;
    };

    // Both give size 0 for what describes no vertex.
    static Mireo_GL_VertexLayout FromFormat( uint32_t uFormat );
    static Mireo_GL_VertexLayout FromDeclaration( std::span<const D3DVSDT> aeDeclaration );

    bool operator==( const Mireo_GL_VertexLayout& ) const = default;

    std::array<Input, MAX_INPUTS> m_axInputs;
    int m_iSize = 0; // bytes

private:
    void Append( int iInput, D3DVSDT eType );
};

// The device's one vertex array. Each setter does nothing when that is set already.
class Mireo_GL_VertexInput
{
public:
    void Bind() const;
    void SetLayout( const Mireo_GL_VertexLayout& xLayout );
    void SetVertices( const Mireo_GL_Object& xBuffer, int iStride ); // after SetLayout
    void SetIndices( const Mireo_GL_Object& xBuffer );

    const Mireo_GL_VertexLayout& GetLayout() const { return m_xLayout; }

private:
    Mireo_GL_Object m_xObject{ Mireo_GL_Object::Kind::VertexArray };
    Mireo_GL_VertexLayout m_xLayout;
    uint64_t m_uVertexSerial = 0;
    int m_iStride = 0;
    uint64_t m_uIndexSerial = 0;
};
