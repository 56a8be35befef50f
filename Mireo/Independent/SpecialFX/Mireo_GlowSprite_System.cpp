/*
 * Keeps the glow sprites in a pool and draws them as squares turned towards each camera. Owners
 * create a sprite, fill in its fields through the handle and release it. Render walks the pool,
 * leaves out what is not shown, and for each camera works out a brightness from distance and
 * direction before it builds the square. Reset empties the pool, so owners must drop their handles
 * then.
 */
#include "SpecialFX/Mireo_GlowSprite_System.h"

#include "Core/Mireo_Mempool.h"
#include "Rendering/Mireo_Colour.h"
#include "Rendering/Mireo_Module_System.h"
#include "SpecialFX/Mireo_EffectPass.h"

namespace
{
constexpr float GLOWSPRITE_FADE_DISTANCE = 60.0f, GLOWSPRITE_MAX_DISTANCE = 75.0f; // metres
constexpr float GLOWSPRITE_FROM_BEHIND = 64.0f / 255;                              // the brightness of a directional one

Mireo_Mempool<Mireo_GlowSprite> s_xGlowSprites{ 16 };

void GlowSprite_SetFlag( int iHandle, uint32_t uFlag, bool bOn )
{
    if ( Mireo_GlowSprite* pxSprite = s_xGlowSprites.Get( iHandle ) )
        pxSprite->m_uFlags = bOn ? pxSprite->m_uFlags | uFlag : pxSprite->m_uFlags & ~uFlag;
}

void GlowSprite_Draw( const Mireo_GlowSprite& xSprite, const Mireo_CameraRecord& xCamera, const Mireo_EffectPass& xPass )
{
    const float fBrightness = xSprite.GetBrightnessSeenFrom( xCamera.m_xPosition );
    if ( fBrightness <= 0.0f || !Mireo_Module_System::IsSphereInCameraFrustum( xSprite.m_xPosition, xSprite.m_fSize ) )
        return;

    // The brightness goes into the colour and not into the alpha: the blend is additive, so a
    // darker colour adds less light and black adds none.
    const auto fnDim = [&]( float fChannel ) { return std::clamp( fChannel * fBrightness, 0.0f, 1.0f ); };
    const uint32_t uColour =
        Mireo_Colour{ fnDim( xSprite.m_fRed ), fnDim( xSprite.m_fGreen ), fnDim( xSprite.m_fBlue ), 1.0f }.ToARGB();
    const auto fnCorner = [&]( float fU, float fV ) {
        // Turns 0 to 1 into -1 to 1 along the camera's own axes, which keeps the square parallel
        // to the picture. The corner ( 1, 0 ) becomes ( 1, -1, 0 ), and a size of 0.5 makes a
        // square 1 metre wide.
        const Mireo_Vector_3 xOffset = xCamera.m_xOrientation * Mireo_Vector_3{ 2 * fU - 1, 2 * fV - 1, 0.0f };
        return Mireo_EffectPass::MakeVertex( xSprite.m_xPosition + xOffset * xSprite.m_fSize, uColour, { fU, fV } );
    };
    // The corners go round the edge in order, as a fan needs; swapping two would fold the square.
    xPass.Draw( D3DPT::TriangleFan, std::array{ fnCorner( 0, 0 ), fnCorner( 1, 0 ), fnCorner( 1, 1 ), fnCorner( 0, 1 ) } );
}
}

