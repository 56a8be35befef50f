/*
 * Works out where each vertex input lies in a vertex and passes that on to a vertex array object,
 * leaving out calls that would change nothing. A layout is built input by input, from a format or
 * a declaration. Bind must come first, because the setters act on whichever vertex array is bound;
 * then SetLayout, and after it SetVertices, which reads the stored layout.
 */
#include "Rendering/OpenGL/Mireo_GL_VertexInput.h"

#define GL_GLEXT_PROTOTYPES
#include <GL/glcorearb.h>

namespace
{
struct VertexInput_Type
{
    int m_iBytes;
    GLint m_iComponents;
    GLenum m_eComponent;
};

const VertexInput_Type& VertexInput_GetType( D3DVSDT eType )
{
    // GL_BGRA in place of a count tells GL that the four bytes start with blue, as they do in a
    // D3DCOLOR.
    static constexpr VertexInput_Type s_axTypes[] = {
        { 8, 2, GL_FLOAT }, { 12, 3, GL_FLOAT }, { 16, 4, GL_FLOAT }, { 4, GL_BGRA, GL_UNSIGNED_BYTE }
    };
    static_assert( std::size( s_axTypes ) == static_cast<size_t>( D3DVSDT::Colour ) + 1, "one row per type, in enum order" );
    return s_axTypes[static_cast<size_t>( eType )];
}
}

Mireo_GL_VertexLayout Mireo_GL_VertexLayout::FromFormat( uint32_t uFormat )
{
    Mireo_GL_VertexLayout xLayout;
    if ( !( uFormat & ( D3DFVF_XYZ | D3DFVF_XYZRHW ) ) )
        return xLayout;

    // The order of the appends is the order in memory. Position, normal and one texture set lie at
    // 0, 12 and 24, and the vertex takes 32 bytes.
    xLayout.Append( POSITION, uFormat & D3DFVF_XYZRHW ? D3DVSDT::Float4 : D3DVSDT::Float3 );
    if ( uFormat & D3DFVF_NORMAL )
        xLayout.Append( NORMAL, D3DVSDT::Float3 );
    if ( uFormat & D3DFVF_DIFFUSE )
        xLayout.Append( DIFFUSE, D3DVSDT::Colour );
    // No input reads the specular colour, but its 4 bytes must be counted or the texture sets
    // would be read too early.
    if ( uFormat & D3DFVF_SPECULAR )
        xLayout.m_iSize += sizeof( D3DCOLOR );
    if ( uFormat & ( D3DFVF_TEX1 | D3DFVF_TEX2 ) )
        xLayout.Append( TEXTURE_SET_0, D3DVSDT::Float2 );
    if ( uFormat & D3DFVF_TEX2 )
        xLayout.Append( TEXTURE_SET_1, D3DVSDT::Float2 );
    return xLayout;
}

Mireo_GL_VertexLayout Mireo_GL_VertexLayout::FromDeclaration( std::span<const D3DVSDT> aeDeclaration )
{
    Mireo_GL_VertexLayout xLayout;
    // A declaration that is too long gives an empty layout.
    if ( aeDeclaration.size() <= MAX_INPUTS )
        for ( int iInput = 0; iInput < std::ssize( aeDeclaration ); ++iInput )
            xLayout.Append( iInput, aeDeclaration[iInput] );
    return xLayout;
}

void Mireo_GL_VertexLayout::Append( int iInput, D3DVSDT eType )
{
    // The size so far is the new input's offset, so it is stored before it grows.
    m_axInputs[iInput] = { true, eType, m_iSize };
    m_iSize += VertexInput_GetType( eType ).m_iBytes;
}

void Mireo_GL_VertexInput::Bind() const
{
    glBindVertexArray( m_xObject.GetName() );
}

void Mireo_GL_VertexInput::SetLayout( const Mireo_GL_VertexLayout& xLayout )
{
    if ( xLayout == m_xLayout )
        return;

    for ( int iInput = 0; iInput < Mireo_GL_VertexLayout::MAX_INPUTS; ++iInput )
    {
        const bool bPresent = xLayout.m_axInputs[iInput].m_bPresent;
        if ( bPresent != m_xLayout.m_axInputs[iInput].m_bPresent )
            ( bPresent ? glEnableVertexAttribArray : glDisableVertexAttribArray )( iInput );
    }

    // Inputs that the vertex lacks read a constant, so that formats share their programs. Only the colour's is not (0, 0, 0, 1).
    if ( !xLayout.m_axInputs[Mireo_GL_VertexLayout::DIFFUSE].m_bPresent )
        glVertexAttrib4f( Mireo_GL_VertexLayout::DIFFUSE, 1.0f, 1.0f, 1.0f, 1.0f );

    m_xLayout = xLayout;
    // The attribute pointers were made for the old layout. Forgetting the buffer makes SetVertices
    // set them again, even for the same one.
    m_uVertexSerial = 0;
}

void Mireo_GL_VertexInput::SetVertices( const Mireo_GL_Object& xBuffer, int iStride )
{
    // Serials are compared because GL may give a deleted buffer's name to a new one.
    if ( xBuffer.GetSerial() == m_uVertexSerial && iStride == m_iStride )
        return;
    m_uVertexSerial = xBuffer.GetSerial();
    m_iStride = iStride;

    // glVertexAttribPointer takes the buffer that is bound at the time of the call, so this has to
    // come before the loop.
    glBindBuffer( GL_ARRAY_BUFFER, xBuffer.GetName() );
    for ( int iInput = 0; iInput < Mireo_GL_VertexLayout::MAX_INPUTS; ++iInput )
    {
        const Mireo_GL_VertexLayout::Input& xInput = m_xLayout.m_axInputs[iInput];
        if ( !xInput.m_bPresent )
            continue;
        const VertexInput_Type& xType = VertexInput_GetType( xInput.m_eType );
        // Colours are normalised, so that a byte of 255 arrives as 1.0.
        glVertexAttribPointer( iInput, xType.m_iComponents, xType.m_eComponent, xInput.m_eType == D3DVSDT::Colour, iStride,
                               reinterpret_cast<const void*>( static_cast<intptr_t>( xInput.m_iOffset ) ) );
    }
}

void Mireo_GL_VertexInput::SetIndices( const Mireo_GL_Object& xBuffer )
{
    // The index buffer's binding belongs to the vertex array, so the serial kept here holds for
    // this object alone.
    if ( std::exchange( m_uIndexSerial, xBuffer.GetSerial() ) != xBuffer.GetSerial() )
        glBindBuffer( GL_ELEMENT_ARRAY_BUFFER, xBuffer.GetName() );
}
