#pragma once

// The mission's two cutscenes: what waits at the pass, and who comes over it in the end.

#include "Levels/Content_Mission.h"

Content_Mission::Event Content_AddPassOpening( Content_Mission& x );                                // gives its end
Content_Mission::Event Content_AddPassClosing( Content_Mission& x, Content_Mission::Event xStart ); // likewise

void Content_WritePassSoundtracks( Content_Output& xOutput );
