#pragma once

// Curves from 0 at 0 to 1 at 1 that start and end gently; the second also without a jump of its acceleration.

constexpr float Tovak_SmoothStep( float fT )
{
    return fT * fT * ( 3.0f - 2.0f * fT );
}

constexpr float Tovak_SmootherStep( float fT )
{
    return fT * fT * fT * ( fT * ( 6.0f * fT - 15.0f ) + 10.0f );
}
