/*
 * Plans the camera's whole flight once, in Create, and then answers for a given time from that
 * plan. Four position phases carry the camera along the line: the chosen type's plan function
 * fills the first two, and Create adds the braking and the rest. A list of scalar phases moves the
 * channels for the offsets and the field of view. All of it lives in s_xPath together with the
 * last point and channel values, so the queries write as well as read, and the order in which
 * times are asked matters once a time falls outside the phases.
 */
#include "Camera/Tovak_Tracking_Camera_Path.h"

#include "Camera/Tovak_Camera_Curves.h"
#include "Core/Mireo_Assert.h"

#include <algorithm>
#include <array>
#include <optional>
#include <span>

namespace
{
using Path = Tovak_Tracking_Camera_Path;

constexpr float PATH_NORMAL_FIELD_OF_VIEW = 1.25664f;
constexpr float PATH_OPENING_METRES = 30.0f; // of the bullet's flight, in the two long types
// The braking, trail and rest lengths hang together. The camera has 0.8 + 0.3 - 0.5 = 0.6 metres
// to stop in while the bullet flies 0.8, so it averages 0.75 of the bullet's speed, just what
// EASE_IN needs to end at 0. Change one alone and the camera ends with speed left, or the phase
// turns invalid.
constexpr float PATH_BRAKING_METRES = 0.8f;  // likewise
constexpr float PATH_TRAIL_METRES = 0.3f;    // behind the bullet when the camera begins to brake
constexpr float PATH_REST_METRES = 0.5f;     // before the end
constexpr float PATH_HOLD_SECONDS = 0.25f;

// The camera's way along the line.
struct PathPositionPhase
{
    enum Profile
    {
        EVEN,   // one acceleration all the way
        EASE_IN // it keeps its speed for long, and changes it late
    };

    float GetDuration() const { return m_fTimeEnd - m_fTimeStart; }
    bool Contains( float fTime ) const { return m_bValid && fTime >= m_fTimeStart && fTime < m_fTimeEnd; }
    void Validate();
    float GetDisplacement( float fTime ) const;

    // Create and the plans fill these by position, so their order matters. m_fEndVelocity and
    // m_bValid come from Validate; until it has run, Contains is false for every time.
    float m_fTimeStart, m_fTimeEnd;
    float m_fDisplacementInitial, m_fDisplacementFinal;
    float m_fStartVelocity;
    Profile m_eProfile = EVEN;
    float m_fEndVelocity = 0.0f;
    bool m_bValid = false;
};

struct PathScalarPhase
{
    enum Curve
    {
        LINEAR,
        SMOOTH,
        ROOT_SMOOTH_IN,
        ROOT_SMOOTHER_IN,
        ROOT_SMOOTHER_OUT
    };

    bool Contains( float fTime ) const { return fTime >= m_fTimeStart && fTime < m_fTimeEnd; }
    float GetShare( float fProgress ) const;
    float GetValue( float fTime ) const;

    Path::Channel m_eChannel;
    Curve m_eCurve;
    float m_fTimeStart, m_fTimeEnd;
    float m_fStartValue, m_fEndValue;
};

struct PathState
{
    std::span<const PathScalarPhase> GetScalarPhases() const { return std::span( m_axScalarPhases ).first( m_uScalarPhases ); }

    std::array<PathPositionPhase, 4> m_axPositionPhases = {};
    // Seven is what PlanLead uses. SetScalarPhases copies without a check, so a longer plan needs
    // a larger array.
    std::array<PathScalarPhase, 7> m_axScalarPhases = {};
    size_t m_uScalarPhases = 0;

    Mireo_Vector_3 m_xOrigin = {};
    Mireo_Vector_3 m_xDirection = {};
    float m_fDistance = 0.0f;
    float m_fTotalTime = 0.0f;

