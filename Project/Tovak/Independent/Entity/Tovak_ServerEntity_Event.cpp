#include "Entity/Tovak_ServerEntity_Event.h"

#include "Core/Mireo_Assert.h"

void Tovak_ServerEntity_Event::UpdateAll()
{
    MIREO_PENDING( "update the event entities" );
}
