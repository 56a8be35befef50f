#pragma once

// Owns the one environment, from the level's environment chunk until Reset.

#include "Rendering/Mireo_Env.h"

class Mireo_Env_System
{
public:
    static void Initialise();
    static void Shutdown();
    static void Reset();
    static void Update(); // once a frame, before the cameras look

    // Gives the one that exists when its name is the same but for case; null when it is another.
    static Mireo_Env* CreateEnvironment( std::string_view xName );

    static Mireo_Env* GetEnvironment(); // null while no level is loaded
};
