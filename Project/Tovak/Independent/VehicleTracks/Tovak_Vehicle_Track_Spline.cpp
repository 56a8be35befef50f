/*
 * Drives a vehicle along a smooth curve through control points. SetControlPoints comes first and
 * measures the curve, and SetGuid then matches the points to track nodes. Each UpdatePosition
 * makes a pending turn on the spot, lets SpeedProfile choose phase and speed, turns the metres
 * into a step of the curve parameter, and has PassPoints move on to the next segment or halt. The
 * current control point and the parameter say where the vehicle is, and the getters work from
 * them. Points before the first and after the last segment only shape the curve.
 */
#include "VehicleTracks/Tovak_Vehicle_Track_Spline.h"

#include "Core/Mireo_Assert.h"
#include "Game/Tovak_Record_Parts.h"
#include "VehicleTracks/Tovak_Vehicle_Tracks.h"

namespace
{
using Vector = Mireo_Vector_3;

constexpr uint32_t SPLINE_MAGIC = 0x34449EB1;
constexpr uint32_t SPLINE_VERSION = 1;
// The bytes of one point in the newer form: 12 for the position, 12 for the three distances and 4
// for the node.
constexpr size_t SPLINE_POINT_SIZE = 28;
// A segment blends four points: its two ends and one neighbour on either side.
constexpr size_t SPLINE_LEAST_POINTS = 4;
constexpr size_t SPLINE_TOO_MANY_POINTS = 100;
constexpr float SPLINE_LARGEST_VALUE = 1e6f; // of any place or speed in a record, so that its square is still a number

// Metres a second. Without the floors a vehicle would never get past a point where the curve turns back.
constexpr float SPLINE_LEAST_SPEED = 0.03f;
constexpr float SPLINE_LEAST_BEND_SPEED = 0.3f;
constexpr float SPLINE_LEAST_TANGENT = 0.3f;
// Serves twice: a cruising speed below it doesn't move the vehicle, and a start speed this close
// to cruising needs no acceleration.
constexpr float SPLINE_LEAST_SPEED_GAP = 0.1f;
constexpr float SPLINE_CREEP_SPEED = 3.0f; // below it, a vehicle that is to stop speeds up until the point is near
constexpr float SPLINE_CREEP_ACCELERATION = 1.0f;
// Keeps BrakeOver from dividing by zero.
constexpr float SPLINE_LEAST_BRAKING_DISTANCE = 0.01f; // metres
constexpr float SPLINE_LEAST_BRAKING = 0.01f;

constexpr float SPLINE_TURN_DONE = 0.001f; // radians
constexpr float SPLINE_TURN_WORTH_MAKING = 0.01f;
// The square of about 0.32 m.
constexpr float SPLINE_ON_NODE_SQUARED = 0.1f;

// How often the curve is differentiated, by its parameter and not by time or metres.
enum SplineDerivative
{
    SPLINE_POSITION,
    SPLINE_TANGENT,
    SPLINE_BEND
};

// Catmull-Rom.
std::array<float, 4> Spline_GetWeights( float t, int iDerivative )
{
    // At t = 0 the position weights are ( 0, 1, 0, 0 ) and at t = 1 ( 0, 0, 1, 0 ), so a segment
    // runs from its second point to its third.
    const float t2 = t * t, t3 = t2 * t;
    if ( iDerivative == SPLINE_POSITION )
        return { ( -t3 + 2 * t2 - t ) / 2, ( 3 * t3 - 5 * t2 + 2 ) / 2, ( -3 * t3 + 4 * t2 + t ) / 2, ( t3 - t2 ) / 2 };
    if ( iDerivative == SPLINE_TANGENT )
        return { ( -3 * t2 + 4 * t - 1 ) / 2, ( 9 * t2 - 10 * t ) / 2, ( -9 * t2 + 8 * t + 1 ) / 2, ( 3 * t2 - 2 * t ) / 2 };
    // Jumps between segments: at t = 1 the weights are ( -1, 4, -5, 2 ), but at t = 0 of the next
    // ( 2, -5, 4, -1 ). GetBend therefore prefers the six-point form.
    return { -3 * t + 2, 9 * t - 5, -9 * t + 4, 3 * t - 1 };
}

// The second derivative of the curve through six points, which doesn't jump at a control point.
std::array<float, 6> Spline_GetSmoothBendWeights( float t )
{
    const auto fnCubic = [t]( float a, float b, float c, float d ) { return ( ( ( a * t + b ) * t + c ) * t + d ) / 120; };
    // At t = 0 they are ( -10, 160, -300, 160, -10, 0 ) / 120. At t = 1 the same five numbers
    // stand one place later, which is where the next segment picks them up.
    return { fnCubic( -20, 60, -30, -10 ),    fnCubic( 100, -240, -30, 160 ), fnCubic( -200, 360, 300, -300 ),
             fnCubic( 200, -240, -420, 160 ), fnCubic( -100, 60, 210, -10 ),  fnCubic( 20, 0, -30, 0 ) };
}
}

