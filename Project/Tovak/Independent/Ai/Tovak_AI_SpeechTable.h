#pragma once

// The lines that can be said.

#include "Ai/Tovak_AI_Speech.h"

#include <span>

struct Tovak_AI_SpeechLine
{
    int m_iNumber;     // a Tovak_AI_SpeechEntry, or the number of a scripted line
    int m_iFirstSound; // the variants follow it
    int m_iVariants;
    int m_iSubtitle; // in the page TOVAK_SPOKEN_ID; -1: it has no words
    int m_iLoudness; // as the AI hears it

    // Seconds.
    float m_fLength;
    float m_fOwnRepeat; // until the same speaker says it again
    float m_fRepeat;    // until anybody does

    float m_fChance;
};

class Tovak_AI_SpeechTable
{
public:
    static constexpr size_t NUM_CALLS = 12;

    static std::span<const Tovak_AI_SpeechLine, NUM_CALLS> GetCalls();
    static const Tovak_AI_SpeechLine* FindScriptedLine( int iLine ); // null for none
    static bool IsSoundOf( Tovak_AI_SpeechEntry eEntry, int iSoundID );
};
