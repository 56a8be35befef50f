/*
 * Puts the village's sounds on a mission; the wireless and the music follow events that the caller
 * has to supply.
 */
#pragma once

#include "Levels/Content_Mission.h"

#include <span>

void Content_AddVillageAmbience( Content_Mission& xMission );
void Content_AddVillageWireless( Content_Mission& xMission, Content_Mission::Event xSwitchedOff );

void Content_AddVillageMusic( Content_Mission& xMission, Content_Mission::Event xBeginning, Content_Mission::Event xTension,
                              const std::vector<Content_Mission::Event>& axFights, Content_Mission::Event xPeace );
