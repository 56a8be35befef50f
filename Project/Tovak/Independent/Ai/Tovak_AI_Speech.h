#pragma once

// What soldiers call out, and the lines that levels and hostage orders make people say. A few lines play at a time, one for each
// speaker; a line that can't be said now is dropped. Server only, but for the last three functions.

#include <cstdint>

struct Mireo_Vector_3;
struct Tovak_Message_Speech;

enum Tovak_AI_SpeechEntry : int32_t
{
    TOVAK_SPEECH_WOUNDED = 0,
    TOVAK_SPEECH_ENEMY_SEEN = 1,
    TOVAK_SPEECH_NOISE_HEARD = 2,
    TOVAK_SPEECH_LOST_HIM = 3,
    TOVAK_SPEECH_TAKING_COVER = 4,
    TOVAK_SPEECH_RELOADING = 5,
    TOVAK_SPEECH_GRENADE = 6,
    TOVAK_SPEECH_CORPSE_FOUND = 7,
    TOVAK_SPEECH_ALL_CLEAR = 8,
    TOVAK_SPEECH_HIT_BY_FRIEND = 13,
    TOVAK_SPEECH_DYING = 35,
    TOVAK_SPEECH_KILLED_ENEMY = 61,
};

enum Tovak_AI_ScriptedLine : int32_t
{
    TOVAK_LINE_ORDER_NOBODY_NEAR, // the player, to a hostage who waits
    TOVAK_LINE_ORDER_GIVEN,
    TOVAK_LINE_SECOND_ORDER_NOBODY_NEAR, // and to one who follows
    TOVAK_LINE_SECOND_ORDER_GIVEN,
    TOVAK_LINE_TAKEN_ALONG,
    TOVAK_LINE_FIRST_OF_LEVELS
};

class Tovak_AI_Speech
{
public:
    static void ResetCounters();
    static void Reset(); // silence, and fresh repeat timers
    static void End();

    static void Update();

    static void Say( Tovak_AI_SpeechEntry eEntry, uint32_t uSpeakerGuid ); // if its chance and its repeat times allow it
    static void SayScripted( int iLine, uint32_t uSpeakerGuid ); // a Tovak_AI_ScriptedLine, or one of the levels'

    static bool IsSpeaking( uint32_t uGuid );

    // For the speaker's client half. Each speaker has his own pitch.
    static void PlayLine( const Tovak_Message_Speech& xSpeech, uint32_t uSpeakerGuid, const Mireo_Vector_3& xPosition );
    static void Silence( uint32_t uSpeakerGuid ); // in the middle of a word
};
