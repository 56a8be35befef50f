#include "Ai/Mireo_AI_Navigation_System.h"

#include "Core/Mireo_Assert.h"

void Mireo_AI_Navigation_System::Initialise()
{
    MIREO_PENDING( "empty the waypoint storage" );
}

void Mireo_AI_Navigation_System::Shutdown()
{
    MIREO_PENDING( "free the navigation data" );
}

void Mireo_AI_Navigation_System::FreeWaypointStorage()
{
    MIREO_PENDING( "drop the level's waypoints" );
}
