// Whoever stands on a slope stands on the ground under him. Whoever lies, lies along it: on his elbows, wounded, or dead.

#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"

#include "Animation/Mireo_Animation.h"
#include "Animation/Tovak_Animation_Table.h"
#include "Core/Mireo_LOS.h"
#include "Core/Mireo_Timers.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Tovak_Extents.h"

namespace
{
using Table = Tovak_Animation_Table;

constexpr float TILT_REPROBE_DISTANCE = 0.1f; // metres
constexpr float TILT_REPROBE_TURN = 0.045f;
constexpr float TILT_HALF_LENGTH = 0.65f;
constexpr float TILT_SEARCH_HEIGHT = 1.0f;
constexpr float TILT_RAY_HEIGHT = 0.4f;
constexpr float TILT_DEEPEST_GROUND = 2.5f;
constexpr float TILT_MOST_SINE = 0.5f;
constexpr float TILT_MOST_SLOPE = 0.577f; // the same, as metres a metre
constexpr float TILT_RATE = 5.0f;         // share of the way in a second

// Whose head lies so far from his place has fallen from his feet, which are still there.
constexpr float TILT_FALLEN_HEAD_DISTANCE = 0.7f;
constexpr float TILT_FALLEN_LENGTH = 1.4f;
constexpr int TILT_FALLEN_POINTS = 4;
constexpr float TILT_FALLEN_MOST_SINE = 0.75f;

// Of a fall: before that he still stands, after it he lies.
constexpr float TILT_FALL_STARTS = 0.4f;
constexpr float TILT_FALL_ENDS = 0.85f;

constexpr float DEPTH_FASTEST = 1.0f;  // metres a second
constexpr float DEPTH_RATE = 10.0f;    // share of the way in a second
constexpr float DEPTH_RAY_LIFT = 0.1f; // metres
constexpr float DEPTH_DEEPEST = 0.6f;  // under his box on the steepest slope that one can walk
constexpr float DEPTH_UNEVENNESS = 0.05f;
constexpr float DEPTH_STOOP = 0.1f;      // on a slope of 45 degrees, so that his downhill foot reaches the ground
constexpr float DEPTH_FOOT_AWAY = 0.15f; // metres from his middle
constexpr float DEPTH_FOOT_SINK = 0.06f;

Mireo_LOS_OutputData Depth_FindGround( const Mireo_Vector_3& xPoint )
{
    return Mireo_LOS::FindGround( xPoint, DEPTH_RAY_LIFT, DEPTH_DEEPEST );
}

// To the gathered triangles, from so far above the point.
float Tilt_MeasureDepth( const Mireo_Vector_3& xPoint, float fRayHeight )
{
    constexpr Mireo_Vector_3 DOWN = { 0.0f, 1.0f, 0.0f };
    float fDepth = MIREO_LOS_MAX_DISTANCE;
    for ( const auto& [axCorners, xNormal] : Mireo_Dynamics_System::GetGatheredTriangles() )
    {
        const float fHit =
            Mireo_LOS::IntersectRayTriangle( xPoint - DOWN * fRayHeight, DOWN, axCorners[0], axCorners[1], axCorners[2] );
        if ( fHit > 0.0f )
            fDepth = std::min( fDepth, fHit );
    }
    return fDepth;
}

void Tilt_GatherGround( const Mireo_Vector_3& xCentre, const Mireo_Vector_3& xHalf )
{
    Mireo_Dynamics_System::GetLevelTrianglesInBox(
        Mireo_AABB::FromCentre( xCentre, { std::abs( xHalf.x ), TILT_SEARCH_HEIGHT, std::abs( xHalf.z ) } ) );
}

// The sine of the slope under the middle of a body. Above 0 when the ground falls away in that direction.
float Tilt_MeasureSlope( const Mireo_Vector_3& xMiddle, const Mireo_Vector_3& xDirection )
{
    const Mireo_Vector_3 xHalf = xDirection * TILT_HALF_LENGTH;
    Tilt_GatherGround( xMiddle, xHalf );
    const float fFront = Tilt_MeasureDepth( xMiddle + xHalf, TILT_RAY_HEIGHT );
    const float fBack = Tilt_MeasureDepth( xMiddle - xHalf, TILT_RAY_HEIGHT );
    if ( std::max( fFront, fBack ) >= TILT_DEEPEST_GROUND )
        return 0.0f;
    return std::clamp( ( fFront - fBack ) / ( 2 * TILT_HALF_LENGTH ), -TILT_MOST_SINE, TILT_MOST_SINE );
}

// The same for one who turns about his feet until he rests on something. They have sunk so far below his place.
float Tilt_MeasureRest( const Mireo_Vector_3& xPlace, float fSunk, const Mireo_Vector_3& xDirection )
{
    const Mireo_Vector_3 xHalf = xDirection * ( TILT_FALLEN_LENGTH / 2 );
    Tilt_GatherGround( xPlace + xHalf, xHalf );
    float fSlope = TILT_DEEPEST_GROUND;
    for ( int iPoint = 1; iPoint <= TILT_FALLEN_POINTS; ++iPoint )
    {
        const float fAway = TILT_FALLEN_LENGTH * static_cast<float>( iPoint ) / TILT_FALLEN_POINTS;
        const float fRayHeight = fAway * TILT_RAY_HEIGHT / TILT_HALF_LENGTH;
        const float fDepth = Tilt_MeasureDepth( xPlace + xDirection * fAway, fRayHeight ) - fRayHeight;
        fSlope = std::min( fSlope, ( fDepth - fSunk ) / fAway );
    }
    if ( fSlope >= TILT_DEEPEST_GROUND )
        return 0.0f;
    return std::min( fSlope / std::sqrt( 1.0f + fSlope * fSlope ), TILT_FALLEN_MOST_SINE );
}
}

