#pragma once

// The ground's maps. Each shows its piece of the land once, with roads, paving, fields and the light: so shadows lie sharply on a
// ground of few triangles. The engine's detail texture gives them grain from close by.

#include "Toolkit/Content_Geometry.h"

class Content_Daylight;
class Content_Land;
class Content_Output;
struct Content_Region;

Content_Material Content_GetGroundMaterial( const Content_Region& xRegion, int iMap );
void Content_WriteGroundMaps( Content_Output& xOutput, const Content_Land& xLand, const Content_Daylight& xDaylight );
