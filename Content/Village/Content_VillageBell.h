#pragma once

// The bell in the village's tower, under which nobody hears a shot.

class Content_Mission;
class Mireo_Cutscene;
class Mireo_ServerEntity_Trigger;

Mireo_ServerEntity_Trigger& Content_AddRingingBell( Content_Mission& x ); // triggered by each peal
void Content_AddSwingingBell( const Content_Mission& x, Mireo_Cutscene& xScene ); // one peal, from the scene's beginning on
void Content_AddSilentBell( Content_Mission& x );
