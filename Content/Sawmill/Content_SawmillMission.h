#pragma once

// Who and what is at the sawmill in the second mission.

#include "Levels/Content_Level.h"

std::span<const Content_Start> Content_GetSawmillStarts();
void Content_PopulateSawmillMission( Content_Mission& x );
