#pragma once

#include <cstdint>

// The piece of music that is playing. Fade times are seconds.
class Mireo_Music
{
public:
    static void Play( uint32_t uTrack, bool bLooping, float fFadeTime );
    static void Stop( float fFadeTime );
    static uint32_t GetCurrentTrack(); // 0 for none
};
