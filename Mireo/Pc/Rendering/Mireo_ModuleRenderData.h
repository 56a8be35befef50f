#pragma once

// What is drawn of the level's modules: strips in world coordinates, with the level's light baked into their vertex colours.
// It is checked when it is read: a strip that reaches outside its buffers, or a module outside its tables, is reported and empty.

#include "Rendering/Mireo_StripBuffers.h"

#include <algorithm>
#include <vector>

struct Mireo_ModuleVertex
{
    static constexpr uint32_t FORMAT = D3DFVF_XYZ | D3DFVF_NORMAL | D3DFVF_DIFFUSE | D3DFVF_TEX1;

    Mireo_Vector_3 m_xPosition;
    Mireo_Vector_3 m_xNormal;
    D3DCOLOR m_uColour; // 0x808080 shows a texture at its own brightness
    Mireo_Vector_2 m_xTextureCoordinates;
};
static_assert( sizeof( Mireo_ModuleVertex ) == 36 );

// The boxes let a pass leave out what can't show in it.
struct Mireo_ModuleStrip : Mireo_PartStrip
{
    static constexpr uint32_t TRIANGLES_PER_STRETCH = 32;

    // The stretches whose boxes bool fnWanted( const Mireo_AABB& ) accepts; those that follow each other in one call.
    template <class Wanted> void DrawStretches( Wanted&& fnWanted ) const;

    Mireo_AABB m_xBox = MIREO_EMPTY_AABB;
    std::vector<Mireo_AABB> m_axStretchBoxes;
    bool m_bHasVertexAlpha = false; // some vertex is less than opaque
};

template <class Wanted> void Mireo_ModuleStrip::DrawStretches( Wanted&& fnWanted ) const
{
    const auto fnGetFirstTriangle = [&]( auto xStretch ) {
        return std::min( static_cast<uint32_t>( xStretch - m_axStretchBoxes.begin() ) * TRIANGLES_PER_STRETCH,
                         m_uNumberOfTriangles );
    };

    const auto xEnd = m_axStretchBoxes.end();
    for ( auto xFirst = std::ranges::find_if( m_axStretchBoxes, fnWanted ); xFirst != xEnd; )
    {
        const auto xBehind = std::find_if_not( xFirst, xEnd, fnWanted );
        Mireo_PartStrip xRun = *this;
        xRun.m_uStartVertexIndex += 3 * fnGetFirstTriangle( xFirst );
        xRun.m_uNumberOfTriangles = fnGetFirstTriangle( xBehind ) - fnGetFirstTriangle( xFirst );
        xRun.Draw();
        xFirst = std::find_if( xBehind, xEnd, fnWanted );
    }
}

struct Mireo_ModuleRenderData
{
    struct Module
    {
        const Mireo_StripBuffers* m_pxBuffers = nullptr; // null when it has nothing to draw
        std::vector<Mireo_ModuleStrip> m_axStrips;
    };

    // Replaces what it holds. When the cursor fails it is empty.
    void Read( Mireo_RecordCursor& xRecord );

    std::vector<Module> m_axModules; // in the order of the module system's
    std::vector<Mireo_StripBuffers> m_axBuffers;
};