    // As last asked.
    Mireo_Vector_3 m_xPoint = {};
    float m_afChannels[Path::NUMBER_OF_CHANNELS] = { 0.0f, 0.0f, PATH_NORMAL_FIELD_OF_VIEW };
};

PathState s_xPath;

// Finds the end velocity with which the phase covers its way in its time.
void PathPositionPhase::Validate()
{
    if ( m_fTimeStart >= m_fTimeEnd )
        return;

    const float fAverage = ( m_fDisplacementFinal - m_fDisplacementInitial ) / GetDuration();
    // The average speed is this share of the start velocity plus the rest of the end velocity. A
    // camera that starts at 100 and averages 75 ends at (75 - 100 * 0.75) / 0.25 = 0 with EASE_IN,
    // but at 50 with EVEN.
    const float fStartWeight = m_eProfile == EASE_IN ? 0.75f : 0.5f;
    m_fEndVelocity = ( fAverage - m_fStartVelocity * fStartWeight ) / ( 1.0f - fStartWeight );

    // The times are small differences of larger ones, so the error of a velocity grows with the velocity.
    const float fTolerance = TOVAK_BULLET_CAM_VEL_TOLERANCE * std::max( m_fStartVelocity, 1.0f );
    m_bValid = fAverage >= 0.0f && m_fStartVelocity >= 0.0f && m_fEndVelocity >= -fTolerance;
}

float PathPositionPhase::GetDisplacement( float fTime ) const
{
    const float fElapsed = fTime - m_fTimeStart;
    const float fChange = m_fEndVelocity - m_fStartVelocity;
    const float fProgress = fElapsed / GetDuration();
    // This is the speed's change integrated over time: the speed follows the cube of the progress
    // in EASE_IN and the progress itself in EVEN. At progress 1 the shares are 1/4 and 1/2, the
    // end velocity's weights in Validate, so the phase ends on m_fDisplacementFinal. Change both
    // places together.
    const float fShareOfChange = m_eProfile == EASE_IN ? fProgress * fProgress * fProgress / 4.0f : fProgress / 2.0f;
    const float fDisplacement = m_fDisplacementInitial + fElapsed * ( m_fStartVelocity + fChange * fShareOfChange );

    const float fMaxVelocity = std::max( m_fStartVelocity, m_fEndVelocity );
    const float fTimeLeft = m_fTimeEnd - fTime;
    const float fTimeAtMaxVel = fMaxVelocity > 0.0f ? ( m_fDisplacementFinal - fDisplacement ) / fMaxVelocity : 0.0f;
    MIREO_ASSERT( fTimeLeft > fTimeAtMaxVel - TOVAK_BULLET_CAM_TIME_TOLERANCE,
                  "There is not enough time left to satisfy the boundary conditions" );
    MIREO_ASSERT( fDisplacement < m_fDisplacementFinal + TOVAK_BULLET_CAM_DISP_TOLERANCE, "Displacement overrun!" );
    return fDisplacement;
}

float PathScalarPhase::GetShare( float fProgress ) const
{
    switch ( m_eCurve )
    {
    case LINEAR: break;
    case SMOOTH: return Tovak_SmoothStep( fProgress );
    case ROOT_SMOOTH_IN: return std::sqrt( Tovak_SmoothStep( fProgress ) );
    case ROOT_SMOOTHER_IN: return std::sqrt( Tovak_SmootherStep( fProgress ) );
    case ROOT_SMOOTHER_OUT: return 1.0f - std::sqrt( Tovak_SmootherStep( 1.0f - fProgress ) );
    }
    return fProgress;
}

float PathScalarPhase::GetValue( float fTime ) const
{
    if ( !Contains( fTime ) )
        return fTime < m_fTimeStart ? m_fStartValue : m_fEndValue;
    return Mireo_Maths::Lerp( m_fStartValue, m_fEndValue, GetShare( ( fTime - m_fTimeStart ) / ( m_fTimeEnd - m_fTimeStart ) ) );
}

void SetScalarPhases( std::initializer_list<PathScalarPhase> axPhases )
{
    s_xPath.m_uScalarPhases = axPhases.size();
    std::ranges::copy( axPhases, s_xPath.m_axScalarPhases.begin() );
    for ( const PathScalarPhase& xPhase : axPhases )
        MIREO_ASSERT( xPhase.m_fTimeEnd > xPhase.m_fTimeStart, "Invalid time range" );
}

// Each plans the flight up to the time and the place at which the camera begins to brake.
void PlanChase( float fVelocity, float fEnd, float fEndMetres )
{
    using enum PathScalarPhase::Curve;
    // From rest the camera averages half the bullet's speed, so it covers 0.3 metres while the
    // bullet flies 0.6. From then on it trails by 0.3 at full speed. The shot must be longer than
    // 1.4 metres, or the second phase has no time.
    const float fUpToSpeed = 2.0f * PATH_TRAIL_METRES / fVelocity;
    s_xPath.m_axPositionPhases[0] = { 0.0f, fUpToSpeed, 0.0f, PATH_TRAIL_METRES, 0.0f };
    s_xPath.m_axPositionPhases[1] = { fUpToSpeed, fEnd, PATH_TRAIL_METRES, fEndMetres, fVelocity };
    SetScalarPhases( { { Path::CHANNEL_ACROSS, LINEAR, 0.0f, fEnd, 0.1f, 0.0f },
                       { Path::CHANNEL_FIELD_OF_VIEW, LINEAR, 0.0f, fEnd, 0.5f, PATH_NORMAL_FIELD_OF_VIEW } } );
}

void PlanLead( float fVelocity, float fEnd, float fEndMetres )
{
    using enum PathScalarPhase::Curve;
    const float fCut = PATH_OPENING_METRES / fVelocity;
    const float fMiddle = ( fCut + fEnd ) / 2.0f;
    // The second phase starts at the speed that lets it end at the bullet's. For 50 metres at 100
    // a second it covers 18.9 metres in 0.192 seconds, about 98.4 on average, so it starts near
    // 96.9. Below 31.4 metres that start would be negative and the phase invalid.
    const float fAverage = ( fEndMetres - PATH_OPENING_METRES ) / ( fEnd - fCut );
    s_xPath.m_axPositionPhases[0] = { 0.0f, fCut, 1.0f, 30.3f, 29.3f / fCut };
    s_xPath.m_axPositionPhases[1] = { fCut, fEnd, PATH_OPENING_METRES, fEndMetres, 2.0f * fAverage - fVelocity };
    SetScalarPhases( { { Path::CHANNEL_FIELD_OF_VIEW, LINEAR, 0.0f, fCut, PATH_NORMAL_FIELD_OF_VIEW, 0.3f },
                       { Path::CHANNEL_SIDEWAYS, ROOT_SMOOTHER_IN, 0.0f, fCut, 0.5f, 0.0f },
                       { Path::CHANNEL_ACROSS, ROOT_SMOOTHER_IN, 0.0f, fCut, 0.8f, 0.0f },
                       { Path::CHANNEL_SIDEWAYS, SMOOTH, fCut, fEnd, 0.5f, 0.0f },
                       { Path::CHANNEL_ACROSS, SMOOTH, fCut, fMiddle, 0.0f, 0.5f },
                       { Path::CHANNEL_ACROSS, ROOT_SMOOTH_IN, fMiddle, fEnd, 0.5f, 0.0f },
                       { Path::CHANNEL_FIELD_OF_VIEW, LINEAR, fCut, fEnd, 0.15f, PATH_NORMAL_FIELD_OF_VIEW } } );
}

void PlanSwing( float fVelocity, float fEnd, float fEndMetres )
{
    using enum PathScalarPhase::Curve;
    const float fOvertaken = PATH_OPENING_METRES / fVelocity;
    const float fLate = fEnd * 0.8f;
    // The camera starts 0.9 metres ahead of the bullet and is 0.3 behind it when the bullet has
    // flown 30. Its start velocity comes to 0.92 of the bullet's, so that it ends at the bullet's
    // speed and the next phase joins without a jerk.
    s_xPath.m_axPositionPhases[0] = { 0.0f, fOvertaken, 0.9f, 29.7f, 2.0f * 28.8f / fOvertaken - fVelocity };
    s_xPath.m_axPositionPhases[1] = { fOvertaken, fEnd, 29.7f, fEndMetres, fVelocity };
    SetScalarPhases( { { Path::CHANNEL_FIELD_OF_VIEW, SMOOTH, 0.0f, fOvertaken, PATH_NORMAL_FIELD_OF_VIEW, 0.5f },
                       { Path::CHANNEL_FIELD_OF_VIEW, ROOT_SMOOTHER_OUT, fOvertaken, fEnd, 0.5f, PATH_NORMAL_FIELD_OF_VIEW },
                       { Path::CHANNEL_ACROSS, ROOT_SMOOTHER_IN, 0.0f, fLate, 0.5f, 0.1f },
                       { Path::CHANNEL_ACROSS, ROOT_SMOOTHER_OUT, fLate, fEnd, 0.1f, 0.0f },
                       { Path::CHANNEL_SIDEWAYS, SMOOTH, 0.0f, fOvertaken / 2.0f, 0.0f, 0.5f },
                       { Path::CHANNEL_SIDEWAYS, ROOT_SMOOTHER_IN, fOvertaken / 2.0f, fEnd, 0.5f, 0.0f } } );
}

float UpdateChannel( Path::Channel eChannel, float fTime )
{
    for ( const PathScalarPhase& xPhase : s_xPath.GetScalarPhases() )
    {
        // A phase includes its start but not its end, so where two of a channel meet, the later
        // one answers. After the last one, the value stored by an earlier call stands.
        if ( xPhase.m_eChannel == eChannel && xPhase.Contains( fTime ) )
            return s_xPath.m_afChannels[eChannel] = xPhase.GetValue( fTime );
    }
    return s_xPath.m_afChannels[eChannel];
}

// The sign is 1 for the maximum and -1 for the minimum.
float GetChannelExtreme( Path::Channel eChannel, float fFrom, float fTo, float fSign )
{
    // Starting from the first phase's own value rather than from 0 matters for the minimum: 0.1
    // and 0.5 become -0.1 and -0.5, the larger is -0.1, and the sign turns it back to 0.1. A
    // channel without phases gives 0.
    std::optional<float> xLargest;
    for ( const PathScalarPhase& xPhase : s_xPath.GetScalarPhases() )
    {
        if ( xPhase.m_eChannel != eChannel )
            continue;
        const bool bOutside = fTo < xPhase.m_fTimeStart || fFrom > xPhase.m_fTimeEnd;
        // Only the ends of the span are looked at, which is enough while each curve runs one way
        // between its two values.
        const float fValue = bOutside ? 0.0f : std::max( fSign * xPhase.GetValue( fFrom ), fSign * xPhase.GetValue( fTo ) );
        xLargest = std::max( xLargest.value_or( fValue ), fValue );
    }
    return fSign * xLargest.value_or( 0.0f );
}
} // namespace

