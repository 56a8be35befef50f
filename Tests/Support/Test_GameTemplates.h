#pragma once

// As a base before Test_Engine, it has the engine load the game's effect templates: their ids, and nothing else of the game.

#include "SpecialFX/Mireo_ProjectEffectHooks.h"
#include "SpecialFX/Tovak_SFX_Env_Smoke.h"
#include "SpecialFX/Tovak_SpecialFX.h"
#include "VehicleTracks/Tovak_Vehicle_Tracks.h"

struct Test_GameTemplates
{
    Test_GameTemplates()
    {
        Tovak_SpecialFX::InstallHooks();
        g_xProjectEffectHooks = { g_xProjectEffectHooks.m_axGeneratorTemplateIDs,
                                  g_xProjectEffectHooks.m_axExplosionTemplateIDs };
    }

    // After a level's file: its mist and its vehicles' tracks, which only a game would end.
    static void ForgetGameChunks()
    {
        Tovak_SFX_Env_Smoke::Reset();
        Tovak_Vehicle_Tracks::FreeTrackData();
    }
};
