// Lines, panes and single triangles, drawn at once from the caller's memory; and the hardware cursor.

#include "Core/Mireo_Assert.h"
#include "Rendering/D3DX8.h"
#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_Direct3D_Shaders.h"
#include "Rendering/Mireo_Platform_Texture.h"
#include "Rendering/Mireo_Primitives.h"
#include "Rendering/Mireo_RenderStates.h"
#include "Rendering/Mireo_Vertices.h"

namespace
{
// Both ends of a line get the same value, so nothing along it is bent by perspective.
constexpr float LINE_RHW = 1000000.0f;
constexpr int HARDWARE_CURSOR_SIZE = 32; // pixels each way

// Shared by every draw here. It leaves alpha blending on; of its callers only
// DrawTexturedRectangle3D puts the blend mode back to opaque.
void SetUpBlendedDraw( uint32_t uFormat, int iTextureID )
{
    Mireo_Direct3D_Shaders::SetFixedFunctionFormat( uFormat );
    Mireo_RenderStates::SetTextureCombineMode( MireoCombine_Default );
    Mireo_RenderStates::SetTexture( 0, iTextureID );
    Mireo_RenderStates::SetBlendMode( MireoBlend_Alpha );
}

// The stride is the size of Vertex, so its FORMAT must describe exactly that layout.
template <class Vertex> void DrawImmediateLine( const Vertex& xFrom, const Vertex& xTo )
{
    // The draw reads its vertices from one block of memory, and the two ends may lie apart.
    const Vertex axEnds[] = { xFrom, xTo };
    SetUpBlendedDraw( Vertex::FORMAT, MIREO_TEXTURE_NONE );
    Mireo_Direct3D::D3DDevice->DrawPrimitiveUP( D3DPT::LineList, 1, axEnds, sizeof( Vertex ) );
}

Mireo_EffectVertex MakeEffectVertex( const Mireo_Vector_3& xPosition, uint32_t uColour, const Mireo_Vector_2& xCoordinates )
{
    return { xPosition, {}, uColour, { xCoordinates, {} } };
}

void DrawEffectVertices( D3DPT eType, std::span<const Mireo_EffectVertex> axVertices, std::span<const uint16_t> ausIndices )
{
    // The index count sets the number of primitives: the 8 indices of an outline make 4 lines, 12
    // indices make 4 triangles.
    const int iPrimitives = static_cast<int>( ausIndices.size() ) / ( eType == D3DPT::LineList ? 2 : 3 );
    Mireo_Direct3D::D3DDevice->DrawIndexedPrimitiveUP( eType, 0, static_cast<int>( axVertices.size() ), iPrimitives,
                                                       ausIndices.data(), axVertices.data(), sizeof( Mireo_EffectVertex ) );
}
}

void Mireo_Direct3D::DrawLine2D( float fX1, float fY1, float fX2, float fY2, uint32_t uColour )
{
    DrawImmediateLine<Mireo_ScreenLineVertex>( { fX1, fY1, 0.0f, LINE_RHW, uColour }, { fX2, fY2, 0.0f, LINE_RHW, uColour } );
}

void Mireo_Direct3D::DrawLine2DPoints( const Mireo_Vector_2& xFrom, const Mireo_Vector_2& xTo, uint32_t uColour )
{
    DrawLine2D( xFrom.x, xFrom.y, xTo.x, xTo.y, uColour );
}

void Mireo_Direct3D::DrawLine3D( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo, uint32_t uColour )
{
    DrawImmediateLine<Mireo_LineVertex>( { xFrom, uColour }, { xTo, uColour } );
}

