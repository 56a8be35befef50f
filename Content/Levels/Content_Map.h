#pragma once

// What the briefing screen shows of a level: a surveyor's map on paper, and the icons that are drawn on it.

class Content_Land;
class Content_Output;

void Content_WriteMap( Content_Output& xOutput, const Content_Land& xLand, int eMission ); // under that mission's name for it
void Content_WriteMapIcons( Content_Output& xOutput );
