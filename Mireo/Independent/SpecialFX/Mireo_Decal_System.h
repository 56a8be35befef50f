#pragma once

// Marks left on the world.
class Mireo_Decal_System
{
public:
    static void RemoveAllDecals();
};
