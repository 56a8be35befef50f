#pragma once

// As a base before Test_Engine, it has the engine load the game's effect templates: their ids, and nothing else of the game.

#include "SpecialFX/Mireo_ProjectEffectHooks.h"
#include "SpecialFX/Tovak_SpecialFX.h"

struct Test_GameTemplates
{
    Test_GameTemplates()
    {
        Tovak_SpecialFX::InstallHooks();
        g_xProjectEffectHooks = { g_xProjectEffectHooks.m_axGeneratorTemplateIDs,
                                  g_xProjectEffectHooks.m_axExplosionTemplateIDs };
    }
};
