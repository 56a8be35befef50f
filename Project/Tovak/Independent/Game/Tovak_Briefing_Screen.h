#pragma once

// The briefing before a mission, and the map during it.

class Tovak_Briefing_Screen
{
public:
    static void Finish(); // its owner then closes it
};