// Splits the turn from the way to the heading in two. The free angle is taken at once, by bending
// the way, and the rest is left as the angle that Advance works off. A turn within the free angle
// leaves nothing to do. Both vectors should be of unit length, as their dot product is taken for a
// cosine.
Tovak_VehicleTurn Tovak_VehicleTurn::FromWayToHeading( const Vector& xWay, const Vector& xHeading )
{
    constexpr float OPPOSITE = -0.999f;
    // Rounding can take the product just past 1, where acos gives no number.
    const float fCosine = std::clamp( Vector::DotProduct( xWay, xHeading ), -1.0f, 1.0f );
    // Beyond about 177 degrees the cross product is too short to give a reliable axis, so the turn
    // is made about the vertical.
    const Vector xAxis = fCosine < OPPOSITE ? Vector{ 0.0f, -1.0f, 0.0f } : Vector::CrossProduct( xWay, xHeading ).Normalised();
    if ( std::acos( fCosine ) <= TOVAK_TRACK_FREE_ANGLE || xAxis == Vector{} )
        return { xHeading, xAxis, 0.0f };

    const Vector xBent = Mireo_Quat::FromAxisAngle( TOVAK_TRACK_FREE_ANGLE, xAxis ).RotateVector( xWay );
    return { xBent, xAxis, std::acos( std::clamp( Vector::DotProduct( xHeading, xBent ), -1.0f, 1.0f ) ) };
}

// Turns by at most the given angle and returns true once the turn is done. The step takes the sign
// of what is left and doesn't overshoot: 1.0 in steps of 0.4 leaves 0.6, 0.2 and then 0.
bool Tovak_VehicleTurn::Advance( float fMostAngle )
{
    const float fStep = std::copysign( std::min( std::abs( m_fAngle ), fMostAngle ), m_fAngle );
    m_xDirection = Mireo_Quat::FromAxisAngle( fStep, m_xAxis ).RotateVector( m_xDirection );
    m_fAngle -= fStep;
    return std::abs( m_fAngle ) < SPLINE_TURN_DONE;
}

// ---- Life ----

void Tovak_Vehicle_Track_Spline::SetControlPoints( std::span<const Vector> axPoints )
{
    MIREO_ASSERT( axPoints.size() < SPLINE_TOO_MANY_POINTS, "Far too many control points!" );
    // Emptied before the count is checked, so too few points leave an empty spline, which the
    // other methods test for.
    m_axPoints.clear();
    // Not 0, as the segment from a point also blends the point before it.
    m_iCurrentControlPoint = 1;
    m_fParameter = 0.0f;
    if ( !MIREO_VERIFY( axPoints.size() >= SPLINE_LEAST_POINTS, "Too few control points" ) )
        return;

    m_axPoints.reserve( axPoints.size() );
    for ( const Vector& xPoint : axPoints )
        m_axPoints.push_back( { xPoint } );
    MeasureLengths();
}

