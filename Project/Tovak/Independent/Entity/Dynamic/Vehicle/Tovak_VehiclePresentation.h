#pragma once

// How each kind of vehicle sounds and smokes. An id of 0 is none.

#include "Animation/Tovak_Vehicle_Type.h"

#include <array>

enum Tovak_EngineSound
{
    TOVAK_ENGINE_IDLE,
    TOVAK_ENGINE_IDLE_FAR,
    TOVAK_ENGINE_DRIVE,
    TOVAK_ENGINE_DRIVE_FAR,
    TOVAK_ENGINE_TRACK,
    TOVAK_NUM_ENGINE_SOUNDS
};

struct Tovak_VehiclePresentation
{
    using Choice = std::array<int, 3>; // of templates of explosions; one is drawn

    static const Tovak_VehiclePresentation& Get( Tovak_Vehicle_Class eKind );

    std::array<int, TOVAK_NUM_ENGINE_SOUNDS> m_aiSounds;
    float m_fDriveRange, m_fFarRange; // metres
    float m_fIdleRangeShare;          // of both
    float m_fBaseVolume, m_fVolumePerSpeed, m_fMaxVolume;
    float m_fPitch, m_fPitchPerSpeed;
    uint32_t m_uTrail, m_uExhaust; // templates of generators
    Choice m_aiDeath, m_aiBurning;
};
