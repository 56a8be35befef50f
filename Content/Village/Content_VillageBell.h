#pragma once

// The bell in the village's tower, under which nobody hears a shot.

class Content_Mission;
class Mireo_ServerEntity_Trigger;

Mireo_ServerEntity_Trigger& Content_AddRingingBell( Content_Mission& x ); // triggered by each peal
void Content_AddSilentBell( Content_Mission& x );
