#pragma once

// The tables behind Mireo_Sound_System, shared by its source files. Others may look at them, and change nothing.

#include "Core/Mireo_HandleList.h"
#include "Core/Mireo_Maths.h"
#include "Sound/Mireo_DirectSound.h"
#include "Sound/Mireo_PlatformSound.h"

#include <array>
#include <unordered_map>

inline constexpr int MIREO_MAX_NUMBER_OF_ACTIVE_SOUNDS = 128;
inline constexpr int MIREO_MAX_VOICES_PER_SOUND = 6;

struct Mireo_LoadedSound : Mireo_LoadedSoundInfo
{
    int m_iDataOwner = MIREO_INVALID_HANDLE; // the loaded index whose wave it plays, unless that is its own
    uint32_t m_uNameHash = 0;
    bool m_bOfLevel = false;
};

// How a sound reaches the ears. This machine has no speakers behind the listener, so front and back sound alike.
struct Mireo_SoundMix
{
    static constexpr float CENTRE = 0.5f;

    float m_fVolume = 0.0f;
    float m_fPan = CENTRE; // 0 is the left
};

struct Mireo_ActiveSound
{
    static constexpr float OCCLUSION_NOT_SET_UP = -1.0f;

    bool HasVoice() const { return m_iPlayingSoundHandle != MIREO_INVALID_HANDLE; }
    bool IsPlaying() const { return HasVoice() && Mireo_DirectSound::IsSoundPlaying( m_iPlayingSoundHandle ); }

    int m_iPlayingSoundHandle = MIREO_INVALID_HANDLE; // its voice
    int m_eSoundID = MIREO_SID_NO_SOUND;
    int m_iLoadedSoundIndex = MIREO_INVALID_HANDLE;
    float m_fVolume = 1.0f; // both with the loaded sound's factor
    float m_fPitch = 1.0f;
    Mireo_SoundMix m_xMix; // as its voice was last told
    int m_iSilentFrames = 0;
    int m_iHardPanCamera = 0;

    bool m_bLooping = false;
    bool m_bPaused = false;
    bool m_bFinishedWith = false;
    bool m_bKeepsPitch = false;
    bool m_bUse3dVol = false;
    bool m_bPanning = true;
    bool m_bOcclusion = false;
    bool m_bUseHardPan = false;
    bool m_bUseBoxRanges = false;
    bool m_bUseListenerBox = false;
    bool m_bUseOrientation = false;

    Mireo_Vector_3 m_xPosition = {};
    float m_fInnerRange = 0.0f, m_fOuterRange = 0.0f;
    Mireo_Vector_3 m_xInnerExtents = {}, m_xOuterExtents = {};
    Mireo_Quat m_xInverseOrientation = MIREO_IDENTITY_QUAT;
    Mireo_AABB m_xListenerBox = {};
    float m_fMinimumVolume = 0.0f;
    int m_iOcclusionModule = -1;
    std::array<float, MIREO_SOUND_MAX_SPLIT_SCREENS> m_afOcclusionFactor = {}; // for each listener
};

struct Mireo_SoundListener
{
    Mireo_Vector_3 m_xPosition = {};
    float m_fYaw = 0.0f;
};

struct Mireo_Sound_State
{
    // ---- Mireo_Sound_System.cpp ----

    Mireo_ActiveSound* FindSound( int iHandle ); // null, with a report, unless it is in use
    const Mireo_LoadedSoundInfo& GetInfo( const Mireo_ActiveSound& xSound ) const
    {
        return m_axLoaded[xSound.m_iLoadedSoundIndex];
    }
    bool StartVoice( Mireo_ActiveSound& xSound, const Mireo_SoundMix& xMix );
    void ReleaseVoice( Mireo_ActiveSound& xSound );
    static void ApplyMix( Mireo_ActiveSound& xSound, const Mireo_SoundMix& xMix );

    // ---- Mireo_Sound_System_3D.cpp ----

    void UpdateListenersFromCameras();
    void UpdateReverbFromModules() const;
    void Update3DSound( Mireo_ActiveSound& xSound );
    Mireo_SoundMix CalculateMix( Mireo_ActiveSound& xSound ) const; // also moves its occlusion on by a frame
    std::span<const Mireo_SoundListener> GetListeners() const { return std::span( m_axListeners ).first( m_iNumSplitScreens ); }

    std::array<Mireo_LoadedSound, MIREO_MAX_NUMBER_OF_LOADED_SOUNDS> m_axLoaded;
    std::array<uint8_t, MIREO_MAX_NUMBER_OF_LOADED_SOUNDS> m_aucVoicesOfLoaded = {};
    Mireo_HandleList m_xLoadedIndices{ MIREO_MAX_NUMBER_OF_LOADED_SOUNDS };
    std::unordered_map<int, int> m_xLoadedIndexOfID;
    std::unordered_map<uint32_t, int> m_xIDOfNameHash;
    bool m_bRecordLevelSounds = false;

    std::array<Mireo_ActiveSound, MIREO_MAX_NUMBER_OF_ACTIVE_SOUNDS> m_axActive;
    Mireo_TrackingHandleList m_xHandles{ MIREO_MAX_NUMBER_OF_ACTIVE_SOUNDS };
    Mireo_HandleList m_xVoices{ MIREO_DIRECTX_MAX_NUMBER_OF_ACTIVE_SOUNDS };
    int m_iRefusedPlays = 0; // for want of a handle or a voice

    Mireo_TrackingHandleList m_xStreams{ MIREO_PC_MAX_CONCURRENT_SOUNDSTREAMS };
    std::array<bool, MIREO_PC_MAX_CONCURRENT_SOUNDSTREAMS> m_abStreamPlaying = {};

    std::array<Mireo_SoundListener, MIREO_SOUND_MAX_SPLIT_SCREENS> m_axListeners;
    int m_iNumSplitScreens = 0;
    bool m_bUseAutomaticSoundCentre = true;

    std::array<float, 2> m_afCategoryVolume = { 1.0f, 1.0f };
    float m_fGlobalPitch = 1.0f;
    bool m_bPitchFollowsGameSpeed = true;
    Mireo_Sound_OutputType m_eSoundOutputType = SoundOutputStereo;
    int m_iReverbType = 0;
};

extern Mireo_Sound_State g_xSoundState;
