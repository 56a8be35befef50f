#pragma once

// The shaders of one kind that were created on the device. A deleted shader keeps its place, and the same shader created again
// gets the same handle: so the programs that were compiled for it outlast a reset, and the window comes back without a stall.

#include "Rendering/OpenGL/Mireo_GL_VertexInput.h"

#include <string>
#include <vector>

struct Mireo_GL_Shader
{
    std::string m_xFunction;         // GLSL, from Mireo_ShaderTranslator
    Mireo_GL_VertexLayout m_xLayout; // of a vertex shader
    uint32_t m_uSampledStages = 0;   // of a pixel shader, a bit for each
    int m_iUsers = 0;
};

class Mireo_GL_ShaderStore
{
public:
    static bool IsHandle( uint32_t uHandleOrFormat ) { return uHandleOrFormat & HANDLE_BIT; }

    uint32_t Create( const std::string& xFunction, const Mireo_GL_VertexLayout& xLayout );
    void Delete( uint32_t uHandle );
    const Mireo_GL_Shader* Find( uint32_t uHandle ) const; // null for what is no handle, or a deleted one

private:
    static constexpr uint32_t HANDLE_BIT = 0x80000000; // which no vertex format has

    std::vector<Mireo_GL_Shader> m_axShaders;
};
