#pragma once

// A way from one place to another, as points to walk to. They lie where the route passes from one waypoint's circle into the
// next, so each leg lies within one circle, or on the straight line of a link. A walker cuts every corner that the circles let
// him.

#include "Ai/Mireo_AI_Path_Search.h"
#include "Core/Mireo_Maths.h"

class Tovak_AI_Route
{
public:
    enum class End
    {
        GOAL,
        NEAREST, // the goal can't be reached
        CUT      // it was too long: plan again from there
    };

    // False when there are no waypoints near the start. With bStayInside it ends within the waypoints, as near the goal as they
    // come.
    bool Plan( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo, bool bStayInside,
               Mireo_AI_Path_Search::Penalty* pfnPenalty );

    void Advance( const Mireo_Vector_3& xPosition ); // every frame, before the questions

    const Mireo_Vector_3& GetSteeringPoint() const { return m_axLegs[m_iLeg].m_xEnd; }
    const Mireo_Vector_3& GetDestination() const { return m_axLegs[m_iNumLegs - 1].m_xEnd; }
    bool IsOnLastLeg() const { return m_iLeg == m_iNumLegs - 1; }
    End GetEnd() const { return m_eEnd; }

    // Whether he may step aside to there, and go on straight to the steering point.
    bool HasRoomAt( const Mireo_Vector_3& xPosition ) const { return IsWayInside( xPosition, m_iLeg ); }

    // The two waypoints between which he is; equal within the last.
    std::pair<int, int> GetLink() const;

private:
    static constexpr int MAX_WAYPOINTS = 64;

    struct Leg
    {
        Mireo_Vector_3 m_xEnd;
        int16_t m_sWaypoint; // that it lies in; for a narrow one, that it leads to
        bool m_bNarrow;      // it is safe only on its very line
    };

    void AddLeg( const Mireo_Vector_3& xEnd, int iWaypoint, bool bNarrow );
    void AddLink( int iFrom, int iTo );
    void GoRoundVehicles( const Mireo_Vector_3& xFrom );
    bool IsWayInside( const Mireo_Vector_3& xFrom, int iToLeg ) const;

    Leg m_axLegs[2 * MAX_WAYPOINTS + 1] = {};
    int m_iNumLegs = 1;
    int m_iLeg = 0;     // to whose end he walks
    int m_iLegHere = 0; // in whose circle he is, which may be an earlier one
    End m_eEnd = End::GOAL;
};