// Integrates the tangent's length over each segment by the trapezoid rule, the two end samples
// counting half. Points 10 m apart in a line have a tangent of 10 throughout, so the sum is ( 2 *
// 0.5 + 9 ) * 10 / 10 = 10 m.
void Tovak_Vehicle_Track_Spline::MeasureLengths()
{
    constexpr int STEPS = 10;
    m_axPoints[1].m_fFromStart = 0.0f;
    for ( int iPoint = 1; iPoint <= GetLastPoint(); ++iPoint )
    {
        Point& xPoint = m_axPoints[iPoint];
        xPoint.m_fLength = 0.0f;
        for ( int iStep = 0; iStep <= STEPS; ++iStep )
            xPoint.m_fLength += Evaluate( iPoint, static_cast<float>( iStep ) / STEPS, SPLINE_TANGENT ).Magnitude() *
                                ( iStep % STEPS == 0 ? 0.5f : 1.0f ) / STEPS;
        // Writes one past the last point, so a further point has to follow it.
        m_axPoints[iPoint + 1].m_fFromStart = xPoint.m_fFromStart + xPoint.m_fLength;
    }

    // Summed backwards from the end: segments of 10 m and 20 m give 30, 20 and 0.
    m_axPoints[GetLastPoint()].m_fToEnd = 0.0f;
    for ( int iPoint = GetLastPoint() - 1; iPoint >= 1; --iPoint )
        m_axPoints[iPoint].m_fToEnd = m_axPoints[iPoint + 1].m_fToEnd + m_axPoints[iPoint].m_fLength;
}

void Tovak_Vehicle_Track_Spline::SetGuid( uint32_t uOwner )
{
    using Tracks = Tovak_Vehicle_Tracks;
    m_uOwner = uOwner;
    if ( !MIREO_VERIFY( !m_axPoints.empty(), "Control points must be attached before guid is set" ) )
        return;

    for ( Point& xPoint : m_axPoints )
    {
        // There may be no node at all, and the nearest may be too far off. Both leave the point
        // without a node.
        const Tovak_Vehicle_Track_Node* const pxNode = Tracks::FindNearestNodeInGroup( xPoint.m_xPosition );
        const bool bOnNode = pxNode && pxNode->m_xPosition.IsWithinDistanceSquared( xPoint.m_xPosition, SPLINE_ON_NODE_SQUARED );
        xPoint.m_iNode = bOnNode ? pxNode->m_iIndex : TOVAK_TRACK_NO_NODE;
    }

    // A vehicle that starts off the track meets its first node one point later. Index 2 exists, as
    // a spline that isn't empty has at least four points.
    const int iFirstNode = m_axPoints[m_bStartsOffTrack ? 2 : 1].m_iNode;
    MIREO_ASSERT( iFirstNode == TOVAK_TRACK_NO_NODE || Tracks::GetNode( iFirstNode )->IsOpenTo( uOwner ),
                  "Starting node locked by other entity - ARE TANKS TOO CLOSE TOGETHER?" );
}

// Reads or writes, depending on the cursor. The order of the calls is the layout of the record, so
// moving a field breaks records already written.
void Tovak_Vehicle_Track_Spline::Fields( Mireo_RecordCursor& xRecord )
{
    // The older form has neither marker, so its first word is looked at without being consumed.
    const bool bOldForm = xRecord.IsReading() && xRecord.Peek<uint32_t>() != SPLINE_MAGIC;
    if ( !bOldForm &&
         !MIREO_VERIFY( xRecord.Marker( SPLINE_MAGIC ) && xRecord.Marker( SPLINE_VERSION ), "Unrecognised chunk version" ) )
        return xRecord.Fail();

    bool bHasPoints = !m_axPoints.empty(), bOwnsPoints = true;
    Tovak_FlagWord( xRecord, { &m_bPassedPoint, &m_bOwnerDied, &m_bForcedFinish, &m_bStartsOffTrack, &m_bStopAtNextPoint,
                               &m_bStopRequest, &bHasPoints, &bOwnsPoints } );
    xRecord.Field( m_fCruisingSpeed, m_fFrameTime, m_fParameter, m_fStartSpeed, m_iCurrentControlPoint );
    PointFields( xRecord, bOldForm );
    int32_t aiLockedNodes[] = { TOVAK_TRACK_NO_NODE, TOVAK_TRACK_NO_NODE, TOVAK_TRACK_NO_NODE }; // it holds none
    xRecord.Field( aiLockedNodes, m_uOwner, m_eState, m_fPhaseDuration, m_fTimeInPhase, m_fAcceleration, m_fPeakSpeed,
                   m_fCurrentSpeed, m_fPhaseStartSpeed, m_fPhaseDistance, m_iStopPoint );
    xRecord.Field( m_xStartTurn.m_xDirection, m_xStartTurn.m_xAxis, m_xEndTurn.m_xDirection, m_xEndTurn.m_xAxis,
                   m_xStartTurn.m_fAngle, m_fMaxTurnRate, m_xEndTurn.m_fAngle );

    // The indices and speeds are used later without further checks, so a record with impossible
    // values is dropped whole and the spline goes back to its defaults.
    if ( xRecord.IsReading() && ( xRecord.HasFailed() || !IsPossible() ) )
    {
        *this = {};
        xRecord.Fail();
    }
}

