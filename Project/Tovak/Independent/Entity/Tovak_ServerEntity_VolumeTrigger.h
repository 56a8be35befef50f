#pragma once

// A space in the level that notices who is inside.

#include <array>

class Tovak_ServerEntity_VolumeTrigger
{
public:
    static void ClearTypeCounters() { s_aiTypeCounters = {}; }

private:
    static inline std::array<int, 3> s_aiTypeCounters = {};
};
