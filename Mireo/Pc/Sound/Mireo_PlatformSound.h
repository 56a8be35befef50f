#pragma once

// What the sound system asks of this machine beyond the voices of Mireo_DirectSound: its units, its reverb presets, and four
// slots that each play the sound of a movie file. Slots are the sound system's to hand out, and are trusted. Main thread only.

#include "Sound/Mireo_Sound_System.h"

#include <string>

inline constexpr int MIREO_PC_MAX_CONCURRENT_SOUNDSTREAMS = 4;
inline constexpr int NUM_REVERB_TYPES = 7;

class Mireo_PlatformSound
{
public:
    static bool PlatformInitialise(); // false: there is no sound device
    static void PlatformShutdown();
    static void PlatformReset();
    static void PlatformUpdate(); // keeps the streams fed

    static void PlatformSetSoundVolumeAndPan( int iVoice, float fVolume, float fPan ); // 0 to 1; pan 0 is the left
    static void PlatformSetCategoryVolume( Mireo_Sound_Category eCategory, float fVolume );
    static void PlatformSetReverbType( int iType );

    static bool PlatformOpenStream( int iSlot, const char* szFile, Mireo_Sound_Category eCategory ); // paused, at full volume
    static void PlatformPlayStream( int iSlot, bool bLooping );
    static void PlatformStopStream( int iSlot ); // paused at its start
    static void PlatformPauseStream( int iSlot );
    static void PlatformResumeStream( int iSlot );
    static void PlatformCloseStream( int iSlot );
    static void PlatformSetStreamVolume( int iSlot, float fVolume );
    static bool PlatformHasStreamFinished( int iSlot );  // a loop never has
    static float PlatformGetStreamPosition( int iSlot ); // seconds
    static void PlatformSetStreamPosition( int iSlot, float fSeconds );
    static float PlatformGetStreamLength( int iSlot );

    // The stereo version of that file, if the game has one.
    static std::string PlatformGetStreamingBackgroundFileName( const std::string& xFile );

    struct StreamStatus
    {
        std::string m_xFile; // empty for a free slot
        float m_fVolume = 1.0f;
        bool m_bLooping = false, m_bPaused = true;
    };
    static const StreamStatus& GetStreamStatus( int iSlot );
};
