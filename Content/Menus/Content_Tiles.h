#pragma once

class Content_Output;

// The pieces that menus build their frames, bars and arrows from, and the icons of texts: one texture and its list of tiles.
void Content_WriteTiles( Content_Output& xOutput );
