#pragma once

// The templates that particle generators are made from.
class Mireo_Extended_Particle
{
public:
    static void Initialise();
    static void Shutdown();
};
