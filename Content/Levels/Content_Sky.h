#pragma once

// The six faces of the sky box: the sky over the valley, with hills behind one another as on the posters.

#include <string>

class Content_Output;
struct Content_Air;

inline constexpr int CONTENT_SKY_FACES = 6;

std::string Content_GetSkyTexture( const Content_Air& xAir, int iFace );
void Content_WriteSky( Content_Output& xOutput, const Content_Air& xAir );
