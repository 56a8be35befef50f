#pragma once

// Vertices of the fixed-function formats, as the device reads them.

#include "Core/Mireo_Maths.h"
#include "Rendering/Direct3D8_Types.h"

struct Mireo_ScreenVertex
{
    static constexpr uint32_t FORMAT = D3DFVF_XYZRHW | D3DFVF_DIFFUSE | D3DFVF_TEX1;

    float m_fX, m_fY, m_fZ, m_fRhw;
    D3DCOLOR m_uColour;
    float m_fU, m_fV;
};
static_assert( sizeof( Mireo_ScreenVertex ) == 28 );

struct Mireo_ScreenLineVertex
{
    static constexpr uint32_t FORMAT = D3DFVF_XYZRHW | D3DFVF_DIFFUSE;

    float m_fX, m_fY, m_fZ, m_fRhw;
    D3DCOLOR m_uColour;
};
static_assert( sizeof( Mireo_ScreenLineVertex ) == 20 );

struct Mireo_LineVertex
{
    static constexpr uint32_t FORMAT = D3DFVF_XYZ | D3DFVF_DIFFUSE;

    Mireo_Vector_3 m_xPosition;
    D3DCOLOR m_uColour;
};
static_assert( sizeof( Mireo_LineVertex ) == 16 );

// Glass, shards, particles, beams, the sky's dome.
struct Mireo_EffectVertex
{
    static constexpr uint32_t FORMAT = D3DFVF_XYZ | D3DFVF_NORMAL | D3DFVF_DIFFUSE | D3DFVF_TEX2;

    Mireo_Vector_3 m_xPosition;
    Mireo_Vector_3 m_xNormal;
    D3DCOLOR m_uColour;
    Mireo_Vector_2 m_axTextureCoordinates[2];
};
static_assert( sizeof( Mireo_EffectVertex ) == 44 );
