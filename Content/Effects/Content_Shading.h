#pragma once

class Content_Output;

// The textures that the program loads at start-up for its lighting: two ramps, a round shadow, and the falloff of point lights.
void Content_WriteShading( Content_Output& xOutput );
