#pragma once

// Loaded sounds, the sounds that play, and their listeners.
class Mireo_Sound_System
{
public:
    static void Initialise();
    static void Shutdown();
    static void Reset();
};
