#pragma once

// The textures that the engine asks for by itself: ramps of light, particles, beams, decals and rain.

class Content_Output;

// The cells of the particles' texture, row by row. All but the flames, the case and the blood are grey, to be tinted.
enum Content_Particle
{
    CONTENT_PARTICLE_DOT,
    CONTENT_PARTICLE_SPARK, // lies from left to right
    CONTENT_PARTICLE_RING,
    CONTENT_PARTICLE_STAR,
    CONTENT_PARTICLE_SMOKE,                              // four of them
    CONTENT_PARTICLE_FLAME = CONTENT_PARTICLE_SMOKE + 4, // four, from the hottest to the last glow
    CONTENT_PARTICLE_MARK = CONTENT_PARTICLE_FLAME + 4, // with a dark rim, to be seen before anything
    CONTENT_PARTICLE_SPLINTER,
    CONTENT_PARTICLE_CASE,
    CONTENT_PARTICLE_BLOOD,
    CONTENT_PARTICLE_COUNT
};
inline constexpr int CONTENT_PARTICLES_PER_ROW = 4;

void Content_WriteEffectTextures( Content_Output& xOutput );
