#pragma once

// What stands where at the sawmill. Places are metres east and north of its middle.

#include "Levels/Content_Level.h"

void Content_BuildSawmill( const Content_Land& xLand );

inline constexpr Mireo_Vector_2 CONTENT_SAW_HALL = { 4, 11 };
inline constexpr Mireo_Vector_2 CONTENT_WATER_TOWER = { 14, 33 };
inline constexpr Mireo_Vector_2 CONTENT_DRYING_SHED = { -6, -19 };
inline constexpr Mireo_Vector_2 CONTENT_BARRACKS = { 63, 7 };
inline constexpr Mireo_Vector_2 CONTENT_BUNKS[] = { { 62.2f, 4 }, { 64.6f, 6.2f }, { 62, 9.8f } }; // in there; heads to the east
inline constexpr Mireo_Vector_2 CONTENT_LOCK = { 96, -31 };
inline constexpr Mireo_Vector_2 CONTENT_GUN_PIT = { 95, 36 };
inline constexpr Mireo_Vector_2 CONTENT_NEST = { 45.3f, 6 };
inline constexpr Mireo_Vector_2 CONTENT_CAR = { 41, -10 }; // facing west
inline constexpr Mireo_Vector_2 CONTENT_SEARCHLIGHT = { 57, -27 };
inline constexpr float CONTENT_BLUFF_HEIGHT = 8;

// It closes a fence's gap, through which the path leads. The charge hangs on that fence, so far off that at the two easy levels,
// where blasts reach 8 m, it only wounds whoever runs into the wire.
inline constexpr Mireo_Vector_2 CONTENT_WIRE[] = { { -53.4f, 23.5f }, { -55.5f, 14.6f } };

// From west to east.
inline constexpr Mireo_Vector_2 CONTENT_YARD_LAMPS[] = { { -20, 2 }, { 22, 1 }, { 46, -12 }, { 84, -27.5f } };
