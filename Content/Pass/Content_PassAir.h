#pragma once

// The wind at the pass, and all that shows it: pennants, blown snow and smoke.

#include "Levels/Content_Mission.h"

void Content_AddPassAir( Content_Mission& x );
void Content_AddPennants( Content_Mission& x ); // one on the mast of each post
