#pragma once

// The lines that can be said.

#include "Ai/Tovak_AI_Speech.h"

#include <span>

struct Tovak_AI_SpeechLine
{
    int m_iNumber;     // a Tovak_AI_SpeechEntry, or the number of a scripted line
    int m_iFirstSound; // by each voice; then the next wording
    int m_iVoices;
    int m_iFirstSubtitle; // by wording, in the page TOVAK_SPOKEN_ID; -1: it has no words
    int m_iWordings;
    int m_iLoudness; // as the AI hears it

    // Seconds.
    float m_fLength;
    float m_fOwnRepeat; // until the same speaker says it again
    float m_fRepeat;    // until anybody does

    float m_fChance;

    constexpr int CountSounds() const { return m_iVoices * m_iWordings; }
};

class Tovak_AI_SpeechTable
{
public:
    static constexpr size_t NUM_CALLS = 12;

    static std::span<const Tovak_AI_SpeechLine, NUM_CALLS> GetCalls();
    static std::span<const Tovak_AI_SpeechLine> GetScriptedLines();
    static const Tovak_AI_SpeechLine* FindScriptedLine( int iLine ); // null for none
    static bool IsSoundOf( Tovak_AI_SpeechEntry eEntry, int iSoundID );
};
