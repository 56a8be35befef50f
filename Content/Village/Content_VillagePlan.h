#pragma once

// What stands where in the village.

#include "Levels/Content_Level.h"

void Content_BuildVillage( const Content_Land& xLand );

std::span<const Content_Start> Content_GetVillageStarts();
