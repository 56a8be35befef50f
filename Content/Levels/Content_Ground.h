#pragma once

// The ground's maps. Each shows its piece of the land once, with roads, paving, fields and the light: so shadows lie sharply on a
// ground of few triangles. The engine's detail texture gives them grain from close by.

#include "Core/Mireo_Maths.h"
#include "Toolkit/Content_Colour.h"
#include "Toolkit/Content_Geometry.h"

#include <vector>

class Content_Daylight;
class Content_Land;
class Content_Output;
struct Content_Region;

// What a level is drawn with: its surfaces, the ground's maps, and the halo of lamps.
std::vector<Content_Material> Content_GetLevelMaterials( const Content_Region& xRegion );
int Content_GetHaloTextureIndex( const Content_Region& xRegion );

void Content_WriteGroundMaps( Content_Output& xOutput, const Content_Land& xLand, const Content_Daylight& xDaylight );
