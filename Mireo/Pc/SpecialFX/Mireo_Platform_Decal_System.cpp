#include "SpecialFX/Mireo_Platform_Decal_System.h"

#include "Core/Mireo_Assert.h"
#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_RenderStates.h"
#include "SpecialFX/Mireo_Decal_System.h"
#include "SpecialFX/Mireo_EffectPass.h"

#include <algorithm>
#include <array>
#include <bit>

namespace
{
constexpr uint32_t DECAL_FORMAT = D3DFVF_XYZ | D3DFVF_TEX1;
constexpr uint32_t DECAL_DEPTH_BIAS = 7;
constexpr uint32_t DECAL_LEAST_GROUND = 254; // of 255: where that makes way for the camera in part, it is drawn later

struct Mireo_DecalRing
{
    void Add( std::span<const Mireo_DecalVertex> axStrip );
    int GetNumberOfTriangles() const { return static_cast<int>( m_uUsed ) - 2; }

    bool IsFor( const Mireo_DecalTemplate& xTemplate, bool bUpright ) const
    {
        return m_pxTemplate == &xTemplate && m_bUpright == bUpright;
    }

    const Mireo_DecalTemplate* m_pxTemplate;
    bool m_bUpright; // on trunks and posts
    size_t m_uNext;
    size_t m_uUsed;
    std::array<Mireo_DecalVertex, Mireo_Platform_Decal_System::RING_VERTICES> m_axVertices;
};

std::array<Mireo_DecalRing, Mireo_Platform_Decal_System::MAX_RINGS> s_axDecalRings;
size_t s_uDecalRings = 0;

// Both ends are doubled, so that the triangles between two polygons have no area.
void Mireo_DecalRing::Add( std::span<const Mireo_DecalVertex> axStrip )
{
    if ( m_uNext + axStrip.size() + 2 > m_axVertices.size() )
        m_uNext = 0;

    m_axVertices[m_uNext++] = axStrip.front();
    for ( const Mireo_DecalVertex& xVertex : axStrip )
        m_axVertices[m_uNext++] = xVertex;
    m_axVertices[m_uNext++] = axStrip.back();
    m_uUsed = std::max( m_uUsed, m_uNext );

    // What is left of a polygon that was overwritten in part shrinks to a point.
    for ( size_t u = m_uNext; u + 1 < m_uUsed && m_axVertices[u] != m_axVertices[u + 1]; ++u )
        m_axVertices[u] = axStrip.back();
}

std::span<Mireo_DecalRing> DecalRings_GetAll()
{
    return std::span( s_axDecalRings ).first( s_uDecalRings );
}

Mireo_DecalRing* DecalRings_Find( const Mireo_DecalTemplate& xTemplate, bool bUpright )
{
    const std::span axRings = DecalRings_GetAll();
    const auto xFound =
        std::ranges::find_if( axRings, [&]( const Mireo_DecalRing& xRing ) { return xRing.IsFor( xTemplate, bUpright ); } );
    return xFound != axRings.end() ? &*xFound : nullptr;
}

void DecalRings_LeaveOutWhatIsAside( const Mireo_CameraRecord& xCamera, bool bUpright )
{
    Mireo_RenderStates::SetAlphaTest( true );
    Mireo_Direct3D::D3DDevice->SetRenderState( D3DRS::CLEARREACH, std::bit_cast<uint32_t>( xCamera.m_fUprightReach ) );
    Mireo_Direct3D::D3DDevice->SetRenderState( D3DRS::CLEARDEPTH, std::bit_cast<uint32_t>( xCamera.m_fClearDepth ) );
    Mireo_Direct3D::D3DDevice->SetRenderState( D3DRS::ALPHAFUNC, bUpright ? D3DCMP_UPRIGHT : D3DCMP_COVER );
    Mireo_Direct3D::D3DDevice->SetRenderState( D3DRS::ALPHAREF, DECAL_LEAST_GROUND );
}

template <class Draw> void DecalRings_WithStates( int iTextureID, Draw&& fnDraw )
{
    const Mireo_EffectPass xPass( MireoBlend_MultiplyTwice, iTextureID, DECAL_FORMAT );
    Mireo_Direct3D::D3DDevice->SetRenderState( D3DRS::ZBIAS, DECAL_DEPTH_BIAS );
    fnDraw( xPass );
    Mireo_Direct3D::D3DDevice->SetRenderState( D3DRS::ZBIAS, 0 );
}
}

void Mireo_Platform_Decal_System::AddPolygon( std::span<const Mireo_DecalVertex> axStrip, const Mireo_DecalTemplate& xTemplate,
                                              bool bUpright )
{
    Mireo_DecalRing* pxRing = DecalRings_Find( xTemplate, bUpright );
    if ( !pxRing )
    {
        if ( !MIREO_VERIFY( s_uDecalRings < MAX_RINGS, "Too many decal templates" ) )
            return;
        pxRing = &s_axDecalRings[s_uDecalRings++];
        pxRing->m_pxTemplate = &xTemplate;
        pxRing->m_bUpright = bUpright;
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
            xPass.ForEachCamera( [&]( const Mireo_CameraRecord& xCamera ) {
                DecalRings_LeaveOutWhatIsAside( xCamera, xRing.m_bUpright );
                Mireo_Direct3D::D3DDevice->DrawPrimitiveUP( D3DPT::TriangleStrip, xRing.GetNumberOfTriangles(),
                                                            xRing.m_axVertices.data(), sizeof( Mireo_DecalVertex ) );
            } );
        } );
    }
}

void Mireo_Platform_Decal_System::WarmUp( int iTextureID )
{
    DecalRings_WithStates( iTextureID, []( const Mireo_EffectPass& xPass ) {
        for ( const bool bUpright : { false, true } )
        {
            DecalRings_LeaveOutWhatIsAside( {}, bUpright );
            xPass.WarmUp();
        }
    } );
}

std::span<const Mireo_DecalVertex> Mireo_Platform_Decal_System::GetStrip( const Mireo_DecalTemplate& xTemplate, bool bUpright )
{
    const Mireo_DecalRing* const pxRing = DecalRings_Find( xTemplate, bUpright );
    return pxRing ? std::span( pxRing->m_axVertices ).first( pxRing->m_uUsed ) : std::span<const Mireo_DecalVertex>();
}

int Mireo_Platform_Decal_System::GetNumberOfTriangles()
{
    int iTriangles = 0;
    for ( const Mireo_DecalRing& xRing : DecalRings_GetAll() )
        iTriangles += xRing.GetNumberOfTriangles();
    return iTriangles;
}
