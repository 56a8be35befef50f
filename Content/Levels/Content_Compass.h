#pragma once

// Where the compass points for an objective, when the straight way there can't be walked: the objective has several places, of
// which one is shown at a time.

#include "Levels/Content_Mission.h"

#include <span>
#include <vector>

namespace Content_Compass
{
using Event = Content_Mission::Event;
using Places = std::vector<const Tovak_ServerEntity_Event_Game*>; // the objective itself, and the others

// From where the player is to where the compass leads him then. That lies well beyond where the next place is shown, or the
// pointer would blink.
struct Leg
{
    Content_Rectangle m_xFrom;
    float m_fBottom, m_fTop;
    Content_Spot m_xTo;
};

// The same objective elsewhere.
Tovak_ServerEntity_Event_Game& AddPlace( Content_Mission& x, const Tovak_ServerEntity_Event_Game& xObjective,
                                         const Content_Spot& xSpot, bool bShown );

// The same, wherever a man, a vehicle or the first of a team goes who still fights.
Tovak_ServerEntity_Event_Game& AddPlaceOf( Content_Mission& x, const Tovak_ServerEntity_Event_Game& xObjective,
                                           const Mireo_ServerEntity& xQuarry );

void ShowOnly( Content_Mission& x, Event xWhen, const Places& apxPlaces, const Tovak_ServerEntity_Event_Game* pxShown );

// Adds the places to which the legs lead. Before the objective is completed or fails, it must be shown itself.
void Lead( Content_Mission& x, Places& apxPlaces, std::span<const Leg> axLegs, Event xBegins,
           std::initializer_list<Event> axEnds );
}
