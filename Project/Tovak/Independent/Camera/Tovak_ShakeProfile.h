#pragma once

// How hard, how fast and how long a hit or a blast of some strength shakes a camera.
struct Tovak_ShakeProfile
{
    static const Tovak_ShakeProfile& Get( int iStrength ); // 1 to 6; any other doesn't shake

    float m_fAmplitude; // radians
    float m_fFrequency; // radians a second
    float m_fDamping;   // per second
};
