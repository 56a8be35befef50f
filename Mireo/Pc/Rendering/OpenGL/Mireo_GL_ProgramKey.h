#pragma once

// Those states that a program's text depends on. Whatever can't reach the picture is left at zero, so that states which differ
// only in left-overs share one program.

#include "Rendering/Direct3D8_Types.h"

#include <array>
#include <string>

struct Mireo_GL_Shader;
struct Mireo_GL_States;

struct Mireo_GL_ProgramKey
{
    struct Operation
    {
        uint8_t m_ucOperation; // D3DTOP_
        uint8_t m_ucFirst;     // D3DTA_
        uint8_t m_ucSecond;

        bool operator==( const Operation& ) const = default;
    };

    struct Stage
    {
        Operation m_xColour;
        Operation m_xAlpha;
        bool m_bSampled;         // a texture is bound, and read
        uint8_t m_ucCoordinates; // as D3DTSS::TEXCOORDINDEX
        bool m_bTransformed;

        bool operator==( const Stage& ) const = default;
    };

    struct Hash
    {
        size_t operator()( const Mireo_GL_ProgramKey& xKey ) const;
    };

    // The pixel shader is the one that the states select, or null.
    static Mireo_GL_ProgramKey FromStates( const Mireo_GL_States& xStates, const Mireo_GL_Shader* pxPixelShader );

    // GLSL (Mireo_GL_ProgramKey_Text.cpp). Null for the fixed function. Anisotropic: the device can filter so.
    std::string WriteVertexText( const Mireo_GL_Shader* pxShader ) const;
    std::string WriteFragmentText( const Mireo_GL_Shader* pxShader, bool bAnisotropic ) const;

    bool operator==( const Mireo_GL_ProgramKey& ) const = default;

    uint32_t m_uVertexShader; // handles; 0 for the fixed function
    uint32_t m_uPixelShader;
    std::array<Stage, D3D_TEXTURE_STAGES> m_axStages;
    bool m_bScreenSpace;
    bool m_bLit;
    uint8_t m_ucColoursFromVertex; // of the three below
    uint8_t m_ucAlphaTest;         // D3DCMP_

    static constexpr uint8_t DIFFUSE_FROM_VERTEX = 1;
    static constexpr uint8_t AMBIENT_FROM_VERTEX = 2;
    static constexpr uint8_t EMISSIVE_FROM_VERTEX = 4;
};
