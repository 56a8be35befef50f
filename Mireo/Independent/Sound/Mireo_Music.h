#pragma once

#include <cstdint>

// The piece of music that is playing. Fade times are seconds.
class Mireo_Music
{
public:
    static void Play( uint32_t uTrack, bool bLooping, float fFadeTime );
    static void Stop( float fFadeTime );
    static void Pause( bool bAtOnce );
    static void Resume( bool bAtOnce );
    static uint32_t GetCurrentTrack(); // 0 for none
};
