/*
 * Turns timed samples into a position, velocity and orientation for the present. AddSample moves
 * the newest sample to the older place and decides whether the way between them is followed (two
 * samples) or the entity just stands at the newest (one). GetPositionAndVelocity follows that
 * segment, or a spline in Internet play, and remembers what it returned and when. The next spline
 * starts from that memory, so splines need a position query at least every 0.2 seconds.
 * Orientation has a path of its own, straight from the two samples.
 */
#include "Entity/Mireo_PosAndOriInterpolator.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Network/Mireo_Network.h"

#include <utility>

namespace
{
// With a longer segment AddSample falls back to one sample, and the entity jumps.
constexpr float INTERPOLATOR_MAX_GAP_SECONDS = 0.5f;
constexpr float INTERPOLATOR_SHORT_LAG_SECONDS = 0.1f;
constexpr float INTERPOLATOR_LONG_LAG_SECONDS = 0.5f;
constexpr float INTERPOLATOR_SPLINE_SECONDS = 0.2f;
constexpr float INTERPOLATOR_EARLY_SECONDS = 0.075f; // after the last update: sooner than the usual one comes
// The square of 0.001 units.
constexpr float INTERPOLATOR_LEAST_MOVE_SQUARED = 1e-6f;
// On the scale of MeasureTurn, about 0.16 degrees.
constexpr float INTERPOLATOR_LEAST_TURN = 1e-6f;

// 0 for the same orientation, 1 for half a turn.
float MeasureTurn( const Mireo_Quat& xFrom, const Mireo_Quat& xTo )
{
    // A quaternion and its negative are the same orientation, hence the abs. A quarter turn gives
    // 1 - cos 45° = 0.29. Equal ones are caught first, as rounding could leave a tiny turn and
    // m_bMoving asks for exactly 0.
    return xFrom == xTo ? 0.0f : 1.0f - std::abs( Mireo_Quat::DotProduct( xFrom, xTo ) );
}

// From a heading of 350 degrees to one of 10 the plain difference is -340; this makes it 20.
float ShorterWayRound( float fAngle )
{
    return std::remainder( fAngle, Mireo_Maths::Deg360 );
}
}

// A fresh Spline has start and end both 0, which counts as none. Calling this again leaves a
// running spline alone.
void Mireo_PosAndOriInterpolator::EnableSpline()
{
    if ( !m_xSpline )
        m_xSpline.emplace();
}

void Mireo_PosAndOriInterpolator::SetCollisionObject( const Mireo_Collision_Object* pxShape, int iIgnoreId )
{
    m_pxCollisionObject = pxShape;
    m_iIgnoreId = iIgnoreId;
}

void Mireo_PosAndOriInterpolator::AddSample( const Mireo_Vector_3& xPosition, const Mireo_Quat& xOrientation, float fTime,
                                             const Mireo_Vector_3* pxVelocity )
{
    const Sample xSample = { xPosition, xOrientation, fTime + DELAY_SECONDS };
    if ( m_iSamples == 0 )
    {
        m_xNewest = xSample;
        m_iSamples = 1;
        return;
    }
    // Equal times must go too, for GetSegmentSeconds is a divisor. Written with a negation, the
    // test also drops a time that is not a number.
    if ( !( xSample.m_fTime > m_xNewest.m_fTime ) )
        return;

    // Between two usual updates comes one that tells of a hit. Who stops then still has to get from where he is shown to there.
    const bool bEarly = m_iSamples == 2 && !m_xSpline && xSample.m_fTime - m_xNewest.m_fTime < INTERPOLATOR_EARLY_SECONDS;
    // Must be worked out before the samples shift, as FollowSegment reads them. With updates at
    // 10.0 and 10.05, the second is due at 10.15; the older sample becomes the place reckoned for
    // 10.05, so the rest of the way takes the full 0.1 seconds.
    const Sample xShown = { bEarly ? FollowSegment( fTime ).m_xPosition : Mireo_Vector_3{}, m_xNewest.m_xOrientation, fTime };

    // One that stood sets off now. Reckoned from an update just before, a step would throw it many times as far back.
    m_xOlder = std::exchange( m_xNewest, xSample );
    if ( bEarly )
        m_xOlder = xShown;
    // If it stood with a sample due at 10.10 and the next is due at 10.11, a step of 1 would give
    // a speed of 100. Moving the older time back to 10.01 makes it 10. A longer gap stays as it
    // is.
    if ( m_iSamples == 1 )
        m_xOlder.m_fTime = std::min( m_xOlder.m_fTime, m_xNewest.m_fTime - DELAY_SECONDS );

    const float fTurn = MeasureTurn( m_xOlder.m_xOrientation, xOrientation );
    // Any exact difference counts as moving, while gliding needs one above the least move or turn.
    // So IsMoving can be true while the entity is shown standing.
    m_bMoving = xPosition != m_xOlder.m_xPosition || fTurn > 0.0f;

    const bool bWorthGliding = !xPosition.IsWithinDistanceSquared( m_xOlder.m_xPosition, INTERPOLATOR_LEAST_MOVE_SQUARED ) ||
                               fTurn > INTERPOLATOR_LEAST_TURN;
    // A spline starts at the last query. If that is more than 0.2 seconds ago, the spline would be
    // over before it is first shown.
    const bool bSplineHasNoStart = m_xSpline && Mireo_Timers::GetNetworkTime() - m_fLastQueryTime > INTERPOLATOR_SPLINE_SECONDS;
    m_iSamples = bWorthGliding && GetSegmentSeconds() <= INTERPOLATOR_MAX_GAP_SECONDS && !bSplineHasNoStart ? 2 : 1;

    if ( m_iSamples == 2 && m_xSpline )
        BuildSpline( pxVelocity ? *pxVelocity : GetSegmentVelocity() );
}

