#pragma once

// The wave data of the loaded sounds, and the voices that play them. A replaceable sound stays in its file until it is asked for.

#include <cstdint>

class Mireo_DirectSound
{
public:
    static bool InitialiseReplaceableSounds( const char* szFileName );
    static bool SetReplaceableSound( int iSoundID, uint32_t uByteOffset, uint32_t uByteSize );
};
