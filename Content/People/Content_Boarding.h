#pragma once

// Getting in and out of vehicles. The game stands a man beside his door, and his motion takes him from there to the seat or back.

#include "People/Content_Motion.h"

#include <optional>

namespace Content_People
{
// Nothing for a name that is no such motion's.
std::optional<Motion> ClimbInOrOut( std::string_view xName );
}
