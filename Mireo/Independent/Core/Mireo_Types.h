#pragma once

// The few types and constants that every module speaks in.

#include <cstddef>
#include <cstdint>

// One unit of shown text; literals are written u"...". The C library's wide functions don't fit it.
using Mireo_UnicodeChar = char16_t;

inline constexpr int MIREO_INVALID_HANDLE = -1;
inline constexpr int MIREO_TEXTURE_NONE = -1;
inline constexpr int MIREO_MATERIAL_NONE = -1;
inline constexpr uint32_t MIREO_GUID_UNREGISTERED = 999; // no entity, no player
