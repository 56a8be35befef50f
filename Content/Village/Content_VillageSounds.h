#pragma once

#include "Levels/Content_Mission.h"

void Content_AddVillageAmbience( Content_Mission& xMission );
void Content_AddVillageWireless( Content_Mission& xMission, Content_Mission::Event xSwitchedOff );

// The game's own choice has nothing but quiet pieces for this mission.
void Content_AddVillageMusic( Content_Mission& xMission, Content_Mission::Event xBeginning, Content_Mission::Event xTension,
                              Content_Mission::Event xFight, Content_Mission::Event xPeace );
