#pragma once

// A movement as a function of time, and the animation record that is made of it.

#include "Animation/Mireo_HierarchyAnim.h"
#include "People/Content_Pose.h"

#include <functional>

namespace Content_People
{
// The bones that a motion drives, as bits.
enum Layer : uint32_t
{
    LAYER_EYELIDS = 1 << EYELIDS,
    LAYER_FACE = 1 << BROWS | 1 << JAW,
    LAYER_UPPER_BODY = ( ( 1 << BROWS ) - ( 1 << WAIST ) ) | ( ( 1 << LEFT_THIGH ) - ( 1 << LEFT_COLLAR ) ),
    LAYER_BODY = ( ( 1 << BROWS ) - 1 ) | ( ( 1 << NUMBER_OF_BONES ) - ( 1 << LEFT_COLLAR ) ),
};

// What is heard of a motion, as the bits of its markers. Which sound that is goes by the weapon in his hands.
enum Noise : uint32_t
{
    NOISE_LEFT_STEP = 1 << 0,
    NOISE_RIGHT_STEP = 1 << 1,
    NOISE_KNIFE = 1 << 2,                   // a stab looks like a shot of the pistol
    NOISE_FIRST_CHANGE_OF_POSTURE = 1 << 6, // of six: from standing down to kneeling and lying, from kneeling, from lying
    NOISE_BOLT = 1 << 12,
    NOISE_RELOAD = 1 << 13,
    NOISE_GRIP = 1 << 14,
    NOISE_LIFT = 1 << 15,
    NOISE_RUMMAGE = 1 << 16,
    NOISE_FALL = 1 << 17,
    NOISE_PLANT = 1 << 18,
};

struct Motion
{
    Motion( float fSeconds, std::function<Pose( float )> fnPose ) : m_fSeconds( fSeconds ), m_fnPose( std::move( fnPose ) ) {}
    Motion( float fSeconds, std::vector<KeyPose> axKeys );

    Motion Reversed() const;
    Motion Heard( uint32_t uNoise, float fTime ) const; // also that

    float m_fSeconds;
    std::function<Pose( float )> m_fnPose; // for times from 0 to 1
    float m_fSpeed = 0;                    // metres a second over the ground
    uint32_t m_uBones = LAYER_BODY;
    std::vector<Mireo_AnimMarker> m_axMarkers;
};

Mireo_HierarchyAnim Record( const char* szName, const Motion& xMotion );
}
