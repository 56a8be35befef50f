#pragma once

// Effects that are made of particles.
class Mireo_Particle
{
public:
    static void DestroyAllEffects();
};
