#pragma once

// Who and what is in the village in the first mission.

class Content_Mission;

void Content_PopulateVillageMission( Content_Mission& x );
void Content_AddVillageScenery( Content_Mission& x ); // what matches share with it: air, sounds, panes and names
