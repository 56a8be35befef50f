#pragma once

// The two levels that play in the village, the first mission and the first map for matches, and the maps of their ground.

class Content_Output;

void Content_WriteVillage( Content_Output& xOutput );
