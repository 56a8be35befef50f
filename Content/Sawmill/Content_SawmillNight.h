#pragma once

// The sawmill's light and darkness, its storm and its sounds.

#include "Levels/Content_Mission.h"

// Every lamp of the yard can be shot out; then there is one more dark place.
void Content_AddYardLamps( Content_Mission& x );
void Content_AddSearchlight( Content_Mission& x ); // sweeps the road to the lock

// A flash, and two seconds later thunder, under which nobody hears a shot.
void Content_AddThunderstorm( Content_Mission& x );

// Whoever is close to the saw hears nothing else, until it stops.
void Content_AddSaw( Content_Mission& x, Content_Mission::Event xStops );
void Content_AddSawmillAmbience( Content_Mission& x );
