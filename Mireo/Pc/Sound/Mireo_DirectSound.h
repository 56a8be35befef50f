#pragma once

// The wave data of the loaded sounds, and the voices that play them. A replaceable sound stays in its file until it is asked for.
// It knows no sound ids and no places: loaded indices and voices are the sound system's to hand out, and are trusted. Volumes and
// pans are hundredths of a decibel. Main thread only.

#include <cstdint>
#include <span>

inline constexpr int MIREO_DIRECTX_MAX_NUMBER_OF_ACTIVE_SOUNDS = 100;

class Mireo_DirectSound
{
public:
    static bool Initialise(); // false: there is no sound device
    static void Shutdown();
    static void SetMasterVolume( int iVolume ); // added to that of every voice

    // Kept, but never heard: no voice has an effect.
    struct Reverb
    {
        float m_fInGain, m_fMix; // decibels
        float m_fTime;           // milliseconds
        float m_fHighFrequencyRatio;
    };
    static void SetReverb( float fDelayTime, float fMix );
    static const Reverb& GetReverb();

    // ---- Loaded sounds ----

    static bool LoadSound( std::span<const uint8_t> aucWaveFile, int iLoaded );
    static void FreeSoundData( int iLoaded ); // voices that play it go on
    static bool HasSoundData( int iLoaded );

    static bool InitialiseReplaceableSounds( const char* szFileName ); // the file of those that are set from now on
    static bool SetReplaceableSound( int iSoundID, uint32_t uByteOffset, uint32_t uByteSize );
    static bool LoadReplaceableSound( int iLoaded );
    static bool ReplaceSound( int iExistingLoaded, int iNewLoaded );
    static void FreeReplaceableSounds();

    // ---- Voices. One stands still while it is paused or its pitch is 0, and counts as playing meanwhile ----

    static bool CreateSound( int iLoaded, int iVoice ); // false when the data is not in memory
    static void DestroySound( int iVoice );
    static void PlaySound( int iVoice, bool bLooping );
    static void PauseSound( int iVoice );
    static void ResumeSound( int iVoice );
    static bool IsSoundPlaying( int iVoice );
    static void SetSoundVolume( int iVoice, int iVolume );
    static void SetSoundPan( int iVoice, int iPan );
    static void SetSoundPitch( int iVoice, float fPitch );
};
