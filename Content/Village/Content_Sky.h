#pragma once

// The six faces of the sky box: the morning sky over the valley, with hills behind one another as on the posters.

#include <string>

class Content_Output;

inline constexpr int CONTENT_SKY_FACES = 6;

std::string Content_GetSkyTexture( int iFace );
void Content_WriteSky( Content_Output& xOutput );
