/*
 * Runs the static start, reset and stop calls of the engine's systems one after another and keeps
 * no state of its own. File access and rendering start near the top and stop last, so they are
 * still up while the others stop. Entities and cutscenes stop first, because they hold on to
 * things of other systems. The three lists aren't mirror images and some systems miss from one or
 * two of them, so a new system needs its place worked out in each.
 */
#include "Core/Mireo_Core.h"

#include "Ai/Mireo_AI_Navigation_System.h"
#include "Animation/Mireo_Animation_System.h"
#include "Animation/Mireo_Hierarchy_BodyPart_System.h"
#include "Core/Mireo_HashedLocalisedText.h"
#include "Core/Mireo_Input_System.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_Os.h"
#include "Core/Mireo_Random.h"
#include "Core/Mireo_Timers.h"
#include "Cutscene/Mireo_Cutscene_System.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Mireo_StaticMessage_System.h"
#include "FileAccess/Mireo_FileAccess.h"
#include "Light/Mireo_Lighting_System.h"
#include "Network/Mireo_NetMsg_System.h"
#include "Rendering/Mireo_Env_System.h"
#include "Rendering/Mireo_Font_System.h"
#include "Rendering/Mireo_Material_System.h"
#include "Rendering/Mireo_Module_System.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "Rendering/Mireo_TiledTextureManagement.h"
#include "Shapes/Mireo_Shape_System.h"
#include "Sound/Mireo_MaterialSound_System.h"
#include "Sound/Mireo_ModuleReverb_System.h"
#include "Sound/Mireo_Sound_System.h"
#include "SpecialFX/Mireo_Explosion.h"
#include "SpecialFX/Mireo_Extended_Particle.h"
#include "SpecialFX/Mireo_Fragment_System.h"
#include "SpecialFX/Mireo_SpecialFX_Manager.h"
#include "SpecialFX/Mireo_StaticCorona_System.h"

void Mireo_Core::Initialise()
{
    Mireo_Os::KeepFreedMemory();
    Mireo_FileAccess::Initialise();
    // The hashed text begins with a Reset instead of an Initialise, and Mireo_Core::Reset doesn't
    // repeat it.
    Mireo_HashedLocalisedText::Reset();
    Mireo_PlatformRender::Initialise();
    Mireo_Random::Initialise();
    Mireo_Input_System::Initialise();
    Mireo_Env_System::Initialise();
    Mireo_TextureManagement::Initialise();
    Mireo_Material_System::Initialise();
    Mireo_TiledTextureManagement::Initialise();
    Mireo_Animation_System::Initialise();
    Mireo_Hierarchy_BodyPart_System::Initialise();

    Mireo_Lighting_System::Initialise();

    Mireo_Dynamics_System::Initialise();
    // Set after the renderer's own Initialise, so this has the last word over a value given there.
    Mireo_PlatformRender::s_bClearColour = false;
    Mireo_Sound_System::Initialise();
    Mireo_AI_Navigation_System::Initialise();
    Mireo_SpecialFX_Manager::Initialise();
    Mireo_Extended_Particle::Initialise();
    Mireo_Explosion::Initialise();
    Mireo_Entity_System::Initialise();
    Mireo_StaticMessage_System::Initialise();
    Mireo_Cutscene_System::Initialise();
    Mireo_Timers::Initialise();
    Mireo_Font_System::Initialise();
    Mireo_Shape_System::Initialise();
    Mireo_Fragment_System::Initialise();
    Mireo_MaterialSound_System::Initialise();
    Mireo_ModuleReverb_System::Initialise();
}

// File access, hashed text, random numbers, input, fonts, extended particles and explosions get no
// call of their own here. Of the navigation system only the waypoint storage is freed; its
// Shutdown comes at the end.
void Mireo_Core::Reset()
{
    // This goes ahead even of the entities, so their destructors run when the renderer has already
    // been reset.
    Mireo_PlatformRender::Reset();

    // Entities first: their destructors give back what they hold of all other systems. So do those of cutscenes.
    Mireo_Entity_System::Reset();
    Mireo_Cutscene_System::Reset();
    Mireo_Entity_System::ResetToolsGuidCounters();
    // The message types go only after entities and cutscenes have been reset. No other call to
    // this system stands in the three lists.
    Mireo_NetMsg_System::DeleteAllTypes();

    Mireo_Dynamics_System::Reset();
    Mireo_AI_Navigation_System::FreeWaypointStorage();
    Mireo_StaticMessage_System::Reset();

    Mireo_Env_System::Reset();
    Mireo_Animation_System::Reset( true );
    Mireo_Hierarchy_BodyPart_System::Reset();

    // This is a full Shutdown, made at every Reset and once more at the end, with no Initialise in
    // these lists between them. It must therefore bear being called repeatedly, as must
    // FreeCoronas below.
    Mireo_Module_System::Shutdown();
    Mireo_LocalisedText::ResetPages( PAGERESETGROUP_LEVEL );
    Mireo_StaticCorona_System::FreeCoronas();
    Mireo_SpecialFX_Manager::Reset();
    Mireo_TiledTextureManagement::Reset();
    Mireo_TextureManagement::Reset();
    // Materials go after both texture systems, here and in Shutdown, although they start between
    // the two.
    Mireo_Material_System::Reset();
    Mireo_Timers::Reset();
    Mireo_Sound_System::Reset();
    Mireo_Lighting_System::Reset();

    Mireo_Shape_System::Reset();
    Mireo_Fragment_System::Reset();
    Mireo_MaterialSound_System::Reset();
    Mireo_ModuleReverb_System::Reset();
}

void Mireo_Core::Shutdown()
{
    // Entities and cutscenes first, as in Reset.
    Mireo_Entity_System::Shutdown();
    Mireo_Cutscene_System::Shutdown();
    Mireo_ModuleReverb_System::Shutdown();
    Mireo_MaterialSound_System::Shutdown();
    Mireo_HashedLocalisedText::Shutdown();
    Mireo_Fragment_System::Shutdown();
    Mireo_Shape_System::Shutdown();
    Mireo_Timers::Shutdown();
    Mireo_StaticCorona_System::FreeCoronas();
    Mireo_SpecialFX_Manager::Shutdown();
    Mireo_AI_Navigation_System::Shutdown();
    Mireo_StaticMessage_System::Shutdown();

    Mireo_Dynamics_System::Shutdown();

    Mireo_Lighting_System::Shutdown();
    Mireo_Sound_System::Shutdown();
    Mireo_Hierarchy_BodyPart_System::Shutdown();
    Mireo_Animation_System::Shutdown();
    Mireo_TiledTextureManagement::Shutdown();
    Mireo_TextureManagement::Shutdown();
    Mireo_Material_System::Shutdown();
    Mireo_Input_System::Shutdown();
    Mireo_Env_System::Shutdown();
    Mireo_Module_System::Shutdown();
    Mireo_Font_System::Shutdown();
    Mireo_LocalisedText::Shutdown();
    Mireo_Extended_Particle::Shutdown();
    Mireo_Explosion::Shutdown();
    Mireo_FileAccess::Shutdown();
    Mireo_PlatformRender::Shutdown();
}
