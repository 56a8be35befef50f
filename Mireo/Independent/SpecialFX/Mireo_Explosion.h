#pragma once

// Explosions and the templates that they are made from.
class Mireo_Explosion
{
public:
    static void Initialise();
    static void Shutdown();
};
