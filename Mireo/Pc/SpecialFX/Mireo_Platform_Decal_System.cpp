/*
 * Gathers decal polygons into one vertex array per template and draws each array as a single
 * triangle strip, once for each active camera. AddPolygon finds the template's ring, or claims the
 * next free one, and appends to it; Render walks the rings in use inside an effect pass. The rings
 * in use are the first s_uDecalRings of a shared array. A ring keeps its template by address, so
 * the template has to live as long as the ring is in use.
 */
#include "SpecialFX/Mireo_Platform_Decal_System.h"

#include "Core/Mireo_Assert.h"
#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Direct3D.h"
#include "SpecialFX/Mireo_Decal_System.h"
#include "SpecialFX/Mireo_EffectPass.h"

#include <algorithm>
#include <array>

namespace
{
// Position and one pair of texture coordinates, without colour. It has to match the layout of
// Mireo_DecalVertex, whose bytes are drawn as they are.
constexpr uint32_t DECAL_FORMAT = D3DFVF_XYZ | D3DFVF_TEX1;
constexpr uint32_t DECAL_DEPTH_BIAS = 7;

struct Mireo_DecalRing
{
    void Add( std::span<const Mireo_DecalVertex> axStrip );
    // Counts the joining triangles too: a lone strip of 4 is stored as 6 vertices and gives 4
    // triangles, 2 of them with area.
    int GetNumberOfTriangles() const { return static_cast<int>( m_uUsed ) - 2; }

    const Mireo_DecalTemplate* m_pxTemplate;
    size_t m_uNext;
    size_t m_uUsed;
    std::array<Mireo_DecalVertex, Mireo_Platform_Decal_System::RING_VERTICES> m_axVertices;
};

std::array<Mireo_DecalRing, Mireo_Platform_Decal_System::MAX_RINGS> s_axDecalRings;
size_t s_uDecalRings = 0;

// Both ends are doubled, so that the triangles between two polygons have no area.
void Mireo_DecalRing::Add( std::span<const Mireo_DecalVertex> axStrip )
{
    // A strip and its two extra vertices are never split. With m_uNext at 996, a strip of 4 needs
    // 6 places, 1002 is more than 1000, and writing goes on at 0.
    if ( m_uNext + axStrip.size() + 2 > m_axVertices.size() )
        m_uNext = 0;

    // The doubled vertices also separate the polygons: the clean-up loop below stops at the first
    // equal pair.
    m_axVertices[m_uNext++] = axStrip.front();
    for ( const Mireo_DecalVertex& xVertex : axStrip )
        m_axVertices[m_uNext++] = xVertex;
    m_axVertices[m_uNext++] = axStrip.back();
    // Only grows, so after a wrap the older vertices beyond m_uNext are still drawn.
    m_uUsed = std::max( m_uUsed, m_uNext );

    // What is left of a polygon that was overwritten in part shrinks to a point.
    for ( size_t u = m_uNext; u + 1 < m_uUsed && m_axVertices[u] != m_axVertices[u + 1]; ++u )
        m_axVertices[u] = axStrip.back();
}

std::span<Mireo_DecalRing> DecalRings_GetAll()
{
    return std::span( s_axDecalRings ).first( s_uDecalRings );
}

Mireo_DecalRing* DecalRings_Find( const Mireo_DecalTemplate& xTemplate )
{
    const std::span axRings = DecalRings_GetAll();
    const auto xFound = std::ranges::find( axRings, &xTemplate, &Mireo_DecalRing::m_pxTemplate );
    return xFound != axRings.end() ? &*xFound : nullptr;
}

template <class Draw> void DecalRings_WithStates( int iTextureID, Draw&& fnDraw )
{
    const Mireo_EffectPass xPass( MireoBlend_MultiplyTwice, iTextureID, DECAL_FORMAT );
    Mireo_Direct3D::D3DDevice->SetRenderState( D3DRS::ZBIAS, DECAL_DEPTH_BIAS );
    fnDraw( xPass );
    // The pass doesn't look after the depth bias, so it is put back here.
    Mireo_Direct3D::D3DDevice->SetRenderState( D3DRS::ZBIAS, 0 );
}
}

void Mireo_Platform_Decal_System::AddPolygon( std::span<const Mireo_DecalVertex> axStrip, const Mireo_DecalTemplate& xTemplate )
{
    Mireo_DecalRing* pxRing = DecalRings_Find( xTemplate );
    if ( !pxRing )
    {
        if ( !MIREO_VERIFY( s_uDecalRings < MAX_RINGS, "Too many decal templates" ) )
            return;
        pxRing = &s_axDecalRings[s_uDecalRings++];
        pxRing->m_pxTemplate = &xTemplate;
        // The slot may have been used before RemoveAll. Its old vertices can stay, as what lies
        // beyond m_uUsed is neither drawn nor handed out.
        pxRing->m_uNext = pxRing->m_uUsed = 0;
    }
    pxRing->Add( axStrip );
}

void Mireo_Platform_Decal_System::RemoveAll()
{
    s_uDecalRings = 0;
}

void Mireo_Platform_Decal_System::Render()
{
    for ( const Mireo_DecalRing& xRing : DecalRings_GetAll() )
    {
        DecalRings_WithStates( xRing.m_pxTemplate->m_iTextureID, [&]( const Mireo_EffectPass& xPass ) {
            xPass.ForEachCamera( [&]( const Mireo_CameraRecord& ) {
                Mireo_Direct3D::D3DDevice->DrawPrimitiveUP( D3DPT::TriangleStrip, xRing.GetNumberOfTriangles(),
                                                            xRing.m_axVertices.data(), sizeof( Mireo_DecalVertex ) );
            } );
        } );
    }
}

void Mireo_Platform_Decal_System::WarmUp( int iTextureID )
{
    DecalRings_WithStates( iTextureID, []( const Mireo_EffectPass& xPass ) { xPass.WarmUp(); } );
}

std::span<const Mireo_DecalVertex> Mireo_Platform_Decal_System::GetStrip( const Mireo_DecalTemplate& xTemplate )
{
    const Mireo_DecalRing* const pxRing = DecalRings_Find( xTemplate );
    return pxRing ? std::span( pxRing->m_axVertices ).first( pxRing->m_uUsed ) : std::span<const Mireo_DecalVertex>();
}

int Mireo_Platform_Decal_System::GetNumberOfTriangles()
{
    int iTriangles = 0;
    for ( const Mireo_DecalRing& xRing : DecalRings_GetAll() )
        iTriangles += xRing.GetNumberOfTriangles();
    return iTriangles;
}
