/*
 * Draws a rifle scope's cross as black, partly transparent strips one pixel thick. The viewport
 * becomes two axes, and a hair runs along one and lies across the other, while its ticks swap the
 * two, so a single line routine serves both directions. Places and lengths stay fractions of the
 * screen until that routine turns them into pixels.
 */
#include "Hud/Tovak_HUD_Reticle.h"

#include "Camera/Mireo_Camera.h"
#include "Hud/Tovak_HUD_Optics.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_ScreenQuad.h"

namespace
{
// Lengths are fractions of a 4:3 screen's height; thicknesses are pixels of the reference screen.
constexpr float RETICLE_HAIR_THICKNESS = 1.3f, RETICLE_TICK_THICKNESS = 1.0f;
constexpr float RETICLE_REFERENCE_PIXEL = 0.00112765f; // 1 / sqrt( 1024 * 768 )
constexpr int RETICLE_TICKS = 9;                       // on each arm
constexpr float RETICLE_TICK_SPACING = 0.016927f;
constexpr float RETICLE_TICK_REACH[] = { 0.00375f, 0.0085f, 0.0085f }; // to each side, by rifle
static_assert( std::size( RETICLE_TICK_REACH ) == Tovak_HUD_Sheets::RIFLES.size() );

// One way across the screen.
struct Reticle_Axis
{
    float GetMiddle() const { return m_fStart + m_fSize / 2; }
    float Clamp( float fPlace ) const { return std::clamp( fPlace, m_fStart, m_fStart + m_fSize ); }

    float m_fStart, m_fSize; // the viewport's, in fractions of the screen
    float m_fPixels;         // the screen's
    bool m_bUpright;
};

// The line's weight is shared between the rows on both sides of its place.
void Reticle_DrawLine( const Reticle_Axis& xAlong, const Reticle_Axis& xAcross, float fFrom, float fTo, float fPlace,
                       float fThickness )
{
    // Scales from the 1024 by 768 reference: at 1920 by 1080 with a full viewport the factor is
    // about 1.62, so 1.3 pixels become about 2.1.
    fThickness *= xAcross.m_fSize * std::sqrt( xAlong.m_fPixels * xAcross.m_fPixels ) * RETICLE_REFERENCE_PIXEL;
    // Pixel centres lie at halves, so the middle of 768 rows, 384, becomes 383.5, and rows 383 and
    // 384 share the weight equally.
    const float fExactRow = xAcross.m_fPixels * fPlace - 0.5f;
    const float fNearRow = std::trunc( fExactRow );
    const float fFarShare = std::clamp( fExactRow - fNearRow, 0.0f, 1.0f );
    const float fFirst = std::trunc( xAlong.m_fPixels * fFrom );
    // Rounds the length up to an even number of pixels, such as 7 to 8.
    const float fLength = 2.0f * std::ceil( ( std::trunc( xAlong.m_fPixels * fTo ) - fFirst ) / 2 );

    const auto fnDrawRows = [&]( float fRow, float fStep, float fWeight ) {
        // Works outwards from the line: a weight of 1.7 gives one opaque row, then one at 0.7.
        for ( ; fWeight > 0.0f; fRow += fStep, fWeight -= 1.0f )
        {
            Mireo_ScreenQuad xQuad;
            // The cap keeps a full weight, 256, from overflowing the alpha byte.
            xQuad.SetColour( static_cast<uint32_t>( std::min( 256.0f * fWeight, 255.0f ) ) << 24 );
            if ( xAlong.m_bUpright )
                xQuad.SetRectangle( fRow - 0.5f, fFirst - 0.5f, 1.0f, fLength );
            else
                xQuad.SetRectangle( fFirst - 0.5f, fRow - 0.5f, fLength, 1.0f );
            Mireo_PlatformRender::DrawScreenQuad( xQuad );
        }
    };
    fnDrawRows( fNearRow, -1.0f, ( 1.0f - fFarShare ) * fThickness );
    fnDrawRows( fNearRow + 1.0f, 1.0f, fFarShare * fThickness );
}

// A hair with its ticks. The lens is where it would lie on the whole screen.
void Reticle_DrawHair( const Reticle_Axis& xAlong, const Reticle_Axis& xAcross, float fLensStart, float fLensSize,
                       float fTickSpacing, float fTickReach )
{
    // Centres the lens in the viewport. A lens from 0.2 to 0.8 in a viewport from 0 to 0.5 becomes
    // -0.05 to 0.55, which the clamps cut to 0 and 0.5.
    const float fFrom = fLensStart + xAlong.GetMiddle() - 0.5f;
    Reticle_DrawLine( xAlong, xAcross, xAlong.Clamp( fFrom ), xAlong.Clamp( fFrom + fLensSize ), xAcross.GetMiddle(),
                      RETICLE_HAIR_THICKNESS );

    for ( int iTick = -RETICLE_TICKS; iTick <= RETICLE_TICKS; ++iTick )
    {
        if ( iTick == 0 )
            continue;
        Reticle_DrawLine( xAcross, xAlong, xAcross.GetMiddle() - fTickReach, xAcross.GetMiddle() + fTickReach,
                          xAlong.GetMiddle() + static_cast<float>( iTick ) * fTickSpacing, RETICLE_TICK_THICKNESS );
    }
}
}

// The index must be 0 to 2, so a caller has to rule out NO_RIFLE first.
void Tovak_HUD_Reticle::Draw( int iRifle )
{
    const Mireo_Viewport& xViewport = Mireo_Camera::GetCurrentCamera().m_xViewport;
    const Reticle_Axis xLevel = { xViewport.m_fX, xViewport.m_fWidth,
                                  static_cast<float>( Mireo_PlatformRender::GetScreenWidth() ), false };
    const Reticle_Axis xUpright = { xViewport.m_fY, xViewport.m_fHeight,
                                    static_cast<float>( Mireo_PlatformRender::GetScreenHeight() ), true };

    const Tovak_HUD_Rect xLens = Tovak_HUD_OpticsOverlay::FitToScreen( Tovak_HUD_Sheets::LENSES[iRifle] );
    // Horizontal fractions are of the width, so lengths given in heights need this factor there.
    // At 1024 by 768 the ticks are then about 13 pixels apart both ways.
    const float fHeightToWidth = 1.0f / Mireo_Camera::GetAspectRatio();
    const float fReach = RETICLE_TICK_REACH[iRifle];
    Reticle_DrawHair( xLevel, xUpright, xLens.x, xLens.w, RETICLE_TICK_SPACING * fHeightToWidth, fReach );
    Reticle_DrawHair( xUpright, xLevel, xLens.y, xLens.h, RETICLE_TICK_SPACING, fReach * fHeightToWidth );
}
