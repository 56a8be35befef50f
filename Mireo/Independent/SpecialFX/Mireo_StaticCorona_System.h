#pragma once

// The haloes around the level's lamps.
class Mireo_StaticCorona_System
{
public:
    static void Shutdown();
    static void Reset();
};
