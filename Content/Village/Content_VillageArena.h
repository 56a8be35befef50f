#pragma once

// The village as two maps for matches. Votes and rotations can bring any mode to either.

#include "Levels/Content_Level.h"

std::span<const Content_Start> Content_GetMatchStarts();
void Content_PopulateFirstArena( Content_Mission& x );
void Content_PopulateSecondArena( Content_Mission& x );
