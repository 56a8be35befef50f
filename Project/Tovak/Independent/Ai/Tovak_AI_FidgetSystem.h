#pragma once

// The small motions of soldiers who stand about. They share a few timers, so that no two neighbours move together.

class Tovak_AI_FidgetSystem
{
public:
    static void Update(); // every frame, on the server
};
