#pragma once

// White writing over the world would be lost on snow and sky. So its shadow lies on all sides of it, and furthest below to the
// right.

#include "Core/Mireo_Maths.h"

// The places of the shadow's copies, in units of its offset. They overlap, so they are drawn opaque, and before the writing.
inline constexpr Mireo_Vector_2 TOVAK_TEXT_SHADOWS[] = { { -0.5f, -0.5f }, { 0.5f, -0.5f }, { -0.5f, 0.5f }, { 1.0f, 1.0f } };
