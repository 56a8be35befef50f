#pragma once

#include <cstdint>
#include <span>

struct Mireo_AABB;
struct Mireo_Matrix_3x3;
struct Mireo_Quat;
struct Mireo_Vector_3;

inline constexpr int MIREO_SID_NO_SOUND = 0;
inline constexpr int MIREO_SOUND_MAX_SPLIT_SCREENS = 4;
inline constexpr float MIREO_SOUND_OWN_RANGE = -1.0f;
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

enum Mireo_Sound_OutputType : int
{
    SoundOutputStereo,
    SoundOutputMono // every pan is the centre
};

// Set before Mireo_Core::Initialise.
struct Mireo_ProjectSoundHooks
{
    bool ( *m_pfnLoadSoundBank )() = nullptr;
};

// Loaded sounds, the sounds that play, and their listeners. A sound that plays is named by a handle; MIREO_INVALID_HANDLE is
// none, which a create gives for an unknown id or a full table. Ranges are metres: full volume within the inner, silence beyond
// the outer, and MIREO_SOUND_OWN_RANGE for that of the loaded sound. Main thread only.
class Mireo_Sound_System
{
public:
    // The handler tells the player that there is no sound device, and ends the program.
    static void SetDeviceFailedHandler( void ( *pfnHandler )() );
    static void Initialise();
    static void Shutdown();
    static void Reset();
    static void Update();
    static void ReleaseFinishedSounds();

    // ---- All sounds ----

    static void PauseAllSounds();
    static void ResumeAllSounds();
    static void SetCategoryVolume( Mireo_Sound_Category eCategory, float fVolume ); // 0 to 1
    static float GetCategoryVolume( Mireo_Sound_Category eCategory );
    static void SetGlobalPitch( bool bFollowGameSpeed, float fPitch );
    static void SetSoundOutputType( Mireo_Sound_OutputType eType );
    static void SetReverbType( int iType );

    // ---- Loaded sounds ----

    static bool LoadSound( std::span<const uint8_t> aucWaveFile, int iSoundID, uint32_t uNameHash );
    static void MapSound( int iNewID, int iExistingID );
    static int RegisterSound( int iSoundID ); // without data, which LoadSoundData brings
    static bool LoadSoundData( int iSoundID );
    static bool RemapSound( int iExistingID, int iNewID );
    static bool UnloadSound( int iSoundID );
    static bool IsSoundLoaded( int iSoundID );
    static Mireo_LoadedSoundInfo* GetLoadedSoundById( int iSoundID ); // null when no such sound is loaded
    static Mireo_LoadedSoundInfo* GetLoadedSound( int iLoadedIndex ); // for lists of all there are; null for MIREO_INVALID_HANDLE
    static int GetSoundIdFromHash( uint32_t uNameHash );              // 0 when no such sound is loaded

    // ---- Sounds that play ----

    static int CreateSound( int iSoundID ); // plays nothing yet
    static int Create3DSound( int iSoundID, const Mireo_Vector_3& xPosition, float fOuterRange, float fInnerRange,
                              bool bOccluded );
    static bool PlaySound( int iHandle, bool bLooping ); // true also for a loop that is out of hearing
    static void FinishedWithSound( int& iHandle );       // it goes when it has ended
    static void DestroySound( int& iHandle );            // at once
    static void PauseSound( int iHandle );
    static void ResumeSound( int iHandle );
    static void SetSoundVolume( int iHandle, float fVolume );
    static void SetSoundPitch( int iHandle, float fPitch );
    static void KeepSoundPitch( int iHandle ); // also while time slows down
    static void SetSoundHardPan( int iHandle, int iCamera );
    static bool IsSoundPlaying( int iHandle ); // a paused one plays
    static int GetSoundId( int iHandle );

    // Without a position it is heard everywhere.
    static bool PlayOneShotSound( int iSoundID, float fVolume );
    static bool PlayOneShot3DSound( int iSoundID, const Mireo_Vector_3* pxPosition, float fOuterRange, float fInnerRange,
                                    float fVolume, float fPitch );
    static int PlayLooping3DSound( int iSoundID, const Mireo_Vector_3* pxPosition, float fOuterRange, float fInnerRange );

    // ---- Places. The position comes first ----

    static void SetSoundPosition( int iHandle, const Mireo_Vector_3& xPosition );
    static void SetSoundRanges( int iHandle, float fInnerRange, float fOuterRange );
    static bool SetSoundOcclusion( int iHandle, bool bOn );
    static void SetSoundBoxRanges( int iHandle, const Mireo_Vector_3& xInnerExtents, const Mireo_Vector_3& xOuterExtents );
    static void SetSoundUseBoxRanges( int iHandle, bool bOn );
    static void SetSoundPanning( int iHandle, bool bOn );
    static void SetSoundListenerBox( int iHandle, const Mireo_AABB& xBox );
    static void SetSoundUseListenerBox( int iHandle, bool bOn );
    static void SetSoundOrientation( int iHandle, const Mireo_Quat& xOrientation );
    static void SetSoundUseOrientation( int iHandle, bool bOn );
    static void SetSoundMinimumVolume( int iHandle, float fVolume );

    // ---- Listeners: the active cameras, unless that is switched off ----

    static void SetUseAutomaticSoundCentre( bool bOn );
    static void SetNumberOfListeners( int iCount );
    static void SetListener( int iIndex, const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation );
    static float GetNearestListenerFactor( const Mireo_Vector_3& xPosition, float fRange ); // 1 at him, 0 from that range on

    // ---- Streams: four at a time, with handles of their own ----

    static int CreateStreamingSound( const char* szFile, Mireo_Sound_Category eCategory ); // opens paused
    static void PlayStreamingSound( int iStream, bool bLooping );
    static void StopStreamingSound( int iStream );
    static void DestroyStreamingSound( int iStream );
    static bool IsStreamingSoundPlaying( int iStream );
    static void PlatformPauseStream( int iStream );
    static void PlatformResumeStream( int iStream );
    static void PlatformSetStreamVolume( int iStream, float fVolume );
    static bool PlatformIsStreamReady( int iStream );
    static bool PlatformHasStreamFinished( int iStream );
    static float PlatformGetStreamPosition( int iStream ); // seconds
    static void PlatformSetStreamPosition( int iStream, float fSeconds );
    static float PlatformGetStreamLength( int iStream );
    static void StopAllStreamingSounds();

    static inline Mireo_ProjectSoundHooks s_xProjectHooks;
    static inline bool s_bAmbientSoundsSuppressed = false;
    // Hears of every create that names no loaded sound.
    static inline void ( *s_pfnUnknownSoundObserver )( int iSoundID ) = nullptr;
};
