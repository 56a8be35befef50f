#pragma once

// The vehicles as they stood when a route was last planned. Waypoints know nothing of them, so routes go round them by this.

#include "Core/Mireo_Maths.h"

#include <optional>

namespace Tovak_AI_VehiclesInWay
{
void Note();
bool IsAnyBetween( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo ); // with room for a body on each side
bool IsAnyAt( const Mireo_Vector_3& xPoint );

// The corner by which a walker gets round the vehicle between the two; none if there is no vehicle, or no corner to walk to.
std::optional<Mireo_Vector_3> FindCorner( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo );
}
