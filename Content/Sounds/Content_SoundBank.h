#pragma once

class Content_Output;

// The sounds that the game has loaded at all times, under the ids by which it plays them.
void Content_WriteSoundBank( Content_Output& xOutput );
