#pragma once

// The reverb setting of each of the level's modules.
class Mireo_ModuleReverb_System
{
public:
    static void Initialise();
    static void Shutdown();
    static void Reset();
};
