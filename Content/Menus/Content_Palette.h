#pragma once

// The colours that menus, icons and posters have in common.

#include "Toolkit/Content_Colour.h"

inline constexpr Content_Colour CONTENT_INK = Content_Rgb( 0x0B1014 );
inline constexpr Content_Colour CONTENT_PAPER = Content_Rgb( 0xEFE4C8 );
inline constexpr Content_Colour CONTENT_BRASS = Content_Rgb( 0xC2A064 );
inline constexpr Content_Colour CONTENT_LAMPLIGHT = Content_Rgb( 0xFFB85C );
inline constexpr Content_Colour CONTENT_RUST = Content_Rgb( 0xC8503A );
inline constexpr Content_Colour CONTENT_MOSS = Content_Rgb( 0x93B06E );
inline constexpr Content_Colour CONTENT_STEEL = Content_Rgb( 0x9DB2C2 );

// What the program fills its frames and bars with; their borders go on in it.
inline constexpr Content_Colour CONTENT_PANEL = Content_Grey( 0, 0xAF / 255.0f );
