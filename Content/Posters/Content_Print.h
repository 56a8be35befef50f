#pragma once

// The lettering of posters and films. Places are the middle of a base line.

#include "Toolkit/Content_Image.h"

#include <string_view>

// The game's name over a rule; fSize is the height of its letters' em.
void Content_PrintTitle( Content_Image& xImage, Mireo_Vector_2 xPlace, float fSize );

// Widely spaced capitals.
void Content_PrintHeading( Content_Image& xImage, std::u16string_view wszText, Mireo_Vector_2 xPlace, float fSize );

void Content_PrintLine( Content_Image& xImage, std::u16string_view wszText, Mireo_Vector_2 xPlace, float fSize,
                        float fOpacity = 1 );
