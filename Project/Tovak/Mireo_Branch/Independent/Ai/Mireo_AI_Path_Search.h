#pragma once

// The cheapest way between two waypoints of Mireo_AI_Navigation_System. Nothing is allocated, and nothing cleared, for a search.
// Main thread only; a penalty function must not search itself.

#include <cstdint>
#include <span>

struct Mireo_AI_Path
{
    int m_iLength = 0;       // the waypoints written, the start included; 0: the start or the goal doesn't exist
    bool m_bPartial = false; // the goal can't be reached: it leads as near as one can get
    bool m_bCut = false;     // there was no room for its end
};

class Mireo_AI_Path_Search
{
public:
    // 0 or more: a step costs its length times 1 + this.
    using Penalty = float( int iFrom, int iTo );

    static Mireo_AI_Path Find( int iFrom, int iTo, Penalty* pfnPenalty, std::span<int16_t> asRoute );

    // The waypoints that can be reached by a way of at most that length, nearest first, as many as fit; gives their number.
    static int FindInRange( int iFrom, float fRange, std::span<int16_t> asFound );

    static void SetCapacity( int iWaypoints ); // for the navigation system
};
