/*
 * Draws the effects that cover the whole screen and keeps their settings between frames. Update
 * counts the running fade down, and Render turns what is left of it into a colour, then goes on to
 * the trail, the scope blur and the glow. The settings live in file statics, while the glow's
 * resources and the device work belong to the platform class. Initialise must come before the
 * first Render for the glow to have its resources.
 */
#include "SpecialFX/Mireo_FullScreenSFX_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_ScreenQuad.h"
#include "SpecialFX/Mireo_Platform_FullScreenSFX_System.h"
#include "SpecialFX/Mireo_ScopeBlurEffect_System.h"

#include <algorithm>
#include <cmath>

namespace
{
using Mireo_FullScreenPlatform = Mireo_Platform_FullScreenSFX_System;

constexpr int TRAIL_MAX_AMOUNT = 127;
constexpr float TRAIL_NOMINAL_FRAME_RATE = 30.0f;

constexpr Mireo_Vector_3 GLOW_CHANNEL_WEIGHTS = { 0.57735f, 0.57735f, 0.57735f };
constexpr float GLOW_FACTOR = 0.605f;

struct Mireo_Fade
{
    Mireo_FullScreenSFX_System::FadeType m_eType = Mireo_FullScreenSFX_System::FADE_NONE;
    float m_fDuration = 0.0f;
    float m_fSecondsLeft = 0.0f;
    uint32_t m_uColour = 0; // as it was asked for
};

Mireo_Fade s_xFade;
bool s_bTrailEnabled = false;
int s_iTrailAmount = 0;
// It falls to false when the resources can't be made or a draw fails, and stays there until
// SetGlowEnabled succeeds in turning it on.
bool s_bGlowEnabled = true;

void Fade_Draw( uint32_t uColour )
{
    Mireo_ScreenQuad xQuad;
    xQuad.SetRectangle( 0.0f, 0.0f, static_cast<float>( Mireo_PlatformRender::GetScreenWidth() ),
                        static_cast<float>( Mireo_PlatformRender::GetScreenHeight() ) );
    xQuad.SetColour( uColour );
    Mireo_PlatformRender::SetFullScreenViewport();
    Mireo_PlatformRender::DrawScreenQuad( xQuad );
    Mireo_PlatformRender::FlushScreenQuads();
}

void Glow_Draw()
{
    // One failed draw switches the glow off, so that it isn't tried again in every frame.
    if ( s_bGlowEnabled && !Mireo_FullScreenPlatform::RenderGlow( GLOW_CHANNEL_WEIGHTS, GLOW_FACTOR ) )
        s_bGlowEnabled = false;
}
}

void Mireo_FullScreenSFX_System::Initialise()
{
    CancelFade();
    s_bGlowEnabled = s_bGlowEnabled && Mireo_FullScreenPlatform::CreateGlowResources();
}

void Mireo_FullScreenSFX_System::Shutdown()
{
    CancelFade();
    Mireo_FullScreenPlatform::ReleaseGlowResources();
}

void Mireo_FullScreenSFX_System::Update()
{
    // The clamp ends at exactly 0, which the comparison below relies on.
    s_xFade.m_fSecondsLeft = std::max( s_xFade.m_fSecondsLeft - Mireo_Timers::GetGameFrameTime(), 0.0f );
    // Only a fade from a colour ends by itself. A fade to a colour stays active with no time left,
    // and so goes on covering the screen.
    if ( s_xFade.m_eType == FADE_FROM_COLOUR && s_xFade.m_fSecondsLeft == 0.0f )
        CancelFade();
}

void Mireo_FullScreenSFX_System::Render()
{
    if ( s_xFade.m_eType != FADE_NONE )
        Fade_Draw( GetFadeColour() );
    if ( s_bTrailEnabled )
        Mireo_FullScreenPlatform::RenderTrail( GetTrailOpacity( s_iTrailAmount, Mireo_Timers::GetAverageFrameRate() ),
                                               !s_bGlowEnabled );
    Mireo_ScopeBlurEffect_System::Render();
    Glow_Draw();
}

void Mireo_FullScreenSFX_System::WarmUp()
{
    Fade_Draw( 0 );
    Mireo_FullScreenPlatform::WarmUp();
    Glow_Draw();
    Mireo_FullScreenPlatform::ForgetBackBufferCopy();
}

