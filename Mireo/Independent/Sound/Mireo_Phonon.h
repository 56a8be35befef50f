#pragma once

// The sounds that a level has placed. A phonon holds a sound only while it is enabled and a listener is in its range, so a level
// may have many more than can play. They last from their chunk until Reset. Keep the GUID: destroying one moves another.

#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"

class Mireo_RecordCursor;

inline constexpr int MIREO_PHONON_CHUNK_MIN_VERSION = 4;
inline constexpr int MIREO_PHONON_CHUNK_VERSION = 9;

// What the level says. What an older chunk lacks stays as it is here.
struct Mireo_PhononSettings
{
    void Fields( Mireo_RecordCursor& xRecord, int iVersion );

    uint32_t m_uGuid = MIREO_GUID_UNREGISTERED; // that asks for the next free one
    int32_t m_eSoundID = 0;
    Mireo_Vector_3 m_xPosition = {};
    float m_fInnerRange = 1.0f, m_fOuterRange = 10.0f;
    Mireo_Vector_3 m_xInnerExtents = { 5, 5, 5 }, m_xOuterExtents = { 10, 10, 10 };
    Mireo_AABB m_xListenerBox = {};
    Mireo_Quat m_xOrientation = MIREO_IDENTITY_QUAT;
    float m_fMinInterval = 0.0f, m_fMaxInterval = 0.0f; // seconds of silence between two plays
    float m_fInitialDelay = 0.0f;
    float m_fMinVolume = 1.0f, m_fMaxVolume = 1.0f;
    float m_fMinPitch = 1.0f, m_fMaxPitch = 1.0f;

    bool m_bRepeat = false; // without an interval: a loop
    bool m_bPanning = true;
    bool m_bUseBoxRanges = false;
    bool m_bOcclusion = false;
    bool m_bStartEnabled = true;
    bool m_bUseListenerBox = false;
    bool m_bUseOrientation = false;
    bool m_bRestartInRange = false; // one that doesn't repeat plays again whenever a listener comes back
};

struct Mireo_PhononData : Mireo_PhononSettings
{
    float m_fAudibleRange = 0.0f;
    int m_iSoundHandle = MIREO_INVALID_HANDLE;
    float m_fTimer = 0.0f;  // seconds until the next play
    float m_fVolume = 1.0f; // of this play
    bool m_bEnabled = false;
};

class Mireo_Phonon
{
public:
    static void Reset();
    static void Update();
    static void DestroySounds(); // those in range come back with the next update

    static void AllocatePhonons( size_t uCount );
    static Mireo_PhononData* CreatePhonon( const Mireo_PhononSettings& xSettings ); // null when full, or the GUID is in use
    static void DestroyPhonon( Mireo_PhononData& xPhonon );
    static Mireo_PhononData* FindPhonon( uint32_t uGuid );
    static int GetNumberOfPhonons();

    static void Enable( Mireo_PhononData& xPhonon ) { xPhonon.m_bEnabled = true; }
    static void Disable( Mireo_PhononData& xPhonon ) { xPhonon.m_bEnabled = false; }
    static void Restart( Mireo_PhononData& xPhonon ); // enabled, and due at once
    static void Stop( Mireo_PhononData& xPhonon );
    static void SetPosition( Mireo_PhononData& xPhonon, const Mireo_Vector_3& xPosition );
    static bool IsPlaying( const Mireo_PhononData& xPhonon );

    static void SetVolumeScale( float fScale ); // of all, 0 to 1
};
