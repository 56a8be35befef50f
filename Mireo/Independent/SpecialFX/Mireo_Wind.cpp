#include "SpecialFX/Mireo_Wind.h"

#include "Core/Mireo_Assert.h"

Mireo_Vector_3 Mireo_Wind::GetLocalWindSpeed( const Mireo_Vector_3& )
{
    return MIREO_PENDING( "sum the wind at a point" );
}

Mireo_Vector_3 Mireo_Wind::GetGlobalWindSpeed()
{
    return MIREO_PENDING( "sum the directional wind" );
}

Mireo_Vector_3 Mireo_Wind::GetServerLocalWindStrength( const Mireo_Vector_3& )
{
    return MIREO_PENDING( "sum the server's wind at a point" );
}