void Tovak_Vehicle_Track_Spline::PointFields( Mireo_RecordCursor& xRecord, bool bOldForm )
{
    // The count comes before the points, and when reading it sets how many are made.
    m_axPoints.resize( xRecord.Count( m_axPoints.size(), SPLINE_POINT_SIZE ) );
    for ( Point& xPoint : m_axPoints )
    {
        xRecord.Field( xPoint.m_xPosition, xPoint.m_fToEnd, xPoint.m_fFromStart, xPoint.m_fLength );
        // The older form has one more word between the length and the node.
        xRecord.Skip( bOldForm ? sizeof( uint32_t ) : 0 );
        xRecord.Field( xPoint.m_iNode );
    }
}

bool Tovak_Vehicle_Track_Spline::IsPossible() const
{
    // A value that isn't a number fails this comparison too, and so is refused.
    const auto fnInRange = []( float fValue ) { return std::abs( fValue ) < SPLINE_LARGEST_VALUE; };
    const auto fnIsSound = [&]( const Point& x ) {
        return std::ranges::all_of( std::array{ x.m_xPosition.Magnitude(), x.m_fToEnd, x.m_fLength }, fnInRange );
    };
    const auto fnIsTurn = []( const Tovak_VehicleTurn& x ) {
        constexpr float ABOUT_UNIT = 1.1f;
        // Tests the upper bound alone, as a spline without a turn may hold zero vectors here.
        return x.m_xDirection.Magnitude() < ABOUT_UNIT && x.m_xAxis.Magnitude() < ABOUT_UNIT &&
               std::abs( x.m_fAngle ) <= Mireo_Maths::Deg360;
    };
    // A turn rate of zero is refused, as a turn on the spot would then never end. Stop point 0 is
    // allowed and means that none is set.
    return m_axPoints.size() >= SPLINE_LEAST_POINTS && m_iCurrentControlPoint >= 1 && m_iCurrentControlPoint <= GetLastPoint() &&
           m_iStopPoint >= 0 && m_iStopPoint <= GetLastPoint() && m_fParameter >= 0.0f && m_fParameter <= 1.0f &&
           m_eState >= TOVAK_SPLINE_READY && m_eState <= TOVAK_SPLINE_STOPPED && m_fMaxTurnRate > 0.0f &&
           std::ranges::all_of( m_axPoints, fnIsSound ) && fnIsTurn( m_xStartTurn ) && fnIsTurn( m_xEndTurn ) &&
           std::ranges::all_of( std::array{ m_fCruisingSpeed, m_fStartSpeed, m_fCurrentSpeed, m_fPeakSpeed, m_fAcceleration,
                                            m_fPhaseStartSpeed, m_fPhaseDistance, m_fTimeInPhase, m_fMaxTurnRate },
                                fnInRange );
}

// ---- Frame ----

