/*
 * Keeps shaders in one vector and hands out their index, with the top bit set, as the handle.
 * Create shares an entry between equal shaders and counts its users; Delete lowers the count and
 * leaves the entry in place, so that the other handles stay right.
 */
#include "Rendering/OpenGL/Mireo_GL_ShaderStore.h"

#include "Rendering/OpenGL/Mireo_ShaderTranslator.h"

#include <algorithm>

uint32_t Mireo_GL_ShaderStore::Create( const std::string& xFunction, const Mireo_GL_VertexLayout& xLayout )
{
    auto xFound = std::ranges::find_if( m_axShaders, [&]( const Mireo_GL_Shader& xShader ) {
        return xShader.m_xFunction == xFunction && xShader.m_xLayout == xLayout;
    } );
    if ( xFound == m_axShaders.end() )
        xFound = m_axShaders.insert( xFound, { xFunction, xLayout, Mireo_ShaderTranslator::GetSampledStages( xFunction ) } );

    ++xFound->m_iUsers;
    // The third entry, at index 2, gives 0x80000002.
    return HANDLE_BIT | static_cast<uint32_t>( xFound - m_axShaders.begin() );
}

void Mireo_GL_ShaderStore::Delete( uint32_t uHandle )
{
    // A handle whose users are gone is passed over, so the count can't fall below zero.
    if ( Find( uHandle ) )
        --m_axShaders[uHandle & ~HANDLE_BIT].m_iUsers;
}

const Mireo_GL_Shader* Mireo_GL_ShaderStore::Find( uint32_t uHandle ) const
{
    const size_t uIndex = uHandle & ~HANDLE_BIT;
    return IsHandle( uHandle ) && uIndex < m_axShaders.size() && m_axShaders[uIndex].m_iUsers > 0 ? &m_axShaders[uIndex]
                                                                                                  : nullptr;
}
