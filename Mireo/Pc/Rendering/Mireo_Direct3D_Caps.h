#pragma once

// What the graphics device can do, read once after it is made.

#include <cstdint>

class Mireo_Direct3D_Caps
{
public:
    static void ReadCaps();

    // For tools, before that: a device that draws in software runs pixel shaders, but doesn't report them.
    static inline bool s_bSlowPixelShadersCount = false;

    static inline bool s_bHardwareTransformAndLighting = false;
    static inline bool s_bHardwareVertexShaders = false;
    static inline bool s_bPixelShaders = false;  // version 1.1 or later
    static inline uint32_t s_uMaxAnisotropy = 0; // 0 when below 2
    static inline uint32_t s_uMaxVertexShaderConstants = 0;
};
