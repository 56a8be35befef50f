#pragma once

// What stands where in the village.

#include "Village/Content_Land.h"

// The heading is in degrees, clockwise from the north.
struct Content_Start
{
    Mireo_Vector_2 m_xPlace;
    float m_fHeading;
};

void Content_BuildVillage( const Content_Land& xLand );

std::span<const Content_Start> Content_GetMissionStarts();
std::span<const Content_Start> Content_GetMatchStarts();
