/*
 * Finds the pitch and speed that bring a throw to its target. The constructor takes the angle of
 * farthest reach at twice the launch speed, flattens it towards the line of sight for nearer
 * targets, then solves for the speed at that angle. GetPlaceAt follows the resulting curve and
 * reads the speed unchecked, so it may only be called when GetSpeed has a value. The y axis points
 * down, while heights here count upwards.
 */
#include "Weapons/Tovak_Throw.h"

#include <algorithm>
#include <cmath>
#include <iterator>

namespace
{
constexpr float THROW_GRAVITY = 9.81f;
constexpr float THROW_LIFT = 0.01f; // radians: so much higher he takes the target to be

// The angle at which a throw of that speed gets farthest, to a place so much higher.
float LaunchAngleFor( float fSpeed, float fHeight )
{
    // By the height over the square of the speed: from -RATIO_LIMIT on, in steps of 0.01.
    constexpr float afAngles[] = { 0.6425538f, 0.6707039f, 0.7030157f, 0.7406693f, 0.7853982f,
                                   0.8398893f, 0.9086912f, 1.0004886f, 1.1364462f };
    constexpr float RATIO_LIMIT = 0.04f;
    constexpr int LAST_STEP = std::size( afAngles ) - 2;

    // A height of 4 at a speed of 20 gives 0.01, which is place 5 in the table; level ground is
    // place 4, or 45 degrees.
    const float fPlace = ( std::clamp( fHeight / ( fSpeed * fSpeed ), -RATIO_LIMIT, RATIO_LIMIT ) + RATIO_LIMIT ) * 100.0f;
    // The upper limit gives place 8, which must become step 7 with a fraction of 1, or the next
    // entry would lie past the end.
    const int iStep = std::min( static_cast<int>( fPlace ), LAST_STEP );
    return Mireo_Maths::Lerp( afAngles[iStep], afAngles[iStep + 1], fPlace - static_cast<float>( iStep ) );
}

// How far that is; 0 when it never gets so high.
float ReachFor( float fAngle, float fSpeed, float fHeight )
{
    const float fSine = std::sin( fAngle );
    const float fSquare = fSine * fSine - 2.0f * fHeight * THROW_GRAVITY / ( fSpeed * fSpeed );
    return fSquare < 0.0f ? 0.0f : fSpeed * fSpeed * std::cos( fAngle ) * ( fSine + std::sqrt( fSquare ) ) / THROW_GRAVITY;
}

std::optional<float> SpeedFor( float fAngle, float fHeight, float fDistance )
{
    // Not positive when the straight line at this angle passes no higher than the target: gravity
    // only pulls lower, so no speed will do.
    const float fRise = 2.0f * std::cos( fAngle ) * ( fDistance * std::sin( fAngle ) - fHeight * std::cos( fAngle ) );
    return fRise > 0.0f ? std::optional( std::sqrt( THROW_GRAVITY * fDistance * fDistance / fRise ) ) : std::nullopt;
}
}

Tovak_Throw::Tovak_Throw( const Mireo_Vector_3& xWay, float fLaunchSpeed ) : m_xWay( xWay )
{
    const float fDistance = xWay.Horizontal().Magnitude();
    const float fHeight = -xWay.y;
    const float fSightAngle = std::atan2( fHeight, fDistance ) + THROW_LIFT;
    const float fTopSpeed = 2.0f * fLaunchSpeed;

    const float fBestAngle = LaunchAngleFor( fTopSpeed, fHeight );
    const float fReach = ReachFor( fBestAngle, fTopSpeed, fHeight );
    // A reach of 0 ends up as a share of 1, without a division.
    const float fShare = fDistance < fReach ? fDistance / fReach : 1.0f;
    // Rises fast and levels off: at half the reach it is already 0.75 of the full pitch, at the
    // whole reach 1.
    m_fPitch = ( fBestAngle - fSightAngle ) * fShare * ( 2.0f - fShare );
    m_fAngle = fSightAngle + m_fPitch;

    // The speed is solved for a point below the target: 1.5 metres at a distance of 10.
    if ( const std::optional<float> fSpeed = SpeedFor( m_fAngle, fHeight - SHORTFALL * fDistance, fDistance ) )
        m_fSpeed = std::min( fTopSpeed, *fSpeed );
}

Mireo_Vector_3 Tovak_Throw::GetPlaceAt( float fShare, float fSpeedFactor ) const
{
    const Mireo_Vector_3 xOver = m_xWay.Horizontal() * fShare;
    const float fDistance = xOver.Magnitude();
    const float fAhead = *m_fSpeed * fSpeedFactor * std::cos( m_fAngle );
    // Half of gravity times the square of the flight time, which is the distance over the
    // horizontal speed.
    const float fFall = THROW_GRAVITY / 2.0f * fDistance * fDistance / ( fAhead * fAhead );
    return xOver + Mireo_Vector_3{ 0.0f, fFall - fDistance * std::tan( m_fAngle - THROW_LIFT ), 0.0f };
}
