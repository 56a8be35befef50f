#include "Entity/Player/Tovak_PlayerVisibility.h"

#include "Camera/Tovak_Camera_Curves.h"

#include <algorithm>
#include <utility>

namespace
{
constexpr float VISIBILITY_FULL_SPEED = 6.0f; // metres a second
constexpr float VISIBILITY_AT_REST = 0.6f;
constexpr float VISIBILITY_AT_WALL = 0.5f; // at least
constexpr float s_afVisibilityPostureFactors[TovakPosture_Count] = { 1.0f, 0.8f, 0.6f };

// Of the gap, a second.
constexpr float VISIBILITY_MOVEMENT_RATE = 0.125f;
constexpr float VISIBILITY_RESULT_RATE = 0.5f;

// In a lighting mission shadow hides less well, and what he does counts too.
constexpr float VISIBILITY_LEAST_LIGHT = 0.23f;
constexpr float VISIBILITY_SHARE_OF_CONDUCT = 0.25f;

// Above 0.87. That is what who kneels still in the sun comes to, from above as a rule, and he mustn't stay just short of it.
constexpr float VISIBILITY_FULLY_EXPOSED = 0.87f + 0.001f;
constexpr float VISIBILITY_EXPOSURE_STEPS = 5.0f;
constexpr float VISIBILITY_LEAST_EXPOSURE_STEP = 2.0f;

constexpr float PERCEIVED_LAG_SECONDS = 5.0f;
constexpr float PERCEIVED_LONGEST_STEP = 0.2f; // of the gap

float Visibility_Smooth( float fCurrent, float fTarget, float fSeconds, float fRate )
{
    if ( std::abs( fTarget - fCurrent ) < 0.000001f )
        return fCurrent;
    return fTarget - ( fTarget - fCurrent ) * std::min( 1.0f, std::exp( -fSeconds * fRate ) );
}
}

float Tovak_PlayerVisibility::GetMovementFactor( float fSpeed )
{
    const float fShare = std::min( 1.0f, fSpeed / VISIBILITY_FULL_SPEED );
    return Mireo_Maths::Lerp( VISIBILITY_AT_REST, 1.0f, std::min( 1.0f, Tovak_SmootherStep( fShare * ( 2.0f - fShare ) ) ) );
}

void Tovak_PlayerVisibility::Update( const Circumstances& xNow, float fSeconds )
{
    const auto fnFollow = [&]( float& fValue, float fTarget, float fRate ) {
        fValue = m_bStarted ? Visibility_Smooth( fValue, fTarget, fSeconds, fRate ) : fTarget;
    };

    // Whoever saved while he ran begins at rest: a saved game doesn't tell for how long he had run, and taken for one who has run
    // for long he would be seen at once.
    if ( !m_xKeptExposure )
        fnFollow( m_fMovementFactor, GetMovementFactor( xNow.m_fSpeed ), VISIBILITY_MOVEMENT_RATE );
    m_fPostureFactor = s_afVisibilityPostureFactors[xNow.m_ePosture];
    m_fLightFactor = 1.0f - xNow.m_fShadow;

    const float fConduct = m_fPostureFactor * m_fMovementFactor;
    float fVisibility = m_fLightFactor * fConduct;
    if ( m_fLightFactor <= 1.0f )
        fVisibility = ( std::min( m_fLightFactor, fConduct ) + fVisibility ) / 2;

    float fExposure = m_fLightFactor; // the number beside the helmet comes from it
    if ( xNow.m_bLightingMission )
        fExposure =
            Mireo_Maths::Lerp( std::min( 1.0f, fExposure + VISIBILITY_LEAST_LIGHT ), fVisibility, VISIBILITY_SHARE_OF_CONDUCT );
    fExposure = std::min( fExposure, 1.0f );

    if ( xNow.m_bHuggingWall )
    {
        fVisibility = std::max( fVisibility, VISIBILITY_AT_WALL );
        fExposure = std::max( fExposure, VISIBILITY_AT_WALL );
    }
    fnFollow( m_fVisibility, fVisibility, VISIBILITY_RESULT_RATE );
    fnFollow( m_fExposure, fExposure, VISIBILITY_RESULT_RATE );
    if ( m_xKeptExposure )
        m_fExposure = *std::exchange( m_xKeptExposure, std::nullopt );
    m_bStarted = true;
}

float Tovak_PlayerVisibility::GetVisibilityTowards( float fCover ) const
{
    return std::min( m_fVisibility, 1.0f - fCover );
}

float Tovak_PlayerVisibility::GetExposureTowards( float fCover ) const
{
    const float fExposure = std::min( m_fExposure, 1.0f - fCover );
    if ( fExposure > VISIBILITY_FULLY_EXPOSED )
        return 1.0f;
    return std::max( VISIBILITY_LEAST_EXPOSURE_STEP, std::nearbyint( fExposure * VISIBILITY_EXPOSURE_STEPS ) ) /
           VISIBILITY_EXPOSURE_STEPS;
}

void Tovak_PerceivedPosition::Update( const Mireo_Vector_3& xTruePosition, float fSeconds )
{
    const float fShare = m_bStarted ? std::min( fSeconds / PERCEIVED_LAG_SECONDS, PERCEIVED_LONGEST_STEP ) : 1.0f;
    m_xPosition = Mireo_Maths::Lerp( m_xPosition, xTruePosition, fShare );
    m_bStarted = true;
}
