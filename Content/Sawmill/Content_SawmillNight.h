#pragma once

// The sawmill's light and darkness, its storm and its sounds.

#include "Levels/Content_Mission.h"
#include "Sounds/Content_Ambience.h"

// Sweeps the road to the lock. It gives the place that is dark only where it isn't just then.
Content_Rectangle Content_AddSearchlight( Content_Mission& x );

// Its darkness, but for that which comes and goes with single lights.
using Content_Night = std::vector<const Mireo_ServerEntity*>;

// What mission and matches share: lamps that can be shot out and the dark between them, the saw, under which nobody hears a shot,
// and the sounds.
Content_Night Content_AddSawmillScenery( Content_Mission& x, const char* szAmbience,
                                         std::optional<Content_Rectangle> xSearched = {},
                                         std::optional<Content_Mission::Event> xSawStops = {} );

// A flash, in which the night hides nobody, and two seconds later thunder, under which nobody hears a shot either. There is one
// flash more, without thunder.
void Content_AddThunderstorm( Content_Mission& x, const Content_Night& axNight, Content_Mission::Event xFirstFlash,
                              Content_Mission::Event xSilentFlash );
