#pragma once

// Everything in the sound bank that comes from people. The words are those of the game's texts, so that what is heard is what is
// shown.

#include "Sounds/Content_Voice.h"

#include <string_view>
#include <vector>

class Content_Output;

struct Content_SpokenSound
{
    const char* m_szName;
    uint32_t m_uID;
    float m_fPeak;
    float m_fRange; // metres at which it is no longer heard
    Content_Wave m_xWave;
    int m_iRate = CONTENT_SPEECH_RATE;
};

std::vector<Content_SpokenSound> Content_MakeSpokenSounds( Content_Output& xOutput );

// The sound of a text that a mission sends by radio; 0 for one that is only shown.
int Content_FindRadioSound( std::string_view szText );
