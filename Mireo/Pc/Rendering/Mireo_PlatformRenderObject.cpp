#include "Rendering/Mireo_PlatformRenderObject.h"

#include "Core/Mireo_Assert.h"

void Mireo_PlatformRenderObject::Initialise()
{
    MIREO_PENDING( "create the object strip table" );
}

void Mireo_PlatformRenderObject::Shutdown()
{
    MIREO_PENDING( "free the object strip table" );
}
