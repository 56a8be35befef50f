#pragma once

// One ride of one vehicle along a curve through control points. It plans the speed itself: it accelerates, cruises, slows down in
// bends, and brakes so as to stop on the last point or on one that is asked for. Before and after, it may turn on the spot.
// The owner calls UpdatePosition once a frame, and then reads the place. Metres, seconds and radians.

#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"

#include <span>
#include <vector>

class Mireo_RecordCursor;

inline constexpr int TOVAK_TRACK_NO_NODE = -1;

// On the spot: the direction is turned about the axis until the angle is used up.
struct Tovak_VehicleTurn
{
    // A vehicle that heads so is to join a straight way. The curve may bend 30 degrees from that way: this gives where the curve
    // heads there, and the turn from that to the heading. Both arguments are unit vectors.
    static Tovak_VehicleTurn FromWayToHeading( const Mireo_Vector_3& xWay, const Mireo_Vector_3& xHeading );

    bool Advance( float fMostAngle ); // true when it is done

    Mireo_Vector_3 m_xDirection = {};
    Mireo_Vector_3 m_xAxis = { 0.0f, -1.0f, 0.0f };
    float m_fAngle = 0.0f;
};

// Stored in records.
enum Tovak_SplineState : int32_t
{
    TOVAK_SPLINE_READY,
    TOVAK_SPLINE_ACCELERATING,
    TOVAK_SPLINE_CRUISING,
    TOVAK_SPLINE_BRAKING,  // to the end
    TOVAK_SPLINE_STOPPING, // at a point on the way
    TOVAK_SPLINE_TURNING_BEFORE = 6,
    TOVAK_SPLINE_TURNING_AFTER,
    TOVAK_SPLINE_STOPPED
};

class Tovak_Vehicle_Track_Spline
{
public:
    // ---- Life ----

    void SetControlPoints( std::span<const Mireo_Vector_3> axPoints ); // four or more; the first and last only shape the curve
    void SetStartTurn( const Tovak_VehicleTurn& xTurn ) { m_xStartTurn = xTurn; }
    void SetEndTurn( const Tovak_VehicleTurn& xTurn ) { m_xEndTurn = xTurn; }
    void SetGuid( uint32_t uOwner ); // and notes which of the points are nodes of the tracks

    void Fields( Mireo_RecordCursor& xRecord ); // what is no possible ride fails the record

    // ---- Frame ----

    bool UpdatePosition( float fStep ); // true when a control point was passed
    void Halt();                        // at once, where it is
    bool Continue();                    // after a stop on the way; one that it is still to make it makes first

    // ---- Questions ----

    Mireo_Vector_3 GetPosition() const;
    Mireo_Vector_3 GetPositionAhead( float fMetres ) const; // along the curve, which ends at its last point
    Mireo_Matrix_3x3 GetOrientation() const;
    float GetCurrentSpeed() const { return m_fCurrentSpeed; }    // as planned: in a bend it goes slower
    float GetTrackSpeed( float fTurning, float fDriving ) const; // both are metres of track for a radian
    int GetCurrentNode() const;
    Tovak_SplineState GetState() const { return m_eState; }
    bool IsStopped() const { return m_eState == TOVAK_SPLINE_STOPPED; }
    bool IsAtEnd() const { return m_iCurrentControlPoint >= GetLastPoint(); }

    float m_fCruisingSpeed = 10.0f;
    float m_fStartSpeed = 0.0f;
    float m_fMaxTurnRate = Mireo_Maths::Deg90;
    bool m_bStartsOffTrack = false;
    bool m_bStopAtNextPoint = false; // or at the one after it, when that is too close

private:
    struct Point
    {
        Mireo_Vector_3 m_xPosition = {};
        float m_fToEnd = -1.0f; // along the curve, as are the next two
        float m_fFromStart = -1.0f;
        float m_fLength = 0.0f; // to the next
        int32_t m_iNode = TOVAK_TRACK_NO_NODE;
    };

    int GetLastPoint() const { return static_cast<int>( m_axPoints.size() ) - 2; }
    Mireo_Vector_3 Blend( int iFirstPoint, std::span<const float> afWeights ) const;
    Mireo_Vector_3 Evaluate( int iPoint, float fParameter, int iDerivative ) const;
    Mireo_Vector_3 GetBend() const;
    float GetTangentLength( float fParameter ) const;
    void MeasureLengths();
    void PointFields( Mireo_RecordCursor& xRecord, bool bOldForm );
    bool IsPossible() const;

    float GetDistanceToEnd() const;
    float SpeedProfile();
    void EnterPhase( Tovak_SplineState eState, float fStartSpeed );
    void StartRun();
    void BrakeOver( float fDistance );
    void AnswerStopRequest();
    bool PassPoints();

    std::vector<Point> m_axPoints;
    uint32_t m_uOwner = MIREO_GUID_UNREGISTERED;
    Tovak_VehicleTurn m_xStartTurn;
    Tovak_VehicleTurn m_xEndTurn;

    Tovak_SplineState m_eState = TOVAK_SPLINE_READY;
    int32_t m_iCurrentControlPoint = 1;
    float m_fParameter = 0.0f; // 0 to 1, from there to the next
    int32_t m_iStopPoint = 0;
    float m_fFrameTime = 0.0f;
    float m_fCurrentSpeed = 0.0f;
    float m_fPeakSpeed = 0.0f;
    float m_fTurnRate = 0.0f;

    float m_fAcceleration = 0.0f;
    float m_fPhaseStartSpeed = 0.0f;
    float m_fPhaseDistance = 0.0f;
    float m_fPhaseDuration = 0.0f;
    float m_fTimeInPhase = 0.0f;

    bool m_bPassedPoint = false;
    bool m_bOwnerDied = false; // only a record sets this one, and the last
    bool m_bForcedFinish = false;
    bool m_bStopRequest = false; // at the very next point
};
