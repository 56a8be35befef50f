#include "Rendering/Mireo_StripBuffers.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"
#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_Direct3D_Caps.h"
#include "Rendering/Mireo_Material_System.h"

namespace
{
D3DBufferPtr StripBuffers_Fill( D3DBufferPtr pxBuffer, std::span<const uint8_t> aucBytes )
{
    void* pMemory = pxBuffer ? pxBuffer->Lock( 0, 0, 0 ) : nullptr;
    if ( !MIREO_VERIFY( pMemory, "Failed to create a geometry buffer" ) )
        return nullptr;

    std::memcpy( pMemory, aucBytes.data(), aucBytes.size() );
    pxBuffer->Unlock();
    return pxBuffer;
}
}

Mireo_PartStrip Mireo_PartStrip::Read( Mireo_RecordCursor& xRecord )
{
    Mireo_PartStrip xStrip;
    xRecord.Field( xStrip.m_uNumberOfTriangles, xStrip.m_uStartVertexIndex, xStrip.m_iMaterialID, xStrip.m_uLowestVertexUsed,
                   xStrip.m_uNumberOfVertices );
    xStrip.m_iMaterialID = Mireo_Material_System::ConvertMaterialIndex( xStrip.m_iMaterialID );
    return xStrip;
}

void Mireo_PartStrip::Draw() const
{
    Mireo_Direct3D::D3DDevice->DrawIndexedPrimitive(
        D3DPT::TriangleStrip, static_cast<int>( m_uLowestVertexUsed ), static_cast<int>( m_uNumberOfVertices ),
        static_cast<int>( m_uStartVertexIndex ), static_cast<int>( m_uNumberOfTriangles ) );
}

Mireo_StripData::Mireo_StripData( Mireo_RecordCursor& xRecord, uint32_t uVertices, uint32_t uVertexSize, uint32_t uIndices )
    : m_aucVertices( xRecord.ReadBytes( size_t{ uVertices } * uVertexSize ) ),
      m_aucIndices( xRecord.ReadBytes( uIndices * sizeof( uint16_t ) ) ), m_uVertexSize( uVertexSize )
{
    bool bSound = !xRecord.HasFailed();
    for ( uint32_t uPlace = 0; bSound && uPlace < uIndices; ++uPlace )
        bSound = MIREO_VERIFY( GetIndex( uPlace ) < uVertices, "A strip's index names no vertex" );
    if ( !bSound )
        m_aucVertices = m_aucIndices = {};
}

void Mireo_StripData::CheckStrip( Mireo_PartStrip& xStrip ) const
{
    if ( xStrip.m_uNumberOfTriangles == 0 )
        return;

    const uint64_t uVerticesEnd = uint64_t{ xStrip.m_uLowestVertexUsed } + xStrip.m_uNumberOfVertices;
    const uint64_t uIndicesEnd = uint64_t{ xStrip.m_uStartVertexIndex } + xStrip.m_uNumberOfTriangles + 2;
    if ( !MIREO_VERIFY( uVerticesEnd <= GetNumberOfVertices(), "vertices out" ) ||
         !MIREO_VERIFY( uIndicesEnd <= GetNumberOfIndices(), "indices out" ) )
        xStrip.m_uNumberOfTriangles = 0;
}

Mireo_StripBuffers::Mireo_StripBuffers( const Mireo_StripData& xData, Use eUse )
    : m_iVertexSize( static_cast<int>( xData.m_uVertexSize ) )
{
    Direct3DDevice8* pxDevice = Mireo_Direct3D::D3DDevice.get();
    if ( !pxDevice || xData.m_aucVertices.empty() || xData.m_aucIndices.empty() )
        return;

    const bool bInSoftware = eUse == FOR_VERTEX_SHADERS && !Mireo_Direct3D_Caps::s_bHardwareVertexShaders;
    const uint32_t uUsage = D3DUSAGE_WRITEONLY | ( bInSoftware ? D3DUSAGE_SOFTWAREPROCESSING : 0 );
    const auto uVertexBytes = static_cast<uint32_t>( xData.m_aucVertices.size() );
    const auto uIndexBytes = static_cast<uint32_t>( xData.m_aucIndices.size() );
    m_pxVertexBuffer =
        StripBuffers_Fill( pxDevice->CreateVertexBuffer( uVertexBytes, uUsage, D3DPOOL::Managed ), xData.m_aucVertices );
    m_pxIndexBuffer =
        StripBuffers_Fill( pxDevice->CreateIndexBuffer( uIndexBytes, uUsage, D3DPOOL::Managed ), xData.m_aucIndices );
}

void Mireo_StripBuffers::Bind() const
{
    Mireo_Direct3D::D3DDevice->SetStreamSource( m_pxVertexBuffer, m_iVertexSize );
    Mireo_Direct3D::D3DDevice->SetIndices( m_pxIndexBuffer, 0 );
}

void Mireo_StripBuffers::Unbind()
{
    if ( Mireo_Direct3D::D3DDevice )
        Mireo_StripBuffers().Bind();
}
