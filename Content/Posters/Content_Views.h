#pragma once

// The views of the valley that the game shows.

#include "Posters/Content_Landscape.h"

// clang-format off
//                                                       seed  hour                sun           motif                  its x  knoll
inline constexpr Content_View CONTENT_VIEW_TITLE =      {  7, CONTENT_HOUR_DUSK,  { 560, 372 }, CONTENT_MOTIF_VILLAGE, 390,   800, CONTENT_SCENERY_MARKSMAN | CONTENT_SCENERY_FENCE };
inline constexpr Content_View CONTENT_VIEW_MAIN_MENU =  { 21, CONTENT_HOUR_DUSK,  { 800, 380 }, CONTENT_MOTIF_VILLAGE, 700,   120, CONTENT_SCENERY_LAKE };
inline constexpr Content_View CONTENT_VIEW_BACKDROP =   { 33, CONTENT_HOUR_NIGHT, { 912, 96 } , CONTENT_MOTIF_VILLAGE, 760,   110, CONTENT_SCENERY_PINES };

// The places where missions play.
inline constexpr Content_View CONTENT_VIEW_VILLAGE =    { 41, CONTENT_HOUR_DAWN,     { 330, 372 }, CONTENT_MOTIF_VILLAGE,    440, 840, CONTENT_SCENERY_MARKSMAN };
inline constexpr Content_View CONTENT_VIEW_SAWMILL =    { 47, CONTENT_HOUR_NIGHT,    { 560, 220 }, CONTENT_MOTIF_SAWMILL,    380, 850, CONTENT_SCENERY_LAKE | CONTENT_SCENERY_PINES };
inline constexpr Content_View CONTENT_VIEW_PASS =       { 46, CONTENT_HOUR_OVERCAST, { 330, 210 }, CONTENT_MOTIF_PASS,       430, 880, CONTENT_SCENERY_MOUNTAINS | CONTENT_SCENERY_MARKSMAN };
inline constexpr Content_View CONTENT_VIEW_PROVING =    { 40, CONTENT_HOUR_OVERCAST, { 300, 250 }, CONTENT_MOTIF_WATCHTOWER, 420, 860, CONTENT_SCENERY_PINES | CONTENT_SCENERY_FENCE };
// clang-format on
