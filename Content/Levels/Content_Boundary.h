#pragma once

// Walls and fences that follow the ground from place to place. They bound fields, and they end the land that one can go on.

#include "Levels/Content_Land.h"

using Content_Places = std::span<const Mireo_Vector_2>;

// The points of a course on the ground, and as many between them as keep the steps below a length.
std::vector<Mireo_Vector_3> Content_Pace( const Content_Land& xLand, Content_Places axCourse, float fLongest );

// At each point to the right of the course, and at a bend as much longer as keeps a wall's sides whole: an edge there would hold
// whoever runs along them.
std::vector<Mireo_Vector_3> Content_GetAcross( std::span<const Mireo_Vector_3> axPoints );

void Content_AddFence( const Content_Land& xLand, const Content_Finish& xFinish, Content_Places axCourse );
void Content_AddFieldWall( const Content_Land& xLand, Content_Places axCourse, float fHeight, bool bSnowy = false );

// Along a rim, which lies to the right of the course. Players can't run over it, soldiers go round it; views and shots pass.
void Content_AddRope( const Content_Land& xLand, Content_Places axCourse );

// Nothing else knows of it: for where they would get over what bounds their way, as they fly over the rail of a stair that they
// run down.
void Content_StopPlayers( const Content_Site& xSite, const Content_Corners& axCorners, uint16_t usMoreFlags = 0 );

// The same on all four sides of what lies about the site: for what slants, up which they would glide.
void Content_StopPlayersAround( const Content_Site& xSite, float fWidth, float fDepth );
