// The drawing of particles.

#include "SpecialFX/Mireo_Extended_Particle_System.h"

#include "Camera/Mireo_Camera.h"
#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_Direct3D_Shaders.h"
#include "Rendering/Mireo_RenderStates.h"
#include "Rendering/Mireo_Vertices.h"
#include "SpecialFX/Mireo_Extended_Particle_Generator_Template.h"

#include <algorithm>
#include <bit>

namespace
{
using Particle = Mireo_Extended_Particle;
using States = Mireo_RenderStates;

constexpr int QUAD_CORNERS = 4, QUAD_TRIANGLES = 2;
// The most quads one batch can hold. DrawSortedParticles relies on its caller for this limit.
constexpr int MAX_QUADS = Mireo_Extended_Particle_System::MAX_DRAWN;

constexpr float STRETCH_FULL_FROM_DEPTH = 5.0f; // metres; nearer ones are stretched less, or they would cross the screen
constexpr float STRETCH_LEAST_SPEED = 0.0001f;

// Two triangles for each quad, which share the edge from corner 0 to corner 2: quad 1 gets 4, 5,
// 6, 4, 6, 7. With 16-bit indices there can be 16384 quads at most, or the corner numbers would
// wrap.
constexpr auto s_ausQuadIndices = [] {
    std::array<uint16_t, MAX_QUADS* QUAD_TRIANGLES* 3> ausIndices = {};
    for ( int iQuad = 0, iIndex = 0; iQuad < MAX_QUADS; ++iQuad )
    {
        for ( const int iCorner : { 0, 1, 2, 0, 2, 3 } )
            ausIndices[iIndex++] = static_cast<uint16_t>( iQuad * QUAD_CORNERS + iCorner );
    }
    return ausIndices;
}();

Mireo_EffectVertex s_axQuadVertices[MAX_QUADS * QUAD_CORNERS];
bool s_bAlphaTestBeforeParticles = false;

// From a quad's middle to its right and to its lower edge.
struct Quad_Axes
{
    Quad_Axes Turned( float fCosine, float fSine ) const
    {
        // Turns both axes within their plane. A cosine of 0 and a sine of 1 make the old down the
        // new across, and the old across, negated, the new down.
        return { m_xAcross * fCosine + m_xDown * fSine, m_xDown * fCosine - m_xAcross * fSine };
    }

    Mireo_Vector_3 m_xAcross, m_xDown;
};

Quad_Axes Quad_Stretch( const Quad_Axes& xFacing, const Particle& xParticle, const Mireo_CameraRecord& xCamera )
{
    const Mireo_Vector_3 xPlace = xCamera.ToCameraSpace( xParticle.m_xPosition );
    const Mireo_Vector_3 xVelocity = xCamera.m_xOrientation.InverseRotate( xParticle.m_xVelocity );
    // The motion of x / z on the screen, scaled back by the depth, so that it is a speed in world
    // units. Sideways motion of 2 straight ahead gives 2 * 10 / 10 = 2 at depth 10, but 2 * 2.5 /
    // 5 = 1 at depth 2.5.
    Mireo_Vector_2 xOnScreen =
        Mireo_Vector_2{ xVelocity.x * xPlace.z - xVelocity.z * xPlace.x, xVelocity.y * xPlace.z - xVelocity.z * xPlace.y } /
        std::max( xPlace.z, STRETCH_FULL_FROM_DEPTH );
    const float fSpeed = xOnScreen.Normalise();
    // What moves along the line of sight has no direction on the screen to turn to, so the quad
    // keeps facing the camera.
    if ( fSpeed <= STRETCH_LEAST_SPEED )
        return xFacing;

    // The components of a unit vector are the cosine and sine of its angle, so across comes to lie
    // along the motion without any trigonometry.
    Quad_Axes xAxes = xFacing.Turned( xOnScreen.x, xOnScreen.y );
    // Only the length along the motion grows, not the width: a speed of 3 and a factor of 0.5 make
    // it 2.5 times as long. The template keeps the factor as the bits of a float in an integer
    // field.
    xAxes.m_xAcross *= 1.0f + fSpeed * std::bit_cast<float>( xParticle.m_pxTemplate->m_uStretchOrAngles );
    return xAxes;
}

// For a size of 1.
Quad_Axes Quad_GetAxes( const Particle& xParticle, const Mireo_CameraRecord& xCamera )
{
    Quad_Axes xAxes = { xCamera.m_xOrientation.GetColumn( 0 ), xCamera.m_xOrientation.GetColumn( 1 ) };
    // The motion alone decides how these lie, so the upright, flat and rotating flags have no
    // effect on them.
    if ( xParticle.HasFlag( Particle::FLAG_STRETCHED ) )
        return Quad_Stretch( xAxes, xParticle, xCamera );

    if ( xParticle.HasFlag( Particle::FLAG_UPRIGHT ) )
        xAxes.m_xDown = { 0.0f, 1.0f, 0.0f };
    else if ( xParticle.HasFlag( Particle::FLAG_FLAT ) )
        xAxes.m_xDown = xCamera.m_xOrientation.GetColumn( 2 ).Horizontal().Normalised();
    if ( !xParticle.HasFlag( Particle::FLAG_ROTATES ) )
        return xAxes;

    // Each camera has its own angle for the particle, so the right camera must be current when the
    // quad is filled.
    const float fAngle = xParticle.m_ausAngles[Mireo_Camera::GetCurrentCameraIndex()] / Particle::ANGLE_UNITS_PER_RADIAN;
    return xAxes.Turned( std::cos( fAngle ), std::sin( fAngle ) );
}

void Quad_Fill( Mireo_EffectVertex* pxCorners, const Particle& xParticle )
{
    // In order round the quad, as s_ausQuadIndices expects. The same numbers pick the place within
    // the texture frame and, less 0.5, the place around the middle.
    constexpr Mireo_Vector_2 s_axCorners[QUAD_CORNERS] = { { 0, 0 }, { 1, 0 }, { 1, 1 }, { 0, 1 } };

    const auto& axFrames = xParticle.m_pxTemplate->m_axFrames;
    // A frame number past the end shows the last frame: with 4 frames, number 6 becomes 3.
    const Mireo_FrameRectangle& xFrame = axFrames[std::min<size_t>( xParticle.m_iFrame, axFrames.size() - 1 )];
    const Quad_Axes xAxes = Quad_GetAxes( xParticle, Mireo_Camera::GetCurrentCamera() );
    // The size is half an edge: with 0.1 the edge is 0.2, and the corners lie 0.1 from the middle
    // along each axis.
    const float fEdge = 2.0f * xParticle.GetSize();
    const D3DCOLOR uColour = xParticle.GetColour();
    for ( const auto [fX, fY] : s_axCorners )
    {
        Mireo_EffectVertex& xVertex = *pxCorners++;
        xVertex.m_xPosition = xParticle.m_xPosition + ( xAxes.m_xAcross * ( fX - 0.5f ) + xAxes.m_xDown * ( fY - 0.5f ) ) * fEdge;
        xVertex.m_uColour = uColour;
        xVertex.m_axTextureCoordinates[0] = { xFrame.m_fLeft + xFrame.m_fWidth * fX, xFrame.m_fTop + xFrame.m_fHeight * fY };
    }
}
}

