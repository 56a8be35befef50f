#pragma once

// What the game asks of the level's environment as a whole.

#include "Core/Mireo_Maths.h"

class Mireo_Env;

class Tovak_Env_System
{
public:
    // The box around all modules that aren't excluded. Without an environment it is left as it is.
    static void GetEnvironmentBounds( const Mireo_Env* pxEnvironment, Mireo_AABB& xBounds );
};
