#pragma once

// What the matches of a level need besides their starts. Votes and rotations can bring any mode to any of them, so each has all
// of it.

#include "Entity/Event/Volume/Tovak_ServerEntity_MultiplayerVolume.h"
#include "Levels/Content_Mission.h"

using Content_Zone = Tovak_ServerEntity_MultiplayerVolume;

// Nobody enters the game there, but those who wait for it look from there.
void Content_AddViewpoint( Content_Mission& x, const Content_Spot& xSpot, float fHeading );

void Content_AddZone( Content_Mission& x, int iKind, const Content_Rectangle& xArea ); // Content_Zone::KIND_...

void Content_AddMatchCrate( Content_Mission& x, const Content_Spot& xSpot );

// He stands still, in a zone that his guards had better keep out of.
void Content_AddTarget( Content_Mission& x, const char* szName, const Content_Spot& xSpot, float fHeading );
