/*
 * Draws the sky round the current camera: at choice a low dome with two drifting layers of one
 * texture, then a cube of six textured faces blended over it. LoadTextures has to run first, as it
 * fills the table of texture ids that both parts draw with. DrawForCurrentCamera sets the states
 * the two share and moves the world to the camera, so their vertices are built around the origin.
 * The cube's faces are made anew for each draw, while the dome is written into dynamic buffers
 * each time. The dome has to come before the cube, or it would cover the faces instead of showing
 * through them.
 */
#include "SpecialFX/Mireo_Platform_Skybox.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Timers.h"
#include "Rendering/D3DX8.h"
#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Colour.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_Direct3D_Shaders.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_RenderStates.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "Rendering/Mireo_Vertices.h"
#include "SpecialFX/Mireo_Skybox.h"
#include "SpecialFX/Mireo_SphereMesh.h"

#include <algorithm>
#include <numeric>

namespace
{
using States = Mireo_RenderStates;

// The cube moves with the camera and writes no depth, so its size doesn't show in the picture. It
// only has to fit between the near and far planes; its corners lie about 1732 away.
constexpr float SKY_HALF_SIZE = 1000.0f;

// The upper half of the sphere, flattened and sunk so that its rim lies below the horizon.
constexpr int DOME_VERTICES = Mireo_SphereMesh::NUMBER_OF_INDICES / 2;
constexpr float DOME_RADIUS = 40.0f;
constexpr float DOME_HEIGHT = 10.0f;
// A sphere vertex with z at 0.75 comes out level with the camera; one at 0 lies 7.5 above it and
// one at 1 lies 2.5 below.
constexpr float DOME_SHARE_BELOW_CAMERA = 0.75f;
// The alpha follows the square of a sine, so one fade in and out takes pi * 16, about 50 seconds.
constexpr float DOME_FADE_RATE = 1.0f / 16; // radians a second

// The members have to keep the order that FORMAT implies: position, diffuse, specular, texture
// coordinates. The device reads them by offset, not by name.
struct Mireo_SkyVertex
{
    static constexpr uint32_t FORMAT = D3DFVF_XYZ | D3DFVF_DIFFUSE | D3DFVF_SPECULAR | D3DFVF_TEX1;