// From what was shown last to where the new sample will have got by the spline's end.
void Mireo_PosAndOriInterpolator::BuildSpline( const Mireo_Vector_3& xVelocity )
{
    const float fEnd = m_fLastQueryTime + INTERPOLATOR_SPLINE_SECONDS;
    const float fAhead = fEnd - m_xNewest.m_fTime;
    // If the last query was at 10.00 and the sample is due at 10.05, the spline ends at 10.20 and
    // aims 0.15 seconds of travel beyond the sample. If the sample is due only after the end, or
    // 0.5 seconds or more before it, the target is its own position.
    const bool bReckonAhead = fAhead > 0.0f && fAhead < INTERPOLATOR_LONG_LAG_SECONDS;

    const Mireo_Vector_3 xTarget = bReckonAhead ? m_xNewest.m_xPosition + xVelocity * fAhead : m_xNewest.m_xPosition;
    const Mireo_Vector_3 xWay = xTarget - m_xOutput.m_xPosition;
    // The curve's parameter runs from 0 to 1 in 0.2 seconds, so a velocity per second becomes a
    // tangent when multiplied by 0.2.
    const Mireo_Vector_3 xStartTangent = m_xOutput.m_xVelocity * INTERPOLATOR_SPLINE_SECONDS;
    const Mireo_Vector_3 xEndTangent = xVelocity * INTERPOLATOR_SPLINE_SECONDS;

    // A cubic Hermite curve: at 0 it has the shown position and velocity, at 1 the four
    // coefficients add up to the target, and the slope there is the end tangent.
    m_xSpline = Spline{ .m_xA = xStartTangent + xEndTangent - 2.0f * xWay,
                        .m_xB = 3.0f * xWay - 2.0f * xStartTangent - xEndTangent,
                        .m_xC = xStartTangent,
                        .m_xD = m_xOutput.m_xPosition,
                        .m_fStart = m_fLastQueryTime,
                        .m_fEnd = fEnd };
}

// A spline that was enabled stays enabled, but empty. The collision object and the lag type are
// kept.
void Mireo_PosAndOriInterpolator::Forget()
{
    m_iSamples = 0;
    m_bMoving = true;
    m_fLastQueryTime = 0.0f;
    if ( m_xSpline )
        m_xSpline.emplace();
}

void Mireo_PosAndOriInterpolator::Reset( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation )
{
    Forget();
    AddSample( xPosition, Mireo_Quat::FromMatrix( xOrientation ), Mireo_Timers::GetNetworkTime() );
}

void Mireo_PosAndOriInterpolator::ResetMoving( const Mireo_Vector_3& xPosition, const Mireo_Quat& xOrientation,
                                               const Mireo_Vector_3& xVelocity, float fTime )
{
    Forget();
    // Samples are timed on the network clock, so the step back is scaled by the time scale: a
    // velocity of 5 at scale 0.5 gives 0.25 for the 0.1 seconds. The first AddSample only stores
    // that place; the second makes a segment of it.
    const Mireo_Vector_3 xLastStep = xVelocity * ( Mireo_Timers::GetTimeScale() * DELAY_SECONDS );
    AddSample( xPosition - xLastStep, xOrientation, fTime - DELAY_SECONDS );
    AddSample( xPosition, xOrientation, fTime );
}

void Mireo_PosAndOriInterpolator::GetPositionAndVelocity( Mireo_Vector_3& xPosition, Mireo_Vector_3& xVelocity )
{
    if ( !MIREO_VERIFY( m_iSamples > 0, "no positions stored" ) )
        return;

    // This time and the output below are what BuildSpline continues from, which is why this query
    // is not const.
    m_fLastQueryTime = Mireo_Timers::GetNetworkTime();
    m_xOutput = GetMotion( m_fLastQueryTime );
    xPosition = m_xOutput.m_xPosition;
    xVelocity = m_xOutput.m_xVelocity;
}

Mireo_PosAndOriInterpolator::Motion Mireo_PosAndOriInterpolator::GetMotion( float fNow ) const
{
    if ( m_iSamples == 1 )
        return { m_xNewest.m_xPosition, {} };

    // Start before end rules out the empty spline, and with it a division by zero in FollowSpline.
    // Once the spline is over, the segment takes over.
    const bool bOnSpline = m_xSpline && m_xSpline->m_fStart < m_xSpline->m_fEnd && fNow >= m_xSpline->m_fStart &&
                           fNow <= m_xSpline->m_fEnd && Mireo_Network::IsPlayingOnInternet();
    return bOnSpline ? FollowSpline( fNow ) : FollowSegment( fNow );
}

