// Whoever lies, lies along the ground: on his elbows, wounded, or dead.

#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"

#include "Animation/Mireo_Animation.h"
#include "Animation/Tovak_Animation_Table.h"
#include "Core/Mireo_LOS.h"
#include "Core/Mireo_Timers.h"
#include "Dynamics/Mireo_Dynamics_System.h"

namespace
{
using Table = Tovak_Animation_Table;

constexpr float TILT_REPROBE_DISTANCE = 0.1f; // metres
constexpr float TILT_REPROBE_COSINE = 0.999f;
constexpr float TILT_HALF_LENGTH = 0.65f;
constexpr float TILT_SEARCH_HEIGHT = 1.0f;
constexpr float TILT_RAY_HEIGHT = 0.4f;
constexpr float TILT_DEEPEST_GROUND = 2.5f;
constexpr float TILT_MOST_SINE = 0.5f;
constexpr float TILT_RATE = 5.0f; // share of the way in a second

// Of a fall: before that he still stands, after it he lies.
constexpr float TILT_FALL_STARTS = 0.4f;
constexpr float TILT_FALL_ENDS = 0.85f;

// To the gathered triangles, from a little above the point.
float Tilt_MeasureDepth( const Mireo_Vector_3& xPoint )
{
    constexpr Mireo_Vector_3 DOWN = { 0.0f, 1.0f, 0.0f };
    float fDepth = MIREO_LOS_MAX_DISTANCE;
    for ( const auto& [axCorners, xNormal] : Mireo_Dynamics_System::GetGatheredTriangles() )
    {
        const float fHit =
            Mireo_LOS::IntersectRayTriangle( xPoint - DOWN * TILT_RAY_HEIGHT, DOWN, axCorners[0], axCorners[1], axCorners[2] );
        if ( fHit > 0.0f )
            fDepth = std::min( fDepth, fHit );
    }
    return fDepth;
}

// Above 0 when the ground falls away in that direction.
float Tilt_MeasureSlope( const Mireo_Vector_3& xPosition, const Mireo_Vector_3& xDirection )
{
    const Mireo_Vector_3 xHalf = xDirection * TILT_HALF_LENGTH;
    Mireo_Dynamics_System::GetLevelTrianglesInBox(
        Mireo_AABB::FromCentre( xPosition, { std::abs( xHalf.x ), TILT_SEARCH_HEIGHT, std::abs( xHalf.z ) } ) );
    const float fFront = Tilt_MeasureDepth( xPosition + xHalf );
    const float fBack = Tilt_MeasureDepth( xPosition - xHalf );
    if ( std::max( fFront, fBack ) >= TILT_DEEPEST_GROUND )
        return 0.0f;
    return std::asin( std::clamp( ( fFront - fBack ) / ( 2 * TILT_HALF_LENGTH ), -TILT_MOST_SINE, TILT_MOST_SINE ) );
}
}

void Tovak_ClientEntity_Human::UpdateGroundTilt()
{
    const float fLying = GetLyingShare();
    if ( fLying == 0.0f )
    {
        m_xGroundTilt = {};
        return;
    }

    const Mireo_Vector_3 xForward = GetOrientation().GetColumn( 2 ).Horizontal().Normalised();
    const bool bNew = !m_xGroundTilt.m_bMeasured;
    if ( bNew || ( GetPosition() - m_xGroundTilt.m_xPosition ).Magnitude() > TILT_REPROBE_DISTANCE ||
         Mireo_Vector_3::DotProduct( xForward, m_xGroundTilt.m_xForward ) < TILT_REPROBE_COSINE )
    {
        m_xGroundTilt.m_bMeasured = true;
        m_xGroundTilt.m_xPosition = GetPosition();
        m_xGroundTilt.m_xForward = xForward;
        m_xGroundTilt.m_fSlopeAhead = Tilt_MeasureSlope( GetPosition(), xForward );

        // On his elbows he keeps himself level.
        m_xGroundTilt.m_fSlopeAside =
            IsDead() || IsWounded()
                ? Tilt_MeasureSlope( GetPosition(), GetOrientation().GetColumn( 0 ).Horizontal().Normalised() )
                : 0.0f;
    }

    const float fShare = bNew && m_xGroundTilt.m_bAtOnce ? 1.0f : std::min( TILT_RATE * Mireo_Timers::GetGameFrameTime(), 1.0f );
    m_xGroundTilt.m_fAhead = Mireo_Maths::Lerp( m_xGroundTilt.m_fAhead, m_xGroundTilt.m_fSlopeAhead * fLying, fShare );
    m_xGroundTilt.m_fAside = Mireo_Maths::Lerp( m_xGroundTilt.m_fAside, m_xGroundTilt.m_fSlopeAside * fLying, fShare );
}

float Tovak_ClientEntity_Human::GetLyingShare() const
{
    if ( IsCarried() || m_xBoarding.m_bActive )
        return 0.0f;
    if ( m_ePosture == TOVAK_HUMAN_POSTURE_PRONE )
        return 1.0f;
    const bool bWounded = Table::IsWoundedAnim( m_ePrimaryAnim ); // one such follows on another, and he stays down
    if ( !m_pxPrimaryAnim || !( IsDead() || IsWounded() ) || ( m_eRequestedDeathAnim != m_ePrimaryAnim && !bWounded ) )
        return 0.0f;
    if ( Table::IsCorpseAnim( m_ePrimaryAnim ) || ( bWounded && !Table::IsWoundedFallAnim( m_ePrimaryAnim ) ) )
        return 1.0f;
    return std::clamp( ( GetPrimaryAnimTime() - TILT_FALL_STARTS ) / ( TILT_FALL_ENDS - TILT_FALL_STARTS ), 0.0f, 1.0f );
}

const Mireo_Matrix_3x3& Tovak_ClientEntity_Human::GetBodyOrientation() const
{
    const float fAhead = m_xGroundTilt.m_fAhead, fAside = m_xGroundTilt.m_fAside;
    if ( fAhead == 0.0f && fAside == 0.0f )
        return GetOrientation();

    const Mireo_Vector_3 xAhead = { 0.0f, std::sin( fAhead ), std::cos( fAhead ) };
    const Mireo_Vector_3 xSide = { std::cos( fAside ), std::sin( fAside ), 0.0f };
    const Mireo_Vector_3 xAcross = ( xSide - xAhead * Mireo_Vector_3::DotProduct( xSide, xAhead ) ).Normalised();
    return m_xTiltedOrientation = GetOrientation() * Mireo_Matrix_3x3::FromColumns(
                                                         xAcross, Mireo_Vector_3::CrossProduct( xAhead, xAcross ), xAhead );
}
