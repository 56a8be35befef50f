/*
 * Lists the jobs that make the sample game, each a short name beside the function that writes its
 * files. Content_WriteGame hands them out by index, so a row's place decides when it starts. The
 * name is what the words after --only are compared with, what the usage text prints and what
 * stands before a job's failure messages. It must therefore be unique and hold no comma, since the
 * commas of the --only list are counted against the number of rows found.
 */
#include "Content_Game.h"

#include "Cutscenes/Content_FrontEndScene.h"
#include "Cutscenes/Content_Opening.h"
#include "Effects/Content_EffectTemplates.h"
#include "Effects/Content_EffectTextures.h"
#include "Effects/Content_Shading.h"
#include "Hud/Content_Hud.h"
#include "Levels/Content_Airs.h"
#include "Levels/Content_Map.h"
#include "Levels/Content_Objects.h"
#include "Levels/Content_Surfaces.h"
#include "Media/Content_Films.h"
#include "Menus/Content_Font.h"
#include "Menus/Content_Icons.h"
#include "Menus/Content_Tiles.h"
#include "Pass/Content_Pass.h"
#include "People/Content_People.h"
#include "Posters/Content_Screens.h"
#include "Proving/Content_Proving.h"
#include "Sawmill/Content_Sawmill.h"
#include "Sounds/Content_Ambience.h"
#include "Sounds/Content_Music.h"
#include "Sounds/Content_SoundBank.h"
#include "Texts/Content_Texts.h"
#include "Vehicles/Content_Vehicles.h"
#include "Village/Content_Village.h"

// They are started in this order: the slow ones first, so that all threads end at about the same time.
// clang-format off
static constexpr Content_Job s_axJobs[] =
{
    { "sounds",   Content_WriteSoundBank },
    { "village",  Content_WriteVillage },
    { "sawmill",  Content_WriteSawmill },
    { "pass",     Content_WritePass },
    { "proving",  Content_WriteProvingLevel },
    { "people",   Content_WritePeople },
    { "winter",   Content_WriteWinterPeople },
    { "rain",     Content_WriteRainPeople },
    { "frontend", Content_WriteFrontEndScene },
    { "missions", Content_WriteMissionScreens },
    { "optics",   Content_WriteOptics },
    { "hud",      Content_WriteHudSheets },
    { "films",    Content_WriteFilms },
    { "music",    Content_WriteMusic },
    { "menus",    Content_WriteMenuScreens },
    { "titles",   Content_WriteTitleScreens },
    { "ambience", Content_WriteAmbience },
    { "opening",  Content_WriteOpeningSoundtrack },
    { "vehicles", Content_WriteVehicles },
    { "sky",      Content_WriteMorningSky },
    { "nightsky", Content_WriteNightSky },
    { "noonsky",  Content_WriteNoonSky },
    { "surfaces", Content_WriteSurfaces },
    { "effects",  Content_WriteEffectTextures },
    { "particles", Content_WriteEffectTemplates },
    { "pane",     Content_WritePaneTexture },
    { "font",     Content_WriteFont },
    { "tiles",    Content_WriteTiles },
    { "pointers", Content_WritePointers },
    { "tools",    Content_WriteToolsFont },
    { "texts",    Content_WriteTexts },
    { "mapicons", Content_WriteMapIcons },
    { "shading",  Content_WriteShading },
};
// clang-format on

std::span<const Content_Job> Content_GetJobs()
{
    // The span views a static array, so it stays valid for the whole run and each call gives the
    // same rows. The main function relies on that when it takes begin and end from two calls.
    return s_axJobs;
}
