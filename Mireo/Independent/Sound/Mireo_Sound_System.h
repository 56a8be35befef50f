#pragma once

#include <cstdint>
#include <span>

struct Mireo_Vector_3;

inline constexpr uint32_t MIREO_MAX_NUMBER_OF_LOADED_SOUNDS = 768;

struct Mireo_LoadedSoundInfo
{
    float m_fDefaultPitch = 1.0f;
    float m_fDefaultVolume = 1.0f;
    float m_fDefaultInnerRange = 1.0f;
    float m_fDefaultOuterRange = 10.0f;
};

enum Mireo_Sound_Category : int
{
    MIREO_SOUND_CATEGORY_MASTER, // scales all that is heard
    MIREO_SOUND_CATEGORY_MUSIC
};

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
    static void SetCategoryVolume( Mireo_Sound_Category eCategory, float fVolume ); // 0 to 1
    static void StopAllStreamingSounds();

    static bool LoadSound( std::span<const uint8_t> aucWaveFile, int iSoundID, uint32_t uNameHash );
    static void MapSound( int iNewID, int iExistingID );
    static Mireo_LoadedSoundInfo* GetLoadedSoundById( int iSoundID ); // null when no such sound is loaded
    static int GetSoundIdFromHash( uint32_t uNameHash );              // 0 when no such sound is loaded

    // A sound that plays, by its handle; MIREO_INVALID_HANDLE when there is none.
    static int Create3DSound( int iSoundID, const Mireo_Vector_3& xPosition, float fOuterRange, float fInnerRange,
                              bool bOccluded );
    static void SetSoundPitch( int iHandle, float fPitch );
    static bool PlaySound( int iHandle, bool bLooping );
    static void FinishedWithSound( int& iHandle ); // it goes when it has ended

    static bool PlayOneShotSound( int iSoundID, float fVolume );

    // Without a position it is heard everywhere. A range of -1 is the sound's own.
    static bool PlayOneShot3DSound( int iSoundID, const Mireo_Vector_3* pxPosition, float fOuterRange, float fInnerRange,
                                    float fVolume, float fPitch );
};
