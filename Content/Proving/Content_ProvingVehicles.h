#pragma once

// One vehicle of each kind, and a gun nest: the truck and the tank on the ring road of the proving level, the others in lanes
// within and beside it. They and their crews are inactive, and wait for a script.

class Content_Mission;
class Content_Output;

void Content_WriteProvingTracks( Content_Output& xOutput );
void Content_AddProvingVehicles( Content_Mission& x );
