#pragma once

#include <cmath>

class Tovak_Maths
{
public:
    static constexpr float SMOOTHING_STEPS_PER_SECOND = 128.0f;

    // Moves the value by that share of the way to its aim, once for every step that has begun.
    static void SmoothTowards( float* pfValue, float fAim, float fFactor, float fSeconds )
    {
        if ( fSeconds > 0.0f )
            *pfValue =
                fAim + ( *pfValue - fAim ) * std::pow( 1.0f - fFactor, std::ceil( fSeconds * SMOOTHING_STEPS_PER_SECOND ) );
    }
};
