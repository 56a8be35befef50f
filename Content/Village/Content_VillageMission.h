#pragma once

// Who and what is in the village: in the first mission, and in a match.

class Content_Mission;

void Content_PopulateVillageMission( Content_Mission& x );
void Content_PopulateVillageArena( Content_Mission& x );
