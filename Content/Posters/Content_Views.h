/*
 * Holds one constant record for each picture, laid out as a table. The values are matched by
 * position, so the columns must keep the order of the members of Content_View. The last one joins
 * scenery flags with a bitwise or. Being inline, each record is one object however many files
 * include it.
 */
#pragma once

// The views of the valley that the game shows.

#include "Posters/Content_Landscape.h"

// clang-format off
//                                                       seed  hour                sun           motif                  its x  knoll
inline constexpr Content_View CONTENT_VIEW_TITLE =      {  7, CONTENT_HOUR_DUSK,  { 648, 372 }, CONTENT_MOTIF_VILLAGE, 451,   925, CONTENT_SCENERY_MARKSMAN | CONTENT_SCENERY_FENCE };
// In this view and the backdrop the knoll lies to the left of the motif; in the others it lies to
// the right.
inline constexpr Content_View CONTENT_VIEW_MAIN_MENU =  { 21, CONTENT_HOUR_DUSK,  { 925, 380 }, CONTENT_MOTIF_VILLAGE, 809,   139, CONTENT_SCENERY_LAKE };
inline constexpr Content_View CONTENT_VIEW_BACKDROP =   { 33, CONTENT_HOUR_NIGHT, { 1054, 96 }, CONTENT_MOTIF_VILLAGE, 879,   127, CONTENT_SCENERY_PINES };

// The places where missions play.
inline constexpr Content_View CONTENT_VIEW_VILLAGE =    { 41, CONTENT_HOUR_DAWN,     { 382, 372 }, CONTENT_MOTIF_VILLAGE,    509,  971, CONTENT_SCENERY_MARKSMAN };
inline constexpr Content_View CONTENT_VIEW_SAWMILL =    { 47, CONTENT_HOUR_NIGHT,    { 648, 220 }, CONTENT_MOTIF_SAWMILL,    439,  983, CONTENT_SCENERY_LAKE | CONTENT_SCENERY_PINES };
inline constexpr Content_View CONTENT_VIEW_PASS =       { 46, CONTENT_HOUR_OVERCAST, { 382, 210 }, CONTENT_MOTIF_PASS,       497, 1018, CONTENT_SCENERY_MOUNTAINS | CONTENT_SCENERY_MARKSMAN };
inline constexpr Content_View CONTENT_VIEW_PROVING =    { 40, CONTENT_HOUR_OVERCAST, { 347, 250 }, CONTENT_MOTIF_WATCHTOWER, 486,  994, CONTENT_SCENERY_PINES | CONTENT_SCENERY_FENCE };
// clang-format on
