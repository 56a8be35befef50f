#pragma once

// What is done to all entities at once.

#include "Core/Mireo_LOS_Data.h"

class Mireo_Entity_System
{
public:
    // Every entity but the ray's own may improve the answer.
    static void LineCheckAllEntities( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput );
};
