#pragma once

// The level's waypoints and cover points, and the search for paths between them.
class Mireo_AI_Navigation_System
{
public:
    static void Initialise();
    static void Shutdown();
    static void FreeWaypointStorage();
};
