#pragma once

// Walls and fences that follow the ground from place to place. They bound fields, and they end the land that one can go on.

#include "Levels/Content_Land.h"

using Content_Places = std::span<const Mireo_Vector_2>;

// The points of a course on the ground, and as many between them as keep the steps below a length.
std::vector<Mireo_Vector_3> Content_Pace( const Content_Land& xLand, Content_Places axCourse, float fLongest );

void Content_AddFence( const Content_Land& xLand, const Content_Finish& xFinish, Content_Places axCourse );
void Content_AddFieldWall( const Content_Land& xLand, Content_Places axCourse, float fHeight, bool bSnowy = false );

// Along a rim, which lies to the right of the course. It keeps players from running over it, and nothing else.
void Content_AddRope( const Content_Land& xLand, Content_Places axCourse );
