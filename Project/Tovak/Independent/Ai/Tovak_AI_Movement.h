#pragma once

// A soldier's legs: one move at a time, along a route over the waypoints. Only a few routes are searched in a frame, so he may
// stand for a moment before he sets off. However a move ends, the body is stopped.
//
// He walks round people where there is room. Where there is none he squeezes past a comrade, which he does by not colliding for a
// moment: so no door is ever blocked. But nobody pushes into one who fires from a doorway or a stair: he waits behind him for a
// while, and others behind him. If anything else holds him he tries round it, then another route, and then gives up.

#include "Ai/Tovak_AI_Clock.h"
#include "Ai/Tovak_AI_MovementRequest.h"
#include "Ai/Tovak_AI_Part.h"
#include "Ai/Tovak_AI_Route.h"
#include "Animation/Tovak_AnimFlags.h"

#include <optional>

class Tovak_ServerEntity_Actor;
class Tovak_ServerEntity_Human;
struct Tovak_AI_CoverSpot;

class Tovak_AI_Movement : public Tovak_AI_Part
{
public:
    enum class Outcome : int32_t
    {
        STOPPED, // by a callback, or by ClearRoute
        ARRIVED,
        FAILED
    };

    // ---- Life ----

    using Tovak_AI_Part::Tovak_AI_Part;

    void Fields( Mireo_RecordCursor& xRecord ); // the route is searched again

    // ---- Frame ----

    void Update(); // while he moves
    void Step();   // while he stands, after his state

    // ---- Events ----

    void StartMove( const Tovak_AI_MovementRequest& xRequest ); // in place of the present one; clears the requested animation
    void ClearRoute();                                          // ends it at once, without a callback

    // Until the next move: he turns there while he stands, and on the way too while he aims.
    void Face( const Mireo_Vector_3& xPoint );
    bool HasFacePoint() const { return m_xFacePoint.has_value(); }
    void FaceSomeWay();                             // where one could go, not a wall
    void ShuffleTo( const Mireo_Vector_3& xPoint ); // a step or two, straight, without turning

    // Taken as soon as he may, unless he has a fixed one. A move makes him stand up.
    void WantPosture( Tovak_Human_Posture ePosture ) { m_eWantedPosture = ePosture; }
    void DuckWith( uint32_t uLeaderGuid );    // he crouches when the leader keeps low
    void KeepClearOf( uint32_t uLeaderGuid ); // of a standing player's rifle, and of the camera behind him

    // ---- Questions ----

    // The nearest free cover against a threat at that place, within a walk of fRange. It is not his until Tovak_AI_Cover::Hold.
    static bool FindCoverPoint( const Mireo_Vector_3& xThreat, Tovak_ServerEntity_Actor& xActor, bool bToFireFrom, float fRange,
                                Tovak_AI_CoverSpot& xSpot );

    bool IsMoving() const { return m_ePhase != Phase::STANDING; }
    float GetCountdown() const; // seconds left of the wait at the end of the move; 0 on the way
    bool IsSqueezing() const { return m_bSqueezing; }
    bool IsQueueing() const { return !m_xQueueing.IsOver(); } // or did so a moment ago
    bool IsShuffling() const { return m_xShuffleGoal.has_value(); }
    bool IsOnFirstStretch() const { return IsMoving() && m_iNextVia < m_iNumVias; } // of a given route, some is left
    bool CanMove() const;                                                           // at all
    bool IsFacing( const Mireo_Vector_3& xPoint, float fDegrees ) const;

    // Of the present move, or the last.
    const Mireo_Vector_3& GetGoalPosition() const { return m_xRequest.m_xTarget; }
    Tovak_AI_MoveMode GetMode() const { return m_xRequest.m_eMode; }
    bool IsInvestigating() const { return m_xRequest.m_bInvestigate; }
    Outcome GetOutcome() const { return m_eOutcome; }

private:
    static constexpr int MAX_VIAS = 32;

    enum class Phase : int32_t
    {
        STANDING,
        PLANNING,
        WALKING,
        WAITING
    };

