#pragma once

// One of each of the level's objects, events and triggers, between x = 20 and 60 and z = 24 and 64 of the proving level. Whatever
// would act by itself is inactive, and waits for a script.

class Content_Mission;

void Content_AddProvingObjects( Content_Mission& x );
