#pragma once

// What stands where at the pass.

#include "Levels/Content_Level.h"

void Content_BuildPass( const Content_Land& xLand );

std::span<const Content_Start> Content_GetPassStarts();
