// Screen quads wait in eight batches, one for each pair of texture and blend mode. A batch is drawn when it is full, when a ninth
// pair needs its place, or when a caller flushes.

#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_Direct3D_Shaders.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_RenderStates.h"
#include "Rendering/Mireo_ScreenQuad.h"
#include "Rendering/Mireo_Vertices.h"

#include <algorithm>
#include <array>

// A vertex count of 0 marks the batch as free, and its texture and blend mode then mean nothing.
// While quads wait, the vertex buffer stays locked, so it must be unlocked before it is drawn from
// or released.
struct Mireo_QuadBatch
{
    int m_iVertexCount = 0;
    D3DBufferPtr m_pxVertexBuffer;
    int m_iTextureID = MIREO_TEXTURE_NONE;
    Mireo_BlendMode m_eBlendMode = MireoBlend_Opaque;
    Mireo_ScreenVertex* m_pxLockedVertices = nullptr; // locked from the first quad until the flush
};

namespace
{
constexpr int QUAD_BATCHES = 8;
constexpr int QUADS_PER_BATCH = 256;
// With four corners to a quad this is 1024 vertices, so the highest index, 1023, fits easily into
// 16 bits.
constexpr int QUAD_BATCH_VERTICES = QUADS_PER_BATCH * Mireo_ScreenQuad::iCORNERS;
constexpr uint16_t QUAD_INDICES[] = { 0, 1, 2, 2, 3, 0 };
// The same for all corners, so the texture runs evenly across the quad.
constexpr float QUAD_RHW = 1000.0f;

std::array<Mireo_QuadBatch, QUAD_BATCHES> s_axQuadBatches;
D3DBufferPtr s_pxQuadIndices;

void FillQuadIndices( D3DBuffer& xBuffer )
{
    auto* pusIndex = static_cast<uint16_t*>( xBuffer.Lock( 0, 0, D3DLOCK_DISCARD ) );
    if ( !pusIndex )
        return;
    // Every batch shares these indices, as they depend only on a quad's place in its batch: quad 2
    // gets 8, 9, 10, 10, 11, 8.
    for ( int iQuad = 0; iQuad < QUADS_PER_BATCH; ++iQuad )
        for ( const uint16_t usCorner : QUAD_INDICES )
            *pusIndex++ = static_cast<uint16_t>( iQuad * Mireo_ScreenQuad::iCORNERS + usCorner );
    xBuffer.Unlock();
}

// The batch that comes back may be empty, and then AddQuadToBatch has to start it before writing
// to it.
Mireo_QuadBatch& FindQuadBatch( const Mireo_ScreenQuad& xQuad )
{
    for ( Mireo_QuadBatch& xBatch : s_axQuadBatches )
        if ( xBatch.m_iVertexCount == 0 ||
             ( xBatch.m_iTextureID == xQuad.m_iTextureID && xBatch.m_eBlendMode == xQuad.m_eBlendMode ) )
            return xBatch;

    // All eight hold quads of other pairs by now. Giving up the fullest gets the most quads out of
    // the extra draw call.
    Mireo_QuadBatch& xFullest = *std::ranges::max_element( s_axQuadBatches, {}, &Mireo_QuadBatch::m_iVertexCount );
    Mireo_Direct3D::FlushQuadBatch( xFullest );
    return xFullest;
}

// False without a device.
bool StartQuadBatch( Mireo_QuadBatch& xBatch, const Mireo_ScreenQuad& xQuad )
{
    if ( !xBatch.m_pxVertexBuffer )
        return false;
    xBatch.m_iTextureID = xQuad.m_iTextureID;
    xBatch.m_eBlendMode = xQuad.m_eBlendMode;
    // Discarding gives fresh memory when the device is still reading the vertices of the last
    // flush, so the lock needn't wait. If it fails, the count stays 0 and the batch remains free.
    xBatch.m_pxLockedVertices = static_cast<Mireo_ScreenVertex*>( xBatch.m_pxVertexBuffer->Lock( 0, 0, D3DLOCK_DISCARD ) );
    return xBatch.m_pxLockedVertices != nullptr;
}
}

void Mireo_Direct3D::CreateQuadBuffers()
{
    // Lets this be called again when buffers exist; whatever was queued in them is lost.
    ReleaseQuadBuffers();

    // Buffers in the default pool don't survive a device reset: they must be released before it
    // and made again after it.
    constexpr uint32_t uUsage = D3DUSAGE_WRITEONLY | D3DUSAGE_DYNAMIC;
    s_pxQuadIndices = D3DDevice->CreateIndexBuffer( QUADS_PER_BATCH * sizeof( QUAD_INDICES ), uUsage, D3DPOOL::Default );
    if ( !s_pxQuadIndices )
        return;
    FillQuadIndices( *s_pxQuadIndices );
    for ( Mireo_QuadBatch& xBatch : s_axQuadBatches )
        xBatch.m_pxVertexBuffer =
            D3DDevice->CreateVertexBuffer( QUAD_BATCH_VERTICES * sizeof( Mireo_ScreenVertex ), uUsage, D3DPOOL::Default );
}

