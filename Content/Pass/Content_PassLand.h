#pragma once

// The lie of the pass: a valley between two mountains, a gorge across it, and the ways along and over them.

#include "Levels/Content_Region.h"

// What stands where, so that land, buildings and mission agree. Heights are metres above the region's origin.
inline constexpr Mireo_Vector_3 CONTENT_PASS_GALLERY = { -10, 14.6f, -34.3f }; // its floor's middle: east, height, north
inline constexpr Mireo_Vector_3 CONTENT_PASS_BRIDGE = { 28, 15.3f, -34 };      // its deck's
inline constexpr Mireo_Vector_3 CONTENT_PASS_BEND = { 114.5f, 24.4f, -8 };     // of the road down from the saddle
inline constexpr Mireo_Vector_2 CONTENT_PASS_FIRST_POST = { 5, 33 }, CONTENT_PASS_SECOND_POST = { 78, 36 };
inline constexpr Mireo_Vector_2 CONTENT_PASS_TOWER = { 143, 30 };
inline constexpr Mireo_Vector_2 CONTENT_PASS_HUT = { -116, -22 };

float Content_GetPassHeight( Mireo_Vector_2 xPlace );
extern const Content_Region g_xContentPass;
