#pragma once

// What the menus show of one player's mission: his points of fame by kind, and his statistics. A plain value, so that it can
// outlive the game.

#include "Scoring/Tovak_PointsOfFame.h"
#include "Scoring/Tovak_Stats.h"

struct Tovak_Score
{
    Tovak_Score() = default;
    Tovak_Score( const Tovak_PointsOfFame& xFame, const Tovak_Stats& xStats );

    int GetTotal() const;

    std::array<int32_t, TOVAK_NUMBER_OF_FAME_EVENTS> m_aiPoints = {};
    std::array<int32_t, TOVAK_NUMBER_OF_FAME_EVENTS> m_aiEvents = {};
    Tovak_Stats m_xStats; // names the owner
};
