#include "Rendering/Mireo_Platform_RenderObjectHierarchy.h"

#include "Core/Mireo_Assert.h"

void Mireo_Platform_RenderObjectHierarchy::Initialise()
{
    MIREO_PENDING( "create the hierarchy table" );
}

void Mireo_Platform_RenderObjectHierarchy::Shutdown()
{
    MIREO_PENDING( "free the hierarchy table" );
}
