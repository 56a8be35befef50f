#pragma once

// The music of a level's fights, for missions in which the game's own choice has nothing but quiet pieces. It has no quiet state,
// and most of a minute without news ends it: then the level is heard again.

#include "Levels/Content_Mission.h"

// Once per level. Whenever the player comes under fire, and with each of those events, the battle begins again, should it have
// ended: by itself, for other music, or with a load. Gives the event that he comes under fire, each time.
Content_Mission::Event Content_AddFightMusic( Content_Mission& xMission, const std::vector<Content_Mission::Event>& axFights );

// The first fall of an enemy, which nobody may have noticed.
void Content_AddTenseMusic( Content_Mission& xMission, Content_Mission::Event xWhen );

void Content_EndFightMusic( Content_Mission& xMission, Content_Mission::Event xWhen );
