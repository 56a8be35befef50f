#pragma once

// A row of the online score tables, and the reader of the pages in which the service sends them.

#include "Scoring/Tovak_PointsOfFame.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct Tovak_OnlineScore
{
    static constexpr int NO_RANK = -1; // a score of this machine that the page doesn't have
    static constexpr int LAST_DIFFICULTY = 5;
    static constexpr size_t MAX_FIELD_LENGTH = 29; // the rest of a longer one is left out

    // A page about one mission has all of it, one about all missions only rank, nickname, profile and total. Nothing when the
    // page is another's, or damaged.
    static std::optional<std::vector<Tovak_OnlineScore>> ReadMissionPage( std::string_view xPage );
    static std::optional<std::vector<Tovak_OnlineScore>> ReadTotalPage( std::string_view xPage );

    int m_iRank = NO_RANK;
    std::string m_xNickname;
    int m_iProfile = 0;
    std::array<int, TOVAK_NUMBER_OF_FAME_EVENTS> m_aiEventPoints = {}; // by Tovak_Fame_Event
    int m_iDifficulty = 0;
    int m_iTotal = 0;
};
