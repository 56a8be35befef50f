#include "Content_Game.h"

#include "Effects/Content_Shading.h"
#include "Menus/Content_Font.h"
#include "Menus/Content_Icons.h"
#include "Menus/Content_Tiles.h"
#include "Texts/Content_Texts.h"

// They are started in this order: the slow ones first, so that all threads end at about the same time.
// clang-format off
static constexpr Content_Job s_axJobs[] =
{
    { "font",     Content_WriteFont },
    { "tiles",    Content_WriteTiles },
    { "pointers", Content_WritePointers },
    { "texts",    Content_WriteTexts },
    { "shading",  Content_WriteShading },
};
// clang-format on

std::span<const Content_Job> Content_GetJobs()
{
    return s_axJobs;
}
