#pragma once

// The level's streamed ambience.

class Mireo_StreamingBackgroundSound_System
{
public:
    static void SetVolumeScale( float fScale );
};
