#pragma once

// The smoke that hangs in the level's smoke volumes.

#include <cstdint>

class Tovak_SFX_Env_Smoke
{
public:
    static void SetVolumeStrength( uint32_t uVolumeID, float fStrength ); // of the first with that id, from 0 to 1
};
