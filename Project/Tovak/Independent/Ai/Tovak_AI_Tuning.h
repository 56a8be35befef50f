#pragma once

// The numbers that make the soldiers what they are. Lengths are in metres. Only the AI's own source files include this.

namespace Tovak_AI_Tuning
{
// ---- Routes. A penalty of 1 doubles a step's length ----

inline constexpr float AVOIDED_WAYPOINT_PENALTY = 4.0f;
inline constexpr float EXPOSED_WAYPOINT_PENALTY = 0.5f;
inline constexpr float BLOCKED_LINK_PENALTY = 10.0f;
inline constexpr float BLOCKED_LINK_SECONDS = 10.0f;
}
