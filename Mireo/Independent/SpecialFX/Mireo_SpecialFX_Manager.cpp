/*
 * Passes each stage of the effects' life on to the single systems, in a fixed order, and to the
 * game's own hooks. The hooks run after the systems in Initialise and Update and before them in
 * Shutdown and Reset, so the game can count on the systems in all four. The sky and the scope blur
 * are set up here, but neither is drawn directly from Render.
 */
#include "SpecialFX/Mireo_SpecialFX_Manager.h"

#include "Cutscene/Mireo_Cutscene_System.h"
#include "SpecialFX/Mireo_Beam_System.h"
#include "SpecialFX/Mireo_Decal_System.h"
#include "SpecialFX/Mireo_Extended_Particle_Rain_System.h"
#include "SpecialFX/Mireo_Extended_Particle_System.h"
#include "SpecialFX/Mireo_FullScreenSFX_System.h"
#include "SpecialFX/Mireo_GlowSprite_System.h"
#include "SpecialFX/Mireo_Particle.h"
#include "SpecialFX/Mireo_ProjectEffectHooks.h"
#include "SpecialFX/Mireo_ScopeBlurEffect_System.h"
#include "SpecialFX/Mireo_Shard_System.h"
#include "SpecialFX/Mireo_Skybox.h"
#include "SpecialFX/Mireo_StaticCorona_System.h"
#include "SpecialFX/Mireo_Weather_System.h"

namespace
{
// A game need not fill in every hook; a null one is skipped.
void Manager_CallGame( void ( *pfnHook )() )
{
    if ( pfnHook )
        pfnHook();
}
}

void Mireo_SpecialFX_Manager::Initialise()
{
    Mireo_Particle::Initialise();
    Mireo_Shard_System::Initialise();
    Mireo_Decal_System::Initialise();
    Mireo_GlowSprite_System::Initialise();
    Mireo_Skybox::Initialise();
    Mireo_Weather_System::Initialise();
    Mireo_Extended_Particle_System::Initialise();
    Mireo_Extended_Particle_Rain_System::Initialise();
    Mireo_Beam_System::Initialise();
    Mireo_FullScreenSFX_System::Initialise();
    Mireo_ScopeBlurEffect_System::Initialise();
    Manager_CallGame( g_xProjectEffectHooks.m_pfnInitialise );
}

void Mireo_SpecialFX_Manager::Shutdown()
{
    // Ahead of everything else, while the systems that the game's effects may use are still up.
    Manager_CallGame( g_xProjectEffectHooks.m_pfnShutdown );
    Mireo_ScopeBlurEffect_System::Shutdown();
    Mireo_FullScreenSFX_System::Shutdown();
    Mireo_Beam_System::Shutdown();
    Mireo_StaticCorona_System::FreeCoronas();
    Mireo_Weather_System::Shutdown();
    Mireo_Skybox::Shutdown();
    Mireo_GlowSprite_System::Shutdown();
    Mireo_Decal_System::Shutdown();
    Mireo_Shard_System::Shutdown();
    Mireo_Particle::Shutdown();
    Mireo_Extended_Particle_System::Shutdown();
    Mireo_Extended_Particle_Rain_System::Shutdown();
}

// Empties the systems without shutting them down. Decals and particles have no Reset called here;
// their contents are removed by calls of their own.
void Mireo_SpecialFX_Manager::Reset()
{
    Manager_CallGame( g_xProjectEffectHooks.m_pfnReset );
    Mireo_ScopeBlurEffect_System::Reset();
    Mireo_FullScreenSFX_System::Reset();
    Mireo_Beam_System::Reset();
    Mireo_Weather_System::Reset();
    Mireo_Skybox::Reset();
    Mireo_GlowSprite_System::Reset();
    Mireo_Decal_System::RemoveAllDecals();
    Mireo_Shard_System::Reset();
    Mireo_Particle::DestroyAllEffects();
    Mireo_Extended_Particle_System::Reset();
    Mireo_Extended_Particle_Rain_System::Reset();
}

void Mireo_SpecialFX_Manager::Update()
{
    Mireo_Particle::UpdateEffects();
    // Before Render, since this is where shard effects that have run out are freed; drawing an
    // empty one is reported as an error.
    Mireo_Shard_System::Update();
    Mireo_Weather_System::Update();
    Mireo_Beam_System::Update();
    Mireo_FullScreenSFX_System::Update();
    Manager_CallGame( g_xProjectEffectHooks.m_pfnUpdate );
}

// Apart from Render, so that the caller can choose another moment in the frame for the decals.
void Mireo_SpecialFX_Manager::RenderDecals()
{
    Mireo_Decal_System::Render();
}

// The order decides what covers what. The effects in the world come first, then the letterbox,
// then the full-screen effects, which therefore work on a picture with the bars already in it. The
// subtitles are last, so that none of these is drawn over them.
void Mireo_SpecialFX_Manager::Render()
{
    Mireo_Particle::Render();
    Mireo_Shard_System::Render();
    Mireo_GlowSprite_System::Render();
    Mireo_Beam_System::Render();
    Mireo_Extended_Particle_System::GetInstance().Render();
    Mireo_Weather_System::Render();
    if ( Mireo_Cutscene_System::IsLetterboxActive() )
        Mireo_Cutscene_System::DrawLetterbox();
    Mireo_FullScreenSFX_System::Render();
    Mireo_Cutscene_System::ShowSubtitles();
}

// Covers only some of the systems. The skybox is not among them, and loads its textures in its
// first Render instead; the shards have their first block from Reset.
void Mireo_SpecialFX_Manager::WarmUp()
{
    Mireo_Decal_System::WarmUp();
    Mireo_GlowSprite_System::WarmUp();
    Mireo_Beam_System::WarmUp();
    Mireo_Extended_Particle_System::WarmUp();
    Mireo_Extended_Particle_Rain_System::WarmUp();
    Mireo_Weather_System::WarmUp();
    Mireo_FullScreenSFX_System::WarmUp();
}
