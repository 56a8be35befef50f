#pragma once

#include <cmath>

inline constexpr float MIREO_APPROACH_STEP_SECONDS = 1.0f / 128.0f;

// Smooths a number or a vector towards its target. The rate is the share of the way that is covered in one step; parts of a step
// count, so the result is the same at every frame rate.
template <class T> T Mireo_Approach( const T& xValue, const T& xTarget, float fRate, float fSeconds )
{
    return xTarget + ( xValue - xTarget ) * std::pow( 1.0f - fRate, fSeconds / MIREO_APPROACH_STEP_SECONDS );
}
