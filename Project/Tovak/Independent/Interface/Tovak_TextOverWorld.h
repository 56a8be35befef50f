#pragma once

#include "Menus/Mireo_Menu_Screen.h"

#include <algorithm>
#include <cmath>

// Of hints and messages, which grow more slowly than the screen: 0.79 at 1024 x 768. Beyond 1920 x 1080 screens are finer, not
// larger, so there the writing keeps up with them.
inline float Tovak_GetTextOverWorldScale()
{
    constexpr float LARGE_SCREEN = 0.83f;
    const float fScreen = Mireo_Menu_Screen::GetTextScale();
    return std::sqrt( 1.25f * std::min( fScreen, LARGE_SCREEN ) ) * std::max( fScreen / LARGE_SCREEN, 1.0f );
}
