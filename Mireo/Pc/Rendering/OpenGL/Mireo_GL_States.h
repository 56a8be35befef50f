#pragma once

// All that is set on the device and shapes a draw, as its caller gave it. A new object holds the defaults.

#include "Rendering/Direct3D8_Types.h"

#include <array>

class Mireo_GL_Texture;

// An array with one element for each value of an enum that ends in Count.
template <class Enum, class Value> class Mireo_GL_Table
{
public:
    Value& operator[]( Enum eIndex ) { return m_axValues[static_cast<size_t>( eIndex )]; }
    const Value& operator[]( Enum eIndex ) const { return m_axValues[static_cast<size_t>( eIndex )]; }
    void Fill( const Value& xValue ) { m_axValues.fill( xValue ); }

private:
    std::array<Value, static_cast<size_t>( Enum::Count )> m_axValues = {};
};

struct Mireo_GL_States
{
    using Constant = std::array<float, 4>;
    using Stage = Mireo_GL_Table<D3DTSS, uint32_t>;

    Mireo_GL_States();

    bool IsScreenSpace() const; // whether the vertices give pixels

    Mireo_GL_Table<D3DRS, uint32_t> m_auRender;
    std::array<Stage, D3D_TEXTURE_STAGES> m_axStages;
    std::array<std::shared_ptr<Mireo_GL_Texture>, D3D_TEXTURE_STAGES> m_apxTextures;
    Mireo_GL_Table<D3DTS, D3DMATRIX> m_axTransforms;
    D3DVIEWPORT m_xViewport = {};

    D3DMATERIAL m_xMaterial = {};
    D3DLIGHT m_xLight = {};
    bool m_bLightEnabled = false;

    uint32_t m_uVertexShader = 0; // a handle or a format
    uint32_t m_uPixelShader = 0;
    std::array<Constant, D3D_VERTEX_SHADER_CONSTANTS> m_axVertexConstants = {};
    std::array<Constant, D3D_PIXEL_SHADER_CONSTANTS> m_axPixelConstants = {};
};

// Red, green, blue and alpha from 0 to 1.
Mireo_GL_States::Constant Mireo_GL_UnpackColour( D3DCOLOR uColour );
