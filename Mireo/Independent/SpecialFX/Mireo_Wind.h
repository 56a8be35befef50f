#pragma once

// The wind that the level's wind entities make.

#include "Core/Mireo_Maths.h"

class Mireo_Wind
{
public:
    // In metres a second.
    static Mireo_Vector_3 GetLocalWindSpeed( const Mireo_Vector_3& xPoint );
    static Mireo_Vector_3 GetGlobalWindSpeed();

    // No longer than 1.
    static Mireo_Vector_3 GetLocalWindStrength( const Mireo_Vector_3& xPoint );
};