// His box rests on its uphill edge, and the ground under its middle is as far below that as the slope falls in half the box's
// width. What lies deeper lies below a step or a rim, or below a thing on which he stands.
Tovak_ClientEntity_Human::Footing Tovak_ClientEntity_Human::MeasureFooting( const Mireo_Vector_3& xPosition )
{
    const float fHalfWidth = Tovak_Extents::GetBoxExtents( Tovak_Extents::GetPostureBoxIndex( TOVAK_HUMAN_POSTURE_STAND ) ).MaxX;
    const Mireo_LOS_OutputData xGround = Depth_FindGround( xPosition );
    if ( !xGround.m_bHitWorld || xGround.m_xHitNormal.y == 0.0f )
        return {};
    const Mireo_Vector_3 xSlope = xGround.m_xHitNormal.Horizontal() / std::abs( xGround.m_xHitNormal.y );
    const float fFall = fHalfWidth * ( std::abs( xSlope.x ) + std::abs( xSlope.z ) );
    const float fDepth = std::clamp( xGround.m_fDistanceToIntersection, 0.0f, fFall );
    if ( fDepth == 0.0f || xGround.m_fDistanceToIntersection > fFall + DEPTH_UNEVENNESS )
        return {};

    // Over the slanting side of a stone or a kerb, which ends under the edge of his box, he stands on its top.
    const Mireo_Vector_3 xUphill = -xSlope.Normalised();
    const float fUnderEdge = Depth_FindGround( xPosition + xUphill * fHalfWidth ).m_fDistanceToIntersection;
    if ( std::abs( fDepth - xSlope.Magnitude() * fHalfWidth - fUnderEdge ) > DEPTH_UNEVENNESS )
    {
        const float fUnderFoot = Depth_FindGround( xPosition + xUphill * DEPTH_FOOT_AWAY ).m_fDistanceToIntersection;
        return { std::min( fDepth, std::max( fUnderFoot, 0.0f ) + DEPTH_FOOT_SINK ) };
    }
    return { fDepth, xSlope };
}

