#include "Dynamics/Mireo_Dynamic_Extents.h"

#include "Dynamics/Mireo_Collision_Object.h"

const Mireo_Collision_Object* Mireo_Dynamic_Extents::GetDefault()
{
    static const Mireo_Collision_Box s_xDefault( -0.3f, 0.3f, -1.8f, 0.0f, -0.3f, 0.3f );
    return &s_xDefault;
}
