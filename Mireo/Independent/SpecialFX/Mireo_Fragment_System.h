#pragma once

// The pieces that each kind of breakable thing falls into.
class Mireo_Fragment_System
{
public:
    static void Initialise();
    static void Shutdown();
    static void Reset();
};