Mireo_PosAndOriInterpolator::Motion Mireo_PosAndOriInterpolator::FollowSpline( float fNow ) const
{
    const auto& [xA, xB, xC, xD, fStart, fEnd] = *m_xSpline;
    const float fU = ( fNow - fStart ) / ( fEnd - fStart );
    // The slope is per unit of the curve's parameter, and dividing by its 0.2 seconds makes it a
    // velocity per second.
    return { ( ( xA * fU + xB ) * fU + xC ) * fU + xD,
             ( ( 3.0f * xA * fU + 2.0f * xB ) * fU + xC ) / INTERPOLATOR_SPLINE_SECONDS };
}

// Backwards it reckons even past the older sample, which keeps the delay even.
Mireo_PosAndOriInterpolator::Motion Mireo_PosAndOriInterpolator::FollowSegment( float fNow ) const
{
    const Mireo_Vector_3 xVelocity = GetSegmentVelocity();
    // Before the newest sample's time the offset is negative and leads back along the segment. The
    // limit holds only forwards: with a velocity of 10 and a limit of 0.1, a sample 0.3 seconds
    // overdue adds 1, not 3.
    const Mireo_Vector_3 xOffset = xVelocity * std::min( fNow - m_xNewest.m_fTime, GetLagLimit() );

    Motion xMotion = { m_xNewest.m_xPosition + xOffset, xVelocity };
    // Only the way beyond the newest sample is swept, since no update has confirmed it.
    if ( m_pxCollisionObject && fNow > m_xNewest.m_fTime && xOffset != Mireo_Vector_3{} )
        Mireo_Dynamics_System::TestMove( *m_pxCollisionObject, m_xNewest.m_xPosition, xOffset, xMotion.m_xPosition, m_iIgnoreId );
    return xMotion;
}

float Mireo_PosAndOriInterpolator::GetLagLimit() const
{
    if ( m_eTimeLagType == MIREO_TIME_LAG_NONE )
        return 0.0f;
    if ( !Mireo_Network::IsPlayingOnInternet() )
        return INTERPOLATOR_SHORT_LAG_SECONDS;

    MIREO_ASSERT( m_eTimeLagType <= MIREO_TIME_LAG_LONG, "unknown time lag type" );
    return m_eTimeLagType == MIREO_TIME_LAG_LONG || m_pxCollisionObject ? INTERPOLATOR_LONG_LAG_SECONDS
                                                                        : INTERPOLATOR_SHORT_LAG_SECONDS;
}

void Mireo_PosAndOriInterpolator::GetOrientation( Mireo_Matrix_3x3& xOrientation ) const
{
    if ( !MIREO_VERIFY( m_iSamples > 0, "no positions stored" ) )
        return;

    const float fNow = Mireo_Timers::GetNetworkTime();
    if ( m_iSamples == 1 || fNow >= m_xNewest.m_fTime )
    {
        xOrientation = m_xNewest.m_xOrientation.ToMatrix();
        return;
    }
    // Now is earlier than the newest sample here, so the share stays below 1, and the max keeps it
    // from falling below 0. From 10.0 to 10.1, a query at 10.025 gives 0.25.
    const float fShare = std::max( fNow - m_xOlder.m_fTime, 0.0f ) / GetSegmentSeconds();
    xOrientation = Mireo_Quat::Slerp( m_xOlder.m_xOrientation, m_xNewest.m_xOrientation, fShare ).ToMatrix();
}

Mireo_Vector_3 Mireo_PosAndOriInterpolator::GetAngularVelocity() const
{
    // With one sample the older one may be stale or unset, so its time must not be used as a
    // divisor.
    if ( m_iSamples < 2 )
        return {};

    const Mireo_Euler_3 xFrom = Mireo_Euler_3::FromMatrix( m_xOlder.m_xOrientation.ToMatrix() );
    const Mireo_Euler_3 xTo = Mireo_Euler_3::FromMatrix( m_xNewest.m_xOrientation.ToMatrix() );
    const Mireo_Vector_3 xTurn = { ShorterWayRound( xTo.x - xFrom.x ), ShorterWayRound( xTo.y - xFrom.y ),
                                   ShorterWayRound( xTo.z - xFrom.z ) };
    return xTurn / GetSegmentSeconds();
}

// The newest place as reported, without the delay or any running on.
Mireo_Vector_3 Mireo_PosAndOriInterpolator::GetLatestPosition() const
{
    return MIREO_VERIFY( m_iSamples > 0, "no positions stored" ) ? m_xNewest.m_xPosition : Mireo_Vector_3{};
}

Mireo_Quat Mireo_PosAndOriInterpolator::GetLatestOrientation() const
{
    return MIREO_VERIFY( m_iSamples > 0, "no orientations stored" ) ? m_xNewest.m_xOrientation : Mireo_Quat{};
}
