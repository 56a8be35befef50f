#pragma once

// The proving level, mission 0, which no menu offers: a flat field on which the tests find one of everything. Its origin is the
// world's, so a place's east and north are its x and z. The player starts there, and looks north.
//
//     north         plates, 3 m wide, with their middles at z = 10, 25, 50, 100, 200 and 300, and x = -8, -4, 0, 4, 8 and 12
//     south         a ring road round x = -40 to 40, z = -48 to -16
//     west          a store with a flat roof (-24, 12), a wall (-12, 4), sandbags, a table, a platform of 6 m (-40, 12)
//     east          rows for the things of each kind, from x = 20 to 60

#include "Levels/Content_Region.h"

class Content_Output;

extern const Content_Region g_xContentProving;

void Content_WriteProvingLevel( Content_Output& xOutput );
