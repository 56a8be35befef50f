#pragma once

// How game code starts sounds.

struct Mireo_Vector_3;

struct Tovak_SoundParams
{
    float m_fVolume = 1.0f;
    float m_fPitch = 1.0f;

    // -1: the sound's own.
    float m_fOuterRange = -1.0f;
    float m_fInnerRange = -1.0f;
    int m_iRangeClass = -1;
};

class Tovak_Sound
{
public:
    static bool PlaySoundAtPosition( int iSoundID, const Mireo_Vector_3& xPosition, const Tovak_SoundParams& xParams = {} );
};
