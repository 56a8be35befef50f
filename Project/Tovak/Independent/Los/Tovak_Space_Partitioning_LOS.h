#pragma once

// Takes a ray through the cells of the object map, nearest first, and stops with the cell that holds the nearest hit. Rays are
// cast through Tovak_LOS, not here.

#include "Core/Mireo_LOS_Data.h"

class Tovak_Space_Partitioning_LOS
{
public:
    static void SetMapBounds( const Mireo_AABB& xBounds ); // when a game starts: those of its environment

    // As far as the output's distance, or the range, which hits shorten.
    static void MainWalk( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput, bool bBlockersOnly );
    static void BulletWalk( const Mireo_LOS_InputData& xInput, float& fRange );
};
