#pragma once

#include "Menus/Mireo_Menu_Screen.h"

#include <cmath>

// Of hints and messages, which grow more slowly than the screen: 0.79 at 1024 x 768.
inline float Tovak_GetTextOverWorldScale()
{
    return std::sqrt( 1.25f * Mireo_Menu_Screen::GetTextScale() );
}
