#pragma once

// The pictures that fill the screen, and the small ones that go with them.

class Content_Output;

void Content_WriteTitleScreens( Content_Output& xOutput );
void Content_WriteMenuScreens( Content_Output& xOutput );
void Content_WriteMissionScreens( Content_Output& xOutput );
