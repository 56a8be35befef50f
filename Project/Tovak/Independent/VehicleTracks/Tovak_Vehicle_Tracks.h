#pragma once

// The level's network of roads.

class Tovak_Vehicle_Tracks
{
public:
    static void FreeTrackData();
};
