#pragma once

// White writing over the world would be lost on snow and sky. So its shadow lies on all sides of it, and furthest below to the
// right.

#include "Core/Mireo_Maths.h"
#include "Menus/Mireo_Menu_Screen.h"
#include "Rendering/Mireo_PlatformRender.h"

#include <algorithm>
#include <array>

// The places of the shadow's copies; fThickness is in fractions of the screen's height. As thick across as down, or it fills the
// gaps between the letters. They overlap, so they are drawn opaque, and before the writing.
inline std::array<Mireo_Vector_2, 4> Tovak_GetTextShadows( float fThickness )
{
    const float fAcross = fThickness * Mireo_PlatformRender::GetScreenHeight() / Mireo_PlatformRender::GetScreenWidth();
    return { { { -0.5f * fAcross, -0.5f * fThickness },
               { 0.5f * fAcross, -0.5f * fThickness },
               { -0.5f * fAcross, 0.5f * fThickness },
               { fAcross, fThickness } } };
}

// Of writing that fades: behind a letter the copies lie on each other, and as opaque as itself they would turn it black.
inline uint32_t Tovak_GetTextShadowColour( uint32_t uWritingColour )
{
    constexpr float COPIES = std::tuple_size_v<decltype( Tovak_GetTextShadows( 0.0f ) )>;
    const float fOpacity = static_cast<float>( uWritingColour >> 24 ) / 255.0f;
    return static_cast<uint32_t>( std::lround( 255.0f * ( 1.0f - std::pow( 1.0f - fOpacity, 1.0f / COPIES ) ) ) ) << 24;
}

// Of hints and messages, which grow more slowly than the screen: 0.79 at 1024 x 768. Beyond 1920 x 1080 screens are finer, not
// larger, so there the writing keeps up with them.
inline float Tovak_GetTextOverWorldScale()
{
    constexpr float LARGE_SCREEN = 0.83f;
    const float fScreen = Mireo_Menu_Screen::GetTextScale();
    return std::sqrt( 1.25f * std::min( fScreen, LARGE_SCREEN ) ) * std::max( fScreen / LARGE_SCREEN, 1.0f );
}
