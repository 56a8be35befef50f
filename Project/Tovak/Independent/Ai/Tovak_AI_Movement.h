#pragma once

// A soldier's legs: one move at a time, along a route over the waypoints. Only a few routes are searched in a frame, so he may
// stand for a moment before he sets off. However a move ends, the body is stopped.

#include "Ai/Tovak_AI_MovementRequest.h"

class Tovak_AI_System;
class Tovak_ServerEntity_Actor;
struct Tovak_AI_CoverSpot;

class Tovak_AI_Movement
{
public:
    explicit Tovak_AI_Movement( Tovak_AI_System& xSystem ) : m_xSystem( xSystem ) {}

    // ---- Frame ----

    void Update(); // while he moves
    void Step();   // while he stands, after his state

    // ---- Events ----

    void StartMove( const Tovak_AI_MovementRequest& xRequest ); // in place of the present one; clears the requested animation
    void ClearRoute();                                          // ends it at once, without a callback

    // ---- Questions ----

    // The nearest free cover against a threat at that place, within a walk of fRange. It is not his until Tovak_AI_Cover::Hold.
    static bool FindCoverPoint( const Mireo_Vector_3& xThreat, Tovak_ServerEntity_Actor& xActor, bool bToFireFrom, float fRange,
                                Tovak_AI_CoverSpot& xSpot );

    bool IsMoving() const { return m_bMoving; }
    float GetCountdown() const; // seconds left of the wait at the end of the move; 0 on the way

    // Of the present move, or the last.
    const Mireo_Vector_3& GetGoalPosition() const { return m_xRequest.m_xTarget; }
    Tovak_AI_MoveMode GetMode() const { return m_xRequest.m_eMode; }
    bool IsInvestigating() const { return m_xRequest.m_bInvestigate; }

private:
    Tovak_AI_System& m_xSystem;
    Tovak_AI_MovementRequest m_xRequest;
    bool m_bMoving = false;
};