float Mireo_GlowSprite::GetBrightnessSeenFrom( const Mireo_Vector_3& xViewer ) const
{
    Mireo_Vector_3 xToViewer = xViewer - m_xPosition;
    // Normalise gives the length from before and leaves a unit vector, which the dot product below
    // needs.
    const float fDistance = xToViewer.Normalise();

    float fBrightness = 1.0f;
    if ( m_uFlags & FLAG_DIRECTIONAL )
    {
        // Viewers beside or behind the sprite count as 0 and still see about a quarter of the
        // light. At 60 degrees off the direction the facing is 0.5 and the brightness about 0.63.
        const float fFacing = std::max( Mireo_Vector_3::DotProduct( xToViewer, m_xDirection ), 0.0f );
        // A viewer exactly at the sprite has no direction to it, so a directional one is dark
        // there.
        fBrightness = fDistance > 0.0f ? Mireo_Maths::Lerp( GLOWSPRITE_FROM_BEHIND, 1.0f, fFacing ) : 0.0f;
    }
    // Full up to 60 metres and gone from 75 on: at 69 metres ( 75 - 69 ) / 15 leaves 0.4.
    if ( !( m_uFlags & FLAG_NO_DISTANCE_LIMIT ) )
        fBrightness *= std::clamp(
            ( GLOWSPRITE_MAX_DISTANCE - fDistance ) / ( GLOWSPRITE_MAX_DISTANCE - GLOWSPRITE_FADE_DISTANCE ), 0.0f, 1.0f );
    return fBrightness;
}

void Mireo_GlowSprite_System::Reset()
{
    s_xGlowSprites.Clear();
}

int Mireo_GlowSprite_System::Create()
{
    const int iHandle = s_xGlowSprites.Allocate();
    // The slot is set to the defaults, so a new sprite has no flags or position of an earlier one.
    if ( iHandle != MIREO_INVALID_HANDLE )
        *s_xGlowSprites.Get( iHandle ) = {};
    return iHandle;
}

Mireo_GlowSprite* Mireo_GlowSprite_System::GetGlowSprite( int iHandle )
{
    return s_xGlowSprites.Get( iHandle );
}

void Mireo_GlowSprite_System::Release( int& iHandle )
{
    // The owner's handle is made invalid as it is passed on, so a second Release does nothing.
    if ( iHandle != MIREO_INVALID_HANDLE )
        s_xGlowSprites.Free( std::exchange( iHandle, MIREO_INVALID_HANDLE ) );
}

void Mireo_GlowSprite_System::SetColour( int iHandle, float fRed, float fGreen, float fBlue )
{
    if ( Mireo_GlowSprite* pxSprite = GetGlowSprite( iHandle ) )
    {
        pxSprite->m_fRed = fRed;
        pxSprite->m_fGreen = fGreen;
        pxSprite->m_fBlue = fBlue;
    }
}

void Mireo_GlowSprite_System::SetDirectional( int iHandle, bool bOn )
{
    GlowSprite_SetFlag( iHandle, Mireo_GlowSprite::FLAG_DIRECTIONAL, bOn );
}

void Mireo_GlowSprite_System::SetNoDistanceLimit( int iHandle, bool bOn )
{
    GlowSprite_SetFlag( iHandle, Mireo_GlowSprite::FLAG_NO_DISTANCE_LIMIT, bOn );
}

void Mireo_GlowSprite_System::Render()
{
    s_xGlowSprites.ForEach( []( const Mireo_GlowSprite& xSprite ) {
        if ( !xSprite.IsShown() )
            return;
        const Mireo_EffectPass xPass( MireoBlend_Additive, xSprite.m_iTextureID );
        xPass.ForEachCamera( [&]( const Mireo_CameraRecord& xCamera ) { GlowSprite_Draw( xSprite, xCamera, xPass ); } );
    } );
}

void Mireo_GlowSprite_System::WarmUp()
{
    // Hidden sprites are included, as they may be switched on later.
    s_xGlowSprites.ForEach(
        []( const Mireo_GlowSprite& xSprite ) { Mireo_EffectPass( MireoBlend_Additive, xSprite.m_iTextureID ).WarmUp(); } );
}

int Mireo_GlowSprite_System::GetNumberShown()
{
    int iShown = 0;
    s_xGlowSprites.ForEach( [&]( const Mireo_GlowSprite& xSprite ) { iShown += xSprite.IsShown(); } );
    return iShown;
}
