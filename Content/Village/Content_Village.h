#pragma once

// The village on an autumn morning: level in its middle, rolling around that, hills beyond, and a brook to the south. The first
// mission plays here, and so do matches.

#include "Levels/Content_Region.h"

class Content_Output;

inline constexpr Mireo_Vector_3 CONTENT_VILLAGE_MIDDLE = { 40, 0, -132 }; // in the world; the middle of the mission's map
inline constexpr float CONTENT_VILLAGE_REACH = 64;                        // of the fine ground, on either axis
inline constexpr float CONTENT_PLAY_REACH = CONTENT_VILLAGE_REACH - Content_Region::EDGE_WIDTH;

inline constexpr Content_GroundColours CONTENT_AUTUMN = { .m_xLush = Content_Rgb( 0x526A40 ),
                                                          .m_xDry = Content_Rgb( 0x888A52 ),
                                                          .m_xDust = Content_Rgb( 0xA08C6A ),
                                                          .m_xSoil = Content_Rgb( 0x5C5040 ),
                                                          .m_xStubble = Content_Rgb( 0xB8A05A ) };

extern const Content_Air g_xContentMorning;
extern const Content_Region g_xContentVillage;

void Content_WriteVillage( Content_Output& xOutput );
void Content_WriteMorningSky( Content_Output& xOutput );
