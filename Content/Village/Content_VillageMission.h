#pragma once

// Who and what is in the village in the first mission.

#include "Levels/Content_Mission.h"

inline constexpr float CONTENT_BELFRY_FLOOR = 13.5f;

// He is seen from the start, beside the bell and not before it, and falls on to the floor, not through the wall before him.
inline constexpr Content_Spot CONTENT_LOOKOUT_POST = { 2.7f, 16.4f, CONTENT_BELFRY_FLOOR };
inline constexpr Content_Spot CONTENT_SENTRY_POST = { 3, -3 };         // at the crossing
inline constexpr Content_Spot CONTENT_OFFICER_POST = { -17.8f, 6.6f }; // in the inn

void Content_PopulateVillageMission( Content_Mission& x );
void Content_AddVillageScenery( Content_Mission& x ); // what matches share with it: air, sounds, panes and names
