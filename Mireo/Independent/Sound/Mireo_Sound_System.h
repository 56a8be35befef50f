#pragma once

#include <cstdint>

struct Mireo_Vector_3;

// Loaded sounds, the sounds that play, and their listeners.
class Mireo_Sound_System
{
public:
    // The handler tells the player that there is no sound device, and ends the program.
    static void SetDeviceFailedHandler( void ( *pfnHandler )() );
    static void Initialise();
    static void Shutdown();
    static void Reset();
    static void Update();
    static void PauseAllSounds();
    static void ResumeAllSounds();
    static void StopAllStreamingSounds();

    static int GetSoundIdFromHash( uint32_t uNameHash ); // 0 when no such sound is loaded

    static bool PlayOneShotSound( int iSoundID, float fVolume );

    // Without a position it is heard everywhere. A range of -1 is the sound's own.
    static bool PlayOneShot3DSound( int iSoundID, const Mireo_Vector_3* pxPosition, float fOuterRange, float fInnerRange,
                                    float fVolume, float fPitch );
};