bool Tovak_Vehicle_Track_Spline::UpdatePosition( float fStep )
{
    // Cleared first, so that a frame that ends early doesn't report the turn of the last one.
    m_fTurnRate = 0.0f;
    if ( !MIREO_VERIFY( !m_bOwnerDied,
                        "You called UpdatePosition after telling the spline that you had died. This was stupid." ) ||
         !MIREO_VERIFY( !m_axPoints.empty(), "Control points for spline not set" ) || m_fCruisingSpeed < SPLINE_LEAST_SPEED_GAP )
        return false;

    if ( IsAtEnd() && std::abs( m_xEndTurn.m_fAngle ) < SPLINE_TURN_DONE )
    {
        m_fParameter = 0.0f;
        m_bStopAtNextPoint = false;
        return false;
    }

    // Starts above 0.01 radians, while Advance finishes below 0.001, so a finished turn isn't
    // begun again.
    if ( m_eState == TOVAK_SPLINE_READY && std::abs( m_xStartTurn.m_fAngle ) > SPLINE_TURN_WORTH_MAKING )
        m_eState = TOVAK_SPLINE_TURNING_BEFORE;
    if ( const bool bBefore = m_eState == TOVAK_SPLINE_TURNING_BEFORE; bBefore || m_eState == TOVAK_SPLINE_TURNING_AFTER )
    {
        m_fTurnRate = m_fMaxTurnRate;
        // The vehicle stays where it is until the turn is done. After the first turn it drives off
        // in the same frame.
        if ( !( bBefore ? m_xStartTurn : m_xEndTurn ).Advance( m_fMaxTurnRate * fStep ) )
            return false;
        if ( bBefore )
            m_eState = TOVAK_SPLINE_READY;
        else
            Halt();
    }

    if ( !IsStopped() && !IsAtEnd() )
    {
        m_fFrameTime = fStep;
        const float fWay = SpeedProfile() * fStep;
        // Goes back to the start of the current segment and stops there.
        if ( m_bForcedFinish )
        {
            MIREO_ASSERT( m_fParameter < 1.0f, "Ping back to uber previous node with forced finish - not advisable" );
            m_fParameter = 0.0f;
            Halt();
            return false;
        }

        // At most one segment at a time, however short it is.
        const float fHere = GetTangentLength( m_fParameter );
        // Metres become parameter by dividing by the tangent's length, averaged over here and
        // there. For 0.5 m with tangents 10 and 12 the step is 2 * 0.5 / 22 = 0.045. The cap keeps
        // the parameter within the 2.0 that Evaluate accepts.
        const float fThere = GetTangentLength( m_fParameter + std::min( fWay / fHere, 1.0f ) );
        m_fParameter += std::min( 2.0f * fWay / ( fHere + fThere ), 1.0f );
    }
    return PassPoints();
}

// Returns true in a frame that passes a point and drives on. Arriving at the end or at the stop
// point returns false.
bool Tovak_Vehicle_Track_Spline::PassPoints()
{
    const bool bPassed = m_fParameter >= 1.0f && !IsAtEnd();
    if ( bPassed )
    {
        ++m_iCurrentControlPoint;
        // The rest carries over, so no way is lost: 1.03 becomes 0.03 of the next segment.
        m_fParameter -= 1.0f;
    }

    if ( IsAtEnd() )
    {
        m_fParameter = 0.0f;
        if ( std::abs( m_xEndTurn.m_fAngle ) > SPLINE_TURN_DONE )
            m_eState = TOVAK_SPLINE_TURNING_AFTER;
        else
            Halt();
        return false;
    }
    if ( m_iCurrentControlPoint == m_iStopPoint )
    {
        Halt();
        return false;
    }
    return m_bPassedPoint = bPassed;
}

// Returns the speed for this frame. First the phase is changed where needed, then the speed
// follows from time or distance, and last it is cut down for bends. The cut isn't stored, so the
// vehicle has its old speed back once the bend is over.
float Tovak_Vehicle_Track_Spline::SpeedProfile()
{
    if ( m_eState == TOVAK_SPLINE_READY && m_fFrameTime > 0.0f )
        StartRun();
    if ( m_eState == TOVAK_SPLINE_ACCELERATING && m_fCurrentSpeed >= m_fPeakSpeed )
        EnterPhase( TOVAK_SPLINE_CRUISING, m_fPeakSpeed );
    // Brakes as soon as the way left is what stopping takes. At 10 m/s and an acceleration of 5
    // that is 100 / ( 2 * 5 ) = 10 m.
    if ( m_eState == TOVAK_SPLINE_CRUISING && 2.0f * m_fAcceleration * GetDistanceToEnd() <= m_fCurrentSpeed * m_fCurrentSpeed )
    {
        // Comes before BrakeOver, which works from the phase's start speed and sets the distance
        // that this call clears.
        EnterPhase( TOVAK_SPLINE_BRAKING, m_fPeakSpeed );
        m_iStopPoint = GetLastPoint();
        BrakeOver( GetDistanceToEnd() );
    }
    if ( ( m_bStopAtNextPoint || m_bStopRequest ) && m_eState != TOVAK_SPLINE_STOPPING && m_eState != TOVAK_SPLINE_READY )
        AnswerStopRequest();

    m_fTimeInPhase += m_fFrameTime;
    if ( m_eState == TOVAK_SPLINE_ACCELERATING )
    {
        m_fCurrentSpeed = m_fPhaseStartSpeed + m_fTimeInPhase * m_fAcceleration;
    }
    else if ( m_eState == TOVAK_SPLINE_BRAKING || m_eState == TOVAK_SPLINE_STOPPING )
    {
        // Speed while braking depends on the way covered and not on time, so slowing for a bend
        // doesn't spoil the stop. From 10 m/s over 10 m, after 7.5 m it is sqrt( 100 - 75 ) = 5.
        const float fCovered = m_fPhaseDistance - ( GetDistanceToEnd() - m_axPoints[m_iStopPoint].m_fToEnd );
        m_fCurrentSpeed =
            std::sqrt( std::max( m_fPhaseStartSpeed * m_fPhaseStartSpeed + 2.0f * m_fAcceleration * fCovered, 0.0f ) );
    }
    // By the formula the speed reaches zero just at the point, and the last bit of way would take
    // forever.
    m_fCurrentSpeed = std::max( m_fCurrentSpeed, SPLINE_LEAST_SPEED );

    const float fTangent = GetTangentLength( m_fParameter );
    // Radians a second: speed 5, bend 4 and tangent 10 give 5 * 4 / 100 = 0.2.
    const float fRate = m_fCurrentSpeed * GetBend().Magnitude() / ( fTangent * fTangent );
    m_fTurnRate = std::min( fRate, m_fMaxTurnRate );
    if ( fRate <= m_fMaxTurnRate )
        return m_fCurrentSpeed;
    // Slows until the turn rate is just the greatest allowed: speed 5 at a rate of 2 with a limit
    // of 1 gives 2.5.
    return std::max( m_fCurrentSpeed * m_fMaxTurnRate / fRate, std::min( m_fCurrentSpeed, SPLINE_LEAST_BEND_SPEED ) );
}

