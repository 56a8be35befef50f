#pragma once

// Caps and helmets. The soft ones are part of a person; all of them are also things that the game may put on top of those.

#include "People/Content_Tube.h"

namespace Content_People
{
enum Headwear
{
    BARE_HEAD,
    SIDE_CAP,
    FIELD_CAP,
    WOOL_CAP,
    FLAT_CAP,
    PEAKED_CAP,
    FUR_HAT,
    RIMMED_HELMET,
    ROUND_HELMET,
};

// A hat's panel runs from the crown at 0 over the band and the peak to the underside at 1.
inline constexpr float HAT_BAND = 0.55f, HAT_PEAK = 0.8f;

// About the point at HAT_HEIGHT. What is worn over another hat is a little larger.
Content_Mesh MakeHeadwear( Headwear eHeadwear, const Panel& xPanel, Detail eDetail, float fSize = 1 );
void PaintHeadwear( Content_Image& xSheet, const Panel& xPanel, Headwear eHeadwear, const Content_Colour& xColour );
}
