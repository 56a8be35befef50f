#pragma once

// The texts of the program's shaders, for Mireo_Direct3D_Shaders.

#include "Rendering/Direct3D8_Types.h"
#include "Rendering/Mireo_Direct3D_Shaders.h"

#include <array>
#include <span>

struct Mireo_Direct3D_ShaderTable
{
    struct VertexInput
    {
        std::span<const D3DVSDT> m_aeDeclaration;
        uint32_t m_uAssemblyFlags; // D3DXASM_
    };

    static const std::array<const char*, MireoPixelShader_Count> PixelShaderCode;
    static const std::array<const char*, MireoVertexShader_Count> VertexShaderCode;
    static const std::array<VertexInput, MireoVertexShader_Count> VertexShaderInputs;
};