// Clears the distance and leaves the acceleration alone, so callers set what they need after this
// call.
void Tovak_Vehicle_Track_Spline::EnterPhase( Tovak_SplineState eState, float fStartSpeed )
{
    m_eState = eState;
    m_fCurrentSpeed = m_fPhaseStartSpeed = fStartSpeed;
    m_fTimeInPhase = m_fPhaseDuration = m_fPhaseDistance = 0.0f;
}

// It takes a metre for each metre a second that it gains, but no more than half the way.
void Tovak_Vehicle_Track_Spline::StartRun()
{
    const float fTotalDistance = GetDistanceToEnd();
    MIREO_ASSERT( fTotalDistance >= 0.0f, "Internal logic error - Spline code needs complete re-write" );

    const float fStart = std::max( m_fStartSpeed, 0.0f );
    EnterPhase( TOVAK_SPLINE_ACCELERATING, fStart );
    // Follows from gaining the speed over as many metres: from 0 to 10 m/s it is 5, and 2 * 5 * 10
    // = 10 squared.
    m_fAcceleration = ( m_fCruisingSpeed + fStart ) / 2.0f;
    m_fPeakSpeed = m_fCruisingSpeed;
    if ( m_fCruisingSpeed - fStart < SPLINE_LEAST_SPEED_GAP )
        return EnterPhase( TOVAK_SPLINE_CRUISING, m_fPeakSpeed );

    m_fPhaseDistance = std::min( m_fCruisingSpeed - fStart, std::max( fTotalDistance, 0.0f ) / 2.0f );
    // On a short way the peak is lower than the cruising speed. With 8 m to go and an acceleration
    // of 5 it gains over 4 m, peaks at sqrt( 40 ) = 6.3, and has the other 4 m to brake.
    m_fPeakSpeed = std::sqrt( 2.0f * m_fPhaseDistance * m_fAcceleration + fStart * fStart );
    m_fPhaseDuration = ( m_fPeakSpeed - fStart ) / m_fAcceleration;
}

// Works out the even braking that brings the phase's start speed to zero over the distance.
// EnterPhase has to have set that speed.
void Tovak_Vehicle_Track_Spline::BrakeOver( float fDistance )
{
    if ( fDistance < SPLINE_LEAST_BRAKING_DISTANCE )
    {
        m_fParameter = 1.0f; // it is there
        fDistance = SPLINE_LEAST_BRAKING_DISTANCE;
    }
    m_fPhaseDistance = fDistance;
    m_fAcceleration = -m_fPhaseStartSpeed * m_fPhaseStartSpeed / ( 2.0f * fDistance );
    m_fPhaseDuration = 2.0f * fDistance / std::max( m_fPhaseStartSpeed, SPLINE_LEAST_SPEED );
}

