#pragma once

// What is seen of the village before the first mission starts, and the vane on its tower.

#include "Levels/Content_Mission.h"

inline constexpr const char* CONTENT_OPENING_SOUNDTRACK = "sounds\\cutscene\\m2e02.wav"; // its subtitles are always shown

// Gives its end, which comes too when it is skipped. The village hears its first shot in it.
Content_Mission::Event Content_AddOpening( Content_Mission& x, Content_Mission::Event xSecondShot );
void Content_AddVane( Content_Mission& x );

void Content_WriteOpeningSoundtrack( Content_Output& xOutput );
