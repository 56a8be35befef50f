#pragma once

// The village as a map for matches.

#include "Levels/Content_Level.h"

std::span<const Content_Start> Content_GetMatchStarts();
void Content_PopulateVillageArena( Content_Mission& x );
