#include "SpecialFX/Mireo_SpecialFX_Manager.h"

#include "Core/Mireo_Assert.h"
#include "SpecialFX/Mireo_Decal_System.h"
#include "SpecialFX/Mireo_Extended_Particle_System.h"
#include "SpecialFX/Mireo_Particle.h"
#include "SpecialFX/Mireo_ProjectEffectHooks.h"
#include "SpecialFX/Mireo_Skybox.h"
#include "SpecialFX/Mireo_Weather_System.h"

namespace
{
void Manager_CallGame( void ( *pfnHook )() )
{
    if ( pfnHook )
        pfnHook();
}
}

void Mireo_SpecialFX_Manager::Initialise()
{
    Mireo_Particle::Initialise();
    MIREO_PENDING( "start shards, decals and glow sprites" );
    Mireo_Skybox::Initialise();
    Mireo_Weather_System::Initialise();
    Mireo_Extended_Particle_System::Initialise();
    MIREO_PENDING( "start rain, beams, full-screen effects and scope blur" );
    Manager_CallGame( g_xProjectEffectHooks.m_pfnInitialise );
}

void Mireo_SpecialFX_Manager::Shutdown()
{
    Manager_CallGame( g_xProjectEffectHooks.m_pfnShutdown );
    MIREO_PENDING( "shut down scope blur, full-screen effects, beams and coronas" );
    Mireo_Weather_System::Shutdown();
    Mireo_Skybox::Shutdown();
    MIREO_PENDING( "shut down glow sprites, decals and shards" );
    Mireo_Particle::Shutdown();
    Mireo_Extended_Particle_System::Shutdown();
    MIREO_PENDING( "shut down the rain" );
}

void Mireo_SpecialFX_Manager::Reset()
{
    Manager_CallGame( g_xProjectEffectHooks.m_pfnReset );
    MIREO_PENDING( "reset scope blur, full-screen effects and beams" );
    Mireo_Weather_System::Reset();
    Mireo_Skybox::Reset();
    MIREO_PENDING( "reset glow sprites, decals and shards" );
    Mireo_Particle::DestroyAllEffects();
    Mireo_Extended_Particle_System::Reset();
    MIREO_PENDING( "reset the rain" );
}

void Mireo_SpecialFX_Manager::Update()
{
    Mireo_Particle::UpdateEffects();
    MIREO_PENDING( "update shards, weather, beams and fades" );
    Manager_CallGame( g_xProjectEffectHooks.m_pfnUpdate );
}

void Mireo_SpecialFX_Manager::RenderDecals()
{
    Mireo_Decal_System::Render();
}

void Mireo_SpecialFX_Manager::Render()
{
    Mireo_Particle::Render();
    MIREO_PENDING( "draw shards, glow sprites and beams" );
    Mireo_Extended_Particle_System::GetInstance().Render();
    MIREO_PENDING( "draw the weather" );
    MIREO_PENDING( "draw the bars of a cutscene" );
    MIREO_PENDING( "draw the full-screen effects" );
    MIREO_PENDING( "draw the subtitles of cutscenes" );
}