    Mireo_Vector_3 m_xPosition;
    D3DCOLOR m_uColour;
    D3DCOLOR m_uSpecular;
    Mireo_Vector_2 m_xTextureCoordinates;
};
using Mireo_SkyFace = std::array<Mireo_SkyVertex, 4>;

// The one texture twice, the second time at half the size; each drifts by so many textures a second.
struct Mireo_DomeLayer
{
    Mireo_BlendMode m_eBlendMode;
    Mireo_Vector_2 m_xDrift, m_xSecondDrift;
};

// clang-format off
constexpr Mireo_Vector_3 s_axSkyCorners[] =
{
    { -1,  1, -1 }, { -1,  1, 1 }, { 1,  1, 1 }, { 1,  1, -1 },
    { -1, -1, -1 }, { -1, -1, 1 }, { 1, -1, 1 }, { 1, -1, -1 },
};
// Rows index s_axSkyCorners, and a row's number is also its texture's number in Sky_DrawCube. Row
// 0 is the top and row 5 the bottom; between them come the sides at z -1, x 1, z 1 and x -1.
constexpr int s_aaiSkyFaces[Mireo_Skybox::NUMBER_OF_FACES][4] =
{
    { 1, 0, 3, 2 }, { 0, 4, 7, 3 }, { 3, 7, 6, 2 }, { 2, 6, 5, 1 }, { 1, 5, 4, 0 }, { 4, 5, 6, 7 },
};
// Shared by all rows above, so the order of corners within a row decides how the picture lies. On
// the four sides v is 1 at the upper edge.
constexpr Mireo_Vector_2 s_axSkyTextureCorners[] = { { 1, 1 }, { 1, 0 }, { 0, 0 }, { 0, 1 } };

// A layer's place here is also the number of its vertex buffer. The opaque one has to come first,
// since the other is blended over it.
constexpr Mireo_DomeLayer s_axDomeLayers[Mireo_Direct3D::SKY_VERTEX_BUFFERS] =
{
    { MireoBlend_Opaque, { 1.0f / 128, -1.0f / 64 }, { -1.0f / 64,  -1.0f / 128 } },
    { MireoBlend_Alpha,  { 1.0f / 64,   0.0f      }, {  1.0f / 128,  1.0f / 128 } }, // fades in and out
};
// clang-format on

std::array<int, Mireo_Skybox::NUMBER_OF_TEXTURES> s_aiSkyTextures;

void Sky_SetAddressing( int iStage, D3DTEXTUREADDRESS eAddressing )
{
    Mireo_Direct3D::D3DDevice->SetTextureStageState( iStage, D3DTSS::ADDRESSU, eAddressing );
    Mireo_Direct3D::D3DDevice->SetTextureStageState( iStage, D3DTSS::ADDRESSV, eAddressing );
}

// ---- The cube

void Sky_MirrorFace( Mireo_SkyFace& axFace )
{
    // Corners 0 and 3, and 1 and 2, change places while their texture coordinates stay, which
    // mirrors the picture on the same square. Both x and z are swapped because the face may be
    // rotated already.
    for ( const auto& [iOne, iOther] : { std::pair{ 0, 3 }, { 1, 2 } } )
    {
        std::swap( axFace[iOne].m_xPosition.x, axFace[iOther].m_xPosition.x );
        std::swap( axFace[iOne].m_xPosition.z, axFace[iOther].m_xPosition.z );
    }
}

void Sky_OrientFace( Mireo_SkyFace& axFace, int iFace )
{
    // The second orientation wins if both flags are set; with neither, the faces stay as the
    // tables give them. Mirroring and turning over reverse the winding, which does no harm only
    // because culling is off.
    if ( Mireo_Skybox::s_bSecondFaceOrientation )
    {
        if ( iFace == Mireo_Skybox::FACE_MAX_X )
            Sky_MirrorFace( axFace );
    }
    else if ( Mireo_Skybox::s_bFirstFaceOrientation )
    {
        if ( iFace == Mireo_Skybox::FACE_BELOW )
            Sky_MirrorFace( axFace );
        if ( iFace == Mireo_Skybox::FACE_MAX_X || iFace == Mireo_Skybox::FACE_MAX_Z )
            for ( Mireo_SkyVertex& xVertex : axFace )
                xVertex.m_xPosition.y = -xVertex.m_xPosition.y;
    }
}

Mireo_SkyFace Sky_MakeFace( int iFace )
{
    const auto fnToUnit = []( float fChannel ) { return std::clamp( fChannel / 255.0f, 0.0f, 1.0f ); };
    const auto [fRed, fGreen, fBlue] = Mireo_Skybox::GetColour();
    const D3DCOLOR uColour = Mireo_Colour{ fnToUnit( fRed ), fnToUnit( fGreen ), fnToUnit( fBlue ), 1.0f }.ToARGB();
    // A turn about the vertical axis, in radians. At a quarter turn the corner at x 1000, z 1000
    // comes to x 1000, z -1000.
    const float fCos = std::cos( Mireo_Skybox::GetRotation() ), fSin = std::sin( Mireo_Skybox::GetRotation() );

    Mireo_SkyFace axFace;
    for ( size_t uCorner = 0; uCorner < axFace.size(); ++uCorner )
    {
        const auto [fX, fY, fZ] = s_axSkyCorners[s_aaiSkyFaces[iFace][uCorner]] * SKY_HALF_SIZE;
        axFace[uCorner] = { { fX * fCos + fZ * fSin, fY, fZ * fCos - fX * fSin }, uColour, 0, s_axSkyTextureCorners[uCorner] };
    }
    // Has to follow the loop, since it moves finished positions and leaves the texture coordinates
    // where they are.
    Sky_OrientFace( axFace, iFace );
    return axFace;
}

void Sky_DrawCube()
{
    Mireo_Direct3D_Shaders::SetFixedFunctionFormat( Mireo_SkyVertex::FORMAT );
    States::SetBlendMode( MireoBlend_Alpha );
    States::SetTextureCombineMode( MireoCombine_Default );
    // With wrapping, filtering at a face's border would mix in texels from the opposite edge and
    // show the cube's seams.
    Sky_SetAddressing( 0, D3DTADDRESS_CLAMP );

    // A face fills the picture, so its smaller levels would never show; choosing among them costs a third of its time.
    Mireo_Direct3D::D3DDevice->SetTextureStageState( 0, D3DTSS::MIPFILTER, D3DTEXF_NONE );
    for ( int iFace = 0; iFace < Mireo_Skybox::NUMBER_OF_FACES; ++iFace )
    {
        States::SetTexture( 0, s_aiSkyTextures[iFace] );
        // The face is a temporary that lives to the end of this statement. That is enough, because
        // DrawPrimitiveUP has taken the vertices when it returns.
        Mireo_Direct3D::D3DDevice->DrawPrimitiveUP( D3DPT::TriangleFan, 2, Sky_MakeFace( iFace ).data(),
                                                    sizeof( Mireo_SkyVertex ) );
    }
    Mireo_Direct3D::D3DDevice->SetTextureStageState( 0, D3DTSS::MIPFILTER, D3DTEXF_LINEAR );
    Sky_SetAddressing( 0, D3DTADDRESS_WRAP );
}

// ---- The dome

// Where a triangle crosses the texture's seam, its corners beyond it count on instead of starting anew.
Mireo_Vector_2 Dome_GetTextureCoordinates( int iVertex )
{
    // Corners of one triangle normally lie close together in y, so a gap this wide means the seam.
    // If the texture went round 3 times, corners at 2.9 and 0.1 would differ by 2.8, more than 2,
    // and the 0.1 would become 3.1.
    constexpr float fSEAM_GAP = Mireo_SphereMesh::TEXTURE_REPEATS * 2 / 3;
    const auto fnGet = [&xSphere = Mireo_SphereMesh::Get()]( int iPlace ) {
        return xSphere.m_axVertices[xSphere.m_ausIndices[iPlace]].m_xTextureCoordinates;
    };

    const int iFirst = iVertex - iVertex % 3;
    Mireo_Vector_2 xCoordinates = fnGet( iVertex );
    if ( std::max( { fnGet( iFirst ).y, fnGet( iFirst + 1 ).y, fnGet( iFirst + 2 ).y } ) - xCoordinates.y >= fSEAM_GAP )
        xCoordinates.y += Mireo_SphereMesh::TEXTURE_REPEATS;
    return xCoordinates;
}

// Writes one vertex for each index instead of sharing them, because a vertex at the seam needs
// different texture coordinates in different triangles.
void Dome_FillVertices( Mireo_EffectVertex* pxVertices, const Mireo_DomeLayer& xLayer )
{
    const Mireo_SphereMesh& xSphere = Mireo_SphereMesh::Get();
    const float fTime = Mireo_Timers::GetTotalGameTime();
    const float fFade = std::sin( fTime * DOME_FADE_RATE );
    const D3DCOLOR uAlpha = xLayer.m_eBlendMode == MireoBlend_Opaque ? 255 : static_cast<uint32_t>( 255 * fFade * fFade );

    for ( int iVertex = 0; iVertex < DOME_VERTICES; ++iVertex )
    {
        const auto [fX, fY, fZ] = xSphere.m_axVertices[xSphere.m_ausIndices[iVertex]].m_xPosition;
        const Mireo_Vector_2 xAtRest = Dome_GetTextureCoordinates( iVertex );
        // The sphere's z becomes the height and its y the depth. The second coordinates are
        // doubled, so that copy of the texture looks half as large.
        pxVertices[iVertex] = { { DOME_RADIUS * fX, DOME_HEIGHT * ( DOME_SHARE_BELOW_CAMERA - fZ ), DOME_RADIUS * fY },
                                {},
                                uAlpha << 24 | 0xFFFFFF,
                                { xAtRest + xLayer.m_xDrift * fTime, xAtRest * 2.0f + xLayer.m_xSecondDrift * fTime } };
    }
}

// Calls fnFill( Element* ) with room for one element a vertex.
template <class Element, class Fill> bool Dome_Refill( const D3DBufferPtr& pxBuffer, Fill&& fnFill )
{
    // Discarding gives fresh memory without waiting for the last frame's draw, but the old
    // contents are lost, so fnFill has to write all elements.
    void* pMemory = pxBuffer ? pxBuffer->Lock( 0, DOME_VERTICES * sizeof( Element ), D3DLOCK_DISCARD ) : nullptr;
    if ( !pMemory )
        return false;
    fnFill( static_cast<Element*>( pMemory ) );
    pxBuffer->Unlock();
    return true;
}

void Sky_DrawDome()
{
    Direct3DDevice8& xDevice = *Mireo_Direct3D::D3DDevice;
    Mireo_Direct3D::CreateSkyBuffers();
    const D3DBufferPtr& pxIndices = Mireo_Direct3D::GetSkyIndexBuffer();
    // The vertices are unshared, so the indices just count up from 0. If this buffer can't be
    // filled there is no dome, and the cube is still drawn.
    if ( !Dome_Refill<uint16_t>( pxIndices,
                                 []( uint16_t* pusIndices ) { std::iota( pusIndices, pusIndices + DOME_VERTICES, 0 ); } ) )
        return;

    Mireo_Direct3D_Shaders::SetFixedFunctionFormat( Mireo_EffectVertex::FORMAT );
    States::SetTexture( 0, s_aiSkyTextures[Mireo_Skybox::TEXTURE_DOME] );
    States::SetTexture( 1, s_aiSkyTextures[Mireo_Skybox::TEXTURE_DOME] );
    States::SetTextureCombineMode( MireoCombine_TwoTextures );
    xDevice.SetTextureStageState( 1, D3DTSS::COLOROP, D3DTOP_ADD );
    // Stage 0 isn't set here; it relies on Sky_DrawCube having put wrapping back. The drift runs
    // far past 1, so both stages need it.
    Sky_SetAddressing( 1, D3DTADDRESS_WRAP );
    xDevice.SetIndices( pxIndices, 0 );

    for ( int iBuffer = 0; const Mireo_DomeLayer& xLayer : s_axDomeLayers )
    {
        // The count goes up before anything can fail, so a skipped layer doesn't shift the next
        // one to the wrong buffer.
        const D3DBufferPtr& pxVertices = Mireo_Direct3D::GetSkyVertexBuffer( iBuffer++ );
        if ( !Dome_Refill<Mireo_EffectVertex>( pxVertices,
                                               [&]( Mireo_EffectVertex* pxOut ) { Dome_FillVertices( pxOut, xLayer ); } ) )
            continue;
        States::SetBlendMode( xLayer.m_eBlendMode );
        xDevice.SetStreamSource( pxVertices, sizeof( Mireo_EffectVertex ) );
        xDevice.DrawIndexedPrimitive( D3DPT::TriangleList, 0, DOME_VERTICES, 0, DOME_VERTICES / 3 );
    }
}
}

