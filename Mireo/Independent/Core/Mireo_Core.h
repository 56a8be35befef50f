#pragma once

// The life of the engine's systems, each list in the order that their needs of each other dictate. Initialise runs once, when
// the window exists; Reset after it, and between levels and sessions; Shutdown once, before the window goes.
class Mireo_Core
{
public:
    static void Initialise();
    static void Reset();
    static void Shutdown();
};
