#pragma once

// One player's statistics of a mission: shots, hits, kills, and the mission's clock. Tovak_Score_System owns them.

class Tovak_Stats
{
public:
    void StartMissionTimer();
};
