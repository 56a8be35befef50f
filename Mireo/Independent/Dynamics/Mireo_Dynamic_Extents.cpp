#include "Dynamics/Mireo_Dynamic_Extents.h"

#include "Core/Mireo_Assert.h"
#include "Dynamics/Mireo_Collision_Object.h"

const Mireo_Collision_Object* Mireo_Dynamic_Extents::GetExtents( int iExtentsIndex, uint32_t uShapeID, uint32_t uGuid )
{
    if ( !MIREO_VERIFY( s_pfnHandler, "No project extents handler has been defined!" ) )
        return GetDefault();
    return s_pfnHandler( iExtentsIndex, uShapeID, uGuid );
}

const Mireo_Collision_Object* Mireo_Dynamic_Extents::GetDefault()
{
    static const Mireo_Collision_Box s_xDefault( -0.3f, 0.3f, -1.8f, 0.0f, -0.3f, 0.3f );
    return &s_xDefault;
}