void Tovak_ClientEntity_Human::UpdateGroundDepth()
{
    if ( IsCarried() || IsRagdoll() )
    {
        m_xGroundDepth = {};
        if ( m_pxPrimaryAnim )
            m_pxPrimaryAnim->m_xGround = {};
        return;
    }

    const bool bFirst = !m_xGroundDepth.m_xPosition;
    if ( m_xGroundDepth.m_xPosition != GetPosition() )
    {
        m_xGroundDepth.m_xPosition = GetPosition();
        m_xGroundDepth.m_xMeasured = MeasureFooting( GetPosition() );
    }
    const Footing& xMeasured = m_xGroundDepth.m_xMeasured;
    Footing& xShown = m_xGroundDepth.m_xShown;
    Mireo_Vector_3 xSlope = xMeasured.m_xSlope;
    if ( m_ePosture == TOVAK_HUMAN_POSTURE_PRONE && !IsDead() && !IsWounded() )
    {
        // His trunk is tilted along him, and stays level across: his legs take the rest.
        const Mireo_Vector_3 xForward = GetOrientation().GetColumn( 2 ).Horizontal().Normalised();
        const float fAhead = Mireo_Vector_3::DotProduct( xSlope, xForward );
        xSlope -= xForward * std::clamp( fAhead, -TILT_MOST_SLOPE, TILT_MOST_SLOPE );
    }
    else
        xSlope *= m_xBoarding.m_bActive ? 0.0f : 1.0f - GetLyingShare();
    if ( m_ePosture == TOVAK_HUMAN_POSTURE_STAND )
        xSlope.y = -DEPTH_STOOP * xSlope.Magnitude();

    const float fSeconds = Mireo_Timers::GetGameFrameTime();
    const float fShare = bFirst ? 1.0f : std::min( DEPTH_RATE * fSeconds, 1.0f );
    const float fMostStep = bFirst ? DEPTH_DEEPEST : DEPTH_FASTEST * fSeconds;
    xShown.m_fDepth += std::clamp( ( xMeasured.m_fDepth - xShown.m_fDepth ) * fShare, -fMostStep, fMostStep );
    xShown.m_xSlope = Mireo_Maths::Lerp( xShown.m_xSlope, xSlope, fShare );
    if ( m_pxPrimaryAnim )
        m_pxPrimaryAnim->m_xGround = GetOrientation().InverseRotate( xShown.m_xSlope );
}

Mireo_Vector_3 Tovak_ClientEntity_Human::GetBodyPosition() const
{
    const Footing& xShown = m_xGroundDepth.m_xShown;
    return GetPosition() + Mireo_Vector_3{ 0.0f, xShown.m_fDepth - xShown.m_xSlope.y, 0.0f };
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
    const Mireo_Vector_3 xToHead = ( GetHeadPoint() - GetPosition() ).Horizontal();
    const bool bFallen = IsDead() || IsWounded();
    const bool bFromFeet = bFallen && xToHead.Magnitude() > TILT_FALLEN_HEAD_DISTANCE;
    const Mireo_Vector_3 xBody = bFromFeet ? xToHead.Normalised() * TILT_FALLEN_LENGTH : xForward;
    const bool bMeasure = !m_xGroundTilt.m_bMeasured || bFallen != m_xGroundTilt.m_bFallen ||
                          ( GetPosition() - m_xGroundTilt.m_xPosition ).Magnitude() > TILT_REPROBE_DISTANCE ||
                          ( xBody - m_xGroundTilt.m_xBody ).Magnitude() > TILT_REPROBE_TURN;
    if ( bMeasure )
    {
        m_xGroundTilt.m_bMeasured = true;
        m_xGroundTilt.m_bFallen = bFallen;
        m_xGroundTilt.m_xPosition = GetPosition();
        m_xGroundTilt.m_xBody = xBody;

        const Mireo_Vector_3 xAlong = xBody.Normalised(), xAcross = { xAlong.z, 0.0f, -xAlong.x };
        const float fAlong = bFromFeet ? Tilt_MeasureRest( GetPosition(), m_xGroundDepth.m_xShown.m_fDepth, xAlong )
                                       : Tilt_MeasureSlope( GetPosition(), xAlong );
        Mireo_Vector_3 xMiddle = GetPosition();
        if ( bFromFeet )
            xMiddle += xBody / 2.0f + Mireo_Vector_3{ 0.0f, fAlong * TILT_FALLEN_LENGTH / 2, 0.0f };
        // On his elbows he keeps himself level.
        const Mireo_Vector_3 xSlope = xAlong * fAlong + xAcross * ( bFallen ? Tilt_MeasureSlope( xMiddle, xAcross ) : 0.0f );
        m_xGroundTilt.m_fSlopeAhead = std::asin( Mireo_Vector_3::DotProduct( xSlope, xForward ) );
        m_xGroundTilt.m_fSlopeAside = std::asin( xSlope.x * xForward.z - xSlope.z * xForward.x );
    }

    const float fShare =
        bMeasure && m_xGroundTilt.m_bAtOnce ? 1.0f : std::min( TILT_RATE * Mireo_Timers::GetGameFrameTime(), 1.0f );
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
