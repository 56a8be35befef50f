#pragma once

// A sawmill by a river, in a night of rain: wood and a ridge to the west, the yard in the middle, a bluff and a dam to the east.
// The second mission plays here, and matches in a dry night.

#include "Levels/Content_Region.h"

class Content_Output;

extern const Content_Region g_xContentSawmill;

void Content_WriteSawmill( Content_Output& xOutput );