    // Who is about him, as he walks in one direction.
    struct Crowd
    {
        float m_fSwerve = 0.0f;                          // -1 to 1: how much he should bear right
        bool m_bComradeAhead = false;                    // right before him
        bool m_bFighterAhead = false;                    // and that one stands, and sees an enemy or aims
        bool m_bQueueAhead = false;                      // or he waits to go the same way
        bool m_bOverlapping = false;                     // he stands partly in somebody
        bool m_bFallsBack = false;                       // and that one walks too: so that they don't go on as one
        bool m_bGoalTaken = false;                       // somebody stands where his route ends
        Mireo_Vector_3 m_xApart = {};                    // the way out of those in whom he stands
        float m_fNearestAhead = Mireo_Maths::LargeFloat; // the one for whom he swerves
    };

    // Tovak_AI_Movement.cpp
    void SetVias( std::span<const int16_t> asWaypoints );
    void KeepWithinBounds();
    bool GetReady();
    void PlanRoute();
    void Walk();
    void Queue( const Crowd& xCrowd );
    bool HasReachedEnd( const Crowd& xCrowd ) const;
    void OnRouteEnded();
    void Arrive();
    void EndMove( Outcome eOutcome );
    void UpdatePosture();
    float GetSpeed() const;
    bool IsAiming() const;
    void TurnTo( const Mireo_Vector_3& xDirection );

    // Tovak_AI_Movement_Obstacles.cpp
    static float GetVehiclePenalty( int iFrom, int iTo );
    Crowd SurveyCrowd( const Mireo_Vector_3& xDirection ) const;
    void NoteNeighbour( const Tovak_ServerEntity_Human& xOther, const Mireo_Vector_3& xOffset, const Mireo_Vector_3& xDirection,
                        Crowd& xCrowd ) const;
    static void NoteComradeAhead( const Tovak_ServerEntity_Human& xOther, const Mireo_Vector_3& xDirection, Crowd& xCrowd );
    Mireo_Vector_3 Swerve( const Mireo_Vector_3& xDirection, const Crowd& xCrowd ) const;
    void UpdateSqueeze( const Crowd& xCrowd, float fWantedSpeed );
    bool MustQueue( const Crowd& xCrowd ) const;
    bool IsLeaderUponHim() const;
    void GetOutOfVehiclesWay();
    void WatchProgress();
    bool IsBesideBlockedGoal() const;
    void StartDetour();

    // Tovak_AI_Movement_Callbacks.cpp
    bool RunUpdateCallback();       // false ends the move
    bool IsEnemyKnownClose() const; // by fresh news, and with nothing before the place
    bool KeepUpWithActor();
    bool IsWithinOrderTolerance() const;
    void RunArrivalCallback();

    Tovak_AI_MovementRequest m_xRequest;
    Phase m_ePhase = Phase::STANDING;
    Outcome m_eOutcome = Outcome::STOPPED;
    Tovak_AI_Timer m_xPause; // before he sets off, or at the end
    Tovak_AI_Stopwatch m_xSinceFailure;

    Tovak_AI_Route m_xRoute; // to the next via, or to the target
    int16_t m_asVias[MAX_VIAS] = {};
    int m_iNumVias = 0;
    int m_iNextVia = 0;

    Tovak_Human_Posture m_eWantedPosture = TOVAK_HUMAN_POSTURE_NONE;
    Tovak_AI_Timer m_xPostureHeld; // while he stays at his place
    Tovak_AI_Timer m_xGettingUp;   // from lying: he can't walk yet
    std::optional<Mireo_Vector_3> m_xFacePoint;
    std::optional<Mireo_Vector_3> m_xShuffleGoal; // during a move: a detour
    Tovak_AI_Timer m_xShuffleLimit;

    Mireo_Vector_3 m_xProgressPlace = {};
    float m_fProgressSeconds = 0.0f; // that he has tried to walk since he was there
    Mireo_Vector_3 m_xStuckPlace = {};
    int m_iTimesStuck = 0; // about there
    int m_iTimesStuckInAll = 0;
    float m_fHeldUpSeconds = 0.0f;
    bool m_bSqueezing = false;
    Tovak_AI_Timer m_xQueueing, m_xPatience;
};
