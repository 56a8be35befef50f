#pragma once

// What both halves know of the four parts of a building. Their shapes have fixed names, for no message carries them: each level
// brings its own of those names, all modelled around the building's origin.

#include "Core/Mireo_HashID.h"

#include <array>

inline constexpr int TOVAK_NUMBER_OF_BUILDING_PARTS = 4;
inline constexpr const char* g_aszTovakBuildingShapes[TOVAK_NUMBER_OF_BUILDING_PARTS] = { "Building_Main", "Building_Part1",
                                                                                          "Building_Part2", "Building_Part3" };

// They stand in records and messages.
enum Tovak_BuildingPartState : uint8_t
{
    TOVAK_BUILDING_PART_WHOLE,
    TOVAK_BUILDING_PART_DAMAGED,
    TOVAK_BUILDING_PART_GONE
};

using Tovak_BuildingStates = std::array<uint8_t, TOVAK_NUMBER_OF_BUILDING_PARTS>;