void Mireo_Platform_Skybox::LoadTextures()
{
    for ( int iTexture = 0; int& iTextureID : s_aiSkyTextures )
    {
        const std::string& xName = Mireo_Skybox::GetTextureName( static_cast<Mireo_Skybox::Texture>( iTexture++ ) );
        iTextureID = Mireo_TextureManagement::FindOrAddTexture( xName.c_str(), Mireo_TextureManagement::GetLoadGroup() );
    }
    // All textures are asked for before this one call, and only afterwards can the loop below tell
    // which of them failed.
    Mireo_TextureManagement::LoadTextures();

    for ( int& iTextureID : s_aiSkyTextures )
    {
        // The exchange passes the old id on for removal and leaves none in the table, so no later
        // draw uses a removed texture.
        if ( !Mireo_TextureManagement::IsTextureLoaded( iTextureID ) )
            Mireo_TextureManagement::RemoveTexture( std::exchange( iTextureID, MIREO_TEXTURE_NONE ) );
    }
}

void Mireo_Platform_Skybox::DrawForCurrentCamera()
{
    Mireo_PlatformRender::SetupCamera();
    const auto [fX, fY, fZ] = Mireo_Camera::GetCurrentCamera().m_xPosition;
    Mireo_Direct3D::D3DDevice->SetTransform( D3DTS::World, D3DXMatrixTranslation( fX, fY, fZ ) );
    States::SetCullMode( MireoCull_None );
    // The sky leaves no depth behind, so whatever is drawn later isn't hidden by it, however near
    // the dome lies.
    States::SetDepthWrite( false );
    States::SetAlphaTest( false );
    States::SetLighting( false );

    if ( Mireo_Skybox::s_bDomeLayer )
        Sky_DrawDome();
    Sky_DrawCube();

    // Only the world transform and depth writing are put back here. Culling, alpha test and
    // lighting stay off for whoever draws next.
    Mireo_Direct3D::D3DDevice->SetTransform( D3DTS::World, D3DMATRIX_IDENTITY );
    States::SetDepthWrite( true );
}