// It drives on until the point is a second away.
void Tovak_Vehicle_Track_Spline::AnswerStopRequest()
{
    const float fSpeed = m_fCurrentSpeed;
    // True when less than half a second of this segment is left at the current speed.
    // m_bStopAtNextPoint then aims one point further: with 2 m left at 5 m/s, 4 <= 5. A plain stop
    // request takes the next point regardless.
    const bool bTooClose = 2.0f * ( 1.0f - m_fParameter ) * m_axPoints[m_iCurrentControlPoint].m_fLength <= fSpeed;
    m_iStopPoint = std::min( m_iCurrentControlPoint + ( m_bStopAtNextPoint && bTooClose ? 2 : 1 ), GetLastPoint() );
    const float fDistance = GetDistanceToEnd() - m_axPoints[m_iStopPoint].m_fToEnd;

    if ( fDistance > fSpeed )
    {
        const bool bCreeps = fSpeed < SPLINE_CREEP_SPEED;
        // The requests stay set, so this runs again in the next frame, each time from the speed
        // reached so far.
        EnterPhase( bCreeps ? TOVAK_SPLINE_ACCELERATING : m_eState, fSpeed );
        m_fPhaseDistance = fDistance;
        m_fAcceleration = bCreeps ? SPLINE_CREEP_ACCELERATION : m_fAcceleration;
        return;
    }

    m_bStopAtNextPoint = m_bStopRequest = false;
    const bool bMoving =
        MIREO_VERIFY( fSpeed * fSpeed >= 2.0f * fDistance * SPLINE_LEAST_BRAKING, "Tried to ask for stop when already stopped" );
    // From a speed near zero there would be nothing to brake, so the vehicle is given 1 m/s to
    // reach the point.
    EnterPhase( TOVAK_SPLINE_STOPPING, bMoving ? fSpeed : 1.0f );
    BrakeOver( fDistance );
}

// Leaves the stop point as it is, so the vehicle stands until Continue clears it.
void Tovak_Vehicle_Track_Spline::Halt()
{
    m_eState = TOVAK_SPLINE_STOPPED;
    m_fCurrentSpeed = m_fTurnRate = 0.0f;
}

bool Tovak_Vehicle_Track_Spline::Continue()
{
    if ( !IsStopped() ||
         !MIREO_VERIFY( !IsAtEnd(), "Why do you want to continue? You have already finished your journey... Stupid truck" ) )
        return false;

    m_eState = TOVAK_SPLINE_READY;
    m_fStartSpeed = 0.0f;
    // The vehicle may be standing on its stop point, and PassPoints would halt it again at once.
    // Points count from 1 here, so 0 matches none.
    m_iStopPoint = 0;
    m_bStopAtNextPoint = m_bForcedFinish = false;
    return true;
}

// ---- Questions ----

Vector Tovak_Vehicle_Track_Spline::Blend( int iFirstPoint, std::span<const float> afWeights ) const
{
    // Takes as many points as there are weights. Callers make sure that they exist.
    Vector xSum = {};
    for ( const float fWeight : afWeights )
        xSum += m_axPoints[iFirstPoint++].m_xPosition * fWeight;
    return xSum;
}

// From 1 on the parameter reaches into the next segment. The curve ends at its last point.
Vector Tovak_Vehicle_Track_Spline::Evaluate( int iPoint, float fParameter, int iDerivative ) const
{
    if ( !MIREO_VERIFY( fParameter <= 2.0f, "Parameter Overflow" ) )
        return {};
    if ( fParameter > 1.0f )
    {
        ++iPoint;
        fParameter -= 1.0f;
    }
    // From the last point on the answer stays the same: at parameter 1 the third of these four
    // points, which is the last one, has all the weight.
    if ( iPoint >= GetLastPoint() )
        return Blend( GetLastPoint() - 2, Spline_GetWeights( 1.0f, iDerivative ) );
    return Blend( iPoint - 1, Spline_GetWeights( fParameter, iDerivative ) );
}

Vector Tovak_Vehicle_Track_Spline::GetBend() const
{
    // Six points are needed, from two before the current one to three after it. Near the ends the
    // plain bend has to do.
    if ( m_iCurrentControlPoint >= 2 && m_iCurrentControlPoint < GetLastPoint() - 1 )
        return Blend( m_iCurrentControlPoint - 2, Spline_GetSmoothBendWeights( m_fParameter ) );
    return Evaluate( m_iCurrentControlPoint, m_fParameter, SPLINE_BEND );
}

