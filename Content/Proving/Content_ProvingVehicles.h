#pragma once

// One vehicle of each kind, and a gun nest: the truck and the tank on the ring road of the proving level, the others in lanes
// within and beside it. They are inactive and empty, and wait for a script to man them: the level has no people.

class Content_Mission;
class Content_Output;

void Content_WriteProvingTracks( Content_Output& xOutput );
void Content_AddProvingVehicles( Content_Mission& x );
