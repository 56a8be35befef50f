#pragma once

// The level's streamed ambience: one sound for everywhere, and local ones that take over in their boxes. The two that are loudest
// at the first camera play; sounds of the same file share a stream. From its chunk until Reset. The sound system updates it.

#include "Core/Mireo_Maths.h"

#include <string>
#include <vector>

struct Mireo_StreamingBackgroundSound
{
    float GetBoxFade( const Mireo_Vector_3& xPoint ) const; // 1 in the inner box, 0 outside the outer

    std::string m_xFile; // empty: it never plays
    float m_fVolume = 1.0f;
    Mireo_AABB m_xInnerBox = {}, m_xOuterBox = {};
};

struct Mireo_StreamingBackgroundSet
{
    std::string m_xGlobalFile; // may be empty
    float m_fGlobalVolume = 1.0f;
    std::vector<Mireo_StreamingBackgroundSound> m_axSounds;
};

class Mireo_StreamingBackgroundSound_System
{
public:
    static void Reset();
    static void Update();

    static void SetSounds( Mireo_StreamingBackgroundSet xSet );
    static bool HasSounds();

    static void SetVolumeScale( float fScale ); // of the global sound
    static void CloseSlots();                   // silence, until it chooses its streams again
};
