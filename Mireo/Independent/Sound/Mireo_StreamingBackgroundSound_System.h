#pragma once

// The level's streamed ambience.

class Mireo_StreamingBackgroundSound_System
{
public:
    static void SetVolumeScale( float fScale );
    static void CloseSlots(); // silence, until it chooses its streams again
};
