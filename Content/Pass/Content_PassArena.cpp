#include "Pass/Content_PassArena.h"

#include "Levels/Content_Mission.h"
#include "Pass/Content_PassMission.h"

namespace
{
constexpr Content_Start s_axStarts[] = { { { -141, 53 }, 95 } };
}

std::span<const Content_Start> Content_GetPassMatchStarts()
{
    return s_axStarts;
}

void Content_PopulatePassArena( Content_Mission& x )
{
    Content_AddPassScenery( x );
}
