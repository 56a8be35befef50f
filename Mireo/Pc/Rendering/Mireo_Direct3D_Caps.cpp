#include "Rendering/Mireo_Direct3D_Caps.h"

#include "Core/Mireo_Assert.h"
#include "Rendering/Direct3D8.h"

void Mireo_Direct3D_Caps::ReadCaps()
{
    MIREO_PENDING( "the render device" );
}
