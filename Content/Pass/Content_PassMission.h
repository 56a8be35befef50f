#pragma once

// Who and what is at the pass in the last mission.

class Content_Mission;

void Content_PopulatePassMission( Content_Mission& x );
void Content_AddPassScenery( Content_Mission& x ); // what matches share with it: air, sounds and names