void Tovak_Tracking_Camera_Path::Create( int iType, const Mireo_Vector_3& xOrigin, const Mireo_Vector_3& xDirection,
                                         float fDistance, float fVelocity )
{
    // Clears the old plan and the held values first, so a shot refused below leaves the camera at
    // the origin with the normal field of view.
    s_xPath = {};
    s_xPath.m_xOrigin = s_xPath.m_xPoint = xOrigin;
    s_xPath.m_xDirection = xDirection;
    if ( !MIREO_VERIFY( fVelocity > TOVAK_BULLET_CAM_VEL_TOLERANCE, "Velocity too small" ) ||
         !MIREO_VERIFY( fDistance > TOVAK_BULLET_CAM_DISP_TOLERANCE, "Distance too small" ) )
        return;

    const float fArrival = fDistance / fVelocity;
    s_xPath.m_fDistance = fDistance;
    s_xPath.m_fTotalTime = fArrival;
    if ( !MIREO_VERIFY( iType >= 0 && iType < NUMBER_OF_TYPES, "Unrecognised bulletcam type" ) )
        return;

    const float fBraking = fArrival - PATH_BRAKING_METRES / fVelocity;
    const float fBrakingMetres = fDistance - PATH_BRAKING_METRES - PATH_TRAIL_METRES;
    const float fRestMetres = fDistance - PATH_REST_METRES;
    // The order must follow Type, as iType is the index; the assertion below checks only the
    // number.
    static constexpr std::array s_apfnPlans = { PlanChase, PlanLead, PlanSwing };
    static_assert( s_apfnPlans.size() == NUMBER_OF_TYPES );
    s_apfnPlans[iType]( fVelocity, fBraking, fBrakingMetres );
    s_xPath.m_axPositionPhases[2] = { fBraking, fArrival, fBrakingMetres, fRestMetres, fVelocity, PathPositionPhase::EASE_IN };
    s_xPath.m_axPositionPhases[3] = { fArrival, fArrival + PATH_HOLD_SECONDS, fRestMetres, fRestMetres, 0.0f };

    for ( PathPositionPhase& xPhase : s_xPath.m_axPositionPhases )
    {
        // An invalid phase is reported but kept. Contains then passes it over, so the camera holds
        // its last point meanwhile.
        xPhase.Validate();
        MIREO_ASSERT( xPhase.m_bValid, "Invalid phases in bulletcam creation" );
    }
}