float Tovak_Vehicle_Track_Spline::GetTangentLength( float fParameter ) const
{
    // Callers divide by this, hence the floor.
    return std::max( Evaluate( m_iCurrentControlPoint, fParameter, SPLINE_TANGENT ).Magnitude(), SPLINE_LEAST_TANGENT );
}

float Tovak_Vehicle_Track_Spline::GetDistanceToEnd() const
{
    const Point& xPoint = m_axPoints[m_iCurrentControlPoint];
    // Takes the parameter as the share of the length covered, which is close but not exact: 30 m
    // to the end, a segment of 10 m and 0.4 give 26 m.
    return xPoint.m_fToEnd - xPoint.m_fLength * m_fParameter;
}

Vector Tovak_Vehicle_Track_Spline::GetPosition() const
{
    if ( !MIREO_VERIFY( !m_axPoints.empty(), "Control points for spline not set" ) )
        return {};
    return Evaluate( m_iCurrentControlPoint, m_fParameter, SPLINE_POSITION );
}

Vector Tovak_Vehicle_Track_Spline::GetPositionAhead( float fMetres ) const
{
    if ( m_axPoints.empty() )
        return {};
    int iPoint = m_iCurrentControlPoint;
    // Counts from the start of the segment, then steps over whole segments. Halfway along 10 m, 12
    // m ahead makes 17, which is 7 m into the next one. Past the end it gives the last point.
    fMetres += m_axPoints[iPoint].m_fLength * m_fParameter;
    while ( iPoint < GetLastPoint() && fMetres >= m_axPoints[iPoint].m_fLength )
        fMetres -= m_axPoints[iPoint++].m_fLength;
    return Evaluate( iPoint, iPoint < GetLastPoint() ? fMetres / m_axPoints[iPoint].m_fLength : 0.0f, SPLINE_POSITION );
}

Mireo_Matrix_3x3 Tovak_Vehicle_Track_Spline::GetOrientation() const
{
    constexpr float LEAST_LENGTH_SQUARED = 0.0001f, LOOK_AHEAD = 0.001f;
    if ( m_axPoints.empty() )
        return MIREO_IDENTITY_3X3;

    Vector xForward = m_eState == TOVAK_SPLINE_TURNING_BEFORE  ? m_xStartTurn.m_xDirection
                      : m_eState == TOVAK_SPLINE_TURNING_AFTER ? m_xEndTurn.m_xDirection
                                                               : Evaluate( m_iCurrentControlPoint, m_fParameter, SPLINE_TANGENT );
    // Where the curve stands still for a moment, a point slightly further on gives the direction
    // instead.
    if ( !MIREO_VERIFY( xForward.MagnitudeSquared() >= LEAST_LENGTH_SQUARED, "Zero tangent" ) )
        xForward = Evaluate( m_iCurrentControlPoint, m_fParameter + LOOK_AHEAD, SPLINE_POSITION ) - GetPosition();

    xForward.Normalise();
    // The side is kept level, so the vehicle pitches but doesn't roll. Forward ( 0, 0, 1 ) gives
    // side ( 1, 0, 0 ) and ( 0, 1, 0 ) for the second column.
    const Vector xSide = Vector{ xForward.z, 0.0f, -xForward.x }.Normalised();
    return Mireo_Matrix_3x3::FromColumns( xSide, Vector::CrossProduct( xForward, xSide ), xForward );
}

// On the spot the forward speed plays no part. While driving, factors of 2 and -2 at a turn rate
// of 0.5 and a speed of 5 give 6 and 4.
float Tovak_Vehicle_Track_Spline::GetTrackSpeed( float fTurning, float fDriving ) const
{
    const bool bOnTheSpot = m_eState == TOVAK_SPLINE_TURNING_BEFORE || m_eState == TOVAK_SPLINE_TURNING_AFTER;
    return bOnTheSpot ? fTurning * m_fMaxTurnRate : fDriving * m_fTurnRate + m_fCurrentSpeed;
}

int Tovak_Vehicle_Track_Spline::GetCurrentNode() const
{
    // The node where the current segment begins, which stays the same until the next point is
    // passed.
    return m_axPoints.empty() ? TOVAK_TRACK_NO_NODE : m_axPoints[m_iCurrentControlPoint].m_iNode;
}
