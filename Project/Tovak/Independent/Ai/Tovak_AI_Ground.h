#pragma once

// The AI thinks on the ground plan: these take no notice of height.

#include "Core/Mireo_Maths.h"

namespace Tovak_AI_Ground
{
inline constexpr Mireo_Vector_3 UP = { 0.0f, -1.0f, 0.0f };
inline constexpr Mireo_Vector_3 TO_EYES = { 0.0f, -1.5f, 0.0f }; // from the feet of one who stands

inline float GetDistance( const Mireo_Vector_3& xA, const Mireo_Vector_3& xB )
{
    return ( xB - xA ).Horizontal().Magnitude();
}

// Zero between equal places.
inline Mireo_Vector_3 GetDirection( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo )
{
    return ( xTo - xFrom ).Horizontal().Normalised();
}

constexpr Mireo_Vector_3 GetRight( const Mireo_Vector_3& xForward )
{
    return { xForward.z, 0.0f, -xForward.x };
}

// Radians, positive to the right; 0 when either is zero.
inline float GetTurn( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo )
{
    const float fRight = Mireo_Vector_3::DotProduct( GetRight( xFrom ), xTo );
    const float fAhead = Mireo_Vector_3::DotProduct( xFrom.Horizontal(), xTo );
    return fRight == 0.0f && fAhead == 0.0f ? 0.0f : std::atan2( fRight, fAhead );
}

inline bool IsWithinDegrees( const Mireo_Vector_3& xA, const Mireo_Vector_3& xB, float fDegrees )
{
    return std::abs( GetTurn( xA, xB ) ) <= Mireo_Maths::DegToRad( fDegrees );
}

inline Mireo_Vector_3 Turn( const Mireo_Vector_3& xDirection, float fRadians )
{
    return xDirection.Horizontal() * std::cos( fRadians ) + GetRight( xDirection ) * std::sin( fRadians );
}

// Anywhere within the radius.
inline Mireo_Vector_3 Scatter( const Mireo_Vector_3& xCentre, float fRadius )
{
    const Mireo_Vector_2 xOffset = Mireo_Maths::RandomPointInUnitDisc() * fRadius;
    return xCentre + Mireo_Vector_3{ xOffset.x, 0.0f, xOffset.y };
}

// The point, or the one nearest to it that lies within the radius of the centre.
inline Mireo_Vector_3 PullWithin( const Mireo_Vector_3& xPoint, const Mireo_Vector_3& xCentre, float fRadius )
{
    return GetDistance( xCentre, xPoint ) <= fRadius ? xPoint : xCentre + GetDirection( xCentre, xPoint ) * fRadius;
}
}
