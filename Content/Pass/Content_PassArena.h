#pragma once

// The pass as a map for matches.

#include "Levels/Content_Level.h"

std::span<const Content_Start> Content_GetPassMatchStarts();
void Content_PopulatePassArena( Content_Mission& x );
