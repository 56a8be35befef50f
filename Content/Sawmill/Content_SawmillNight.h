#pragma once

// The sawmill's light and darkness, its storm and its sounds.

#include "Levels/Content_Mission.h"
#include "Sounds/Content_Ambience.h"

// Sweeps the road to the lock. It gives the place that is dark only where it isn't just then.
Content_Rectangle Content_AddSearchlight( Content_Mission& x );

// What mission and matches share: lamps that can be shot out and the dark between them, the saw, under which nobody hears a shot,
// and the sounds.
void Content_AddSawmillScenery( Content_Mission& x, const char* szAmbience, std::optional<Content_Rectangle> xSearched = {},
                                std::optional<Content_Mission::Event> xSawStops = {} );

// Flashes, and with each its thunder, under which nobody hears a shot either. There is one flash more, without thunder.
void Content_AddThunderstorm( Content_Mission& x, Content_Mission::Event xFirstFlash, Content_Mission::Event xSilentFlash );