void Mireo_Direct3D::ReleaseQuadBuffers()
{
    // The index buffer stands for the whole set: without it there is nothing to release, and the
    // device, which may be null then, isn't touched. With it, the device must still be alive.
    if ( !s_pxQuadIndices )
        return;

    // The device holds on to what was drawn from last.
    D3DDevice->SetStreamSource( nullptr, 0 );
    D3DDevice->SetIndices( nullptr, 0 );
    for ( Mireo_QuadBatch& xBatch : s_axQuadBatches )
    {
        if ( xBatch.m_pxLockedVertices )
            xBatch.m_pxVertexBuffer->Unlock();
        // Drops the waiting quads, the buffer and the pair in one go, which leaves the batch free.
        xBatch = {};
    }
    s_pxQuadIndices.reset();
}

void Mireo_Direct3D::AddQuadToBatch( const Mireo_ScreenQuad& xQuad )
{
    Mireo_QuadBatch& xBatch = FindQuadBatch( xQuad );
    // Without a buffer or a lock the quad is dropped silently.
    if ( xBatch.m_iVertexCount == 0 && !StartQuadBatch( xBatch, xQuad ) )
        return;

    // The corners go in by number, the order that QUAD_INDICES counts on. They are copied, so the
    // caller may reuse its quad at once.
    for ( int i = 0; i < Mireo_ScreenQuad::iCORNERS; ++i )
        xBatch.m_pxLockedVertices[xBatch.m_iVertexCount++] = { xQuad.m_afX[i],       xQuad.m_afY[i], 0.0f,          QUAD_RHW,
                                                               xQuad.m_auColours[0], xQuad.m_afU[i], xQuad.m_afV[i] };
    // Flushing as soon as the 256th quad is in means that a batch found by the next call has room
    // for four more vertices.
    if ( xBatch.m_iVertexCount == QUAD_BATCH_VERTICES )
        FlushQuadBatch( xBatch );
}

void Mireo_Direct3D::FlushQuadBatch( Mireo_QuadBatch& xBatch )
{
    Mireo_RenderStates::SetCullMode( MireoCull_None );
    if ( xBatch.m_iVertexCount == 0 )
        return;

    // The device can't draw from a buffer that is still locked.
    xBatch.m_pxVertexBuffer->Unlock();
    xBatch.m_pxLockedVertices = nullptr;

    Mireo_Direct3D_Shaders::SetFixedFunctionFormat( Mireo_ScreenVertex::FORMAT );
    Mireo_RenderStates::SetTextureCombineMode( MireoCombine_Default ); // a batch can fill up right after any 3D pass
    Mireo_RenderStates::SetTexture( 0, xBatch.m_iTextureID );
    Mireo_RenderStates::SetBlendMode( xBatch.m_eBlendMode );
    D3DDevice->SetStreamSource( xBatch.m_pxVertexBuffer, sizeof( Mireo_ScreenVertex ) );
    D3DDevice->SetIndices( s_pxQuadIndices, 0 );
    // Four vertices make two triangles, hence half the count: 3 quads are 12 vertices and 6
    // triangles.
    D3DDevice->DrawIndexedPrimitive( D3DPT::TriangleList, 0, xBatch.m_iVertexCount, 0, xBatch.m_iVertexCount / 2 );
    // Frees the batch for any pair; its buffer is kept for the next start.
    xBatch.m_iVertexCount = 0;
}

// Batches are drawn in array order, not in the order their quads were added. Only quads within one
// batch keep their order, so a caller that needs one pair on top of another must flush in between.
void Mireo_Direct3D::FlushAllQuadBatches()
{
    Mireo_RenderStates::SetTextureCombineMode( MireoCombine_Default );
    for ( Mireo_QuadBatch& xBatch : s_axQuadBatches )
        FlushQuadBatch( xBatch );
}

void Mireo_PlatformRender::DrawScreenQuad( Mireo_ScreenQuad& xQuad, bool bClearFlags )
{
    Mireo_Direct3D::AddQuadToBatch( xQuad );
    if ( bClearFlags )
        xQuad.m_bCornerColours = xQuad.m_bRectangle = false;
}

void Mireo_PlatformRender::FlushScreenQuads()
{
    Mireo_Direct3D::FlushAllQuadBatches();
}
