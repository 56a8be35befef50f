#pragma once

// What the game adds to the engine's effects. It sets these before Mireo_Core::Initialise; whatever is null is left out.

#include <cstdint>
#include <span>

class Mireo_Extended_Particle;
struct Mireo_DecalTemplate;

struct Mireo_EffectTemplateIDs
{
    uint32_t m_uFirst, m_uLast; // both included
};

struct Mireo_ProjectEffectHooks
{
    // The only ids that templates can have. Without any, their file is not read.
    std::span<const Mireo_EffectTemplateIDs> m_axGeneratorTemplateIDs = {};
    std::span<const Mireo_EffectTemplateIDs> m_axExplosionTemplateIDs = {};

    void ( *m_pfnInitialise )() = nullptr;
    void ( *m_pfnShutdown )() = nullptr;
    void ( *m_pfnReset )() = nullptr;
    void ( *m_pfnUpdate )() = nullptr;

    // Appends the game's own particles to a camera's draw list, which holds iCount so far, and gives the new count.
    int ( *m_pfnAddParticles )( Mireo_Extended_Particle** ppxList, float* pfKeys, int iCount, int iCamera ) = nullptr;

    void ( *m_pfnSetUpDecalTemplates )() = nullptr;
    const Mireo_DecalTemplate* ( *m_pfnGetDecalTemplate )( int iType ) = nullptr; // types count from 0; null beyond the last

    // Names of textures, for the current level; null for none.
    const char* ( *m_pfnGetRainTexture )() = nullptr;
    const char* ( *m_pfnGetRainParticleTexture )() = nullptr;
    const char* ( *m_pfnGetDropletTexture )() = nullptr;

    bool ( *m_pfnAreScreenEffectsOn )() = nullptr; // the player's wish
};

inline Mireo_ProjectEffectHooks g_xProjectEffectHooks;
