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

bool Mireo_Platform_RenderObjectHierarchy::LoadHierarchy( const char*, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read a hierarchy" );
}
