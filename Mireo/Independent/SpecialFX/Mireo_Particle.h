#pragma once

// The table of the effects that are made of particles.

#include <cstdint>

class Mireo_ParticleEffect;

class Mireo_Particle
{
public:
    static Mireo_ParticleEffect* FindEffect( uint32_t uID ); // null once it has gone
    static void DestroyAllEffects();
};
