#pragma once

// The best score of every profile in every mission, and their sums. Scores are what the players' machines say. On a tie the
// earlier score stands first, so that no two rows of a table have the same rank.

#include "Service/Service_Server.h"

class Service_Accounts;

class Service_Scores
{
public:
    Service_Scores( Service_Server& xServer, Service_Accounts& xAccounts );

private:
    // Of a table: from a rank on, which counts from 1.
    struct Page
    {
        int64_t m_lFirst = 1;
        int64_t m_lRows = 0;
    };

    void TakeSnapshot( Service_Call& xCall );
    void Store( int64_t lProfile, int64_t lMission, int64_t lTotal, int64_t lDifficulty, const std::string& xEvents );
    void AnswerPage( Service_Call& xCall, int64_t lMission );
    Page FindPageOfProfile( int64_t lMission, int64_t lProfile, int64_t lRows );
    Page FindPageOfScore( int64_t lMission, int64_t lScore, int64_t lRows );
    int64_t CountBetter( int64_t lMission, int64_t lTotal );

    Service_Store& m_xStore;
    Service_Accounts& m_xAccounts;
};
