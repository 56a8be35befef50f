#pragma once

#include "Levels/Content_Mission.h"

#include <span>

void Content_AddVillageAmbience( Content_Mission& xMission );
void Content_AddVillageWireless( Content_Mission& xMission, Content_Mission::Event xSwitchedOff );

// The game's own choice has nothing but quiet pieces for this mission. Each fight calls up the music of battle again, should it
// have ended: by itself, for other music, or with a load.
void Content_AddVillageMusic( Content_Mission& xMission, Content_Mission::Event xBeginning, Content_Mission::Event xTension,
                              std::span<const Content_Mission::Event> axFights, Content_Mission::Event xPeace );