void Mireo_Direct3D::DrawTexturedRectangle3D( const Mireo_Rectangle3D& xRectangle, uint32_t uColour, int iTextureID,
                                              const float* pfUs, const float* pfVs, bool bOutline )
{
    // Corner numbers are bits: 1 adds the width, 2 adds the height. So 0 is the origin, 3 the
    // corner opposite, and the outline runs 0, 1, 3, 2 and back to 0.
    static constexpr uint16_t ausOutline[] = { 0, 1, 1, 3, 3, 2, 2, 0 };
    static constexpr uint16_t ausBothFaces[] = { 0, 1, 2, 1, 3, 2, 0, 2, 1, 1, 2, 3 };

    // Written as a negated test so that a NaN size is turned away along with zero and negative
    // ones.
    if ( !( xRectangle.m_fWidth > 0.0f && xRectangle.m_fHeight > 0.0f ) )
        return;

    // Without a texture the coordinate arrays are never read and may be null.
    const bool bTextured = iTextureID != MIREO_TEXTURE_NONE && MIREO_VERIFY( pfUs && pfVs, "" );
    Mireo_EffectVertex axCorners[4];
    for ( int i = 0; i < 4; ++i )
    {
        // The offset lies in the rectangle's own plane; the orientation turns it and the origin
        // moves it. A rectangle 4 wide and 2 high has corner 3 at (4, 2, 0) before that. The
        // caller's coordinates follow the same numbering.
        const Mireo_Vector_3 xOffset = { i & 1 ? xRectangle.m_fWidth : 0.0f, i & 2 ? xRectangle.m_fHeight : 0.0f, 0.0f };
        const Mireo_Vector_2 xCoordinates = bTextured ? Mireo_Vector_2{ pfUs[i], pfVs[i] } : Mireo_Vector_2{};
        axCorners[i] = MakeEffectVertex( xRectangle.m_xOrigin + xRectangle.m_xOrientation * xOffset, uColour, xCoordinates );
    }

    SetUpBlendedDraw( Mireo_EffectVertex::FORMAT, iTextureID );
    Mireo_RenderStates::SetCullMode( MireoCull_None );
    // A blended pane that wrote depth would hide whatever is drawn behind it later.
    Mireo_RenderStates::SetDepthWrite( false );
    // The corners are in world space already, so a world matrix left by an earlier draw would move
    // them twice. The identity stays set afterwards; view and projection are used as they stand.
    D3DDevice->SetTransform( D3DTS::World, D3DMATRIX_IDENTITY );
    if ( bOutline )
        DrawEffectVertices( D3DPT::LineList, axCorners, ausOutline );
    else
        DrawEffectVertices( D3DPT::TriangleList, axCorners, ausBothFaces );
    // Only the blend mode and depth writing are put back. The cull mode, the texture and the world
    // transform stay as set here.
    Mireo_RenderStates::SetBlendMode( MireoBlend_Opaque );
    Mireo_RenderStates::SetDepthWrite( true );
}

void Mireo_Direct3D::DrawDoubleSidedTriangle( const Mireo_TexturedTriangle& xTriangle, int iTextureID, uint32_t uColour )
{
    // The second triangle is the first with its winding reversed. With culling on, one of the two
    // survives from either side, so the cull mode needn't be touched.
    static constexpr uint16_t ausBothFaces[] = { 0, 1, 2, 0, 2, 1 };

    Mireo_EffectVertex axCorners[3];
    for ( int i = 0; i < 3; ++i )
        axCorners[i] = MakeEffectVertex( xTriangle.m_axCorners[i], uColour, { xTriangle.m_afU[i], xTriangle.m_afV[i] } );
    SetUpBlendedDraw( Mireo_EffectVertex::FORMAT, iTextureID );
    DrawEffectVertices( D3DPT::TriangleList, axCorners, ausBothFaces );
}

void Mireo_Direct3D::SetHardwareCursor( float fHotSpotX, float fHotSpotY, int iTextureID )
{
    // An ID without a texture leaves the cursor as it was, and so does a picture that can't be
    // made or filled below.
    const D3DTexturePtr& pxTexture = Mireo_Platform_Texture::Get( iTextureID );
    if ( !pxTexture )
        return;

    const D3DSurfacePtr pxPicture = D3DDevice->CreateImageSurface( HARDWARE_CURSOR_SIZE, HARDWARE_CURSOR_SIZE, D3DFMT::A8R8G8B8 );
    if ( !pxPicture || D3DXLoadSurfaceFromSurface( pxPicture, pxTexture->GetSurfaceLevel( 0 ) ) != D3DResult::Ok )
        return;
    // The casts cut off the fraction: a hot spot at 7.9 becomes pixel 7.
    D3DDevice->SetCursorProperties( static_cast<int>( fHotSpotX ), static_cast<int>( fHotSpotY ), pxPicture );
    // Shown only once the picture is set, so a failure above never turns the cursor on.
    D3DDevice->ShowCursor( true );
}