void Mireo_Extended_Particle_System::WarmUp()
{
    const Mireo_Extended_Particle_Generator_Template xTemplate;
    const Mireo_CameraRecord& xCamera = Mireo_Camera::GetCurrentCamera();
    Particle xParticle;
    xParticle.m_pxTemplate = &xTemplate;
    xParticle.m_iTextureIndex = GetInstance().GetTextureID();
    // One unit ahead of the camera, so that the quad is in view.
    xParticle.m_xPosition = xCamera.m_xPosition + xCamera.m_xOrientation.GetColumn( 2 );
    xParticle.m_fStartSize = 0.1f;

    BeginRender();
    for ( const Mireo_BlendMode eBlendMode : { MireoBlend_Alpha, MireoBlend_Additive } )
    {
        xParticle.m_eBlendMode = eBlendMode;
        DrawSortedParticles( std::array{ &xParticle } );
    }
    EndRender();
}

void Mireo_Extended_Particle_System::BeginRender()
{
    // Set once for all batches, so DrawSortedParticles has to be called between BeginRender and
    // EndRender. The alpha test is kept in a single static, so these pairs can't be nested.
    Mireo_Direct3D_Shaders::SetFixedFunctionFormat( Mireo_EffectVertex::FORMAT );
    States::SetTextureCombineMode( MireoCombine_Default );
    States::SetDepthWrite( false );
    States::SetCullMode( MireoCull_None );
    States::SetLighting( false );

    // The test would give thin smoke an edge.
    s_bAlphaTestBeforeParticles = States::GetAlphaTest();
    States::SetAlphaTest( false );
}

// Neighbours of the same texture and blend mode share a draw.
void Mireo_Extended_Particle_System::DrawSortedParticles( std::span<Mireo_Extended_Particle* const> apxParticles )
{
    // The first particle of a run matches itself, so each round takes at least one and the loop
    // moves on. Only neighbours are joined, which keeps the sorted order: textures A, A, B, A make
    // three draws.
    for ( auto xNext = apxParticles.begin(); xNext != apxParticles.end(); )
    {
        const Particle& xFirst = **xNext;
        int iQuads = 0;
        for ( ; xNext != apxParticles.end() && ( *xNext )->m_iTextureIndex == xFirst.m_iTextureIndex &&
                ( *xNext )->m_eBlendMode == xFirst.m_eBlendMode;
              ++xNext )
            Quad_Fill( &s_axQuadVertices[iQuads++ * QUAD_CORNERS], **xNext );

        States::SetTexture( 0, xFirst.m_iTextureIndex );
        States::SetBlendMode( xFirst.m_eBlendMode );
        Mireo_Direct3D::D3DDevice->DrawIndexedPrimitiveUP( D3DPT::TriangleList, 0, iQuads * QUAD_CORNERS, iQuads * QUAD_TRIANGLES,
                                                           s_ausQuadIndices.data(), s_axQuadVertices,
                                                           sizeof( Mireo_EffectVertex ) );
    }
}

void Mireo_Extended_Particle_System::EndRender()
{
    States::SetAlphaTest( s_bAlphaTestBeforeParticles );
    States::SetDepthWrite( true );
}
