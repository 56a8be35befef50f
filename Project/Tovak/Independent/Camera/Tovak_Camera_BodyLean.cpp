/*
 * Makes the camera lean with the body's animation. Update() adds the root's movement since the
 * last frame to a lean that decays, and GetRoll() and GetLift() turn that lean into camera values,
 * so they lag until Update() has run.
 */
#include "Camera/Tovak_Camera_BodyLean.h"

#include "Animation/Mireo_Animation.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"

#include <utility>

namespace
{
constexpr float LEAN_FASTEST_CHANGE = 1.8849558f; // a second; more is a cut between two animations
constexpr float LEAN_CHANGE_DECAY = 3.0f;
constexpr float LEAN_CALM_CHANGE = 0.015f;
constexpr float LEAN_CALM_GAIN = 0.2f;
constexpr float LEAN_GAIN = 0.9f;
constexpr float LEAN_DECAY = 2.0f;
constexpr float LEAN_LEAST_SPEED = 1.0f;
constexpr float LEAN_SLOW_DECAYS = 60.0f; // a second, between that speed and one more metre a second
constexpr float LEAN_SHORTEST_ROOT = 0.01f;
constexpr float LEAN_ROLL = -0.275f;
constexpr float LEAN_LIFT = -13.5f;
}

void Tovak_Camera_BodyLean::Update( const Tovak_ClientEntity_Player& xBody, float fSeconds )
{
    Mireo_Vector_3 xRoot = m_xLastRoot;
    // Without a body the root stays where it was, so the lean only decays.
    if ( xBody.GetBody() )
        xBody.GetBody()->GetRootPosition( &xRoot );
    Mireo_Vector_3 xChange = xRoot - std::exchange( m_xLastRoot, xRoot );

    m_fSidewaysChange = std::max( 1.0f - LEAN_CHANGE_DECAY * fSeconds, 0.0f ) * m_fSidewaysChange + std::abs( xChange.x );
    for ( int iAxis = 0; iAxis < 3; ++iAxis )
    {
        if ( std::abs( xChange[iAxis] ) > LEAN_FASTEST_CHANGE * fSeconds )
            xChange[iAxis] = 0.0f;
    }

    // Wide sideways swings are toned down: a sum of 0.03 gives a gain of 0.5, and 0.15 gives 0.1.
    const float fGain = m_fSidewaysChange <= LEAN_CALM_CHANGE ? LEAN_CALM_GAIN : LEAN_CALM_CHANGE / m_fSidewaysChange;
    const float fPace = std::clamp( xBody.GetVelocity().Magnitude() - LEAN_LEAST_SPEED, 0.0f, 1.0f );
    // At 1 metre a second or less the lean is dropped at once; from 2 on only the normal decay is
    // left.
    const float fKept = std::pow( fPace, LEAN_SLOW_DECAYS * fSeconds ) * std::max( 1.0f - LEAN_DECAY * fSeconds, 0.0f );
    m_xLean = ( m_xLean + xChange * ( LEAN_GAIN * fGain ) ) * fKept;
}

float Tovak_Camera_BodyLean::GetRoll() const
{
    const float fLength = m_xLastRoot.Magnitude();
    // The length test prevents a division by zero, and the clamp keeps asin within its domain.
    return fLength > LEAN_SHORTEST_ROOT ? LEAN_ROLL * std::asin( std::clamp( m_xLean.x / fLength, -1.0f, 1.0f ) ) : 0.0f;
}

float Tovak_Camera_BodyLean::GetLift() const
{
    return LEAN_LIFT * m_xLean.y;
}
