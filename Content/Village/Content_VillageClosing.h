#pragma once

#include "Levels/Content_Mission.h"

class Content_Output;

// The bell over an empty street, and the marksman on his way. Gives its end, which comes too when it is skipped.
Content_Mission::Event Content_AddVillageClosing( Content_Mission& x, Content_Mission::Event xStart );
void Content_WriteVillageClosingSoundtrack( Content_Output& xOutput );
