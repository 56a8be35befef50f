#pragma once

// How game code starts sounds, and the short list of sounds that the AI can hear. A sound that isn't loaded plays nothing,
// without a report. "Plain" sounds have no position: they are a local player's own.

#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"
#include "Weapons/Tovak_Item_Type.h"

#include <span>

inline constexpr int TOVAK_SID_PISTOL_FIRE = 4005;
inline constexpr int TOVAK_SID_PISTOL_SILENCED_FIRE = 4006;
inline constexpr int TOVAK_SID_NOISE = 4100; // steps and impacts, as the AI hears them
inline constexpr int TOVAK_SID_DETONATION = 6100;

// Classes of loudness, as the AI hears it.
inline constexpr int TOVAK_LOUDNESS_SHOT = 4;
inline constexpr int TOVAK_LOUDNESS_BLAST = 5;

// Levels scale the ranges of each class.
inline constexpr int TOVAK_NUM_SOUND_RANGE_CLASSES = 4;
inline constexpr int TOVAK_SOUND_RANGE_WEAPONS = 2;
inline constexpr int TOVAK_SOUND_RANGE_BODIES = 3;

struct Tovak_SoundParams
{
    float m_fVolume = 1.0f;
    float m_fPitch = 1.0f;
    float m_fMinimumVolume = 0.0f; // however far away

    // -1: the sound's own.
    float m_fOuterRange = -1.0f;
    float m_fInnerRange = -1.0f;
    int m_iRangeClass = -1;

    int* m_piHandle = nullptr; // takes the handle of a sound that plays, which is then the caller's to destroy
    bool m_bLooping = false;
    bool m_bKeepsPitch = false; // also while time slows down
};

struct Tovak_AudibleSound
{
    float m_fTimeToLive = 0.0f; // seconds
    int m_iLoudness = 3;        // 0 to 5: how far the AI hears it
    uint32_t m_uSourceGUID = MIREO_GUID_UNREGISTERED;
    Mireo_Vector_3 m_xPosition = {};
    int m_eSoundID = 0;
};

class Tovak_Sound
{
public:
    static bool LoadSoundBank( unsigned int uLanguage );

    // ---- Playing ----

    static bool StartSound( int iHandle, float fVolume, float fPitch, float fMinimumVolume, bool bGiveUp, bool bLooping );
    static bool PlaySound( int iSoundID, float fVolume = 1.0f, float fPitch = 1.0f, bool bKeepsPitch = false );
    static bool PlaySoundAtPosition( int iSoundID, const Mireo_Vector_3& xPosition, const Tovak_SoundParams& xParams = {} );
    static bool PlayRandomSoundAtPosition( int iFirstID, int iLastID, const Mireo_Vector_3& xPosition, float fPitchVariation );
    static void PlaySoundFromTable( int iIndex, const Mireo_Vector_3& xPosition, bool bPlain );
    static void PlayWeaponHandlingSound( int iAction, Tovak_Item_Type eItemType, const Mireo_Vector_3& xPosition, int iVolumeStep,
                                         bool bPlain );
    static void PlayWeaponFireSound( int iSoundID, Tovak_Item_Type eItemType, const Mireo_Vector_3& xPosition, bool bLocalPlayer,
                                     bool bFirstPerson );
    static bool PlayPickupSound( Tovak_Item_Type eItemType );
    static bool PlayKnifeSound( int iFirstID, int iLastID, const Mireo_Vector_3& xPosition, uint32_t uPlayerGuid,
                                float fPitchVariation );
    static bool PlayInterfaceSound2001(); // for a menu whose focus moves
    static bool PlayInterfaceSound2002(); // and for a choice in it

    static void SetRangeScales( int iRangeClass, float fInnerScale, float fOuterScale );
    static void GetSoundRanges( int iSoundID, int iRangeClass, float fInnerOverride, float fOuterOverride, float& fInner,
                                float& fOuter );
    static void GetFireSoundVolumeAndPitch( int iSoundID, Tovak_Item_Type eItemType, bool bLocalPlayer, bool bFirstPerson,
                                            float& fVolume, float& fPitch );
    static constexpr bool IsRifleFireSound( int iSoundID ) { return iSoundID >= 4001 && iSoundID <= 4003; }

    // ---- What the AI hears: four sounds at a time, on the server ----

    static void ResetAudibleSounds();
    static void UpdateAudibleSounds();
    static bool ReportAudibleSound( const Tovak_AudibleSound& xSound ); // false when it isn't listened to, or the list is full
    static std::span<const Tovak_AudibleSound> GetAudibleSounds();
    static bool IsSoundAudibleToAI( int iSoundID );
    static constexpr int GetImpactNoiseSoundID( int /*iMaterialType*/ ) { return TOVAK_SID_NOISE; }
};
