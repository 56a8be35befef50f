#pragma once

// The sawmill's rainy night and the pass's snowy noon: their light, their skies, and the colours of the ground under snow.

#include "Levels/Content_Region.h"

class Content_Output;

extern const Content_Air g_xContentRainyNight; // no moon; the lamps are what one sees by
extern const Content_Air g_xContentSnowyNoon;

inline constexpr Content_GroundColours CONTENT_UNDER_SNOW = { .m_xLush = Content_Rgb( 0xC4CCD4 ),
                                                              .m_xDry = Content_Rgb( 0xCED2D6 ),
                                                              .m_xDust = Content_Rgb( 0x9C988E ),
                                                              .m_xSoil = Content_Rgb( 0x6E6A62 ),
                                                              .m_xStubble = Content_Rgb( 0xB8B8B0 ),
                                                              .m_fBlades = 0.3f,
                                                              .m_bGrit = false };

void Content_WriteNightSky( Content_Output& xOutput );
void Content_WriteNoonSky( Content_Output& xOutput );
