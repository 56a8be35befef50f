#pragma once

// People's voices: a synthesiser reads the words, and then they are shouted, told, or sent by radio. Any thread may call.

#include "Toolkit/Content_Wave.h"

#include <string>

inline constexpr int CONTENT_SPEECH_RATE = 16000; // samples a second: the synthesiser gives no more

struct Content_Speaker
{
    enum Model
    {
        SCOT,
        AMERICAN, // keeps to his own pitch, 100 Hz times the throat
    };

    Model m_eModel;
    float m_fThroat;                   // 1 as recorded; above that a smaller man
    float m_fStretch;                  // above 1 he takes more time
    float m_fPitch = 0, m_fMelody = 0; // hertz: its middle, and how far he leaves it
};

// Four whom one can tell apart; a soldier keeps his voice.
inline constexpr Content_Speaker CONTENT_SOLDIER_VOICES[] = { { Content_Speaker::SCOT, 1, 1.15f, 190, 40 },
                                                              { Content_Speaker::SCOT, 0.9f, 1.15f, 140, 25 },
                                                              { Content_Speaker::AMERICAN, 1.2f, 1.1f },
                                                              { Content_Speaker::AMERICAN, 1.02f, 1.05f } };
inline constexpr Content_Speaker CONTENT_NARRATOR_VOICE = { Content_Speaker::AMERICAN, 1, 1.08f };
inline constexpr Content_Speaker CONTENT_SCOUT_VOICE = { Content_Speaker::AMERICAN, 1.1f, 1.12f }; // he watches from afar
inline constexpr Content_Speaker CONTENT_PLAYER_VOICE = { Content_Speaker::SCOT, 0.94f, 1.05f, 125, 18 };

Content_Wave Content_Speak( const Content_Speaker& xSpeaker, const std::string& xWords ); // as read from a page
Content_Wave Content_CallOut( const Content_Speaker& xSpeaker, const std::string& xWords ); // across a square: short lines
Content_Wave Content_Narrate( const std::string& xWords );
Content_Wave Content_SpeakByRadio( const Content_Speaker& xSpeaker, const std::string& xWords, uint32_t uSeed );

// His voice sinks to that share of its pitch as the breath goes.
Content_Wave Content_MakeCry( const Content_Speaker& xSpeaker, const std::string& xSound, float fLastPitch );
// It swells and dies away.
Content_Wave Content_MakeBreath( uint32_t uSeed, float fSeconds, float fPitch, float fSwells, float fDies );