Mireo_Vector_3 Tovak_Tracking_Camera_Path::GetPosition( float fTime, bool bCamera )
{
    const Mireo_Vector_3& xDirection = s_xPath.m_xDirection;
    if ( !bCamera )
    {
        // A refused shot has a total time of 0, and the two comparisons keep it from the division.
        const float fShare = fTime >= s_xPath.m_fTotalTime ? 1.0f : fTime <= 0.0f ? 0.0f : fTime / s_xPath.m_fTotalTime;
        return s_xPath.m_xOrigin + xDirection * ( s_xPath.m_fDistance * fShare );
    }

    const auto xPhase =
        std::ranges::find_if( s_xPath.m_axPositionPhases, [=]( const PathPositionPhase& x ) { return x.Contains( fTime ); } );
    // m_xPoint is kept without the offsets, or they would add up each time a held point is asked
    // for.
    if ( xPhase != s_xPath.m_axPositionPhases.end() )
        s_xPath.m_xPoint = s_xPath.m_xOrigin + xDirection * xPhase->GetDisplacement( fTime );

    const Mireo_Vector_3 xSide = Mireo_Vector_3::CrossProduct( { 0.0f, -1.0f, 0.0f }, xDirection ).Normalised();
    const Mireo_Vector_3 xAcross = Mireo_Vector_3::CrossProduct( xDirection, xSide );
    return s_xPath.m_xPoint + xSide * UpdateChannel( CHANNEL_SIDEWAYS, fTime ) + xAcross * UpdateChannel( CHANNEL_ACROSS, fTime );
}

float Tovak_Tracking_Camera_Path::GetFieldOfView( float fTime )
{
    return UpdateChannel( CHANNEL_FIELD_OF_VIEW, fTime );
}

float Tovak_Tracking_Camera_Path::GetChannelMaximum( Channel eChannel, float fFrom, float fTo )
{
    return GetChannelExtreme( eChannel, fFrom, fTo, 1.0f );
}

float Tovak_Tracking_Camera_Path::GetChannelMinimum( Channel eChannel, float fFrom, float fTo )
{
    return GetChannelExtreme( eChannel, fFrom, fTo, -1.0f );
}
