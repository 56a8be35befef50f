#pragma once

// The vehicles as they stood when a route was last planned. Waypoints know nothing of them, so routes go round them by this.

#include "Core/Mireo_Maths.h"

namespace Tovak_AI_VehiclesInWay
{
void Note();
bool IsAnyBetween( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo ); // with room for a body on each side
}
