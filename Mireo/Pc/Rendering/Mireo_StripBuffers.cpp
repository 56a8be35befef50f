#include "Rendering/Mireo_StripBuffers.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"
#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_Direct3D_Caps.h"
#include "Rendering/Mireo_Material_System.h"

namespace
{
D3DBufferPtr StripBuffers_Fill( D3DBufferPtr pxBuffer, const void* pContents, uint32_t uBytes )
{
    void* pMemory = pxBuffer ? pxBuffer->Lock( 0, 0, 0 ) : nullptr;
    if ( !MIREO_VERIFY( pMemory, "Failed to create a geometry buffer" ) )
        return nullptr;

    std::memcpy( pMemory, pContents, uBytes );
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
        D3DPT::TriangleList, static_cast<int>( m_uLowestVertexUsed ), static_cast<int>( m_uNumberOfVertices ),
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

bool Mireo_StripData::Holds( const Mireo_PartStrip& xStrip ) const
{
    const uint64_t uVerticesEnd = uint64_t{ xStrip.m_uLowestVertexUsed } + xStrip.m_uNumberOfVertices;
    const uint64_t uIndicesEnd = uint64_t{ xStrip.m_uStartVertexIndex } + xStrip.m_uNumberOfTriangles + 2;
    return MIREO_VERIFY( uVerticesEnd <= GetNumberOfVertices(), "vertices out" ) &&
           MIREO_VERIFY( uIndicesEnd <= GetNumberOfIndices(), "indices out" );
}

uint32_t Mireo_StripData::AddToList( Mireo_PartStrip& xStrip )
{
    const uint32_t uTriangles = xStrip.m_uNumberOfTriangles > 0 && Holds( xStrip ) ? xStrip.m_uNumberOfTriangles : 0;
    const size_t uFirst = m_ausList.size();
    for ( uint32_t u = 0; u < uTriangles; ++u )
    {
        const uint32_t uPlace = xStrip.m_uStartVertexIndex + u, uOdd = u % 2; // every second one runs the other way round
        const uint16_t usA = GetIndex( uPlace ), usB = GetIndex( uPlace + 1 + uOdd ), usC = GetIndex( uPlace + 2 - uOdd );
        if ( usA != usB && usB != usC && usC != usA )
            m_ausList.insert( m_ausList.end(), { usA, usB, usC } );
    }
    xStrip.m_uStartVertexIndex = static_cast<uint32_t>( uFirst );
    xStrip.m_uNumberOfTriangles = static_cast<uint32_t>( ( m_ausList.size() - uFirst ) / 3 );
    return uTriangles;
}

Mireo_StripBuffers::Mireo_StripBuffers( const Mireo_StripData& xData, Use eUse )
    : m_iVertexSize( static_cast<int>( xData.m_uVertexSize ) )
{
    Direct3DDevice8* pxDevice = Mireo_Direct3D::D3DDevice.get();
    if ( !pxDevice || xData.m_aucVertices.empty() || xData.m_ausList.empty() )
        return;

    const bool bInSoftware = eUse == FOR_VERTEX_SHADERS && !Mireo_Direct3D_Caps::s_bHardwareVertexShaders;
    const uint32_t uUsage = D3DUSAGE_WRITEONLY | ( bInSoftware ? D3DUSAGE_SOFTWAREPROCESSING : 0 );
    const auto uVertexBytes = static_cast<uint32_t>( xData.m_aucVertices.size() );
    const auto uIndexBytes = static_cast<uint32_t>( xData.m_ausList.size() * sizeof( uint16_t ) );
    m_pxVertexBuffer = StripBuffers_Fill( pxDevice->CreateVertexBuffer( uVertexBytes, uUsage, D3DPOOL::Managed ),
                                          xData.m_aucVertices.data(), uVertexBytes );
    m_pxIndexBuffer = StripBuffers_Fill( pxDevice->CreateIndexBuffer( uIndexBytes, uUsage, D3DPOOL::Managed ),
                                         xData.m_ausList.data(), uIndexBytes );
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