void Mireo_FullScreenSFX_System::StartFade( FadeType eType, float fSeconds, uint32_t uColour )
{
    MIREO_ASSERT( uColour >> 24, "Alpha is 0 in specified colour." );
    // The comparison takes in the alpha: coming back from 0xFF000000 after a fade to 0x80000000 is
    // reported.
    const bool bComesBack = s_xFade.m_eType == FADE_TO_COLOUR && eType == FADE_FROM_COLOUR && s_xFade.m_uColour == uColour;
    MIREO_ASSERT( s_xFade.m_eType == FADE_NONE || bComesBack,
                  "Fade already active. Call CancelFade() before requesting a new one." );

    // An invalid type still ends the running fade, since the state is overwritten with FADE_NONE.
    const bool bValid = MIREO_VERIFY( eType == FADE_TO_COLOUR || eType == FADE_FROM_COLOUR, "Invalid fade type requested." );
    s_xFade = { bValid ? eType : FADE_NONE, fSeconds, fSeconds, uColour };
}

void Mireo_FullScreenSFX_System::CancelFade()
{
    s_xFade = {};
}

uint32_t Mireo_FullScreenSFX_System::GetFadeColour()
{
    if ( s_xFade.m_eType == FADE_NONE )
        return 0;

    // A duration of 0 would divide by zero. It counts as finished instead: a fade to a colour
    // covers at once, and a fade from one is clear.
    const float fLeft = s_xFade.m_fDuration > 0.0f ? s_xFade.m_fSecondsLeft / s_xFade.m_fDuration : 0.0f;
    const float fShare = s_xFade.m_eType == FADE_TO_COLOUR ? 1.0f - fLeft : fLeft;
    // Only the alpha moves. With 0.5 of 2 seconds left, a fade to 0x80FFFFFF has a share of 0.75,
    // and 0.75 * 128 = 96 gives 0x60FFFFFF.
    const auto uAlpha = static_cast<uint32_t>( std::lrint( fShare * static_cast<float>( s_xFade.m_uColour >> 24 ) ) );
    return uAlpha << 24 | ( s_xFade.m_uColour & 0xFFFFFF );
}

bool Mireo_FullScreenSFX_System::IsGlowSupported()
{
    return Mireo_FullScreenPlatform::IsGlowSupported();
}

bool Mireo_FullScreenSFX_System::SetGlowEnabled( bool bOn )
{
    if ( !IsGlowSupported() )
        return false;

    if ( !bOn )
        Mireo_FullScreenPlatform::ReleaseGlowResources();
    // When turning off, the first operand stops the creation. The result then equals bOn, so false
    // comes back only if the resources could not be made.
    s_bGlowEnabled = bOn && Mireo_FullScreenPlatform::CreateGlowResources();
    return s_bGlowEnabled == bOn;
}

bool Mireo_FullScreenSFX_System::IsGlowEnabled()
{
    return s_bGlowEnabled;
}

void Mireo_FullScreenSFX_System::SetTrailEnabled( bool bOn )
{
    s_bTrailEnabled = bOn;
}

void Mireo_FullScreenSFX_System::SetTrailAmount( int iAmount )
{
    // The upper limit keeps 255 - 2 * iAmount at 1 or more, so the sum that GetTrailOpacity
    // divides by stays above 0 for any positive frame rate.
    s_iTrailAmount = std::clamp( iAmount, 0, TRAIL_MAX_AMOUNT );
}

uint32_t Mireo_FullScreenSFX_System::GetTrailOpacity( int iAmount, float fFrameRate )
{
    // The old picture's weight grows with the frame rate, because more frames in a second would
    // otherwise wear the trail away sooner. An amount of 64 gives 3840 against 3810 at 30 frames
    // per second, an opacity of 128; at 60 it is 7680 against 3810, which gives 170.
    const float fKept = static_cast<float>( 2 * iAmount ) * fFrameRate;
    const float fNew = static_cast<float>( 255 - 2 * iAmount ) * TRAIL_NOMINAL_FRAME_RATE;
    return static_cast<uint32_t>( 255 * fKept / ( fKept + fNew ) );
}

void Mireo_FullScreenSFX_System::OnDeviceLost()
{
    Mireo_FullScreenPlatform::OnDeviceLost();
}

void Mireo_FullScreenSFX_System::OnDeviceReset()
{
    Mireo_FullScreenPlatform::OnDeviceReset();
}
