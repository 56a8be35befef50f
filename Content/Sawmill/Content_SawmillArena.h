#pragma once

// The sawmill as a map for matches, in a dry night. The lock stands open.

#include "Levels/Content_Level.h"

std::span<const Content_Start> Content_GetSawmillMatchStarts();
void Content_PopulateSawmillArena( Content_Mission& x );
