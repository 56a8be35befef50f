#pragma once

// Everything in the sound bank that comes from people. The words are those of the game's texts, so that what is heard is what is
// shown.

#include "Toolkit/Content_Wave.h"

#include <string>
#include <vector>

class Content_Output;

struct Content_SpokenSound
{
    const char* m_szName;
    uint32_t m_uID;
    float m_fPeak;
    float m_fRange; // metres at which it is no longer heard
    Content_Wave m_xWave;
};

std::vector<Content_SpokenSound> Content_MakeSpokenSounds( Content_Output& xOutput );
